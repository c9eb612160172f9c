/*
 * Lays out a text in lines, shrinks it to its area where need be, and shows it as textures.
 * Setters that alter the layout call changed(), which measures at once and throws the pictures
 * away; draw() makes them again block by block as they are needed. Measures are in design units,
 * pictures in screen pixels, and each block keeps the factor between them. Both halves share
 * Rendered, where an empty block list means that pictures are due.
 */
#include "engine/text.h"

#include "engine/canvas.h"
#include "engine/director.h"
#include "engine/fonts.h"
#include "engine/surface.h"
#include "engine/view.h"

#include <SDL.h>
#include <SDL_ttf.h>

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr int kLargestPicture = 2048; // every device takes textures of this size
constexpr float kBlockHeight = 512;   // long texts are drawn in blocks of lines
constexpr float kSharpest = 3;
constexpr float kLargestFont = 128;
constexpr float kSmallestFont = 9; // of a text that shrinks into its area

// Screen pixels a design unit, so that texts are sharp on large screens.
float sharpness()
{
    // 1440 pixels for 720 units give 2. Smaller screens stay at 1, and the upper limit bounds the
    // size of the pictures.
    return std::clamp(view().pixels().width / director().visibleSize().width, 1.0f, kSharpest);
}

// The text as it is shown: control characters are left out.
std::string printable(std::string_view text)
{
    std::string result;
    result.reserve(text.size());
    for (char c : text) {
        // Bytes of UTF-8 beyond ASCII are negative where char is signed; the cast keeps them from
        // being taken for control characters.
        if (c == '\t') {
            result += ' ';
        } else if (uint8_t(c) >= ' ' || c == '\n') {
            result += c;
        }
    }
    return result;
}

// With 40 units of room a line starts at 0, 20 or 40. Negative room lets a text that is too wide
// stick out to the right, on both sides or to the left.
float alignedAt(Align align, float room)
{
    return align == Align::Left ? 0 : align == Align::Center ? room / 2 : room;
}

// Alpha is left out because draw() applies it through the canvas; in the picture it would count
// twice.
SDL_Color opaque(Color color)
{
    return {color.r, color.g, color.b, 255};
}

void drawLine(SDL_Surface* target, TTF_Font* font, const std::string& text, SDL_Color color, int x, int y)
{
    const Surface line(font && !text.empty() ? TTF_RenderUTF8_Blended(font, text.c_str(), color) : nullptr);
    if (line) {
        SDL_SetSurfaceBlendMode(line.get(), SDL_BLENDMODE_BLEND);
        SDL_Rect place{x, y, 0, 0};
        SDL_BlitSurface(line.get(), nullptr, target, &place);
    }
}

} // namespace

struct Text::Rendered
{
    struct Tile
    {
        Ref<Texture> texture;
        float x = 0, y = 0; // pixels from the block's upper left
    };
    struct Block
    {
        size_t first = 0, end = 0; // lines
        std::vector<Tile> tiles;
        float sharpness = 1;
    };

    std::string shown;
    std::vector<TextLine> lines;
    std::vector<Block> blocks;
    float fontSize = 0;   // smaller than the one set where the area is too small
    float width = 0;      // of the longest line
    float fontHeight = 0; // of one line
    float lineHeight = 0; // from line to line

    // 3 lines that are 30 apart and 26 high take 86, as the last one adds no gap. Zero needs its
    // own case, because count - 1 would wrap round.
    float heightOf(size_t count) const { return count == 0 ? 0 : (count - 1) * lineHeight + fontHeight; }
};

Text::Text(std::string_view text, float fontSize, std::string_view font)
    : m_text(text), m_font(font), m_fontSize(fontSize), m_rendered(std::make_unique<Rendered>())
{
    m_swallows = false;
    changed();
}

Text::~Text() = default;

void Text::setText(std::string_view text)
{
    if (text != m_text) {
        m_text = text;
        changed();
    }
}

void Text::setFont(std::string_view font)
{
    if (font != m_font) {
        m_font = font;
        changed();
    }
}

void Text::setFontSize(float size)
{
    if (size != m_fontSize) {
        m_fontSize = size;
        changed();
    }
}

void Text::setTextColor(Color color)
{
    // Without an outline the letters are white in the picture and draw() tints them, so a new
    // colour needs no new picture.
    if (m_outline > 0 && color != m_textColor) {
        m_rendered->blocks.clear(); // the colours are in the picture
    }
    m_textColor = color;
}

void Text::setOutline(Color color, int width)
{
    if (color != m_outlineColor || width != m_outline) {
        m_outlineColor = color;
        m_outline = std::clamp(width, 0, 10);
        changed();
    }
}

void Text::setAlign(Align align, VAlign valign)
{
    // Horizontal alignment is part of the picture, line by line; the vertical one just moves the
    // whole box in linesBox().
    if (align != m_align) {
        m_rendered->blocks.clear();
    }
    m_align = align;
    m_valign = valign;
}

void Text::setArea(Size area)
{
    if (area != m_area) {
        m_area = area;
        changed();
    }
}

