/*
 * Tests the small widgets: waiting indicator, scroll bar, buttons, gauge, sounds and profile
 * pictures. Nodes hang in m_layer, and time passes only as a test asks for it through frames() and
 * m_millis. Requests stop in a Wire until answer() completes the oldest and runs a frame, so a
 * test can do things between a request and its answer, such as removing the sprite that asked.
 */
#include "tests/records/records_test.h"

#include "engine/animation.h"
#include "engine/audio.h"
#include "engine/button.h"
#include "engine/scroll.h"
#include "phone/game_sound.h"
#include "widgets/activity_indicator.h"
#include "widgets/button_anm.h"
#include "widgets/gauge.h"
#include "widgets/profile_images.h"
#include "widgets/scroll_bar.h"

#include <deque>

// Keeps requests until the test answers them.
class Widgets : public RecordsTest
{
protected:
    struct Wire : engine::HttpTransport
    {
        void send(engine::HttpRequest request, std::function<void(engine::HttpResponse)> done) override
        {
            // done is kept and not called, which leaves the request open for as long as the test
            // likes.
            waiting.push_back({std::move(request), std::move(done)});
        }
        std::deque<std::pair<engine::HttpRequest, std::function<void(engine::HttpResponse)>>> waiting;
    };
    std::shared_ptr<engine::HttpTransport> transport() override { return wire; }
    void answer(int status, const std::string& body)
    {
        // Leaves answer() alone, not the test, but keeps front() away from an empty queue.
        ASSERT_FALSE(wire->waiting.empty());
        auto [request, done] = wire->waiting.front();
        // Taken out before done runs, since done may send another request, which then joins the
        // end of the queue.
        wire->waiting.pop_front();
        done({status == 200, status, body, "", request});
        frames(1);
    }
    void TearDown() override
    {
        // The cache is global: a picture left in it would spare the next test a request it waits
        // for.
        profile_image_data.clear();
        RecordsTest::TearDown();
    }

    // Made with the fixture, so it exists before SetUp() runs. The test and the engine share the
    // same queue through it.
    std::shared_ptr<Wire> wire = std::make_shared<Wire>();
};

TEST_F(Widgets, IndicatorShowsAfterASecond)
{
    auto* indicator = m_layer->add(TSActivityIndicator::create(true));
    // Searches anew at each call, because the player is not among the children until the time is
    // up.
    const auto player = [&]() -> engine::Node* {
        for (const auto& child : indicator->children()) {
            if (dynamic_cast<ss::Player*>(child.get())) {
                return child.get();
            }
        }
        return nullptr;
    };
    frames(1);
    // 999 milliseconds are not enough; the one added below makes the second full.
    m_millis += 999;
    frames(1);
    EXPECT_FALSE(player());
    m_millis += 1;
    frames(1);
    engine::Node* walker = player();
    ASSERT_TRUE(walker);
    EXPECT_EQ(255, walker->opacity());

    indicator->clearTime();
    // Hidden by its opacity, not removed: further down the same node has to show again, with no
    // second one made.
    EXPECT_EQ(0, walker->opacity());
    indicator->playTime();
    frames(1);
    m_millis -= 5000; // a clock that was set back must not hide it for good
    frames(1);
    EXPECT_EQ(255, walker->opacity());
    EXPECT_EQ(walker, player());
    indicator->close();
    EXPECT_TRUE(indicator->children().empty());
}

TEST_F(Widgets, ScrollBarFollowsTheList)
{
    auto* list = m_layer->add(engine::make<engine::ScrollView>());
    list->setAnchor(0.5f, 0.5f);
    list->setPosition(400, 240);
    list->setSize({200, 100});
    list->setInnerSize({200, 1000});
    list->jumpToTop();
    ScrollBarView* view = ScrollBarView::create(list, 160, 100);
    ASSERT_EQ(view, m_layer->child(100));
    engine::Node* bar = view->children()[0].get();
    // The list shows 100 of 1000, a tenth, so the bar is 100 * 100 / 1000 = 10 high. At the top of
    // the list its lower end is at 100 - 10 = 90.
    EXPECT_EQ(10, bar->size().height);
    EXPECT_EQ(90, bar->y());
    // The list is centred on 400, 240 and so reaches from 300 to 500 and from 190 to 290: the view
    // starts at its lower edge, 4 inside the right one.
    EXPECT_EQ(engine::Vec2(496, 190), view->position());

    view->refresh();
    // Position 0 is the end of the list, where the bar is at the bottom. Pulled 50 beyond it, the
    // bar has to stay there.
    list->setInnerPosition({0, 0});
    view->refresh();
    EXPECT_NEAR(0, bar->y(), 0.01);
    list->setInnerPosition({0, 50}); // bounces
    view->refresh();
    EXPECT_NEAR(0, bar->y(), 0.01);

    auto* own = m_layer->add(engine::make<engine::Node>());
    setScrollBar(own, list, true);
    EXPECT_EQ(10, own->size().height);
    list->setInnerPosition({0, 0});
    setScrollBar(own, list, false);
    EXPECT_NEAR(200, own->y(), 0.01); // its lower end at the list's

    // Content of 50 in a window of 100 leaves nothing to scroll.
    list->setInnerSize({200, 50});
    view->refresh();
    EXPECT_FALSE(view->visible());
    list->removeFromParent();
    // No check follows: refreshing without the list in the layer just has to get through.
    view->refresh();
}

