#pragma once

#include "engine/canvas.h"

#include <SDL.h>

#include <vector>

namespace engine {

// Quads that wait for the GPU: those with one texture go there together.
struct Canvas::Batch
{
    void begin(SDL_Renderer* to, Rect screen);
    void flush();

    // Room for one quad, in the order left bottom, right bottom, right top, left top. Without blending it
    // must be opaque.
    SDL_Vertex* quad(SDL_Texture* with, bool blend = true)
    {
        if (m_atBottom) {
            if (!blend && m_bottom.size() < kMostAtBottom) {
                return m_bottom.emplace_back(Bottom{with, {}}).corners;
            }
            drawBottom();
        }
        if (with != m_texture || blend != m_blend || m_used == kMostQuads) {
            send();
            m_texture = with;
            m_blend = blend;
        }
        return &m_vertices[4 * m_used++];
    }

    // What is drawn from now on appears only inside; pixels, y down.
    void setClip(const Rect& box);

    SDL_Renderer* renderer = nullptr;
    Rect clip;
    int count = 0; // batches since begin()

private:
    // A frame begins with opaque pictures and colours, such as a town's ground. They wait for each other, and
    // what lies wholly under later ones is never drawn.
    struct Bottom
    {
        SDL_Texture* texture;
        SDL_Vertex corners[4];
        Rect box() const;
    };
    void drawBottom();
    bool isHidden(const Rect& area, size_t below) const;
    void send();

    static constexpr size_t kMostQuads = 4096, kMostAtBottom = 16;
    std::vector<Bottom> m_bottom;
    bool m_atBottom = true;
    SDL_Texture* m_texture = nullptr;
    bool m_blend = true;
    size_t m_used = 0;
    std::vector<SDL_Vertex> m_vertices;
    std::vector<uint16_t> m_indices;
};

} // namespace engine
