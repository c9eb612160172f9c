/*
 * Runs the title screen: it signs the player in, serves the buttons and leaves for the download or
 * the town. init drops what an earlier session left and builds the layout. From then on update
 * drives each frame: the connection works first, then login_state may move on by a step, from the
 * start through sent and accepted to the handover, which deletes the connection and replaces the
 * scene. The buttons act only in the idle state. The connection, the session data and the people
 * lists are globals, so the order of setting up and tearing down matters.
 */
#include "start/login.h"

#include "engine/actions.h"
#include "engine/animation.h"
#include "engine/audio.h"
#include "engine/director.h"
#include "engine/http.h"
#include "engine/platform.h"
#include "engine/settings.h"
#include "engine/sprite.h"
#include "engine/web_view.h"
#include "net/connection.h"
#include "phone/bridges.h"
#include "phone/game_sound.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/people_object.h"
#include "records/request_queues.h"
#include "records/screen.h"
#include "records/session.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/loading_screen.h"
#include "start/download.h"
#include "start/launch.h"
#include "widgets/activity_indicator.h"
#include "widgets/button_anm.h"
#include "widgets/layout_helpers.h"

#include <functional>
#include <utility>

namespace {

constexpr const char* kVersion = "Ver.1.3.1";
constexpr const char* kHomepage = "https://www.brickhaven.example/";
constexpr const char* kMusic = "Sound/bgm_main.mp3";

constexpr int kLayoutZ = 100;
constexpr int kCoverZ = 200; // busy indicator and news
constexpr int kIndicatorTag = 200;
constexpr int kNewsTag = 10000;

constexpr int kMusicFrame = 30;
constexpr float kLeaveSeconds = 0.5f;
constexpr int kConnectSeconds = 10, kReadSeconds = 30;
constexpr double kFrameSeconds = 1.0 / 30;

constexpr float kPulsePause = 3.0f;
constexpr float kPulseSeconds = 0.2f;
// Each scale takes 0.2 seconds, so a pulse lasts 1.6 and comes every 4.6 with the pause. The last
// value must be 1.0, or the button would rest at another size.
constexpr float kPulse[] = {1.2f, 1.1f, 1.16f, 1.06f, 1.1f, 1.02f, 1.06f, 1.0f};

constexpr float kStripPeriod = 800;
struct Strip
{
    const char* picture;
    float x, y, speed;
};
// The two copies of a picture stand one period of 800 apart. m_strips is filled in this order, and
// scrollBackground pairs the two by index.
constexpr Strip kStrips[] = {
    {"res/login/login_bg.png", 400, 200, 1},
    {"res/login/login_bg.png", 1200, 200, 1},
    {"res/login/login_bg_02.png", 400, 240, 2},
    {"res/login/login_bg_02.png", 1200, 240, 2},
};

// Title and buttons carry words, so each language has its own. Downloaded ones have flattened names.
struct Picture
{
    const char *button, *base, *pressed;
};
// The third value is the ending of the pressed picture: "login_login" and "2" give
// "res_login_login2.png". With an empty ending both states show the same picture.
constexpr Picture kPictures[] = {
    {"Button_Login", "login_login", "2"},
    {"Button_Support", "login_button_support", "_on"},
    {"Button_TOS", "login_button_agreement", "_on"},
    {"Button_News", "login_button_notice", "_on"},
    {"Button_Data", "login_button_takeover", "_on"},
    {"Button_ClearCache", "login_clearcache", ""},
};
constexpr engine::Size kEnglishTitle{658, 311};
constexpr engine::Vec2 kEnglishTitlePlace{400, 287};

constexpr float kNewsMargin = 70;

constexpr int kOldestPacks = 170; // the version that comes with the app

gameLogin* title = nullptr;

// A question that any answer closes.
void ask(gameLogin& parent, const std::string& caption, const std::string& message, std::function<void()> yes)
{
    auto dialog = gameDialog::create(DIALOG_QUESTION, caption, message);
    gameDialog* question = dialog.get();
    // The answer is acted on while the question still stands. destroy comes last, because this
    // callback belongs to the dialog and must not use its captures afterwards.
    dialog->m_okCallback = [question, yes = std::move(yes)](engine::Widget*) {
        playSound(SE_DECIDE);
        yes();
        question->destroy();
        return true;
    };
    dialog->m_cancelCallback = [question](engine::Widget*) {
        playSound(SE_CANCEL);
        question->destroy();
        return true;
    };
    dialog->showOn(&parent, Z_FRONT);
}

} // namespace

gameLogin::gameLogin()
{
    title = this;
}

