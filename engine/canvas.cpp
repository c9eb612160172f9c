#include "engine/canvas.h"

#include "engine/batch.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

// Pictures and colours carry their alpha multiplied in, so that smooth edges have no dark rims.
SDL_BlendMode blendMode(bool additive)
{
    const auto compose = [](SDL_BlendFactor behind) {
        return SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, behind, SDL_BLENDOPERATION_ADD,
                                          SDL_BLENDFACTOR_ONE, behind, SDL_BLENDOPERATION_ADD);
    };
    static const SDL_BlendMode over = compose(SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA);
    static const SDL_BlendMode onTop = compose(SDL_BLENDFACTOR_ONE);
    return additive ? onTop : over;
}

SDL_Color strength(Color color, float opacity)
{
    const float alpha = std::clamp(opacity, 0.0f, 1.0f);
    const auto part = [alpha](uint8_t value) { return Uint8(float(value) * alpha + 0.5f); };
    return {part(color.r), part(color.g), part(color.b), part(255)};
}

Color product(Color a, Color b)
{
    return {uint8_t(a.r * b.r / 255), uint8_t(a.g * b.g / 255), uint8_t(a.b * b.b / 255), a.a};
}

void place(SDL_Vertex* v, const Transform& t, const Rect& r, SDL_Color color)
{
    const float x = t.a * r.x + t.c * r.y + t.tx, y = t.b * r.x + t.d * r.y + t.ty;
    const float rightX = t.a * r.width, rightY = t.b * r.width, upX = t.c * r.height, upY = t.d * r.height;
    v[0] = {{x, y}, color, {}};
    v[1] = {{x + rightX, y + rightY}, color, {}};
    v[2] = {{x + rightX + upX, y + rightY + upY}, color, {}};
    v[3] = {{x + upX, y + upY}, color, {}};
}

void cut(SDL_Vertex* v, float left, float top, float right, float bottom)
{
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
    if (m_vertices.empty()) {
        m_vertices.resize(4 * kMostQuads);
        for (size_t quad = 0; quad < kMostQuads; ++quad) {
            for (int corner : {0, 1, 2, 0, 2, 3}) {
                m_indices.push_back(uint16_t(4 * quad + corner));
            }
        }
    }
    m_used = 0;
    clip = screen;
    if (renderer) {
        SDL_RenderSetClipRect(renderer, nullptr);
        SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
        SDL_RenderClear(renderer);
    }
}

void Canvas::Batch::flush()
{
    if (m_used > 0 && renderer) {
        const SDL_BlendMode mode = blendMode(additive);
        if (texture) {
            SDL_SetTextureBlendMode(texture, mode);
        } else {
            SDL_SetRenderDrawBlendMode(renderer, mode);
        }
        const SDL_Vertex& v = m_vertices.front();
        SDL_RenderGeometryRaw(renderer, texture, &v.position.x, sizeof v, &v.color, sizeof v, &v.tex_coord.x,
                              sizeof v, int(4 * m_used), m_indices.data(), int(6 * m_used), sizeof(uint16_t));
    }
    m_used = 0;
}

void Canvas::Batch::setClip(const Rect& box)
{
    flush();
    clip = box;
    if (renderer) {
        const int x = int(std::lround(box.x)), y = int(std::lround(box.y));
        const SDL_Rect pixels{x, y, int(std::lround(box.right())) - x, int(std::lround(box.top())) - y};
        SDL_RenderSetClipRect(renderer, &pixels);
    }
}

// --- canvas ---------------------------------------------------------------------------------------------

Canvas::Canvas() : m_batch(std::make_unique<Batch>()) {}

Canvas::~Canvas() = default;

void Canvas::picture(const Texture& texture, const Rect& source, const Rect& target, bool flipX, bool flipY,
                     bool additive)
{
    const Size whole = texture.size();
    SDL_Texture* handle = texture.handle();
    if (!handle || whole.width <= 0 || whole.height <= 0) {
        return;
    }
    float left = source.x / whole.width, right = source.right() / whole.width;
    float top = source.y / whole.height, bottom = source.top() / whole.height;
    if (texture.repeats() && (left < 0 || top < 0 || right > 1 || bottom > 1)) {
        tiles(texture, source, target, flipX, flipY, additive);
        return;
    }
    if (flipX) {
        std::swap(left, right);
    }
    if (flipY) {
        std::swap(top, bottom);
    }
    SDL_Vertex* v = m_batch->quad(handle, additive);
    place(v, transform, target, strength(color, opacity));
    cut(v, left, top, right, bottom);
}

// The GPU interface knows no repeating textures: one quad for each repetition in sight.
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
    const Rect seen = (transform * toTarget).inverse().bounds(m_batch->clip);
    const float fromX = std::max(source.x, seen.x), toX = std::min(source.right(), seen.right());
    const float fromY = std::max(source.y, seen.y), toY = std::min(source.top(), seen.top());
    const SDL_Color strong = strength(color, opacity);
    const Transform toScreen = transform * toTarget;
    for (float row = std::floor(fromY / whole.height); row * whole.height < toY; ++row) {
        const float top = std::max(source.y, row * whole.height);
        const float bottom = std::min(source.top(), (row + 1) * whole.height);
        for (float column = std::floor(fromX / whole.width); column * whole.width < toX; ++column) {
            const float left = std::max(source.x, column * whole.width);
            const float right = std::min(source.right(), (column + 1) * whole.width);
            SDL_Vertex* v = m_batch->quad(texture.handle(), additive);
            place(v, toScreen, {left, top, right - left, bottom - top}, strong);
            // In this plane the first corner is the upper one.
            cut(v, left / whole.width - column, bottom / whole.height - row, right / whole.width - column,
                top / whole.height - row);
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
    const float squeezeY = std::min(1.0f, target.height / std::max(1.0f, insets.top + insets.bottom));
    const float sourceX[] = {source.x, source.x + insets.left, source.right() - insets.right, source.right()};
    const float sourceY[] = {source.y, source.y + insets.top, source.top() - insets.bottom, source.top()};
    const float targetX[] = {target.x, target.x + insets.left * squeezeX,
                             target.right() - insets.right * squeezeX, target.right()};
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
    place(m_batch->quad(nullptr, false), transform, target,
          strength(product(with, color), opacity * float(with.a) / 255));
}

void Canvas::flush()
{
    m_batch->flush();
}

} // namespace engine
