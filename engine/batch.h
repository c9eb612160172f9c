#pragma once

#include "engine/canvas.h"

#include <SDL.h>

#include <vector>

namespace engine {

// Quads that wait for the GPU: those with one texture and one way of blending go there together.
struct Canvas::Batch
{
    void begin(SDL_Renderer* to, Rect screen);
    void flush();

    // Room for one quad, in the order left bottom, right bottom, right top, left top.
    SDL_Vertex* quad(SDL_Texture* with, bool add)
    {
        if (with != texture || add != additive || m_used == kMostQuads) {
            flush();
            texture = with;
            additive = add;
        }
        return &m_vertices[4 * m_used++];
    }

    // What is drawn from now on appears only inside; pixels, y down.
    void setClip(const Rect& box);

    SDL_Renderer* renderer = nullptr;
    SDL_Texture* texture = nullptr;
    bool additive = false;
    Rect clip;

private:
    static constexpr size_t kMostQuads = 4096;
    size_t m_used = 0;
    std::vector<SDL_Vertex> m_vertices;
    std::vector<uint16_t> m_indices;
};

} // namespace engine
