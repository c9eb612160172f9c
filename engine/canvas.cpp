/*
 * Turns pictures, plain colours and nine-sliced panels into quads and sends them to SDL in
 * batches. Canvas works out corners, texture coordinates and blending; Batch gathers the quads
 * into runs that share texture, blending and clip, and flush() sends the runs in order. Opaque
 * quads at the start of a frame are held back, so that hidden ones can be dropped. begin() must
 * open each frame, as it resets these lists. Target rectangles have y pointing up, texture pixels
 * and the screen have it pointing down.
 */
#include "engine/canvas.h"

#include "engine/batch.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr float kWorthCutting = 1500; // screen pixels that pay for more corners

// Pictures and colours carry their alpha multiplied in, so that smooth edges have no dark rims. What has
// colour but no alpha is added to what lies behind it.
SDL_BlendMode blendOver()
{
    // Gives source + behind * (1 - source alpha), for colour and alpha alike; at alpha 0 what lies
    // behind stays whole.
    static const SDL_BlendMode mode = SDL_ComposeCustomBlendMode(
        SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ONE,
        SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
    return mode;
}

SDL_Color strength(Color color, float opacity, bool additive = false)
{
    // The colour's own alpha is ignored here; fill() puts it into the opacity. At half opacity 200
    // becomes 100, and alpha 128.
    const float alpha = std::clamp(opacity, 0.0f, 1.0f);
    const auto part = [alpha](uint8_t value) { return Uint8(float(value) * alpha + 0.5f); };
    return {part(color.r), part(color.g), part(color.b), additive ? Uint8(0) : part(255)};
}

Color product(Color a, Color b)
{
    return {uint8_t(a.r * b.r / 255), uint8_t(a.g * b.g / 255), uint8_t(a.b * b.b / 255), a.a};
}

void place(SDL_Vertex* v, const Transform& t, const Rect& r, SDL_Color color)
{
    // Transforms one corner in full and reaches the others by adding the turned edges, in the
    // order that quad() promises.
    const float x = t.a * r.x + t.c * r.y + t.tx, y = t.b * r.x + t.d * r.y + t.ty;
    const float rightX = t.a * r.width, rightY = t.b * r.width, upX = t.c * r.height, upY = t.d * r.height;
    v[0] = {{x, y}, color, {}};
    v[1] = {{x + rightX, y + rightY}, color, {}};
    v[2] = {{x + rightX + upX, y + rightY + upY}, color, {}};
    v[3] = {{x + upX, y + upY}, color, {}};
}

void cut(SDL_Vertex* v, float left, float top, float right, float bottom)
{
    // Matches the corners of place() for a target with y up: the first is the lower left and shows
    // the picture's bottom.
    v[0].tex_coord = {left, bottom};
    v[1].tex_coord = {right, bottom};
    v[2].tex_coord = {right, top};
    v[3].tex_coord = {left, top};
}

} // namespace

// --- batch ----------------------------------------------------------------------------------------------

void Canvas::Batch::begin(SDL_Renderer* to, Rect screen)
{
    renderer = to;
    if (m_indices.empty()) {
        // Two triangles for a quad: the second quad gets 4, 5, 6, 4, 6, 7. The pattern never
        // changes, so it is built once, and 4 * 4096 corners fit into 16 bits.
        for (size_t quad = 0; quad < kMostQuads; ++quad) {
            for (int corner : {0, 1, 2, 0, 2, 3}) {
                m_indices.push_back(uint16_t(4 * quad + corner));
            }
        }
    }
    m_used = 0;
    m_runs.clear();
    m_bottom.clear();
    m_atBottom = true;
    count = 0;
    clip = m_gpuClip = screen;
    if (renderer) {
        SDL_RenderSetClipRect(renderer, nullptr);
        SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
        SDL_RenderClear(renderer);
    }
}

// Empty when it isn't upright.
Rect Canvas::Batch::Bottom::box() const
{
    const SDL_FPoint low = corners[0].position, high = corners[2].position;
    // A quarter turn also counts as not upright here, so such a picture is never taken to cover
    // anything.
    const bool upright = low.x == corners[3].position.x && low.y == corners[1].position.y;
    return upright ? Rect{std::min(low.x, high.x), std::min(low.y, high.y), std::abs(high.x - low.x),
                          std::abs(high.y - low.y)}
                   : Rect{};
}

