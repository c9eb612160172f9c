#pragma once

#include "engine/widget.h"

#include <functional>
#include <string>
#include <string_view>

namespace engine {

class Text;

// What can be typed: digits with Numeric, letters of addresses with Email and Url.
enum class Keyboard { Email = 1, Numeric = 2, Url = 5, SingleLine = 6 };

class EditBox : public Widget
{
public:
    EditBox(Size size, std::string_view background, Insets insets = {});
    ~EditBox() override;
    const std::string& text() const { return m_text; }
    void setText(std::string_view text);
    void setFont(std::string_view font, float size);
    void setTextColor(Color color);
    const std::string& placeholder() const { return m_placeholder; }
    void setPlaceholder(std::string_view text);
    void setPlaceholderFont(std::string_view font, float size);
    void setPlaceholderColor(Color color);
    void setMaxLength(int characters);
    void setMasked(bool on);
    void setKeyboard(Keyboard kind) { m_keyboard = kind; }
    void setCapitalSentences(bool on) { m_capitals = on; } // never in addresses

    void open(); // as if tapped
    bool editing() const { return m_editing; }

    // In this order: began, changed at each change, ended, returned.
    std::function<void(EditBox&)> onBegan, onChanged, onEnded, onReturned;

    void setSize(Size size) override;

protected:
    void clicked() override;
    void draw(Canvas& canvas) override;
    void onExit() override;

private:
    friend void typeText(const std::string& text);
    friend void endTypingOutside(Vec2 stagePoint);
    void type(std::string_view text);
    void began();
    void close(bool callbacks);
    void refresh();
    std::string m_text, m_placeholder;
    Ref<Texture> m_background;
    Insets m_insets;
    Ref<Text> m_shown;
    Color m_textColor = kBlack, m_placeholderColor{128, 128, 128, 255};
    std::string m_font, m_placeholderFont;
    float m_fontSize = 20, m_placeholderSize = 20;
    int m_maxLength = 0;
    Keyboard m_keyboard = Keyboard::SingleLine;
    bool m_masked = false, m_capitals = false, m_editing = false, m_announced = false;
};

// What step 1 of a frame hands to the edit box that is open: typed text ("\b" deletes, "\n" ends the
// editing) and the place of a new touch, which ends it too when it lies elsewhere.
void typeText(const std::string& text);
void endTypingOutside(Vec2 stagePoint);

} // namespace engine
