/*
 * Packs small pictures into large SDL textures and tells where each one lies, as fractions of the
 * texture. put() asks find() for the cheapest shelf, adds a page when there is none, cuts an empty
 * shelf to size and uploads the pixels; giveBack() works back from the Spot to page, shelf and
 * place. Between calls the shelves of a page cover its height without gaps, the places on a shelf
 * are sorted by x, and no two empty shelves are neighbours. All pages belong to the renderer
 * numbered m_viewNumber.
 */
#include "engine/texture_pages.h"

#include "engine/platform.h"
#include "engine/texture.h"
#include "engine/view.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace engine {
namespace {

constexpr int kWidth = 2048; // of a page, or less when the GPU can't
constexpr int kLaterHeight = 1024;
constexpr int kStep = 8;      // heights of shelves, so that a shelf suits many pictures
constexpr int kScattered = 4; // a page that is filled to less than this part
constexpr int kEdge = 1;      // pixels of its own around each picture: smooth scaling mixes neighbours

// The picture with its edge pixels once more around it.
std::vector<uint32_t> withEdges(const SDL_Surface& pixels)
{
    const int width = pixels.w + 2 * kEdge, height = pixels.h + 2 * kEdge;
    std::vector<uint32_t> result(size_t(width) * size_t(height));
    for (int y = 0; y < height; ++y) {
        // Clamping repeats the outer rows: of 10 rows, y = 0 and y = 1 both read row 0, y = 10 and
        // y = 11 both read row 9. The picture must have at least one row.
        const int row = std::clamp(y - kEdge, 0, pixels.h - 1);
        const auto* from = reinterpret_cast<const uint32_t*>(static_cast<const uint8_t*>(pixels.pixels) +
                                                             size_t(row) * size_t(pixels.pitch));
        uint32_t* to = result.data() + size_t(y) * size_t(width);
        to[0] = from[0];
        std::copy_n(from, pixels.w, to + kEdge);
        to[width - 1] = from[pixels.w - 1];
    }
    return result;
}

} // namespace

// Takes the first hole that is wide enough, which needs the places sorted by x. With 0 to 100 and
// 150 to 200 taken, a width of 50 gives 100 and a width of 60 gives 200; the caller checks that
// the end stays on the page.
int TexturePages::Shelf::gap(int width) const
{
    int x = 0;
    for (const Place& place : taken) {
        if (place.x - x >= width) {
            break;
        }
        x = place.x + place.width;
    }
    return x;
}

int TexturePages::Page::taken() const
{
    int pixels = 0;
    for (const Shelf& shelf : shelves) {
        for (const Place& place : shelf.taken) {
            pixels += place.width * shelf.height;
        }
    }
    return pixels;
}

std::vector<const Texture*> TexturePages::scattered() const
{
    std::vector<const Texture*> pictures;
    if (m_viewNumber != view().number()) {
        return pictures;
    }
    // The first page is left out, however little it holds.
    for (size_t i = 1; i < m_pages.size(); ++i) {
        if (m_pages[i].taken() < m_width * m_pages[i].height / kScattered) {
            for (const Shelf& shelf : m_pages[i].shelves) {
                for (const Place& place : shelf.taken) {
                    pictures.push_back(place.picture);
                }
            }
        }
    }
    return pictures;
}

// The shelf that fits best. An empty one is cut to size, unless there is one of about the right height.
TexturePages::Found TexturePages::find(int width, int height)
{
    Found best;
    int least = INT32_MAX;
    for (Page& page : m_pages) {
        for (size_t i = 0; i < page.shelves.size(); ++i) {
            const Shelf& shelf = page.shelves[i];
            if (shelf.height < height || shelf.gap(width) + width > m_width) {
                continue;
            }
            const int spare = shelf.height - height;
            // The costs fall into three ranges: a close fit costs its few spare rows, an empty
            // shelf 2048 plus its height, a loose fit 6144 or more. For a height of 30, a used
            // shelf of 40 costs 10, an empty one of 1024 costs 3072, and a used one of 64 costs
            // 6178.
            const int cost = shelf.taken.empty()                 ? kWidth + shelf.height
                             : spare <= kStep + shelf.height / 8 ? spare
                                                                 : 3 * kWidth + spare;
            if (cost < least) {
                least = cost;
                best = {&page, i};
            }
        }
    }
    return best;
}