gameLogin::~gameLogin()
{
    // If a new title screen was made before this one went, the lists are already in its use and
    // must be left alone.
    if (title == this) {
        title = nullptr;
        people_objects_login.clear();
        people_objects_login_temae.clear();
    }
}

gameLogin* gameLogin::sharedLoginScene()
{
    return title;
}

engine::Ref<engine::Scene> gameLogin::createScene()
{
    auto layer = engine::make<gameLogin>();
    layer->init();
    return engine::Scene::with(layer);
}

// --- making it -------------------------------------------------------------------------------------

void gameLogin::init()
{
    forgetTown();
    master_data.clear();
    delete mynetdata;
    mynetdata = new MyNetData;
    DialogCount::forgetAll();
    delete cont;
    cont = new connection;
    connection::clearQueues();
    people_objects_login.clear();
    people_objects_login_temae.clear();

    engine::settings().setData("mst_data", "");
    // Fills the object made above. The sound setting in the next line is taken from it, so the
    // order matters.
    mynetdata->readSettings();
    gameSound::getInstance()->setUseSound(mynetdata->sound_use);
    engine::http().setTimeouts(kConnectSeconds, kReadSeconds);
    // The download screen sets a much shorter interval, which must not stay in force here.
    engine::director().setFrameInterval(kFrameSeconds);

    m_layout = add(loadNodeEX("loginScene.csd"), kLayoutZ);
    addBackground();
    setChildText(m_layout, "version", kVersion);
    bindButtons();
    setTitleArt();

    m_indicator = add(TSActivityIndicator::create(true, 0), kCoverZ, kIndicatorTag);
    m_indicator->setVisible(false);
    m_indicator->clearTime();

    listen(engine::AllTouchesListener{
        .ended = [this](const engine::Touches& touches) { touchWalkers(touches.back().location); }});
    listenKeys([this](int key) { onKeyReleased(key); });
    scheduleUpdate();
}

void gameLogin::addBackground()
{
    if (engine::Node* street = m_layout->child("Panel_chara")) {
        for (const Strip& strip : kStrips) {
            auto* sprite = street->add(engine::make<engine::Sprite>(strip.picture));
            sprite->setPosition(strip.x, strip.y);
            m_strips.push_back(sprite);
        }
    }
}

void gameLogin::bindButtons()
{
    const std::pair<const char*, std::function<void()>> buttons[] = {
        {"Button_Login2", [this] { button_login_Action(Login); }},
        {"Button_Data", [this] { button_login_Action(Transfer); }},
        {"Button_News", [this] { button_news_Action(); }},
        {"Button_Support", [this] { button_support_Action(); }},
        {"Button_TOS", [this] { button_TOS_Action(); }},
        {"Button_Homepage", [this] { button_homepage_Action(); }},
        {"Button_Facebook", [this] { serves(); }},
        {"Button_ClearCache", [this] { button_clear_local_file_Action(); }},
    };
    for (const auto& [name, tapped] : buttons) {
        if (auto* button = m_layout->find<engine::Button>(name)) {
            // The handler holds a copy, because the array is gone once this method returns and the
            // taps come later. Buttons that the layout lacks are passed over.
            button->onClick([tapped](engine::Widget&) { tapped(); });
            button->onTouch(ButtonAnm::normal_anm);
        }
    }

    // The pulse and the pictures belong to Button_Login, while the taps are taken by
    // Button_Login2.
    if (auto* button = m_layout->find<engine::Button>("Button_Login")) {
        std::vector<engine::Ref<engine::Action>> steps{engine::delay(kPulsePause)};
        for (float scale : kPulse) {
            steps.push_back(engine::scaleTo(kPulseSeconds, scale));
        }
        button->run(engine::repeatForever(engine::sequence(std::move(steps))));
    }
}

void gameLogin::setTitleArt()
{
    bool english = inEnglish();
    // The download unpacks entries with "_" for "/", so "res/en/login/x.png" has to be asked for
    // as "res_en_login_x.png".
    std::string prefix = english ? "res_en_" : "res_";
    if (auto* image = m_layout->find<engine::ImageView>("login_title")) {
        image->setTexture(prefix + "login_login_title.png");
        if (english) {
            image->setSize(kEnglishTitle);
            // The place is meant for a width of 800: at 960 the rate is 1.2, and 400 becomes 480.
            image->setPosition(kEnglishTitlePlace.x * g_windowWidhRate,
                               kEnglishTitlePlace.y * g_windowHeightRate);
        }
    }
    for (const Picture& picture : kPictures) {
        if (auto* button = m_layout->find<engine::Button>(picture.button)) {
            std::string base = prefix + picture.base;
            button->setPictures(base + ".png", base + picture.pressed + ".png");
        }
    }
}

