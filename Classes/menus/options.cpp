/*
 * Builds the options window, switches between its four pages and turns taps into changes of the
 * player's settings. The constructor looks up the views first, because the page switch, the row
 * layout and the scroll bar work on those pointers. A switch that needs no question changes
 * mynetdata and calls setOptionList, which redraws the rows from mynetdata and then stores and
 * sends the settings. The board and search options leave mynetdata alone: they set the scene mode
 * and open a dialog. The option, help and tips lists share one scroll bar, so a page that comes to
 * the front has to mark it as new.
 */
#include "menus/options.h"

#include "engine/settings.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "widgets/scroll_bar.h"

namespace {

constexpr float kRowStep = 1.23f;                  // of a label's height
// Both are multiplied by kListDensity: 15.5 * 0.8 = 12.4 label heights with the map row and 14 *
// 0.8 = 11.2 without it. The difference of 1.2 is about the one row step of 1.23 that the hidden
// row frees. A new row in the table needs both numbers raised.
constexpr float kRowsWithMaps = 15.5f, kRows = 14; // the list's height in labels
constexpr float kListDensity = 0.8f;
constexpr engine::Color kGrey{192, 192, 192, 255};

struct Look
{
    const char *normal, *pressed;
};
constexpr Look kOpens{"res/option/btn_confirmation.png", "res/option/btn_confirmation_on.png"};
constexpr Look kShoots{"res/option/btn_shooting.png", "res/option/btn_shooting_on.png"};
constexpr Look kOn{"res/option/btn_on.png", "res/option/btn_on_on.png"};
constexpr Look kOff{"res/option/btn_off.png", "res/option/btn_off_on.png"};

Look switchLook(bool on)
{
    return on ? kOn : kOff;
}

// Compares the map on display with the stored default, so the answer changes when either of them
// does.
bool onDefaultMap()
{
    return shown_town.map_id == mynetdata->default_map_id;
}

// The first, second and fourth strings are a label's node name, its text key and a button's node
// name. The look is a function and not a value, because it has to read mynetdata anew whenever the
// rows are drawn.
struct Row
{
    const char *label, *key, *japanese, *button;
    Look (*look)();
};
// showOptions recognises the map row by comparing this pointer, not the characters. The table and
// the comparison must both use this constant; a second literal with the same text may have another
// address.
constexpr const char* kMapButton = "Button_defmap";
// The order here is the order on the screen, from top to bottom. The first row also gives the
// label height from which the whole list is measured.
constexpr Row kOptionRows[] = {
    {"Text_account", "ls00253", "アカウント情報", "Button_account", [] { return kOpens; }},
    {"Text_sound", "ls02001", "サウンド切替", "Button_sound",
     [] { return switchLook(mynetdata->sound_use); }},
    {"Text_bbs", "ls02002", "掲示板書き込み制限", "Button_bbs",
     [] { return switchLook(mynetdata->flg_bbs_write_friend_only); }},
    {"Text_free", "ls02003", "フリー検索除外", "Button_free",
     [] { return switchLook(mynetdata->flg_free_search); }},
    {"Text_ng", "ls00258", "NG設定", "Button_ng", [] { return kOpens; }},
    {"Text_defmap", "ls00259", "デフォルトマップ", kMapButton, [] { return switchLook(onDefaultMap()); }},
    {"Text_push", "ls02004", "プッシュ通知", "Button_push", [] { return switchLook(mynetdata->flg_push); }},
    {"Text_ss", "ls00261", "スクリーンショット", "Button_ss", [] { return kShoots; }},
};

} // namespace

