/*
 * Shows the profile card of the town on display and, frame by frame, drives the picture upload and
 * the saving of changes. The constructor finds the three pages, wires them and opens the card;
 * showCard fills it anew from shown_town, which brings in the picture, the frame colour and the
 * plates of finished events. m_view tells which page or input is open, and the close button and
 * the back key act by it. If a needed page is missing, the constructor stops before the card is
 * filled and before updates are scheduled, so the later methods can use those pointers unchecked.
 */
#include "menus/profile.h"

#include "engine/sprite.h"
#include "phone/game_sound.h"
#include "records/award_records.h"
#include "records/event_records.h"
#include "records/localized_string.h"
#include "records/player_records.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "widgets/layout_helpers.h"
#include "widgets/profile_images.h"
#include "widgets/scroll_bar.h"

namespace {

constexpr float kPictureWidth = 120;
constexpr int kWorstRanking = 5000;

constexpr float kPlatesBelow = 10, kTitlesBelow = 35; // the edit button
// Used for the titles and again for the result columns, so the entries stand under their headings.
// The event name is the exception: it is aligned on its left edge.
constexpr float kTitleX[] = {164, 398, 565};
constexpr const char* kTitlePictures[] = {"res/profile/prf_plate_title01.png",
                                          "res/profile/prf_plate_title02.png",
                                          "res/profile/prf_plate_title03.png"};
constexpr float kPlateGap = 2.5f, kRowExtra = 2, kResultShift = 11;
constexpr engine::Insets kPlatesInsets{20, 20, 20, 20};
constexpr int kPlateFont = 18, kNoEventsFont = 20;
constexpr engine::Color kBrown{114, 90, 64, 255}, kRed{255, 92, 92, 255};

std::string rankingText(int ranking)
{
    // 0 gives a dash, 5000 is still written as a number, and 5001 is the first to count as
    // unranked.
    return ranking == 0              ? "-"
           : ranking > kWorstRanking ? localText("ls00300", "ランク外")
                                     : formatNumber(ranking) + localText("ls00299", "位");
}

int awardRate()
{
    if (master_award.awards.empty()) {
        return 0;
    }
    int reached = 0;
    for (const auto& award : master_award.awards) {
        reached += award->award_rank;
    }
    // Percent of the ranks that could be reached. With 4 awards, a top rank of 3 and 6 ranks
    // reached it is 600 / 12 = 50. Multiplying first matters: 6 / 12 in whole numbers would be 0.
    // The check above keeps an empty list from dividing by zero.
    return reached * 100 / (int(master_award.awards.size()) * kTopRank);
}

} // namespace

gameProfile::gameProfile() : m_color(shown_town.profile_color)
{
    load("profileScene.csd");
    m_card = part<engine::Node>("Profile_view");
    m_edit = part<engine::Node>("Profile_edit");
    m_input = part<engine::Node>("Profile_input");
    m_scroll = m_card ? m_card->find<engine::ScrollView>("ScrollView") : nullptr;
    m_main = m_scroll ? m_scroll->child("Panel_main") : nullptr;
    setButton("Button_close", &gameProfile::button_close_Action);
    // On the edit page the back key gives up the changes and returns to the card; elsewhere the
    // close handler sorts out the view.
    listenBackKey([this] { m_view == Edit ? button_cancel_Action(nullptr) : button_close_Action(nullptr); });
    if (!m_main || !m_edit || !m_input) {
        return;
    }
    m_scroll->onScroll([this](engine::ScrollView& view, engine::ScrollEvent) {
        setScrollBar(m_card->child("Panel_bar"), &view, false);
    });
    if (auto* button = m_main->find<engine::Button>("Button_edit")) {
        // Hidden but not removed, because showEvents measures the place of the plates from this
        // button during visits too.
        button->setVisible(!gameScene::isVisiting());
        wire(*button, [this](engine::Widget* sender) { button_edit_Action(sender); });
    }
    bindEditing();
    showCard();
    scheduleUpdate();
}

void gameProfile::button_close_Action(engine::Widget* sender)
{
    // From an input, closing goes back one step and the window stays. The error notice has no
    // cancel, so there it counts as OK and reopens the input.
    if (m_view != Card && m_view != Edit) {
        m_view == InputError ? button_ok_Action(sender) : button_cancel_Action(sender);
        return;
    }
    endLive();
    removeFromParent();
    playSound(SE_CANCEL);
}

// --- the card --------------------------------------------------------------------------------------

void gameProfile::showCard()
{
    m_view = Card;
    m_card->setVisible(true);
    m_edit->setVisible(false);
    m_input->setVisible(false);
    show("Button_close", true);
    setText("Title_text", "ls00287", "ユーザープロフィール");
    setProfileView();
}

void gameProfile::setProfileView()
{
    MyNetData& net = *mynetdata;
    const bool visiting = gameScene::isVisiting();
    // The limit follows from the level of the city whose friends are counted: the visited one or
    // the player's own.
    const int limit = friendLimit(visiting ? shown_town.city_lv : net.city_lv);
    const std::string people = localText("ls00280", "人");
    engine::Node* facts = m_main->child("Panel_prof");
    setChildText(facts, "xxchild_Text_nickname",
                 shown_town.nickname.empty() ? shown_town.disp_user_id : shown_town.nickname);
    setChildText(facts, "xxchild_Text_inviteID", shown_town.disp_user_id);
    setChildText(facts, "xxchild_Text_population", formatNumber(shown_town.population) + people);
    setChildText(facts, "xxchild_Text_friend",
                 formatNumber(shown_town.friend_count) + " / " + formatNumber(limit) + people);
    setChildText(m_main, "Text_message",
                 shown_town.profile_comment.empty() ? localText("ls00291", "私の街へようこそ！")
                                                    : shown_town.profile_comment);
    // A visited town brings its rate along, while the player's own is worked out from the awards
    // at hand.
    setChildText(m_main, "Text_award", formatNumber(visiting ? shown_town.award_rate : awardRate()));
    showPicture(m_main);
    // Uses the stored colour and not m_color, so a colour that was tried and cancelled doesn't
    // reach the card.
    setProfileColor(false, shown_town.profile_color);
    showEvents();
}

