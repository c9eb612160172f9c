/*
 * Lets the player choose the level and language conditions of a search. setChoice ties a button to
 * m_level or m_language and offers the choices by their localized labels, while the member keeps
 * the value meant for the search. OK and Cancel both hand over the current values through
 * close_scene and differ in the flag.
 */
#include "social/friend_search_detail.h"

#include "phone/game_sound.h"
#include "records/localized_string.h"
#include "social/text_input.h"

namespace {

constexpr int kChoiceZ = 1;

} // namespace

struct friendSearchDetail::Choice
{
    const char *label, *value;
};

friendSearchDetail::friendSearchDetail(const std::string& level, const std::string& language)
    : m_level(level), m_language(language)
{
    load("friend_search_detail.csd");
    setText("Title_text", "ls00410", "詳細設定");
    setText("Text_level", "ls00411", "人口");
    setText("Text_language", "ls00412", "言語設定");
    setChoice("Button_level", "Text_level_str", m_level, {{"ls00406", "near"}, {"ls00407", "*"}});
    setChoice("Button_language", "Text_lan_str", m_language,
              {{"ls00407", "*"}, {"ls00408", "jp"}, {"ls00409", "en"}});
    show("Button_dialog_close", false);
    setButton("Button_ok", [this](engine::Widget*) {
        close_scene(true);
        playSound(SE_DECIDE);
    });
    setCloseButton("Button_cancel", [this](engine::Widget*) {
        close_scene(false);
        playSound(SE_CANCEL);
    });
    fadeIn();
}

// An unknown value keeps the layout's text, and stays unless another one is chosen.
void friendSearchDetail::setChoice(const char* button, const char* shown, std::string& value,
                                   const std::vector<Choice>& choices)
{
    for (const Choice& choice : choices) {
        if (value == choice.value) {
            setText(shown, choice.label, "");
        }
    }
    // value is captured by reference and written long after this call returns, so it has to be a
    // member of the popup, never a local variable. The choices are copied, because the caller's
    // list is temporary.
    setButton(button, [this, shown, &value, choices](engine::Widget*) {
        std::vector<std::string> labels;
        for (const Choice& choice : choices) {
            labels.push_back(localText(choice.label, ""));
        }
        auto alert = socialAlert::create(labels);
        alert->pop_end = [this, shown, &value, choices](const std::string& chosen) {
            setText(shown, chosen);
            for (const Choice& choice : choices) {
                // The alert returns the label, not its position, so the labels of one list must
                // differ in every language. With two alike, the later value would win.
                if (localText(choice.label, "") == chosen) {
                    value = choice.value;
                }
            }
        };
        add(alert, kChoiceZ);
        playSound(SE_DECIDE);
    });
}
