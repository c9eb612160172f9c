/*
 * Draws a field's sprites directly with SDL, as a yardstick for the engine. The constructor picks
 * the visible direct children that touch the screen and stores their texture, box and texture
 * part; draw() turns these into vertices with the transform it is given and sends neighbours with
 * the same texture in one call. The choice is made once, so a later move of the camera brings in
 * no further pictures.
 */
#include "bare_pictures.h"

#include "engine/director.h"
#include "engine/sprite.h"
#include "engine/view.h"

#include <map>

using namespace engine;

namespace {

// A texture of its own for each picture, whatever the engine does with them.
SDL_Texture* ownTexture(const Texture& picture)
{
    static std::map<const Texture*, SDL_Texture*> all;
    // A new entry starts as null, which marks a texture still to be made. The map is static, so
    // the textures stay for the whole process.
    SDL_Texture*& texture = all[&picture];
    if (!texture) {
        picture.spot(false); // on its way to the GPU for the engine too
        SDL_Surface* pixels = picture.pixels();
        texture = SDL_CreateTextureFromSurface(view().renderer(), pixels);
        SDL_FreeSurface(pixels);
        SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
        // Adds the source as it is and keeps 1 - alpha of what lies below, which is the rule for
        // colours already multiplied by their alpha.
        SDL_SetTextureBlendMode(
            texture, SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA,
                                                SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ONE,
                                                SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD));
    }
    return texture;
}

} // namespace

BarePictures::BarePictures(const Node& field)
{
    const Size screen = director().visibleSize();
    // The screen is brought into the field's coordinates once, so each sprite's box can be
    // compared without being transformed.
    const Rect seen = field.toStage().inverse().bounds({0, 0, screen.width, screen.height});
    for (const Ref<Node>& child : field.children()) {
        const auto* sprite = dynamic_cast<const Sprite*>(child.get());
        if (!sprite || !sprite->visible() || sprite->opacity() == 0 || !sprite->texture() ||
            !sprite->box().touches(seen)) {
            continue;
        }
        const Size whole = sprite->texture()->size();
        const Rect part = sprite->rect();
        m_pictures.push_back({ownTexture(*sprite->texture()),
                              sprite->box(),
                              {part.x / whole.width, part.y / whole.height, part.width / whole.width,
                               part.height / whole.height},
                              {255, 255, 255, Uint8(sprite->opacity())}});
    }
    for (int i = 0; i < int(m_pictures.size()); ++i) {
        // Two triangles for each picture's four corners: picture 1 gets 4, 5, 6 and 4, 6, 7.
        for (int corner : {0, 1, 2, 0, 2, 3}) {
            m_indices.push_back(4 * i + corner);
        }
    }
    m_vertices.resize(4 * m_pictures.size());
}

void BarePictures::draw(SDL_Renderer* renderer, const Transform& field)
{
    const float height = director().visibleSize().height;
    SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
    SDL_RenderClear(renderer);
    size_t from = 0;
    // Goes one step past the last picture to send the final run; the test for the end comes first,
    // so no picture is read there.
    for (size_t i = 0; i <= m_pictures.size(); ++i) {
        if (i == m_pictures.size() || m_pictures[i].texture != m_pictures[from].texture) {
            // The vertices start at the run's first picture, so the indices can always start at 0.
            // A run of pictures 3 and 4 begins at vertex 12 and has 8 vertices and 12 indices.
            SDL_RenderGeometry(renderer, m_pictures[from].texture, &m_vertices[4 * from], int(4 * (i - from)),
                               m_indices.data(), int(6 * (i - from)));
            from = i;
        }
        if (i < m_pictures.size()) {
            const auto& [texture, box, part, color] = m_pictures[i];
            const float left = field.a * box.x + field.tx, right = left + field.a * box.width;
            // The field's y grows upwards and SDL's downwards, hence the subtraction from the
            // height. Only scale and shift of the transform are used, so a turned field would come
            // out wrong-placed.
            const float bottom = height - (field.d * box.y + field.ty), top = bottom - field.d * box.height;
            SDL_Vertex* v = &m_vertices[4 * i];
            // The lower corners take the larger texture y, because rows of a texture count
            // downwards.
            v[0] = {{left, bottom}, color, {part.x, part.top()}};
            v[1] = {{right, bottom}, color, {part.right(), part.top()}};
            v[2] = {{right, top}, color, {part.right(), part.y}};
            v[3] = {{left, top}, color, {part.x, part.y}};
        }
    }
    SDL_RenderPresent(renderer);
}

void finishDrawing(SDL_Renderer* renderer)
{
    const SDL_Rect corner{0, 0, 1, 1};
    uint32_t pixel = 0;
    SDL_RenderReadPixels(renderer, &corner, SDL_PIXELFORMAT_RGBA32, &pixel, 4);
}