gameOption::gameOption()
{
    load("optionScene.csd");
    m_tip = load("dialogTips.csd");
    m_tip->setVisible(false);
    m_optionView = part<engine::ScrollView>("ScrollView_option");
    m_helpView = part<engine::ScrollView>("ScrollView_help");
    m_tipsView = part<engine::ScrollView>("ScrollView_tips");
    m_codePanel = part<engine::Node>("NGset_panel");
    m_listPanel = part<engine::Node>("NGlist_panel");
    m_bar = part<engine::Node>("Panel_bar");
    for (engine::ScrollView* view : {m_optionView, m_helpView, m_tipsView}) {
        if (view) {
            // The list that scrolled is handed on, so one bar serves all three lists.
            view->onScroll([this](engine::ScrollView& list, engine::ScrollEvent event) {
                if (event == engine::ScrollEvent::Scrolling) {
                    refreshBar(&list);
                }
            });
        }
    }
    show("ScrollView_tutorial", false);

    setButton("Button_close", &gameOption::button_close_Action);
    setButton("Button_option", &gameOption::button_option_Action);
    setButton("Button_help", &gameOption::button_help_Action);
    setButton("Button_tips", &gameOption::button_tips_Action);
    if (m_codePanel) {
        if (auto* button = m_codePanel->find<engine::Button>("Button_NGset")) {
            wire(*button, [this](engine::Widget* sender) { button_registNG_Action(sender); });
        }
    }
    // With a tip open, the back key closes just the tip. Otherwise it does what the close button
    // does, which on the page of blocked players means going back to the options.
    listenBackKey(
        [this] { m_tip->visible() ? button_dialog_close_Action(nullptr) : button_close_Action(nullptr); });
    setRows();
    // Called directly, since button_option_Action does no more than play a sound when m_page is
    // Options, and that is its initial value.
    showPage(Options);
    // This saves as well, so opening the window already writes the settings and, with a
    // connection, sends them.
    setOptionList();
}

// --- pages -----------------------------------------------------------------------------------------

void gameOption::showPage(Page page)
{
    // Sets visibility, tabs and title and leaves the contents alone. Callers that bring another
    // list to the front refresh the bar themselves.
    m_page = page;
    const bool blocked = page == Blocked;
    show("Panel_main", !blocked);
    show("ScrollView_option", page == Options);
    show("ScrollView_help", page == Help);
    show("ScrollView_tips", page == Tips);
    show("NGset_panel", blocked);
    show("NGlist_panel", blocked);
    show("Panel_bar", !blocked);
    show("Button_tutorial", false);

    const struct
    {
        const char* tab;
        Page page;
    } tabs[] = {{"Button_option", Options}, {"Button_help", Help}, {"Button_tips", Tips}};
    for (const auto& [name, opens] : tabs) {
        if (auto* tab = part<engine::Button>(name)) {
            tab->setVisible(!blocked);
            // The tab of the open page is the one that is not bright.
            tab->setBright(page != opens);
        }
    }
    switch (page) {
    case Options:
        setText("Title_text", "ls00251", "オプション");
        break;
    case Help:
        setText("Title_text", "ls00252", "ヘルプ");
        break;
    case Tips:
        setText("Title_text", "Tips");
        break;
    case Blocked:
        setText("Title_text", "ls00258", "NG設定");
        break;
    }
}

void gameOption::button_option_Action(engine::Widget*)
{
    if (m_page != Options) {
        showPage(Options);
        // The bar still has the measure of the list shown before, so it is set up again for this
        // one.
        m_barIsNew = true;
        refreshBar(m_optionView);
    }
    playSound(SE_DECIDE);
}

void gameOption::refreshBar(engine::ScrollView* view)
{
    // A new list needs both calls: the first with true, the second with false. After that the flag
    // is down, and scrolling makes just the second call until a list is built anew.
    if (m_barIsNew && m_bar) {
        m_bar->setVisible(true); // hidden by a list that was short
        setScrollBar(m_bar, view, true);
    }
    setScrollBar(m_bar, view, false);
    m_barIsNew = false;
}

// --- the options -----------------------------------------------------------------------------------

void gameOption::setRows()
{
    if (!m_optionView) {
        return;
    }
    using Handler = void (gameOption::*)(engine::Widget*);
    // Button_hiki and Button_title are wired here too, though they have no entry in kOptionRows:
    // they have no label to fill and no look that changes.
    const struct
    {
        const char* name;
        Handler tapped;
    } buttons[] = {
        {"Button_account", &gameOption::button_account_Action},
        {"Button_sound", &gameOption::button_sound_Action},
        {"Button_bbs", &gameOption::button_bbs_Action},
        {"Button_free", &gameOption::button_search_Action},
        {"Button_ng", &gameOption::button_ng_Action},
        {kMapButton, &gameOption::button_defmap_Action},
        {"Button_push", &gameOption::button_push_Action},
        {"Button_ss", &gameOption::button_shot_Action},
        {"Button_hiki", &gameOption::button_hiki_Action},
        {"Button_title", &gameOption::button_title_Action},
    };
    for (const auto& [name, tapped] : buttons) {
        if (auto* button = m_optionView->find<engine::Button>(name)) {
            // The member pointer is copied into the closure because the table is a local of this
            // method and is gone when the button is tapped.
            wire(*button, [this, tapped = tapped](engine::Widget* sender) { (this->*tapped)(sender); });
        }
    }
    // The label texts are set once here. showOptions later changes positions, pictures and
    // visibility, but not the words.
    for (const Row& row : kOptionRows) {
        auto* label = m_optionView->find<engine::Text>(row.label);
        if (!label) {
            continue;
        }
        label->setText(localText(row.key, row.japanese));
    }
}