bool TexturePages::addPage()
{
    SDL_Renderer* renderer = view().renderer();
    SDL_RendererInfo info{};
    SDL_GetRendererInfo(renderer, &info);
    m_width = info.max_texture_width > 0 ? std::min(kWidth, info.max_texture_width) : kWidth;
    const int height = std::min(m_pages.empty() ? m_firstHeight : kLaterHeight, m_width);
    SDL_Texture* texture =
        SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, m_width, height);
    if (!texture) {
        warn("page for pictures: %s", SDL_GetError());
        return false;
    }
    SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    m_pages.push_back({texture, height, {{0, height, {}}}});
    return true;
}

Spot TexturePages::put(const Texture& picture, const SDL_Surface& pixels)
{
    const int width = pixels.w + 2 * kEdge, height = pixels.h + 2 * kEdge;
    if (m_viewNumber != view().number()) {
        m_viewNumber = view().number();
        // The textures went with their renderer, so they are forgotten here and not destroyed.
        m_pages.clear();
    }
    Found found = find(width, height);
    // Searching again is needed because the new page may have moved the others in memory.
    if (!found.page && addPage()) {
        found = find(width, height);
    }
    if (!found.page) {
        return {};
    }
    std::vector<Shelf>& shelves = found.page->shelves;
    if (shelves[found.shelf].taken.empty()) {
        // Rounds up to a multiple of 8, so 35 becomes 40; what is left below becomes an empty
        // shelf of its own.
        const int cut = (height + kStep - 1) / kStep * kStep;
        if (Shelf& shelf = shelves[found.shelf]; shelf.height > cut) {
            const Shelf rest{shelf.y + cut, shelf.height - cut, {}};
            shelf.height = cut;
            shelves.insert(shelves.begin() + long(found.shelf) + 1, rest);
        }
    }
    // Looked up anew, since the insertion above may have moved the shelves.
    Shelf& shelf = shelves[found.shelf];
    const int x = shelf.gap(width);
    shelf.taken.insert(
        std::find_if(shelf.taken.begin(), shelf.taken.end(), [x](const Place& place) { return place.x > x; }),
        {x, width, &picture});

    const SDL_Rect part{x, shelf.y, width, height};
    SDL_UpdateTexture(found.page->texture, &part, withEdges(pixels).data(), 4 * width);
    const float pageWidth = float(m_width), pageHeight = float(found.page->height);
    return {found.page->texture,
            float(x + kEdge) / pageWidth,
            float(shelf.y + kEdge) / pageHeight,
            float(pixels.w) / picture.size().width / pageWidth,
            float(pixels.h) / picture.size().height / pageHeight,
            true};
}

void TexturePages::giveBack(const Spot& spot)
{
    const auto page = std::find_if(m_pages.begin(), m_pages.end(),
                                   [&](const Page& each) { return each.texture == spot.texture; });
    if (page == m_pages.end()) {
        return;
    }
    // Undoes the division in put(); rounding gives back the exact pixel despite the float.
    const int x = int(std::lround(spot.left * float(m_width))) - kEdge;
    const int y = int(std::lround(spot.top * float(page->height))) - kEdge;
    std::vector<Shelf>& shelves = page->shelves;
    auto shelf = std::find_if(shelves.begin(), shelves.end(), [y](const Shelf& each) { return each.y == y; });
    std::erase_if(shelf->taken, [x](const Place& place) { return place.x == x; });
    // Empty neighbours become one, ready for pictures of any height.
    const auto empty = [](const Shelf& each) { return each.taken.empty(); };
    if (!empty(*shelf)) {
        return;
    }
    // One neighbour on each side is enough, as empty shelves are joined whenever one arises. Empty
    // shelves at 0, 40 and 64, the last 960 high, become one of 64 + 960 - 0 = 1024.
    const auto first = shelf != shelves.begin() && empty(shelf[-1]) ? shelf - 1 : shelf;
    const auto last = shelf + 1 != shelves.end() && empty(shelf[1]) ? shelf + 1 : shelf;
    first->height = last->y + last->height - first->y;
    shelves.erase(first + 1, last + 1);
    // A single shelf here is an empty one, so the page holds nothing; the last page is kept for
    // the next picture.
    if (shelves.size() == 1 && m_pages.size() > 1) {
        SDL_DestroyTexture(page->texture);
        m_pages.erase(page);
    }
}

} // namespace engine
