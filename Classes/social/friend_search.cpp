// The friend window's ways to new friends: the search and the invitations.
#include "engine/settings.h"
#include "engine/utf8.h"
#include "net/connection.h"
#include "phone/bridges.h"
#include "phone/game_sound.h"
#include "records/localized_string.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "social/friend_search_detail.h"
#include "social/friend_window.h"
#include "social/text_input.h"
#include "widgets/pictures.h"

namespace {

// Counted in bytes, not characters: a Japanese character usually takes three bytes in UTF-8, so
// about 340 of them fit.
constexpr std::size_t kLongestInvitation = 1023; // bytes

// Ends at a whole character.
std::string shortened(std::string text)
{
    // If text[end] is a continuation byte, cutting there would split a character, so end moves
    // back to the byte that starts it. With 1100 bytes and a three-byte character at 1021 to 1023,
    // end goes from 1023 to 1021 and the whole character is dropped. A text of up to 1023 bytes
    // gives end == size, skips the loop and stays as it is.
    std::size_t end = std::min(text.size(), kLongestInvitation);
    while (end < text.size() && end > 0 && engine::isContinuation(text[end])) {
        --end;
    }
    text.resize(end);
    return text;
}

std::string invitation()
{
    // The cut comes after the player's code is filled in, so the limit holds for the finished text
    // and not for the pattern.
    return shortened(formatText(
        localText("ls03065", "私と一緒にBrickhavenを遊びませんか？\n友達と協力しながら街を発展させていく、"
                             "とっても楽しいゲームです！\n私の招待コードは %s なので、街に遊びに来てね！\n"
                             "招待コードを入力すると、プレゼントがもらえるよ！"),
        ownTown().disp_user_id));
}

} // namespace

// Each entry ties a button and a label of the search panel to the member that keeps the typed
// text. The same localized text serves as placeholder in the label and as prompt in the dialog.
const gameFriend::Input gameFriend::kInputs[] = {
    {"Button_input_id", "Text_id", "ls00009", "検索したい招待コードを入力してください", &gameFriend::m_id},
    {"Button_input_nickname", "Text_nickname", "ls00010", "検索したいニックネームを入力してください",
     &gameFriend::m_nickname}};

// --- what is looked for ----------------------------------------------------------------------------

void gameFriend::setSearchPanel()
{
    panelText(Search, "Text_title", localText("ls00008", "フレンドを検索してみよう！"));
    for (const Input& input : kInputs) {
        showInput(input);
        // Capturing input by reference is fine here because it is an element of the static table,
        // which outlives every window.
        panelButton(Search, input.button, [this, &input] { enterText(input); });
    }
    for (const char* name : {"Text_free", "Button_input_free"}) {
        showIn(Search, name, false);
    }
    panelButton(Search, "search_id", [this] { search(ById); });
    panelButton(Search, "search_nickname", [this] { search(ByName); });
    panelButton(Search, "search_free", [this] { search(Anybody); });
    panelButton(Search, "search_detail", [this] { chooseConditions(); });
    setEmptyText(Found, localText("ls10211", "該当する市長はいませんでした。"));
    // Repeats the last kind of search with the values the members hold now, so an id changed since
    // then is the one looked for.
    panelButton(Found, "Button_resarch", [this] { search(m_lastSearch); });
}

void gameFriend::showInput(const Input& input)
{
    // The member pointer picks m_id or m_nickname of this window. While it is empty, the label
    // shows the prompt instead.
    const std::string& typed = this->*input.text;
    panelText(Search, input.label, typed.empty() ? localText(input.key, input.japanese) : typed);
}

void gameFriend::enterText(const Input& input)
{
    open(socialInputDialog::create(localText(input.key, input.japanese), this->*input.text, INPUT_NAME),
         [this, &input](const std::string& text) {
             // Stored before showInput, which reads the label's text back from the member.
             this->*input.text = text;
             showInput(input);
         });
}