TEST_F(Widgets, ButtonsSwellAndComeBack)
{
    auto* button = m_layer->add(engine::make<engine::Button>());
    ButtonAnm::normal_anm(*button, engine::TouchPhase::Began);
    frames(3);
    EXPECT_FLOAT_EQ(1.1f, button->scale());
    ButtonAnm::normal_anm(*button, engine::TouchPhase::Ended);
    frames(2);
    // On the way back width and height differ for a while, so this has to be looked at before the
    // scale has settled at 1.
    EXPECT_NE(button->scaleX(), button->scaleY());
    frames(5);
    EXPECT_FLOAT_EQ(1, button->scaleX());
    EXPECT_FLOAT_EQ(1, button->scaleY());
}

TEST_F(Widgets, GaugeShowsShareAndWords)
{
    // Value, maximum, percent and words. 1500 of 1000 fills the bar to 100 and no further while
    // the words keep the true number; 0 of 0 is an empty bar and no division by zero; 2.5 of 5 is
    // half, but the words drop the fraction.
    const std::tuple<float, float, float, const char*> cases[] = {{5, 10, 50, "5 / 10"},
                                                                  {1500, 1000, 100, "1,500 / 1,000"},
                                                                  {0, 0, 0, "0 / 0"},
                                                                  {2.5f, 5, 50, "2 / 5"}};
    for (const auto& [value, maximum, percent, words] : cases) {
        auto gauge = BarProgressSprite::createBar({218, 38}, value, maximum);
        ASSERT_TRUE(gauge);
        // Relies on the order of the children, the bar first and the words second; the cast throws
        // if that changes.
        EXPECT_FLOAT_EQ(percent, dynamic_cast<engine::LoadingBar&>(*gauge->children()[0]).percent());
        EXPECT_EQ(words, dynamic_cast<engine::Text&>(*gauge->children()[1]).text());
    }
    // A picture that cannot be found gives no gauge at all.
    EXPECT_FALSE(BarProgressSprite::createBar({1, 1}, 1, 1, "none.png"));
}

TEST_F(Widgets, SoundsObeyTheSwitch)
{
    gameSound* sound = gameSound::getInstance();
    engine::Audio::lastEffect();
    sound->setUseSound(false);
    sound->playSe(SE_DECIDE);
    EXPECT_EQ("", engine::Audio::lastEffect());
    sound->setUseSound(true);
    // Neither number has a sound, so nothing is played although the switch is on again.
    sound->playSe(33);
    sound->playSe(-1);
    EXPECT_EQ("", engine::Audio::lastEffect());
    sound->playSe(SE_CLEANING);
    // The blank before .mp3 is part of the name that is asked for.
    EXPECT_EQ("Sound/se_cleaning .mp3", engine::Audio::lastEffect());
    EXPECT_FLOAT_EQ(0.8f, engine::audio().musicVolume());
}

TEST_F(Widgets, PicturesAreFetchedOnceAndKept)
{
    std::vector<std::string> told;
    const auto tell = [&](std::string url) { told.push_back(url); };
    downloadProfileImage("u1", tell);
    // Each ###plus### in the answer becomes a + in the cache.
    answer(200, "ab###plus###c###plus###");
    EXPECT_EQ("ab+c+", findProfileImageCache("u1")->base64String);
    // Comes from the cache without a request; otherwise the 404 below would answer this one and
    // leave that of u2 waiting.
    downloadProfileImage("u1", tell);
    downloadProfileImage("u2", tell);
    answer(404, "no");
    downloadProfileImage(std::string(256, 'x'), tell);
    EXPECT_EQ((std::vector<std::string>{"u1", "u1", ""}), told);
    // The address of 256 characters was never sent.
    EXPECT_TRUE(wire->waiting.empty());

    // With u1 that makes 129 pictures: the cache stays at 128 and the oldest goes.
    for (int i = 0; i < 128; ++i) {
        addProfileImageCache("n" + std::to_string(i), "x");
    }
    EXPECT_EQ(128u, profile_image_data.size());
    EXPECT_FALSE(findProfileImageCache("u1"));
}

TEST_F(Widgets, AFaceOfAnyShapeFillsItsFrame)
{
    const auto texture = [](const char* file) { return engine::Ref(engine::textures().load(file)); };
    auto* frame = m_layer->add(engine::make<engine::Sprite>("res/profile/face_0.png"));
    frame->setScale(50 / frame->size().width);
    for (const char* file :
         {"res/login/login_title.png", "res/login/login_bg_02.png", "res/profile/face_0.png"}) {
        // The same frame takes all three in turn, so the scale must be worked out from each new
        // size and not pile up on the last one. Size times scale is what is seen, 50 both ways.
        showFace(*frame, texture(file));
        EXPECT_FLOAT_EQ(frame->size().width * frame->scaleX(), 50) << file;
        EXPECT_FLOAT_EQ(frame->size().height * frame->scaleY(), 50) << file;
    }
}

TEST_F(Widgets, PictureSpritesMayGoBeforeTheirAnswer)
{
    auto* stays = m_layer->add(WebImageData::createData("", ""));
    auto* goes = m_layer->add(WebImageData::createData("", ""));
    ASSERT_TRUE(stays->initWithUrl_Base64("a"));
    ASSERT_TRUE(goes->initWithUrl_Base64("b"));
    EXPECT_FALSE(stays->urlCheck("a"));
    // Its request is still open; the second answer arrives when the sprite has left the layer, and
    // must put nothing for "b" into the cache.
    goes->removeFromParent();
    answer(200, "eA==");
    answer(200, "eA==");
    EXPECT_TRUE(stays->urlCheck(stays->name()));
    EXPECT_FALSE(findProfileImageCache("b"));
    EXPECT_FALSE(stays->initWithUrl_Base64(std::string(256, 'x')));
}
