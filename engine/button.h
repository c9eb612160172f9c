#pragma once

#include "engine/text.h"

#include <functional>
#include <string>
#include <string_view>

namespace engine {

class Button : public Widget
{
public:
    Button(); // without pictures it takes taps in the size that was set
    explicit Button(std::string_view normal, std::string_view pressed = {}, std::string_view disabled = {});
    // An empty name takes the picture away. The size follows the normal picture unless one was set.
    void setPictures(std::string_view normal, std::string_view pressed = {}, std::string_view disabled = {});
    void setDisabledPicture(std::string_view file);
    void setNineSlice(Insets insets) { m_insets = insets; }
    void setSize(Size size) override;

    const std::string& title() const;
    void setTitle(std::string_view title);
    void setTitleSize(float fontSize);
    void setTitleColor(Color color);
    void setTitleFont(std::string_view font);
    Text* titleText() const { return m_title.get(); } // null until a title is set
    Texture* picture() const { return m_normal.get(); }
    Insets nineSlice() const { return m_insets; }

protected:
    void draw(Canvas& canvas) override;

private:
    Text& titleNode();
    Ref<Texture> m_normal, m_pressedPicture, m_disabled;
    Insets m_insets;
    bool m_sized = false;
    Ref<Text> m_title;
};

class CheckBox : public Widget
{
public:
    CheckBox();
    void setPictures(std::string_view box, std::string_view tick);
    bool ticked() const { return m_ticked; }
    void setTicked(bool on) { m_ticked = on; }
    void onChange(std::function<void(CheckBox&, bool ticked)> callback) { m_onChange = std::move(callback); }

protected:
    void clicked() override;
    void draw(Canvas& canvas) override;

private:
    Ref<Texture> m_box, m_tick;
    std::function<void(CheckBox&, bool)> m_onChange;
    bool m_ticked = false;
};

} // namespace engine
