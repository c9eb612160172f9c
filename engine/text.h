#pragma once

#include "engine/widget.h"

#include <memory>
#include <string>
#include <string_view>

namespace engine {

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

} // namespace engine
