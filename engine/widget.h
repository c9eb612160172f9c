#pragma once

#include "engine/input.h"
#include "engine/node.h"
#include "engine/sprite.h"

#include <functional>
#include <string_view>

namespace engine {

// A node that can be touched. A widget is hit when the point lies in its box; its children are asked first.
class Widget : public Node
{
public:
    Widget();
    Widget* asWidget() override { return this; }

    // Four independent states.
    bool enabled() const { return m_enabled; }
    void setEnabled(bool on) { m_enabled = on; }
    bool touchable() const { return m_touchable; }
    void setTouchable(bool on) { m_touchable = on; }
    bool bright() const { return m_bright; }
    virtual void setBright(bool on) { m_bright = on; }
    // Keeps touches from whatever lies behind.
    bool swallowsTouches() const { return m_swallows; }
    void setSwallowsTouches(bool on) { m_swallows = on; }

    // Setting one again replaces it.
    void onTouch(std::function<void(Widget&, TouchPhase)> callback) { m_onTouch = std::move(callback); }
    void onClick(std::function<void(Widget&)> callback) { m_onClick = std::move(callback); }
    // As if tapped.
    void click();
    // True when the point of the screen lies in the widget's box, whatever transforms its parents have.
    bool hitBy(Vec2 stagePoint) const;

    Vec2 touchDownPoint() const { return m_touchDown; }
    Vec2 releasePoint() const { return m_release; }
    bool pressed() const { return m_pressed; }

protected:
    friend class TouchDispatcher;
    // Calls the callbacks. An end outside the box counts as cancelled.
    virtual void touched(TouchPhase phase, const Touch& touch);
    virtual void clicked();

    std::function<void(Widget&, TouchPhase)> m_onTouch;
    std::function<void(Widget&)> m_onClick;
    Vec2 m_touchDown, m_release;
    bool m_enabled = true, m_touchable = false, m_bright = true, m_swallows = true, m_pressed = false;
};

class ImageView : public Widget
{
public:
    ImageView();
    explicit ImageView(std::string_view file);
    bool setTexture(std::string_view file);
    void setTexture(const Ref<Texture>& texture);
    Texture* texture() const { return m_texture.get(); }
    void setNineSlice(Insets insets) { m_insets = insets; }
    Insets nineSlice() const { return m_insets; }
    // The picture's size unless one was set.
    void setSize(Size size) override;

protected:
    void draw(Canvas& canvas) override;

private:
    Ref<Texture> m_texture;
    Insets m_insets;
    bool m_sized = false;
};

class Panel : public Widget
{
public:
    Panel();
    bool setPicture(std::string_view file, Insets insets = {});
    void setFill(Color color, int opacity = 255); // the fill's own opacity
    Texture* picture() const { return m_texture.get(); }
    bool shows() const { return m_texture || m_filled; } // more than its children

protected:
    void draw(Canvas& canvas) override;

private:
    Ref<Texture> m_texture;
    Insets m_insets;
    Color m_fill;
    bool m_filled = false;
};

class LoadingBar : public Widget
{
public:
    LoadingBar() { setDrawsInsideBox(true); }
    bool setTexture(std::string_view file); // the size follows the picture unless one was set
    void setNineSlice(Insets insets) { m_insets = insets; }
    float percent() const { return m_percent; }
    void setPercent(float percent); // 0 to 100

protected:
    void draw(Canvas& canvas) override;

private:
    Ref<Texture> m_texture;
    Insets m_insets;
    float m_percent = 100;
};

} // namespace engine
