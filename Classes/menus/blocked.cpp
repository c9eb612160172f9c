// The options' page of players that are blocked.
#include "menus/options.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/dialog_kinds.h"
#include "records/list_records.h"
#include "records/localized_string.h"
#include "records/reply_kinds.h"
#include "records/scene_data.h"
#include "scene/game_dialog.h"
#include "widgets/layout_helpers.h"

#include <algorithm>

namespace {

// The name under which the code field is added to its panel.
constexpr const char* kField = "editBox";
constexpr engine::Size kFieldSize{350, 40};
constexpr engine::Insets kFieldInsets{8, 8, 8, 8};
// Moves the field left from a third of the panel's width.
constexpr float kFieldShift = 20;
constexpr float kFieldFont = 18;
constexpr engine::Color kBrown{114, 90, 64, 255}, kGrey{192, 192, 192, 255};

// Sets the height of a row as a share of the visible list, so rows grow with the view.
constexpr int kRowsInView = 5;
constexpr float kRowGap = 5, kRowMargin = 10;
constexpr engine::Color kRowColor{200, 200, 200, 255}, kRed{255, 0, 0, 255};
constexpr int kRowOpacity = 100, kNameFont = 20, kReleaseFont = 18;
constexpr engine::Size kReleaseSize{100, 50};

std::string codeHint()
{
    return localText("ls00265", "対象の招待コードを入力してください。");
}

} // namespace

// The page is switched first, because setNGList draws only while Blocked is the current page.
void gameOption::button_ng_Action(engine::Widget*)
{
    showPage(Blocked);
    loadNGList();
    playSound(SE_DECIDE);
}

// Forgets the old list and that it was known, then asks anew. The rows on screen stay until
// setNGList runs, after the reply or an error.
void gameOption::loadNGList()
{
    m_blocked.clear();
    m_blockedKnown = false;
    m_connection->get_nglist();
    awaitReply();
}

// Only collects; nothing is drawn before setServerEnd reports the end of the list.
void gameOption::setNgListview(const StNgInfo& player)
{
    m_blocked.push_back(player);
}

// The end of a list marks it as known, even when it is empty, and draws it. A reload fetches
// everything again instead of changing m_blocked in place. Other kinds are ignored.
void gameOption::setServerEnd(ServerEnd kind)
{
    if (kind == SERVER_END_LIST) {
        m_blockedKnown = true;
        setNGList();
    } else if (kind == SERVER_END_RELOAD) {
        loadNGList();
    }
}

// Without its list the page is there all the same.
void gameOption::update(float seconds)
{
    // Read before the base class has its turn, so a change of the state in there can't hide the
    // error. Once the list is known, a later error leaves the page as it is.
    const bool refused = mynetdata->menu_state == CONNECT_ERROR;
    gameWindow::update(seconds);
    if (refused && !m_blockedKnown) {
        setNGList();
    }
}

// Sends the typed code unless it is empty or already in the list, which is checked here without
// asking the server. The new player isn't added to m_blocked; that is left to a reload. While a
// request waits, the tap is dropped without a sound.
void gameOption::button_registNG_Action(engine::Widget*)
{
    if (requestWaiting()) {
        return;
    }
    if (m_code.empty()) {
        setNGList();
    } else if (std::any_of(m_blocked.begin(), m_blocked.end(),
                           [this](const StNgInfo& player) { return player.disp_user_id == m_code; })) {
        gameDialog::create(DIALOG_NOTICE, localText("ls00263", "重複エラー"),
                           localText("ls00264", "既に登録されているユーザーです。"))
            ->showOn(this, Z_FRONT);
    } else {
        m_connection->nglist_set(m_code);
        awaitReply();
    }
    playSound(SE_DECIDE);
}

void gameOption::removeByNGList(engine::Widget* sender)
{
    // The tag is the row's index, given in setNGList. It is checked because loadNGList empties
    // m_blocked while the old buttons may still be on screen.
    const int row = sender->tag();
    if (requestWaiting() || row < 0 || row >= std::ssize(m_blocked)) {
        return;
    }
    m_connection->nglist_del(m_blocked[std::size_t(row)].disp_user_id);
    awaitReply();
}

// --- the page --------------------------------------------------------------------------------------