// --- a frame ---------------------------------------------------------------------------------------

void gameLogin::update(float)
{
    scrollBackground();
    showBusy();
    if (cont) {
        cont->update();
        step();
    }
    // Tested again because step may have handed over. The connection and the layout are gone then,
    // and nothing more may be done in this frame.
    if (cont) {
        moveWalkers();
        // Equal only once, about a second after the start at 30 frames a second.
        if (++m_frame == kMusicFrame) {
            engine::audio().playMusic(kMusic);
            mynetdata->bgm_name = kMusic;
        }
    }
}

void gameLogin::scrollBackground()
{
    for (std::size_t i = 0; i < m_strips.size(); ++i) {
        const Strip& strip = kStrips[i];
        float x = m_strips[i]->x() - strip.speed;
        // The strip that starts at 400 with speed 2 reaches -400 after 400 frames and goes back to
        // 400. Its copy from 1200 arrives at 400 in the same frame and goes back too, so they seem
        // to run on without end.
        m_strips[i]->setPosition(x <= strip.x - kStripPeriod ? strip.x : x, strip.y);
    }
}

void gameLogin::showBusy()
{
    bool busy = mynetdata->game_state == CONNECT_BUSY || m_configBusy;
    m_indicator->setVisible(busy);
    if (busy) {
        m_indicator->playTime();
    } else {
        m_indicator->clearTime();
    }
}

void gameLogin::step()
{
    // A login that was sent has no case here: nothing happens until the state is changed from
    // elsewhere. An accepted one rests for a frame before the handover.
    switch (login_state) {
    case LOGIN_START:
        startLogin();
        break;
    case LOGIN_ACCEPTED:
        login_state = LOGIN_HAND_OVER;
        break;
    case LOGIN_HAND_OVER:
        if (mynetdata->game_state != CONNECT_BUSY) { // a reply still needs the connection
            handOver();
        }
        break;
    }
}

// A new player agrees to the terms first; that registers and starts this again.
void gameLogin::startLogin()
{
    if (engine::settings().getString("login_id").empty()) {
        // The start state must be left before a dialog opens, or the next frame would open another
        // one.
        login_state = LOGIN_IDLE;
        engine::settings().has(engine::Settings::kLost) ? askToBeginAnew() : showTerms();
    } else {
        cont->get_request_data();
        cont->login();
        login_state = LOGIN_SENT;
    }
}

void gameLogin::showTerms()
{
    gameDialog::create(DIALOG_TERMS, localText("ls00222", "利用規約"),
                       localText("ls00223", "利用規約本文です。"))
        ->showOn(this, Z_FRONT);
}

// There was a player on this device, who may know his transfer code.
void gameLogin::askToBeginAnew()
{
    // A player who declines stays on the title in the idle state, where the transfer button can be
    // used.
    ask(*this, localText("ls00091", "確認"),
        localText("ls08606", "端末内のデータを読み込めませんでした。\n"
                             "引継コードとパスワードがあれば、\n"
                             "タイトルの「引きつぎ」で街に戻れます。\n\n"
                             "新しい街をはじめますか？"),
        [this] { showTerms(); });
}

void gameLogin::handOver()
{
    ss::ResourceManager::getInstance()->removeAllData();
    mynetdata->popup_check = START_WAITING;
    engine::Settings& settings = engine::settings();
    int installed = settings.getInt("res_ver");
    // Going back to 170 makes the download fetch all later packs again: with 175 installed and 180
    // wanted that is 10 packs instead of 5. The language stays at -1 until the first pack is
    // finished, when the download stores the current one.
    if (installed <= kOldestPacks || isNeedLanguageResouceDownload()) {
        installed = kOldestPacks;
        settings.setInt("res_ver", installed);
        settings.setInt("last_language", -1);
        settings.flush();
    }
    delete cont;
    // update tests this pointer as soon as step returns. LOGIN_LEFT in the next line shuts out the
    // buttons and the back key while the scene changes.
    cont = nullptr;
    login_state = LOGIN_LEFT;
    unscheduleUpdate();
    removeAllChildren();
    // These nodes were children of the layer and have just been removed, so no pointer to them may
    // stay.
    m_layout = nullptr;
    m_indicator = nullptr;
    m_strips.clear();
    // With 175 installed and 180 wanted the download comes first. When nothing newer is wanted,
    // the town opens directly.
    engine::director().replace(installed < mynetdata->res_version
                                   ? gameDownload::createScene(mynetdata->res_version)
                                   : gameScene::createScene(),
                               kLeaveSeconds);
}