void gameOption::showOptions()
{
    // The first label is the measure for everything below; without it the list stays as the layout
    // file has it.
    auto* first = m_optionView ? m_optionView->find<engine::Text>(kOptionRows[0].label) : nullptr;
    if (first) {
        const bool hasMaps = ownTown().background_by_map.size() > 1;
        const engine::Size view = m_optionView->size();
        const float height = (hasMaps ? kRowsWithMaps : kRows) * first->size().height * kListDensity;
        // The jump to the top happens just when the height changes. Without this check, each tap
        // on a switch would throw the player back to the start of the list.
        if (m_optionView->innerSize().height != height) {
            m_optionView->setInnerSize({view.width, height});
            m_optionView->jumpToTop();
        }
        // Heights count from the bottom, so the first label starts one label height under the
        // upper edge and y shrinks from row to row.
        float y = m_optionView->innerSize().height - first->size().height;
        // Takes y by reference, so each call measures from the row placed last. A label 40 high
        // under y = 500 lands at 500 - 49.2 = 450.8.
        const auto below = [&](const engine::Node& node) { return y - node.size().height * kRowStep; };
        for (const Row& row : kOptionRows) {
            auto* label = m_optionView->find<engine::Text>(row.label);
            auto* button = m_optionView->find<engine::Button>(row.button);
            if (!label || !button) {
                continue;
            }
            const bool isMap = row.button == kMapButton;
            // With a single map there is nothing to choose. The row is then hidden and skipped
            // before y moves, so the rows after it close the gap.
            label->setVisible(!isMap || hasMaps);
            button->setVisible(!isMap || hasMaps);
            if (!label->visible()) {
                continue;
            }
            y = label == first ? y : below(*label);
            label->setPosition(view.width / 3, y);
            button->setPosition(view.width * 2 / 3, y);
            const Look look = row.look();
            button->setPictures(look.normal, look.pressed);
            if (isMap) {
                // On the default map the switch is on and can't be tapped. The default is changed
                // by tapping it on another map, not by switching it off.
                button->setColor(onDefaultMap() ? kGrey : engine::kWhite);
                button->setTouchable(!onDefaultMap());
            }
        }
        // These two follow the last visible row. They step by their own height and keep the x of
        // the layout file.
        for (const char* name : {"Button_hiki", "Button_title"}) {
            if (auto* button = m_optionView->find<engine::Button>(name)) {
                y = below(*button);
                button->setPosition(button->x(), y);
            }
        }
        // Another page may be using the shared bar, for instance when the rows are redrawn while
        // the help is open.
        if (m_page == Options) {
            m_barIsNew = true;
            refreshBar(m_optionView);
        }
    }
}

void gameOption::setOptionList()
{
    showOptions();
    saveOption();
}

void gameOption::saveOption()
{
    // Works on globals alone, which is what lets it run without a window.
    const MyNetData& net = *mynetdata;
    // Sound and language are kept on the device. The other switches and the default map leave just
    // through user_option, so without a connection object they are not stored here.
    engine::settings().setBool("sound_use", net.sound_use);
    engine::settings().setInt("lang_type", net.lang_type);
    engine::settings().flush();
    if (game_cont) {
        // The one sound switch fills both of the first two arguments.
        game_cont->user_option(net.sound_use, net.sound_use, languageCode(), net.flg_bbs_write_friend_only,
                               net.flg_free_search, net.flg_push, net.default_map_id);
    }
}

void gameOption::button_sound_Action(engine::Widget*)
{
    mynetdata->sound_use = !mynetdata->sound_use;
    // Must follow the flip, since it passes the new value on. The tap's own sound comes last and
    // so is played under the new setting.
    gameSound::getInstance()->setUseSound(mynetdata->sound_use);
    setOptionList();
    playSound(SE_DECIDE);
}