// The conditions stay for the next time, whether he searches now or not.
void gameFriend::chooseConditions()
{
    open(friendSearchDetail::create(m_level, m_language),
         [this](const std::string& level, const std::string& language, bool ok) {
             m_level = level;
             m_language = language;
             if (ok) {
                 // search takes no conditions as arguments but reads m_level and m_language, so
                 // both have to be set by now.
                 search(ByConditions);
             }
         });
}

void gameFriend::search(SearchKind kind)
{
    // Tells the two condition searches apart: with -1 the level goes as the text in m_level, such
    // as "near", while Anybody sends level 0, any language and an empty level text.
    constexpr int kLevelAsText = -1;
    constexpr const char* kAnyLanguage = "*";
    // Kept before the request is made, so that the result panel's button can repeat this search.
    m_lastSearch = kind;
    connection& line = request(REPLY_FRIEND_WINDOW);
    switch (kind) {
    case ById:
        line.friend_search_id(m_id);
        break;
    case ByName:
        line.friend_search_name(m_nickname);
        break;
    case Anybody:
        line.friend_search_condition(0, kAnyLanguage, "");
        break;
    case ByConditions:
        line.friend_search_condition(kLevelAsText, m_language, m_level);
        break;
    }
}

// --- invitations -----------------------------------------------------------------------------------

// These three only hand a text to the phone, also while a list is on its way.
void gameFriend::setInvitePanel()
{
    // Wires the button directly and skips one that the layout lacks, since partOf then gives null.
    // The member pointer lets the three buttons share one handler that acts first and plays the
    // sound afterwards.
    const auto invite = [this](const char* name, void (gameFriend::*tapped)()) {
        if (auto* button = partOf<engine::Button>(Invite, name)) {
            wire(*button, [this, tapped](engine::Widget*) {
                (this->*tapped)();
                playSound(SE_POP);
            });
        }
    };
    invite("Button_mail", &gameFriend::button_mail);
    invite("Button_twitter", &gameFriend::button_twitter);
    invite("Button_line", &gameFriend::button_line);
    panelButton(Invite, "Button_html", [this] { button_html(); });
    // The button is hidden while judge_flg is 1; the other three do not depend on it.
    showIn(Invite, "Button_html", mynetdata->judge_flg != 1);
}

void gameFriend::button_mail()
{
    SocialUtility::openMailer(localText("ls03064", "一緒にBrickhavenで遊ぼう！").c_str(),
                              invitation().c_str());
}

void gameFriend::button_twitter()
{
    TwitterBridge::openTweetDialog(invitation().c_str());
}

void gameFriend::button_line()
{
    // The code is put between two localized texts instead of into a %s, so a translation has to
    // keep the first as the part before the code and the second as the part after it.
    const std::string text =
        localText("ls03067", "私と一緒にBrickhavenを遊びませんか？\n友達と協力しながら街を発展させていく、"
                             "とっても楽しいゲームです！\n私の招待コードは ") +
        ownTown().disp_user_id +
        localText("ls03068", " なので、街に遊びに来てね！\n招待コードを入力すると、プレゼントがもらえるよ！");
    // openLine is tried first. The message appears only if that fails and no child with the popup
    // tag is there yet, so repeated taps don't stack messages.
    if (!SocialUtility::openLine(text.c_str()) && !child(kTraits.popupTag)) {
        tell({localText("ls00068", "エラー"), localText("ls00193", "LINEがインストールされていません。")});
    }
}

void gameFriend::button_html()
{
    const engine::Settings& stored = engine::settings();
    const std::string address = mynetdata->server_url + searchWebSite("WV_INVITE_URL") +
                                "?sid=" + stored.getString("session_id") +
                                "&skey=" + stored.getString("session_key") + "&lang=" + languageCode() +
                                "&userid=" + ownTown().disp_user_id;
    BrowserNativeBridge::openURL(address.c_str());
}