// Whether the pictures from `below` on cover the area.
bool Canvas::Batch::isHidden(const Rect& area, size_t below) const
{
    constexpr float kSeam = 0.01f; // rounding between neighbours
    // An empty area counts as covered, so a picture wholly outside the clip is dropped as well.
    if (area.width < kSeam || area.height < kSeam) {
        return true;
    }
    if (below == m_bottom.size()) {
        return false;
    }
    const Rect over = common(area, m_bottom[below].box());
    if (over.width <= 0 || over.height <= 0) {
        return isHidden(area, below + 1);
    }
    // What this picture leaves open is cut into four strips, which later pictures must cover. If
    // it hides the left 60 of 100 pixels, only the right 40 matter; the other strips are empty and
    // count as covered.
    const Rect around[] = {{area.x, area.y, over.x - area.x, area.height},
                           {over.right(), area.y, area.right() - over.right(), area.height},
                           {over.x, area.y, over.width, over.y - area.y},
                           {over.x, over.top(), over.width, area.top() - over.top()}};
    return std::all_of(std::begin(around), std::end(around),
                       [&](const Rect& part) { return isHidden(part, below + 1); });
}

void Canvas::Batch::drawBottom()
{
    // Must come first: quad() would otherwise put the quads back into the list being walked.
    m_atBottom = false;
    for (size_t i = 0; i < m_bottom.size(); ++i) {
        const Rect box = m_bottom[i].box();
        // Only later pictures lie on top, hence i + 1. One without a box can't be judged and is
        // drawn.
        if (box.width <= 0 || !isHidden(common(box, clip), i + 1)) {
            std::copy_n(m_bottom[i].corners, 4, quad(m_bottom[i].texture, false));
        }
    }
}

void Canvas::Batch::flush()
{
    if (m_atBottom) {
        drawBottom();
    }
    count += int(m_runs.size());
    for (const Run& run : m_runs) {
        if (renderer) {
            send(run);
        }
    }
    m_runs.clear();
    m_used = 0;
}

void Canvas::Batch::send(const Run& run)
{
    if (run.clip != m_gpuClip) {
        m_gpuClip = run.clip;
        // Both edges are rounded, not the width, so that neighbouring clips meet: 10.4 to 20.6
        // becomes 10 to 21, 11 pixels wide.
        const int x = int(std::lround(run.clip.x)), y = int(std::lround(run.clip.y));
        const SDL_Rect pixels{x, y, int(std::lround(run.clip.right())) - x,
                              int(std::lround(run.clip.top())) - y};
        SDL_RenderSetClipRect(renderer, &pixels);
    }
    const SDL_BlendMode mode = run.blend ? blendOver() : SDL_BLENDMODE_NONE;
    if (run.texture) {
        SDL_SetTextureBlendMode(run.texture, mode);
    } else {
        SDL_SetRenderDrawBlendMode(renderer, mode);
    }
    // The indices count from the run's first corner, so 16 bits suffice however many quads the
    // frame holds.
    const SDL_Vertex& v = m_vertices[4 * run.first];
    SDL_RenderGeometryRaw(renderer, run.texture, &v.position.x, sizeof v, &v.color, sizeof v, &v.tex_coord.x,
                          sizeof v, int(4 * run.quads), m_indices.data(), int(6 * run.quads),
                          sizeof(uint16_t));
}

void Canvas::Batch::setClip(const Rect& box)
{
    // What still waits belongs to the old clip and must be judged and recorded with it.
    if (m_atBottom) {
        drawBottom();
    }
    clip = box;
    m_clipChanged = true;
}

// --- canvas ---------------------------------------------------------------------------------------------

Canvas::Canvas() : m_batch(std::make_unique<Batch>()) {}

Canvas::~Canvas() = default;