void gameOption::button_push_Action(engine::Widget*)
{
    mynetdata->flg_push = !mynetdata->flg_push;
    setOptionList();
    playSound(SE_DECIDE);
}

void gameOption::button_defmap_Action(engine::Widget*)
{
    // From here on onDefaultMap is true, so the redraw turns the button grey and locks it.
    mynetdata->default_map_id = shown_town.map_id;
    setOptionList();
    playSound(SE_DECIDE);
}

// --- what asks first -------------------------------------------------------------------------------

void gameOption::ask(DialogKind kind, const char* titleKey, const char* title, const char* textKey,
                     const char* text)
{
    // Without a text key the message is empty and the text is not looked at, which is how the
    // account and password dialogs are opened.
    const std::string message = textKey ? localText(textKey, text) : "";
    gameDialog::create(kind, localText(titleKey, title), message)->showOn(this, Z_FRONT);
}

void gameOption::button_account_Action(engine::Widget*)
{
    ask(DIALOG_ACCOUNT, "ls00253", "アカウント情報");
    playSound(SE_DECIDE);
}

// The scene's mode tells the dialog's OK which option it is about.
void gameOption::button_bbs_Action(engine::Widget*)
{
    mydata->scene_mode = SCENE_OPTION_BOARD;
    // The flag is only read, to pick the question: if the limit is on, the dialog offers to lift
    // it, otherwise to set it.
    if (mynetdata->flg_bbs_write_friend_only) {
        ask(DIALOG_QUESTION, "ls02002", "掲示板書き込み制限", "ls00255",
            "掲示板への書き込み制限を解除します。\nよろしいですか？");
    } else {
        ask(DIALOG_QUESTION, "ls02002", "掲示板書き込み制限", "ls00254",
            "掲示板への書き込みを\nフレンドからのみに制限します。\nよろしいですか？");
    }
    playSound(SE_DECIDE);
}

void gameOption::button_search_Action(engine::Widget*)
{
    mydata->scene_mode = SCENE_OPTION_SEARCH;
    // A set flag means that the player is left out of the search, so here the question is whether
    // to end that.
    if (mynetdata->flg_free_search) {
        ask(DIALOG_QUESTION, "ls02003", "フリー検索除外", "ls00257",
            "フリー検索の除外設定を解除します。\nよろしいですか？");
    } else {
        ask(DIALOG_QUESTION, "ls02003", "フリー検索除外", "ls00256",
            "他のユーザーがフリー検索を行った際、\nあなたの情報が検索結果から\n"
            "除外されるように設定します。\nよろしいですか？");
    }
    playSound(SE_DECIDE);
}

void gameOption::button_hiki_Action(engine::Widget*)
{
    ask(DIALOG_PASSWORD, "ls00150", "引継用パスワード登録");
}

void gameOption::button_title_Action(engine::Widget*)
{
    ask(DIALOG_TITLE_QUESTION, "ls00091", "確認", "ls01069", "タイトル画面へ戻ります");
}

// --- closing ---------------------------------------------------------------------------------------

// The mode may still tell which option was tapped last.
void gameOption::close()
{
    mydata->scene_mode = SCENE_PLAY;
    // Removal may drop the last reference to the window, so it comes last, and callers must not
    // touch members after close.
    endLive();
    removeFromParent();
}

void gameOption::button_close_Action(engine::Widget*)
{
    // While a request is waiting the tap is dropped without a sound, and the back key with it.
    if (requestWaiting()) {
        return;
    }
    // The page of blocked players lies over the options, so closing leads back one step and the
    // window stays.
    if (m_page == Blocked) {
        if (m_codeField) {
            m_codeField->removeFromParent();
            mydata->text_input_active = false; // it may go while it is typed in
        }
        showPage(Options);
    } else {
        close();
    }
    playSound(SE_CANCEL);
}

// The picture shows the town without this window.
void gameOption::button_shot_Action(engine::Widget*)
{
    // The window goes first, and the dialog is hung on the game scene: as a child of this window
    // it would leave the screen together with it.
    close();
    gameDialog::create(DIALOG_SCREENSHOT, localText("ls00261", "スクリーンショット"),
                       localText("ls00262", "スクリーンショットを撮影しますか？"))
        ->showOn(gameScene::sharedGameScene(), Z_WINDOW);
    playSound(SE_DECIDE);
}