// The picture appears once it is loaded.
void gameProfile::showPicture(engine::Node* panel)
{
    auto* sprite = panel->find<engine::Sprite>("Sprite_picture");
    if (!sprite) {
        return;
    }
    // Fits the width and lets the height follow: a picture 240 wide is scaled by 0.5.
    sprite->setScale(kPictureWidth / sprite->size().width);
    const auto newest = [] { return profileImageUrl(shown_town.disp_user_id, shown_town.profile_image); };
    downloadProfileImage(newest(),
                         [newest, shown = engine::Weak<engine::Sprite>(sprite)](const std::string& url) {
                             // The address is worked out again when the download ends. If the town
                             // or its picture has changed meanwhile, the late reply is ignored,
                             // and the weak pointer covers a sprite that is gone.
                             if (shown && url == newest()) {
                                 setProfileImageCache(url, shown.get());
                             }
                         });
}

// A plate for each finished event, below the card.
void gameProfile::showEvents()
{
    // The card is filled each time it opens. All plates hang on one node, so removing it clears
    // the earlier set before a new one is built.
    if (m_plates) {
        m_plates->removeFromParent();
    }
    engine::Node* plates = m_main->add(engine::make<engine::Node>());
    m_plates = plates;
    const engine::Node *edit = m_main->child("Button_edit"), *facts = m_main->child("Panel_prof");
    if (!edit || !facts) {
        return;
    }
    // The lower edge of the edit button, taken from its middle.
    const float top = edit->y() - edit->size().height * 0.5f;
    auto* back = plates->add(engine::make<engine::NineSprite>("res/profile/prf_plate_bg.png", kPlatesInsets));
    // Anchored at its upper edge, so the size set after the loop makes it grow downwards.
    back->setAnchor(0.5f, 1);
    back->setPosition(facts->x(), top - kPlatesBelow);

    engine::Size title;
    // Runs backwards so that title ends up with the size of the first column's picture, which the
    // rows below are measured by.
    for (int i = 2; i >= 0; --i) {
        auto* column = plates->add(engine::make<engine::Sprite>(kTitlePictures[i]));
        column->setPosition(kTitleX[i], top - kTitlesBelow);
        title = column->size();
    }
    const auto write = [plates](const std::string& words, int size, engine::Color color, float x, float y) {
        // One layer above the plates, so the words are not covered.
        auto* label = plates->add(createLabel(words, size, std::string(engine::kGameFont)), 1);
        label->setTextColor(color);
        label->setPosition(x, y);
        return label;
    };
    float y = top - kTitlesBelow - title.height - kPlateGap;
    for (const auto& event : event_results) {
        auto* plate = plates->add(engine::make<engine::Sprite>("res/profile/prf_plate.png"));
        plate->setPosition(back->x(), y);
        write(event->event_name, kPlateFont, kBrown, title.width / 7, y)->setAnchor(0, 0.5f);
        write(rankingText(event->ranking), kPlateFont, kBrown, kTitleX[1], y);
        write(event->flg_clear >= 1 ? localText("ls00301", "達成") : localText("ls00302", "未達成"),
              kPlateFont, kBrown, kTitleX[2] + kResultShift, y);
        y -= plate->size().height;
    }
    if (event_results.empty()) {
        write(localText("ls04012", "イベント情報はありません。"), kNoEventsFont, kRed,
              m_main->size().width * 0.5f, top - kTitlesBelow - title.height * 1.7f);
    }
    // Two more than the events: 3 events give 5 rows. An empty list still gets 3, which leaves
    // room for the notice.
    const float rows = event_results.empty() ? 3 : float(event_results.size() + 2);
    back->setSize({facts->size().width, (title.height + kRowExtra) * rows});

    m_main->setAnchor(0, 1);
    // The part of the panel above the plates, then the plates, then a margin. A panel 600 high
    // with the plates starting at 200 and 300 high gives 400 + 300 + 10 = 710.
    m_scroll->setInnerSize(
        {m_scroll->size().width, m_main->size().height - back->y() + back->size().height + kPlatesBelow});
    // Reads the new inner height, so it must follow setInnerSize; it lines up the top of the panel
    // with the top of the list.
    m_main->setPosition(0, m_scroll->innerSize().height);
    m_scroll->jumpToTop();
    if (engine::Node* bar = m_card->child("Panel_bar")) {
        bar->setVisible(true);
        setScrollBar(bar, m_scroll, true);
    }
}

void gameProfile::update(float)
{
    if (mydata->title_return_pending == TITLE_RETURN_RAISED) { // nothing of the input stays on the screen
        putFieldAway();
        m_input->setVisible(false);
        // Moving on to the next state makes this run once for each raised return.
        mydata->title_return_pending = TITLE_RETURN_SEEN;
    }
    // A picture goes first. Until uploadPicture has emptied m_picture, the saving of texts stands
    // still.
    if (!m_picture.empty()) {
        uploadPicture();
    } else if (m_saving) {
        followSaving();
    }
}