void Canvas::picture(const Texture& texture, const Rect& source, const Rect& target, bool flipX, bool flipY,
                     bool additive)
{
    const Size whole = texture.size();
    if (source.x < 0 || source.y < 0 || source.right() > whole.width || source.top() > whole.height) {
        tiles(texture, source, target, flipX, flipY, additive);
        return;
    }
    const Transform& t = transform;
    const auto isHalf = [](float x, float y, float drawn, float pixels) {
        // Compares squares to avoid a root: true when the size on screen is at most half the
        // source's. 200 pixels drawn 100 wide at scale 1 just pass, as 40000 <= 40000.
        return 4 * (x * x + y * y) * drawn * drawn <= pixels * pixels;
    };
    const Spot& spot = texture.spot(isHalf(t.a, t.b, target.width, source.width) &&
                                    isHalf(t.c, t.d, target.height, source.height));
    if (!spot.texture) {
        return;
    }
    // The outline belongs to the whole picture, so a cut-out never goes this way. With spared at
    // 0.1, a target of 200 by 100 at scale 1 saves 2000 screen pixels and is outlined; 100 by 100
    // saves 1000 and stays one quad.
    if (source.width == whole.width && source.height == whole.height &&
        texture.outline().spared * target.width * target.height * std::abs(t.a * t.d - t.b * t.c) >
            kWorthCutting) {
        outlined(texture, spot, target, flipX, flipY, additive);
        return;
    }
    // The clear edges are left out.
    const Rect part = common(source, texture.outline().box);
    if (part.width <= 0 || part.height <= 0) {
        return;
    }
    const float wide = target.width / source.width, high = target.height / source.height;
    // Moves the trimmed part to where it lies in the full target. With a source from 0 to 100 and
    // a part from 10 to 70, at scale 1, the box starts 30 above the target's lower edge, or 10
    // when flipped.
    const Rect box{target.x + wide * (flipX ? source.right() - part.right() : part.x - source.x),
                   target.y + high * (flipY ? part.y - source.y : source.top() - part.top()),
                   wide * part.width, high * part.height};
    float left = spot.left + part.x * spot.perX, right = left + part.width * spot.perX;
    float top = spot.top + part.y * spot.perY, bottom = top + part.height * spot.perY;
    if (flipX) {
        std::swap(left, right);
    }
    if (flipY) {
        std::swap(top, bottom);
    }
    const SDL_Color strong = strength(color, opacity, additive);
    // Only a quad that fully hides what lies behind may go without blending, since Batch drops
    // what such quads cover. Additive ones have alpha 0 and so always blend.
    const bool blend = spot.shared || !texture.opaque() || strong.a < 255;
    SDL_Vertex* v = m_batch->quad(spot.texture, blend);
    place(v, t, box, strong);
    cut(v, left, top, right, bottom);
}

// Without the clear corners, in up to three quads from top to bottom.
void Canvas::outlined(const Texture& texture, const Spot& spot, const Rect& target, bool flipX, bool flipY,
                      bool additive)
{
    const auto& [box, corners, spared] = texture.outline();
    // Rows run from the picture's top to its bottom. Each corner is cut by its full value across
    // and half of it down: with the box at 0, 0 a first corner of 20 gives an edge from (20, 0) to
    // (0, 10).
    const Vec2 pixels[4][2] = {
        {{box.x + corners[0], box.y}, {box.right() - corners[1], box.y}},
        {{box.x, box.y + corners[0] / 2}, {box.right(), box.y + corners[1] / 2}},
        {{box.x, box.top() - corners[2] / 2}, {box.right(), box.top() - corners[3] / 2}},
        {{box.x + corners[2], box.top()}, {box.right() - corners[3], box.top()}}};
    const SDL_Color strong = strength(color, opacity, additive);
    const Size whole = texture.size();
    SDL_Vertex rows[4][2];
    for (int row = 0; row < 4; ++row) {
        for (int side = 0; side < 2; ++side) {
            const auto [x, y] = pixels[row][side];
            const float across = x / whole.width, up = 1 - y / whole.height;
            const Vec2 at = transform.apply({target.x + target.width * (flipX ? 1 - across : across),
                                             target.y + target.height * (flipY ? 1 - up : up)});
            rows[row][side] = {{at.x, at.y}, strong, {spot.left + x * spot.perX, spot.top + y * spot.perY}};
        }
    }
    for (int row = 0; row < 3; ++row) {
        // Two rows fall together where neither corner at that end is cut, and the strip is left
        // out. Neighbouring strips share their points, so no gap opens.
        if (pixels[row][0].y < pixels[row + 1][0].y || pixels[row][1].y < pixels[row + 1][1].y) {
            SDL_Vertex* v = m_batch->quad(spot.texture);
            v[0] = rows[row + 1][0];
            v[1] = rows[row + 1][1];
            v[2] = rows[row][1];
            v[3] = rows[row][0];
        }
    }
}

