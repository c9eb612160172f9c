#pragma once

#include "engine/canvas.h"

#include <SDL.h>

#include <vector>

namespace engine {

// Quads that wait for the GPU until the frame is complete, those with one texture together. A picture that
// comes to a page of which some was drawn in between would have the GPU finish that first.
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
        if (m_runs.empty() || with != m_runs.back().texture || blend != m_runs.back().blend ||
            m_runs.back().quads == kMostQuads || m_clipChanged) {
            m_runs.push_back({with, blend, clip, m_used, 0});
            m_clipChanged = false;
        }
        if (4 * m_used == m_vertices.size()) {
            m_vertices.resize(4 * (m_used + kMostQuads));
        }
        ++m_runs.back().quads;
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

    struct Run
    {
        SDL_Texture* texture;
        bool blend;
        Rect clip;
        size_t first, quads;
    };
    void send(const Run& run);

    static constexpr size_t kMostQuads = 4096, kMostAtBottom = 16;
    std::vector<Bottom> m_bottom;
    bool m_atBottom = true;
    std::vector<Run> m_runs;
    bool m_clipChanged = false;
    Rect m_gpuClip;
    size_t m_used = 0; // quads
    std::vector<SDL_Vertex> m_vertices;
    std::vector<uint16_t> m_indices;
};

} // namespace engine
