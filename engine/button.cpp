/*
 * Draws a push button and a check box from pictures stretched to the widget's size. The setters
 * store pictures and sizes, and the look is chosen anew in each draw from the bright, pressed and
 * ticked states. A button's title is a separate text node, made when first needed and placed and
 * drawn by the button itself.
 */
#include "engine/button.h"

#include "engine/canvas.h"

namespace engine {
namespace {

constexpr Color kGreyed{170, 170, 170, 255};

Ref<Texture> pictureOrNone(std::string_view file)
{
    return file.empty() ? nullptr : textures().load(file);
}

void drawPicture(Canvas& canvas, const Texture& picture, Size size, const Insets& insets)
{
    const Size whole = picture.size();
    canvas.nineSlice(picture, {0, 0, whole.width, whole.height}, {0, 0, size.width, size.height}, insets);
}

} // namespace

Button::Button()
{
    m_touchable = true;
    setDrawsInsideBox(true);
}

Button::Button(std::string_view normal, std::string_view pressed, std::string_view disabled) : Button()
{
    setPictures(normal, pressed, disabled);
}

void Button::setPictures(std::string_view normal, std::string_view pressed, std::string_view disabled)
{
    m_normal = pictureOrNone(normal);
    m_pressedPicture = pictureOrNone(pressed);
    m_disabled = pictureOrNone(disabled);
    if (m_normal && !m_sized) {
        // Goes past Button::setSize, which would mark the size as chosen and stop later pictures
        // from changing it.
        Widget::setSize(m_normal->size());
    }
}

void Button::setDisabledPicture(std::string_view file)
{
    m_disabled = pictureOrNone(file);
}

void Button::setSize(Size size)
{
    m_sized = true;
    Widget::setSize(size);
}

const std::string& Button::title() const
{
    // Static, because a reference to it is returned.
    static const std::string none;
    return m_title ? m_title->text() : none;
}

Text& Button::titleNode()
{
    if (!m_title) {
        m_title = make<Text>("", 14.0f, kGameFont);
        m_title->setAlign(Align::Center, VAlign::Center);
        setDrawsInsideBox(false); // a title may be wider
    }
    return *m_title;
}

void Button::setTitle(std::string_view title)
{
    titleNode().setText(title);
}

void Button::setTitleSize(float fontSize)
{
    titleNode().setFontSize(fontSize);
}

void Button::setTitleColor(Color color)
{
    titleNode().setTextColor(color);
}

void Button::setTitleFont(std::string_view font)
{
    titleNode().setFont(font);
}

void Button::draw(Canvas& canvas)
{
    const Texture* picture = m_normal.get();
    if (!m_bright) {
        if (m_disabled) {
            picture = m_disabled.get();
        } else {
            // Without a disabled picture the normal one is tinted instead.
            canvas.color = kGreyed;
        }
    } else if (m_pressed && m_pressedPicture) {
        picture = m_pressedPicture.get();
    }
    if (picture) {
        drawPicture(canvas, *picture, size(), m_insets);
    }
    if (m_title) {
        // Placed at each draw, so the title stays centred after the size changes.
        m_title->setPosition(size().width / 2, size().height / 2);
        m_title->drawWithin(canvas);
    }
}

// --- CheckBox -------------------------------------------------------------------------------------------

CheckBox::CheckBox()
{
    m_touchable = true;
    setDrawsInsideBox(true);
}

void CheckBox::setPictures(std::string_view box, std::string_view tick)
{
    m_box = pictureOrNone(box);
    m_tick = pictureOrNone(tick);
    // Later pictures don't change a size once there is one.
    if (m_box && size() == Size{}) {
        setSize(m_box->size());
    }
}

void CheckBox::clicked()
{
    // Flipped first, so the callback gets the new state. It is called through a copy, so it may
    // replace itself with onChange while it runs.
    m_ticked = !m_ticked;
    if (const auto callback = m_onChange) {
        callback(*this, m_ticked);
    }
    Widget::clicked();
}

void CheckBox::draw(Canvas& canvas)
{
    if (!m_bright) {
        // The tint stays on for both box and tick.
        canvas.color = kGreyed;
    }
    if (m_box) {
        drawPicture(canvas, *m_box, size(), {});
    }
    if (m_ticked && m_tick) {
        drawPicture(canvas, *m_tick, size(), {});
    }
}

} // namespace engine