void gameOption::setCodeField()
{
    // The field is made only once. Later redraws keep it, and with it the text being typed, and
    // just renew the hint.
    if (m_codeField) {
        m_codeField->setPlaceholder(codeHint());
        return;
    }
    auto field = engine::make<engine::EditBox>(kFieldSize, "res/option/ng_bg.png", kFieldInsets);
    const engine::Size panel = m_codePanel->size();
    field->setPosition(panel.width / 3 - kFieldShift, panel.height * 0.5f);
    field->setFont("", kFieldFont);
    field->setTextColor(kBrown);
    field->setText(m_code);
    field->setPlaceholder(codeHint());
    field->setPlaceholderFont("", kFieldFont);
    field->setPlaceholderColor(kGrey);
    field->setKeyboard(engine::Keyboard::Url);
    // Typing holds off the return to the title after a long pause.
    field->onBegan = [](engine::EditBox& box) {
        box.setPlaceholder("");
        mydata->text_input_active = true;
    };
    // m_code follows every change, so registering needs no look at the field, and a field made
    // later starts with the same text.
    field->onChanged = [this](engine::EditBox& box) { m_code = box.text(); };
    // The hint was cleared when typing began and returns only if nothing was entered. The flag has
    // to be reset here, or typing would seem to go on.
    field->onEnded = [](engine::EditBox& box) {
        if (box.text().empty()) {
            box.setPlaceholder(codeHint());
        }
        mydata->text_input_active = false;
    };
    m_codeField = m_codePanel->add(field, 0, kField);
}

void gameOption::setNGList()
{
    // A reply can arrive after the player has turned to another page; nothing is drawn then.
    if (m_page != Blocked || !m_codePanel || !m_listPanel) {
        return;
    }
    setCodeField();
    // Both texts show only while there are no rows. m_blockedKnown decides whether the first says
    // that nobody is blocked or that the list couldn't be fetched.
    for (engine::Text* text :
         {setChildText(m_listPanel, "Text_NGlist",
                       m_blockedKnown ? localText("ls05229", "現在、NGユーザーは設定されていません。")
                                      : localText("ls03074", "取得に失敗しました。")),
          setChildText(m_listPanel, "Message_text_Emoji",
                       localText("ls01620", "※絵文字は使用しないでください。"))}) {
        if (text) {
            text->setVisible(m_blocked.empty());
        }
    }
    auto* list = m_listPanel->find<engine::ScrollView>("ScrollView_NGlist");
    if (!list) {
        return;
    }
    const engine::Size view = list->size();
    const engine::Size row{view.width - kRowMargin, view.height / kRowsInView};
    list->removeAllChildren();
    // Never shorter than the view, so that few rows still start at its top. In a view 300 high a
    // row takes 60 and its gap 5: 3 rows need 200 and keep 300, 6 rows need 395 and scroll.
    list->setInnerSize(
        {view.width, std::max(view.height, (row.height + kRowGap) * float(m_blocked.size()) + kRowGap)});
    // Heights count from the bottom, so the rows start at the top of the content and go down. The
    // panels are anchored at their upper edge to match.
    float y = list->innerSize().height - kRowGap;
    for (int i = 0; i < std::ssize(m_blocked); ++i, y -= row.height + kRowGap) {
        auto panel = engine::make<engine::Panel>();
        panel->setSize(row);
        panel->setFill(kRowColor, kRowOpacity);
        panel->setAnchor(0.5f, 1);
        panel->setPosition(view.width * 0.5f, y);

        auto* code = panel->add(createLabel(m_blocked[std::size_t(i)].disp_user_id, kNameFont));
        code->setTextColor(engine::kBlack);
        code->setArea({row.width * 0.5f, row.height});
        code->setAlign(engine::Align::Left, engine::VAlign::Center);
        code->setAnchor(0, 0.5f);
        code->setPosition(kRowMargin, row.height * 0.5f);

        auto release = engine::make<engine::Button>();
        release->setSize(kReleaseSize);
        release->setTitle(localText("ls00266", "解除"));
        release->setTitleSize(kReleaseFont);
        release->setTitleColor(kRed);
        release->setAnchor(0, 0.5f);
        release->setPosition(row.width * 0.8f, row.height * 0.5f);
        release->onClick([this](engine::Widget& sender) { removeByNGList(&sender); });
        // The index is the tag that removeByNGList reads back.
        panel->add(release, 0, i);
        list->add(panel, 1, i);
    }
    list->jumpToTop();
}