void Text::setAdaptsToText(bool on)
{
    setArea(on ? Size{} : size());
}

void Text::setSize(Size size)
{
    setArea(size);
}

void Text::setLineHeight(float height)
{
    if (height != m_lineHeight) {
        m_lineHeight = std::max(height, 0.0f);
        changed();
    }
}

float Text::lineHeight() const
{
    return m_rendered->lineHeight;
}

int Text::lineCount() const
{
    return int(m_rendered->lines.size());
}

// Measures the text at once; pictures are made when it is drawn.
void Text::changed()
{
    Rendered& r = *m_rendered;
    r.blocks.clear();
    r.shown = printable(m_text);
    measure(std::min(m_fontSize, kLargestFont));
    // Goes down one unit at a time and ends at 9 exactly, as in 10.5, 9.5, 9. A text set below 9
    // is left alone, and fitsArea() is true at once unless both sides of the area are fixed.
    while (!fitsArea() && r.fontSize > kSmallestFont) {
        measure(std::max(r.fontSize - 1, kSmallestFont));
    }
    const float border = 2.0f * m_outline;
    // Calls the base class directly, since setSize() here would take the result for a new area and
    // call changed() again. A side without a fixed length follows the text.
    Widget::setSize({m_area.width > 0 ? m_area.width : r.width + (r.shown.empty() ? 0 : border),
                     m_area.height > 0 ? m_area.height : r.heightOf(r.lines.size()) + border});
    setDrawsInsideBox(r.width + border <= size().width &&
                      r.heightOf(r.lines.size()) + border <= size().height);
}

Rect Text::linesBox() const
{
    const Rendered& r = *m_rendered;
    const float border = 2.0f * m_outline;
    const Size lines{r.width + border, r.heightOf(r.lines.size()) + border};
    // Negative for a text taller than its area: at the top alignment the first line then stays at
    // the upper edge and the rest hangs out below.
    const float above = size().height - lines.height;
    return {alignedAt(m_align, size().width - lines.width),
            m_valign == VAlign::Top      ? above
            : m_valign == VAlign::Center ? above / 2
                                         : 0,
            lines.width, lines.height};
}

void Text::measure(float fontSize)
{
    Rendered& r = *m_rendered;
    r.lines.clear();
    r.width = 0;
    // These values hold if the font does not open; the line list then stays empty and draw()
    // returns early.
    r.fontSize = r.fontHeight = r.lineHeight = fontSize;
    if (TTF_Font* font = openFont(m_font, fontSize)) {
        r.fontHeight = float(TTF_FontHeight(font));
        r.lineHeight = float(TTF_FontLineSkip(font));
        r.lines = breakLines(font, r.shown, m_area.width > 0 ? m_area.width - 2 * m_outline : 0);
    }
    if (m_lineHeight > 0) {
        r.lineHeight = std::max(m_lineHeight, fontSize); // lines never run into each other
    }
    for (const TextLine& line : r.lines) {
        r.width = std::max(r.width, line.width);
    }
}

// With whole words. A text without a fixed width and height has all the room it needs.
bool Text::fitsArea() const
{
    const Rendered& r = *m_rendered;
    return m_area.width <= 0 || m_area.height <= 0 ||
           (r.heightOf(r.lines.size()) + 2 * m_outline <= m_area.height &&
            std::ranges::none_of(r.lines, &TextLine::cutsWord));
}

void Text::draw(Canvas& canvas)
{
    Rendered& r = *m_rendered;
    if (r.shown.empty() || r.lines.empty()) {
        return;
    }
    if (r.blocks.empty()) {
        const size_t linesInBlock = std::max<size_t>(1, size_t(kBlockHeight / std::max(r.lineHeight, 1.0f)));
        for (size_t first = 0; first < r.lines.size(); first += linesInBlock) {
            r.blocks.push_back({first, std::min(first + linesInBlock, r.lines.size()), {}});
        }
    }

    const float border = float(m_outline);
    const Rect lines = linesBox();
    const float left = lines.x, top = lines.y + lines.height;
    const Rect screen{0, 0, director().visibleSize().width, director().visibleSize().height};

    const Color before = canvas.color;
    const float opacityBefore = canvas.opacity;
    canvas.opacity *= m_textColor.a / 255.0f;
    if (m_outline == 0) {
        canvas.color = {uint8_t(before.r * m_textColor.r / 255), uint8_t(before.g * m_textColor.g / 255),
                        uint8_t(before.b * m_textColor.b / 255), before.a};
    }
    for (Rendered::Block& block : r.blocks) {
        const float blockTop = top - block.first * r.lineHeight;
        const float blockHeight = r.heightOf(block.end - block.first) + 2 * border;
        const Rect box{left, blockTop - blockHeight, r.width + 2 * border, blockHeight};
        if (r.blocks.size() > 1 && !canvas.transform.bounds(box).touches(screen)) {
            block.tiles.clear(); // pages of terms would fill the memory
            continue;
        }
        if (block.tiles.empty()) {
            renderBlock(size_t(&block - r.blocks.data()));
        }
        // On whole pixels letters are sharp.
        Vec2 shift;
        if (canvas.transform.a == 1 && canvas.transform.d == 1) {
            // At sharpness 2 a corner at 10.3 units is pixel 20.6, which rounds to 21, so the
            // block moves by 0.2 units. Scaled texts skip this.
            const Vec2 corner = canvas.transform.apply({left, blockTop}) * block.sharpness;
            shift = Vec2{std::round(corner.x) - corner.x, std::round(corner.y) - corner.y} *
                    (1 / block.sharpness);
        }
        for (const Rendered::Tile& tile : block.tiles) {
            // Tiles count pixels down from the block's top while the canvas counts units up, so a
            // tile's lower edge lies (tile.y + height) × k below blockTop. At sharpness 2 a tile
            // 200 pixels high at y 0 spans the first 100 units.
            const Size pixels = tile.texture->size();
            const float k = 1 / block.sharpness;
            canvas.picture(*tile.texture, {0, 0, pixels.width, pixels.height},
                           {left + shift.x + tile.x * k, blockTop + shift.y - (tile.y + pixels.height) * k,
                            pixels.width * k, pixels.height * k});
        }
    }
    canvas.color = before;
    canvas.opacity = opacityBefore;
}

