#pragma once

#include <cstddef>
#include <vector>

struct SDL_Surface;
struct SDL_Texture;

namespace engine {

// Where a picture lies on the GPU: its pixel (x, y) is at (left + x * perX, top + y * perY) of the texture,
// whose sides count as 1.
struct Spot
{
    SDL_Texture* texture = nullptr;
    float left = 0, top = 0, perX = 0, perY = 0;
    bool shared = false; // on a page
};

// Large textures that small pictures share, so that many of them go to the GPU at once. They are filled in
// shelves: rows of pictures of about one height.
class TexturePages
{
public:
    static constexpr int kLargestPicture = 512; // a side

    // Puts the pixels on a page; no texture when they don't fit. `width` and `height` are the picture's, of
    // which the pixels may be a smaller copy.
    Spot put(const SDL_Surface& pixels, float width, float height);
    void giveBack(const Spot& spot);

private:
    struct Place
    {
        int x, width;
    };
    struct Shelf
    {
        int y, height;
        std::vector<Place> taken; // from the left
        int gap(int width) const; // the first place with room, perhaps beyond the end
    };
    struct Page
    {
        SDL_Texture* texture;
        std::vector<Shelf> shelves; // from the top, without gaps
    };
    struct Found
    {
        Page* page = nullptr;
        size_t shelf = 0;
    };

    Found find(int width, int height);
    bool addPage();

    std::vector<Page> m_pages;
    int m_side = 0;
    int m_viewNumber = 0; // a renderer that goes takes its textures along
};

} // namespace engine
