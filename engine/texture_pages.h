#pragma once

#include <cstddef>
#include <vector>

struct SDL_Surface;
struct SDL_Texture;

namespace engine {

class Texture;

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

    explicit TexturePages(int firstHeight) : m_firstHeight(firstHeight) {}

    // Puts the picture's pixels on a page, or those of a smaller copy; no texture when they don't fit.
    Spot put(const Texture& picture, const SDL_Surface& pixels);
    void giveBack(const Spot& spot);
    std::vector<const Texture*> scattered() const; // those that keep a whole page for few pictures

private:
    struct Place
    {
        int x, width;
        const Texture* picture;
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
        int height;
        std::vector<Shelf> shelves; // from the top, without gaps
        int taken() const;          // pixels
    };
    struct Found
    {
        Page* page = nullptr;
        size_t shelf = 0;
    };

    Found find(int width, int height);
    bool addPage();

    std::vector<Page> m_pages;
    int m_width = 0, m_firstHeight; // of pages
    int m_viewNumber = 0;           // a renderer that goes takes its textures along
};

} // namespace engine