void Text::renderBlock(size_t index)
{
    const Rendered& r = *m_rendered;
    Rendered::Block& block = m_rendered->blocks[index];
    // Stored with the block so that draw() scales by the factor the picture was made with, even if
    // the view has changed since.
    const float scale = block.sharpness = sharpness();
    const int border = int(std::lround(m_outline * scale));
    TTF_Font* font = openFont(m_font, r.fontSize * scale);
    TTF_Font* outline = border > 0 ? openFont(m_font, r.fontSize * scale, border) : nullptr;
    const int width = int(std::ceil(r.width * scale)) + 2 * border + 2; // letters may lean out a little
    const int height = int(std::ceil(r.heightOf(block.end - block.first) * scale)) + 2 * border + 1;
    const Surface surface(SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32));
    if (!font || !surface) {
        // The tiles stay empty, so the next draw() that reaches this block tries again.
        return;
    }
    const SDL_Color inner = border > 0 ? opaque(m_textColor) : SDL_Color{255, 255, 255, 255};
    const SDL_Color around = border > 0 ? opaque(m_outlineColor) : inner;
    // The clear ground has the letters' colour: their soft edges then keep it.
    SDL_FillRect(surface.get(), nullptr, SDL_MapRGBA(surface->format, around.r, around.g, around.b, 0));
    // The outline goes first and the letters on top, shifted by the border because the outlined
    // glyphs reach that far out on each side. If the outline font does not open, the letters are
    // drawn alone.
    for (int pass = outline ? 0 : 1; pass < 2; ++pass) {
        for (size_t i = block.first; i < block.end; ++i) {
            const TextLine& line = r.lines[i];
            // The room is that within the longest line, not the area: the block is that wide, and
            // linesBox() places it.
            const int x = int(std::lround(alignedAt(m_align, r.width - line.width) * scale));
            const int y = int(std::lround((i - block.first) * r.lineHeight * scale));
            const std::string text = r.shown.substr(line.begin, line.end - line.begin);
            pass == 0 ? drawLine(surface.get(), outline, text, around, x, y)
                      : drawLine(surface.get(), font, text, inner, x + border, y + border);
        }
    }
    for (int y = 0; y < height; y += kLargestPicture) {
        for (int x = 0; x < width; x += kLargestPicture) {
            const SDL_Rect part{x, y, std::min(kLargestPicture, width - x),
                                std::min(kLargestPicture, height - y)};
            std::vector<uint8_t> tile(size_t(part.w) * part.h * 4);
            // Goes row by row, because a row of the surface may be longer than part.w * 4 bytes,
            // as it is with several tiles side by side; the tile's own rows are packed.
            for (int row = 0; row < part.h; ++row) {
                const auto* from =
                    static_cast<uint8_t*>(surface->pixels) + (y + row) * surface->pitch + x * 4;
                std::copy_n(from, part.w * 4, tile.data() + size_t(row) * part.w * 4);
            }
            if (auto texture = Texture::fromPixels(part.w, part.h, tile.data())) {
                block.tiles.push_back({texture, float(x), float(y)});
            }
        }
    }
}

// Works outside the stage's walk through the tree, so it sets transform, opacity and colour itself
// and puts the caller's values back. Opacity is multiplied with the caller's, while the text's
// colour replaces it.
void Text::drawWithin(Canvas& canvas)
{
    const Transform transform = canvas.transform;
    const float opacityBefore = canvas.opacity;
    const Color colorBefore = canvas.color;
    canvas.transform = transform * toParent();
    canvas.opacity *= opacity() / 255.0f;
    canvas.color = color();
    draw(canvas);
    canvas.transform = transform;
    canvas.opacity = opacityBefore;
    canvas.color = colorBefore;
}

} // namespace engine
