#include "engine/texture.h"

#include "engine/files.h"
#include "engine/platform.h"
#include "engine/view.h"

#include <SDL.h>
#include <SDL_image.h>

#include <string>
#include <unordered_map>

namespace engine {
namespace {

// Smooth scaling mixes neighbours; without this the colour of clear pixels would bleed into the edges.
void multiplyByAlpha(SDL_Surface* surface)
{
    for (int y = 0; y < surface->h; ++y) {
        auto* p = static_cast<uint8_t*>(surface->pixels) + size_t(y) * size_t(surface->pitch);
        for (uint8_t* end = p + 4 * surface->w; p != end; p += 4) {
            if (const unsigned alpha = p[3]; alpha != 255) {
                for (int i = 0; i < 3; ++i) {
                    p[i] = uint8_t((p[i] * alpha + 127) / 255);
                }
            }
        }
    }
}

} // namespace

Texture::~Texture()
{
    SDL_FreeSurface(m_pixels);
    if (m_handle && m_viewNumber == view().number()) {
        SDL_DestroyTexture(m_handle);
    }
}

// Takes the surface over.
Ref<Texture> Texture::fromSurface(SDL_Surface* surface)
{
    if (!surface) {
        return nullptr;
    }
    if (surface->format->format != SDL_PIXELFORMAT_RGBA32) {
        SDL_Surface* converted = SDL_ConvertSurfaceFormat(surface, SDL_PIXELFORMAT_RGBA32, 0);
        SDL_FreeSurface(surface);
        surface = converted;
    }
    if (!surface || surface->w <= 0 || surface->h <= 0) {
        SDL_FreeSurface(surface);
        return nullptr;
    }
    multiplyByAlpha(surface);
    auto texture = Ref<Texture>::adopt(new Texture);
    texture->m_pixels = surface;
    texture->m_size = {float(surface->w), float(surface->h)};
    return texture;
}

Ref<Texture> Texture::fromPixels(int width, int height, const void* rgba)
{
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32);
    if (surface) {
        for (int y = 0; y < height; ++y) {
            SDL_memcpy(static_cast<uint8_t*>(surface->pixels) + size_t(y) * size_t(surface->pitch),
                       static_cast<const uint8_t*>(rgba) + size_t(y) * size_t(width) * 4, size_t(width) * 4);
        }
    }
    return fromSurface(surface);
}

Ref<Texture> Texture::fromImage(std::string_view bytes)
{
    SDL_RWops* stream = SDL_RWFromConstMem(bytes.data(), int(bytes.size()));
    if (!stream) {
        return nullptr;
    }
    SDL_Surface* surface = IMG_isPNG(stream)   ? IMG_LoadPNG_RW(stream)
                           : IMG_isJPG(stream) ? IMG_LoadJPG_RW(stream)
                                               : nullptr;
    SDL_RWclose(stream);
    return fromSurface(surface);
}

SDL_Texture* Texture::handle() const
{
    if (m_pixels) {
        SDL_Renderer* renderer = view().renderer();
        if (!renderer) {
            return nullptr;
        }
        m_handle = SDL_CreateTextureFromSurface(renderer, m_pixels);
        m_viewNumber = view().number();
        if (m_handle) {
            SDL_SetTextureScaleMode(m_handle, m_smooth ? SDL_ScaleModeLinear : SDL_ScaleModeNearest);
        } else {
            debugLog("picture of %g x %g: %s", m_size.width, m_size.height, SDL_GetError());
        }
        SDL_FreeSurface(m_pixels);
        m_pixels = nullptr;
    }
    return m_viewNumber == view().number() ? m_handle : nullptr;
}

void Texture::setSmooth(bool on)
{
    m_smooth = on;
    if (m_handle && m_viewNumber == view().number()) {
        SDL_SetTextureScaleMode(m_handle, on ? SDL_ScaleModeLinear : SDL_ScaleModeNearest);
    }
}

// --- cache ----------------------------------------------------------------------------------------------

struct TextureCache::Store
{
    struct TextHash
    {
        using is_transparent = void;
        size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
    };
    std::unordered_map<std::string, Ref<Texture>> byPath;
    // Thousands of sprites may change their picture in one frame: names are resolved anew only after files
    // have changed. Null = missing.
    std::unordered_map<std::string, Texture*, TextHash, std::equal_to<>> byName;
    unsigned fileChanges = 0;
};

TextureCache& textures()
{
    static auto& cache = *new TextureCache; // outlives every static node
    return cache;
}

TextureCache::TextureCache() : m_store(std::make_unique<Store>()) {}

TextureCache::~TextureCache() = default;

Texture* TextureCache::load(std::string_view file)
{
    if (m_store->fileChanges != files().changes()) {
        m_store->fileChanges = files().changes();
        m_store->byName.clear();
    }
    if (const auto known = m_store->byName.find(file); known != m_store->byName.end()) {
        return known->second;
    }
    return m_store->byName[std::string(file)] = read(file);
}

Texture* TextureCache::read(std::string_view file)
{
    const std::string path = file.empty() ? std::string() : files().fullPath(file);
    if (path.empty()) {
        return nullptr;
    }
    if (auto found = m_store->byPath.find(path); found != m_store->byPath.end()) {
        return found->second;
    }
    const auto bytes = files().read(file);
    Ref<Texture> texture = bytes ? Texture::fromImage(*bytes) : nullptr;
    if (!texture) {
        debugLog("damaged picture: %s", path.c_str());
        return nullptr;
    }
    return m_store->byPath[path] = texture;
}

void TextureCache::drop(std::string_view file)
{
    m_store->byName.clear();
    m_store->byPath.erase(files().fullPath(file));
}

void TextureCache::dropUnused()
{
    m_store->byName.clear();
    std::erase_if(m_store->byPath, [](const auto& entry) { return entry.second->referenceCount() == 1; });
}

void TextureCache::dropAll()
{
    m_store->byName.clear();
    m_store->byPath.clear();
}

} // namespace engine