// --- buttons ---------------------------------------------------------------------------------------

// Nothing but support is left once the service has ended; a notice says so.
bool gameLogin::serves(bool support)
{
    // The state is tested first, so the notice can't come up in the middle of a login.
    return login_state == LOGIN_IDLE && !isClosedServiceWithCreateDialog(support);
}

bool gameLogin::isFree() const
{
    return connection::get_picoobjSize() == 0 && !m_configBusy && !isDialogOpen();
}

void gameLogin::button_login_Action(Mode mode)
{
    // The connection is tested before serves, which may open a notice. A transfer skips that test,
    // but isFree holds for both modes.
    if ((mode == Login && mynetdata->game_state != CONNECT_IDLE) || !serves() || !isFree()) {
        return;
    }
    m_mode = mode;
    login_check();
    if (mode == Login) {
        playSound(SE_DROP);
    }
}

void gameLogin::button_news_Action()
{
    if (!serves() || !isFree()) {
        return;
    }
    auto* page = add(loadNodeEX("noticeImportant.csd"), kCoverZ, kNewsTag);
    setChildText(page, "Title_text", localText("ls02222", "ニュース"));
    if (auto* panel = page->find<engine::Widget>("Message_panel")) {
        auto view = engine::make<engine::WebView>();
        view->setAnchor(0.5f, 0.5f);
        view->setPosition(panel->position());
        view->setSize({panel->size().width - kNewsMargin, panel->size().height - kNewsMargin});
        // A page that can't be loaded is hidden, which leaves the frame with its title and close
        // button.
        view->onFailed = [](engine::WebView& failed, const std::string&) { failed.setVisible(false); };
        // An address in the settings goes before config_server. The time makes the request differ
        // from earlier ones, so a cached page isn't shown instead.
        view->load(engine::settings().getString("server_url", config_server) +
                   "webview/important/?lang=" + languageCode() + "&t=" + std::to_string(engine::now()));
        page->add(view);
    }
    if (auto* close = page->find<engine::Button>("Button_dialog_ok")) {
        close->onTouch(ButtonAnm::normal_anm);
        close->onClick([this](engine::Widget&) {
            playSound(SE_CANCEL);
            removeChild(kNewsTag);
            m_newsOpen.close();
        });
    }
    // Must be matched by the close in the button's handler. The news page is a plain layout and
    // not a gameDialog, so it is marked as open by hand.
    m_newsOpen.open();
    playSound(SE_POP);
}

void gameLogin::button_support_Action()
{
    // The argument true makes the exception that keeps support within reach after the end of the
    // service.
    if (serves(true) && isFree()) {
        gameDialog::create(DIALOG_SUPPORT, localText("ls00224", "サポート"),
                           localText("ls01018", "お問い合わせは外部サイトへ移動します。\nよろしいですか？"))
            ->showOn(this, Z_FRONT);
    }
}

void gameLogin::button_TOS_Action()
{
    if (serves() && isFree()) {
        gameDialog::create(DIALOG_TERMS, localText("ls00222", "利用規約"), "")->showOn(this, Z_FRONT);
    }
}

void gameLogin::button_homepage_Action()
{
    if (serves() && isFree()) {
        BrowserNativeBridge::openURL(kHomepage);
    }
}

void gameLogin::button_clear_local_file_Action()
{
    if (!serves() || !isFree()) {
        return;
    }
    const std::string caption = localText("ls08600", "キャッシュクリア");
    // The last argument runs when the player answers, after this method has returned, so it holds
    // its own copy of the caption. Its notice opens before ask destroys the question.
    ask(*this, caption,
        localText("ls08601", "端末内のキャッシュデータを削除して\nゲームデータを再ダウンロードします。\n\n"
                             "※ユーザーデータはクリアされません。\n\nキャッシュを削除します。\n"
                             "よろしいですか？"),
        [this, caption] {
            removeLocalFile(true, true);
            gameDialog::create(DIALOG_NOTICE, caption, localText("ls08602", "キャッシュを削除しました。"))
                ->showOn(this, Z_FRONT);
        });
}

void gameLogin::onKeyReleased(int key)
{
    // Unlike the buttons, the back key also works while a login is on its way. After the handover
    // it is ignored, since the scene is already being replaced.
    if (key == engine::kKeyBack && login_state != LOGIN_LEFT && !isDialogOpen()) {
        gameDialog::create(DIALOG_QUIT, localText("ls00091", "確認"),
                           localText("ls01071", "ゲームを終了します。"))
            ->showOn(this, Z_FRONT);
    }
}
