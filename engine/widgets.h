#pragma once

#include "engine/director.h"
#include "engine/input.h"
#include "engine/node.h"
#include "engine/platform.h"
#include "engine/sprite.h"

#include <functional>
#include <string>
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

// The widget that would get a touch which begins there now; null = none.
Widget* touchTarget(Vec2 stagePoint);

enum class Align { Left, Center, Right };
enum class VAlign { Top, Center, Bottom };

inline constexpr std::string_view kGameFont = "fonts/FOT-KurokaneStd-EB.ttf";

// A piece of text. Its size is right as soon as text, font or area is set.
class Text : public Widget
{
public:
    explicit Text(std::string_view text = {}, float fontSize = 20, std::string_view font = {});
    ~Text() override;

    const std::string& text() const { return m_text; }
    void setText(std::string_view text);
    const std::string& font() const { return m_font; } // empty = system font
    void setFont(std::string_view font);
    float fontSize() const { return m_fontSize; }
    void setFontSize(float size);
    Color textColor() const { return m_textColor; }
    void setTextColor(Color color);
    void setOutline(Color color, int width);
    void setAlign(Align align, VAlign valign = VAlign::Top);
    Align align() const { return m_align; }
    // Fixed area in which the text wraps; 0 = as large as the text. With a width and a height the letters get
    // smaller until all lines fit.
    void setArea(Size area);
    Size area() const { return m_area; }
    // True: the size follows the text. False: the text wraps in the box that it has.
    void setAdaptsToText(bool on);
    void setLineHeight(float height); // 0 = the font's own
    float lineHeight() const;
    int lineCount() const;
    Rect linesBox() const; // what the letters take of the text's box

    void setSize(Size size) override; // fixes the area

    // For a widget that carries a text which is no child of it: draws it at its place in the widget.
    void drawWithin(Canvas& canvas);

protected:
    void draw(Canvas& canvas) override;

private:
    void changed();
    void measure(float fontSize);
    bool fitsArea() const;
    void renderBlock(size_t index);
    struct Rendered; // lines and pictures of the text as it is now
    std::string m_text, m_font;
    float m_fontSize, m_lineHeight = 0;
    Color m_textColor{255, 255, 255, 255}, m_outlineColor;
    int m_outline = 0;
    Align m_align = Align::Left;
    VAlign m_valign = VAlign::Top;
    Size m_area;
    std::unique_ptr<Rendered> m_rendered;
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

enum class Direction { None, Vertical, Horizontal, Both };

enum class ScrollEvent { ToTop = 0, ToBottom = 1, ToLeft = 2, ToRight = 3, Scrolling = 4, BounceTop = 5 };

// A window onto a larger inner container, which holds all children added here (origin lower left).
// At the top the inner y is view height − inner height, at the bottom 0.
class ScrollView : public Panel
{
public:
    ScrollView();
    Direction direction() const { return m_direction; }
    void setDirection(Direction direction) { m_direction = direction; }
    Size innerSize() const;
    void setInnerSize(Size size); // never smaller than the view
    Vec2 innerPosition() const;
    void setInnerPosition(Vec2 position);
    Node& inner() const { return *m_inner; }
    bool dragging() const { return m_dragging; }
    void jumpToTop();
    void jumpToBottom();
    void jumpToLeft();
    void jumpToPercent(float percent); // 0 = top
    void setClipping(bool on) { m_clipping = on; }
    void setScrollBar(bool) {} // the game draws its own
    void onScroll(std::function<void(ScrollView&, ScrollEvent)> callback)
    {
        m_onScroll = std::move(callback);
    }

    void setSize(Size size) override;
    void update(float seconds) override; // glides and bounces after a drag

protected:
    friend class TouchDispatcher;
    Node& holder() override;
    bool clipsChildren() const override { return m_clipping; }
    void touched(TouchPhase phase, const Touch& touch) override;
    void clicked() override; // a drag is no click

private:
    struct Range
    {
        Vec2 low, high; // where the inner container may rest
    };
    Range range() const;
    bool moveInner(Vec2 by, bool beyondEdges);

    Ref<Node> m_inner;
    std::function<void(ScrollView&, ScrollEvent)> m_onScroll;
    Direction m_direction = Direction::Vertical;
    Vec2 m_speed, m_dragFrom, m_moved;
    int m_finger = -1;
    bool m_clipping = true, m_dragging = false;
};

// A vertical scroll view that places its items below each other; their own positions are ignored.
class ListView : public ScrollView
{
public:
    float itemMargin() const { return m_margin; }
    void setItemMargin(float margin);
    void append(const Ref<Node>& item);
    void removeItems();
    Node* item(int index) const;
    int itemCount() const;

private:
    void arrange();
    float m_margin = 0;
};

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

// Shows a page above everything drawn. Off the phone: its title and its text.
class WebView : public Widget
{
public:
    WebView();
    ~WebView() override;
    void load(const std::string& address); // may be empty
    void stop();
    const std::string& address() const { return m_address; }
    void setFitsPage(bool) {} // plain text always fits
    // A page lies above everything else, so it makes way while this says that something covers it.
    static inline std::function<bool(const WebView&)> isCovered;
    // Between frames, perhaps late; never after the view was removed.
    std::function<void(WebView&, const std::string&address)> onLoaded, onFailed;

    void setSize(Size size) override;
    void update(float) override;

protected:
    bool drawnLast() const override { return true; }

private:
    void show(const std::string& html);
    std::string m_address;
    Ref<ScrollView> m_window;
    Ref<Text> m_page;
    int m_loadNumber = 0; // tells the answer to the latest load from older ones
};

} // namespace engine
