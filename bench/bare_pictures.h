#pragma once

#include "engine/node.h"

#include <SDL.h>

#include <vector>

// The pictures in sight, drawn with the fewest calls that keep their order: what no way of drawing can avoid.
class BarePictures
{
public:
    explicit BarePictures(const engine::Node& field);
    std::size_t count() const { return m_pictures.size(); }
    void draw(SDL_Renderer* renderer, const engine::Transform& field); // and shows them

private:
    struct Picture
    {
        SDL_Texture* texture;
        engine::Rect box;  // in the field
        engine::Rect part; // of the texture, 0 to 1
        SDL_Color color;
    };
    std::vector<Picture> m_pictures;
    std::vector<SDL_Vertex> m_vertices;
    std::vector<int> m_indices;
};

// Software drawing goes on behind the call that asked for it; reading a pixel waits for it.
void finishDrawing(SDL_Renderer* renderer);
