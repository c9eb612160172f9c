/*
 * Two popups that hand a string back through pop_end: one opens an edit box on a line of text, the
 * other stacks a button for each given choice. Return, the back key and an empty choice list do
 * not end a popup directly. They schedule update(), which unschedules itself and ends it from
 * there. Only a pressed choice button ends its popup inside the click.
 */
#include "social/text_input.h"

#include "engine/edit_box.h"
#include "phone/game_sound.h"
#include "records/limits.h"
#include "records/scene_data.h"

namespace {

constexpr engine::Size kFieldSize{500, 40};
constexpr engine::Vec2 kFieldPlace{400, 315};
constexpr float kFieldFont = 20;
constexpr engine::Color kBrown{114, 90, 64, 255};

struct Field
{
    int length;
    engine::Keyboard keyboard;
};
constexpr Field kFields[] = {{10, engine::Keyboard::Email},
                             {8, engine::Keyboard::SingleLine},
                             {4, engine::Keyboard::Numeric},
                             {kLongestMessage, engine::Keyboard::SingleLine}};

constexpr engine::Size kChoiceSize{360, 42};
constexpr engine::Insets kChoiceInsets{16, 14, 16, 14};
constexpr float kChoiceStep = 50, kChoiceFont = 20, kChoiceMargin = 20;
constexpr engine::Color kGreenInk{44, 122, 44, 255};

} // namespace

socialInputDialog::socialInputDialog(const std::string& title, const std::string& text, TextInputMode mode)
    : m_text(text)
{
    load("dialogInput.csd");
    setText("Text_title", title);
    setText("Message_text_Emoji", "ls01620", "※絵文字は使用しないでください。");

    // A mode outside the enum falls back to the comment entry, so the table is not read past its
    // ends. INPUT_NUMBER (2), for example, gives 4 characters and the numeric keyboard.
    const Field& kind = kFields[mode >= INPUT_CODE && mode < INPUT_COMMENT ? mode : INPUT_COMMENT];
    auto field = engine::make<engine::EditBox>(kFieldSize, "res/mainmenu/clear.png");
    field->setAnchor(0.5f, 0.5f);
    field->setPosition(kFieldPlace);
    field->setFont(engine::kGameFont, kFieldFont);
    field->setTextColor(kBrown);
    field->setCapitalSentences(true);
    field->setMaxLength(kind.length);
    field->setKeyboard(kind.keyboard);
    field->setText(text);
    field->onBegan = [](engine::EditBox&) { mydata->text_input_active = true; };
    field->onChanged = [this](engine::EditBox& box) { m_text = box.text(); };
    field->onEnded = [](engine::EditBox&) { mydata->text_input_active = false; };
    field->onReturned = [this](engine::EditBox&) { scheduleUpdate(); };
    m_root->add(field, 0, "EditBox_")->open();
    // Back does not discard: like return, it passes on the text as typed so far.
    listenBackKey([this] { scheduleUpdate(); });
}

void socialInputDialog::update(float)
{
    unscheduleUpdate();
    // Cleared here too, so the flag does not depend on onEnded coming first.
    mydata->text_input_active = false;
    end(m_text);
}

socialAlert::socialAlert(const std::vector<std::string>& choices)
{
    load("SocialAlert.csd");
    listenBackKey([this] {
        pop_end = nullptr; // nothing was chosen
        scheduleUpdate();
    });
    auto* back = part<engine::Node>("bg");
    // Here pop_end stays set, so the caller is told "", unlike after the back key. Ending waits
    // for update() because a caller can assign pop_end only once the constructor is through.
    if (choices.empty() || !back) {
        scheduleUpdate();
        return;
    }
    const float height = kChoiceStep * float(choices.size());
    back->setSize({kChoiceSize.width + 2 * kChoiceMargin, height + kChoiceMargin});
    // The column is centred on bg's y: 3 choices give a height of 150, so the buttons sit at y +
    // 50, y and y - 50.
    float y = back->y() + (height - kChoiceStep) / 2;
    for (const std::string& choice : choices) {
        auto button = engine::make<engine::Button>("Default/Button_Normal.png", "Default/Button_Press.png");
        button->setAnchor(0.5f, 0.5f);
        button->setNineSlice(kChoiceInsets);
        button->setSize(kChoiceSize);
        button->setPosition(back->x(), y);
        button->setTitle(choice);
        button->setTitleSize(kChoiceFont);
        button->setTitleColor(engine::kWhite);
        button->titleText()->setOutline(kGreenInk, 2);
        button->onClick([this, choice](engine::Widget&) {
            end(choice);
            playSound(SE_CANCEL);
        });
        m_root->add(button, 0, choice);
        y -= kChoiceStep;
    }
}

void socialAlert::update(float)
{
    unscheduleUpdate();
    end("");
}