// For a source that is larger than its picture. The GPU interface knows no repeating textures: one quad for
// each repetition in sight; a picture that doesn't repeat appears once.
void Canvas::tiles(const Texture& texture, const Rect& source, const Rect& target, bool flipX, bool flipY,
                   bool additive)
{
    if (source.width <= 0 || source.height <= 0) {
        return;
    }
    const Size whole = texture.size();
    const float scaleX = target.width / source.width, scaleY = target.height / source.height;
    // From the texture's plane, where y points down, to the target.
    const Transform toTarget{flipX ? -scaleX : scaleX,
                             0,
                             0,
                             flipY ? scaleY : -scaleY,
                             flipX ? target.right() + source.x * scaleX : target.x - source.x * scaleX,
                             flipY ? target.y - source.y * scaleY : target.top() + source.y * scaleY};
    // Takes the clip back into the texture's plane to learn which repetitions can be seen.
    const Rect seen = texture.repeats() ? (transform * toTarget).inverse().bounds(m_batch->clip)
                                        : Rect{0, 0, whole.width, whole.height};
    const float fromX = std::max(source.x, seen.x), toX = std::min(source.right(), seen.right());
    const float fromY = std::max(source.y, seen.y), toY = std::min(source.top(), seen.top());
    const SDL_Color strong = strength(color, opacity, additive);
    const Spot& spot = texture.spot(false);
    if (!spot.texture) {
        return;
    }
    const Transform toScreen = transform * toTarget;
    // Rounding down also suits a negative start: a source from -10 to 138 over a picture 64 wide
    // has columns -1 to 2, the first and last cut short.
    for (float row = std::floor(fromY / whole.height); row * whole.height < toY; ++row) {
        const float top = std::max(source.y, row * whole.height);
        const float bottom = std::min(source.top(), (row + 1) * whole.height);
        for (float column = std::floor(fromX / whole.width); column * whole.width < toX; ++column) {
            const float left = std::max(source.x, column * whole.width);
            const float right = std::min(source.right(), (column + 1) * whole.width);
            SDL_Vertex* v = m_batch->quad(spot.texture);
            place(v, toScreen, {left, top, right - left, bottom - top}, strong);
            // In this plane the first corner is the upper one.
            const auto x = [&](float pixel) {
                return spot.left + (pixel - column * whole.width) * spot.perX;
            };
            const auto y = [&](float pixel) { return spot.top + (pixel - row * whole.height) * spot.perY; };
            cut(v, x(left), y(bottom), x(right), y(top));
        }
    }
}

void Canvas::nineSlice(const Texture& texture, const Rect& source, const Rect& target, const Insets& insets)
{
    if (insets.left + insets.right + insets.top + insets.bottom <= 0) {
        picture(texture, source, target);
        return;
    }
    // A target smaller than its corners squeezes them.
    const float squeezeX = std::min(1.0f, target.width / std::max(1.0f, insets.left + insets.right));
    // Insets of 20 + 20 in a target 30 high shrink by 0.75 to 15 each; max() prevents a division
    // by zero.
    const float squeezeY = std::min(1.0f, target.height / std::max(1.0f, insets.top + insets.bottom));
    const float sourceX[] = {source.x, source.x + insets.left, source.right() - insets.right, source.right()};
    const float sourceY[] = {source.y, source.y + insets.top, source.top() - insets.bottom, source.top()};
    const float targetX[] = {target.x, target.x + insets.left * squeezeX,
                             target.right() - insets.right * squeezeX, target.right()};
    // Listed from the top down although y points up here, because the source rows run that way;
    // row 0 is then the top in both.
    const float targetY[] = {target.top(), target.top() - insets.top * squeezeY,
                             target.y + insets.bottom * squeezeY, target.y};
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const Rect from{sourceX[column], sourceY[row], sourceX[column + 1] - sourceX[column],
                            sourceY[row + 1] - sourceY[row]};
            const Rect to{targetX[column], targetY[row + 1], targetX[column + 1] - targetX[column],
                          targetY[row] - targetY[row + 1]};
            if (from.width > 0 && from.height > 0 && to.width > 0 && to.height > 0) {
                picture(texture, from, to);
            }
        }
    }
}

void Canvas::fill(const Rect& target, Color with)
{
    // The fill's alpha joins the opacity, so 128 at full opacity gives alpha 128; the canvas
    // colour only tints.
    const SDL_Color strong = strength(product(with, color), opacity * float(with.a) / 255);
    place(m_batch->quad(nullptr, strong.a < 255), transform, target, strong);
}

void Canvas::flush()
{
    m_batch->flush();
}

} // namespace engine
