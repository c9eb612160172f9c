#include "engine/texture.h"

#include "engine/files.h"
#include "engine/jpeg.h"
#include "engine/platform.h"
#include "engine/scheduler.h"
#include "engine/surface.h"
#include "engine/text_hash.h"
#include "engine/view.h"

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <climits>
#include <string>
#include <unordered_map>
#include <utility>

#include <zlib.h>

namespace engine {
namespace {

constexpr int kCopiesAFrame = 8;
constexpr int kPhotoSide = 256; // pixels of the shorter side that the largest frame of a photo needs

uint8_t* row(const SDL_Surface& surface, int y)
{
    return static_cast<uint8_t*>(surface.pixels) + size_t(y) * size_t(surface.pitch);
}

// Smooth scaling mixes neighbours; without this the colour of clear pixels would bleed into the edges.
// Returns whether there was anything to do.
bool multiplyByAlpha(const SDL_Surface& surface)
{
    bool clear = false;
    for (int y = 0; y < surface.h; ++y) {
        uint8_t* p = row(surface, y);
        for (uint8_t* end = p + 4 * surface.w; p != end; p += 4) {
            if (const unsigned alpha = p[3]; alpha != 255) {
                clear = true;
                for (int i = 0; i < 3; ++i) {
                    p[i] = uint8_t((p[i] * alpha + 127) / 255);
                }
            }
        }
    }
    return clear;
}

Outline outlineOf(const SDL_Surface& surface)
{
    constexpr int kSoft = 2; // smooth scaling carries colour so many pixels further
    int left = surface.w, right = 0, top = surface.h, bottom = 0;
    int corners[4] = {INT_MAX, INT_MAX, INT_MAX,
                      INT_MAX}; // nearest pixel: its way across and twice its way down
    for (int y = 0; y < surface.h; ++y) {
        const uint8_t* alpha = row(surface, y) + 3;
        int from = 0, to = surface.w;
        while (from < to && alpha[4 * from] == 0) {
            ++from;
        }
        while (from < to && alpha[4 * (to - 1)] == 0) {
            --to;
        }
        if (from == to) {
            continue;
        }
        left = std::min(left, from);
        right = std::max(right, to);
        top = std::min(top, y);
        bottom = y + 1;
        const int down = 2 * y, up = -2 * (y + 1);
        corners[0] = std::min(corners[0], from + down);
        corners[1] = std::min(corners[1], -to + down);
        corners[2] = std::min(corners[2], from + up);
        corners[3] = std::min(corners[3], -to + up);
    }
    Outline outline;
    outline.spared = 1;
    if (right <= left) {
        return outline;
    }
    left = std::max(left - kSoft, 0);
    top = std::max(top - kSoft, 0);
    right = std::min(right + kSoft, surface.w);
    bottom = std::min(bottom + kSoft, surface.h);
    const int width = right - left, height = bottom - top;
    outline.box = {float(left), float(top), float(width), float(height)};
    float drawn = float(width) * float(height);
    for (int i = 0; i < 4; ++i) {
        const int corner = (i % 2 ? -right : left) + 2 * (i / 2 ? -bottom : top);
        const int cut = std::clamp(corners[i] - corner - 3 * kSoft, 0, std::min(width / 2, height));
        outline.corners[i] = float(cut);
        drawn -= float(cut * cut) / 4;
    }
    outline.spared = 1 - drawn / (float(surface.w) * float(surface.h));
    return outline;
}

float area(Size size)
{
    return size.width * size.height;
}

uint32_t number(const uint8_t* bytes)
{
    return uint32_t(bytes[0]) << 24 | uint32_t(bytes[1]) << 16 | uint32_t(bytes[2]) << 8 | bytes[3];
}

// Of a PNG whose checksums are right; else empty, which needn't mean that it can't be read.
Size soundSize(std::string_view file)
{
    constexpr std::string_view kStart("\x89PNG\r\n\x1a\n\0\0\0\rIHDR", 16), kEnd = "IEND";
    constexpr size_t kFrame = 12; // of each chunk: length, name and checksum
    if (!file.starts_with(kStart)) {
        return {};
    }
    const auto* bytes = reinterpret_cast<const uint8_t*>(file.data());
    size_t at = 8, length = 0;
    for (std::string_view name; name != kEnd; at += kFrame + length) {
        if (file.size() < at + kFrame || file.size() - at - kFrame < (length = number(bytes + at)) ||
            crc32(0, bytes + at + 4, uInt(4 + length)) != number(bytes + at + 8 + length)) {
            return {};
        }
        name = file.substr(at + 4, 4);
    }
    return {float(number(bytes + 16)), float(number(bytes + 20))};
}

// Of a PNG or JPEG, before anything is unpacked; empty when it can't be told.
Size sizeInHead(std::string_view file)
{
    const auto* bytes = reinterpret_cast<const uint8_t*>(file.data());
    if (file.starts_with("\x89PNG") && file.size() >= 24) {
        return {float(number(bytes + 16)), float(number(bytes + 20))};
    }
    // The parts of a JPEG: 0xFF, kind, length. Those from 0xC0 on tell the size, but for three.
    for (size_t at = 2; file.size() >= at + 9 && bytes[at] == 0xFF;) {
        const int kind = bytes[at + 1];
        if (kind == 0xFF) { // padding
            ++at;
            continue;
        }
        if (kind < 0xC0 || (kind >= 0xD0 && kind <= 0xD9)) {
            return {}; // they have no length, and no place here
        }
        if (kind < 0xD0 && kind != 0xC4 && kind != 0xC8 && kind != 0xCC) {
            return {float(bytes[at + 7] << 8 | bytes[at + 8]), float(bytes[at + 5] << 8 | bytes[at + 6])};
        }
        at += 2 + size_t(bytes[at + 2] << 8 | bytes[at + 3]);
    }
    return {};
}

bool hasUsualSize(std::string_view file)
{
    constexpr float kLongestSide = 4096;
    const Size size = sizeInHead(file);
    return area(size) > 0 && std::max(size.width, size.height) <= kLongestSide;
}

// Takes the surface over, which may be null.
SDL_Surface* withAlpha(SDL_Surface* surface)
{
    if (surface && surface->format->format != SDL_PIXELFORMAT_RGBA32) {
        SDL_Surface* converted = SDL_ConvertSurfaceFormat(surface, SDL_PIXELFORMAT_RGBA32, 0);
        SDL_FreeSurface(surface);
        surface = converted;
    }
    return surface;
}

// Each pixel is the mean of four.
Surface halfSize(const SDL_Surface& whole)
{
    Surface half(
        SDL_CreateRGBSurfaceWithFormat(0, (whole.w + 1) / 2, (whole.h + 1) / 2, 32, SDL_PIXELFORMAT_RGBA32));
    for (int y = 0; half && y < half->h; ++y) {
        const uint8_t* upper = row(whole, 2 * y);
        const uint8_t* lower = row(whole, std::min(2 * y + 1, whole.h - 1));
        uint8_t* to = row(*half, y);
        for (int x = 0; x < half->w; ++x) {
            const int left = 8 * x, right = 4 * std::min(2 * x + 1, whole.w - 1);
            for (int i = 0; i < 4; ++i) {
                *to++ = uint8_t(
                    (upper[left + i] + upper[right + i] + lower[left + i] + lower[right + i] + 2) / 4);
            }
        }
    }
    return half;
}

// The chunks of a PNG that make its picture, and an end in any case: SDL_image doesn't tell libpng when a
// file has ended, which then reads on for ever. The other chunks are texts and the like, which may unpack to
// gigabytes.
std::string pictureAlone(std::string_view file)
{
    constexpr size_t kFrame = 12; // of each chunk: length, name and checksum
    constexpr std::string_view kEnd("\0\0\0\0IEND\xAE\x42\x60\x82", kFrame);
    std::string png(file.substr(0, 8));
    for (file.remove_prefix(png.size()); file.size() >= kFrame;) {
        const size_t length = number(reinterpret_cast<const uint8_t*>(file.data()));
        const std::string_view name = file.substr(4, 4);
        if (length > file.size() - kFrame || name == "IEND") {
            break;
        }
        if (name[0] < 'a' || name == "tRNS") { // capitals: needed by every reader
            png += file.substr(0, kFrame + length);
        }
        file.remove_prefix(kFrame + length);
    }
    return png += kEnd;
}

SDL_Surface* readPng(const std::string& file)
{
    const std::string png = pictureAlone(file);
    SDL_RWops* stream = SDL_RWFromConstMem(png.data(), int(png.size()));
    if (!stream) {
        return nullptr;
    }
    SDL_Surface* surface = IMG_LoadPNG_RW(stream);
    SDL_RWclose(stream);
    return surface;
}

// With no more pixels than its shorter side needs. Null when the bytes can't be read.
SDL_Surface* decode(const std::string& file, int side = INT_MAX)
{
    Surface surface(withAlpha(file.starts_with("\x89PNG") ? readPng(file) : readJpeg(file, side).release()));
    while (surface && std::min(surface->w, surface->h) / 2 >= side) {
        surface = halfSize(*surface);
    }
    return surface.release();
}

// Who zooms out on a whole town must not wait for hundreds of small copies: they come a few in a frame.
// Without a display each frame is a picture for good.
bool mayCopyNow()
{
    static uint64_t frame = 0;
    static int copies = 0;
    if (std::exchange(frame, scheduler().moment()) != scheduler().moment()) {
        copies = 0;
    }
    return platform().headless || ++copies <= kCopiesAFrame;
}

// Small copies stand on pages of their own: the zoomed-out town then needs few of them.
TexturePages& pages(bool half)
{
    static auto& wholes = *new TexturePages(2048); // outlive every static node
    static auto& halves = *new TexturePages(1024);
    return half ? halves : wholes;
}

} // namespace

// Takes the surface over.
Ref<Texture> Texture::fromSurface(SDL_Surface* surface)
{
    if (!surface || surface->w <= 0 || surface->h <= 0) {
        SDL_FreeSurface(surface);
        return nullptr;
    }
    auto texture = Ref<Texture>::adopt(new Texture);
    texture->m_size = {float(surface->w), float(surface->h)};
    texture->take(surface);
    return texture;
}

void Texture::take(SDL_Surface* surface) const
{
    m_opaque = !multiplyByAlpha(*surface);
    // What stands in for a damaged file may have another size.
    m_outline = m_size == Size{float(surface->w), float(surface->h)}
                    ? outlineOf(*surface)
                    : Outline{.box = {0, 0, m_size.width, m_size.height}};
    m_pixels = surface;
}

Ref<Texture> Texture::fromPixels(int width, int height, const void* rgba)
{
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32);
    for (int y = 0; surface && y < height; ++y) {
        SDL_memcpy(row(*surface, y), static_cast<const uint8_t*>(rgba) + size_t(y) * size_t(width) * 4,
                   size_t(width) * 4);
    }
    return fromSurface(surface);
}

Ref<Texture> Texture::fromImage(std::string bytes)
{
    if (!hasUsualSize(bytes)) {
        return nullptr;
    }
    Ref<Texture> texture = fromSurface(decode(bytes, kPhotoSide));
    if (texture) {
        texture->m_bytes = std::move(bytes);
    }
    return texture;
}

std::string Texture::smallerPhoto(std::string photo, int side)
{
    constexpr float kMostPixels = 120e6f;
    constexpr int kQuality = 90;
    const Size size = sizeInHead(photo);
    if (area(size) <= 0 || area(size) > kMostPixels) {
        return {};
    }
    if (std::min(size.width, size.height) < float(2 * side)) {
        return photo;
    }
    const Surface surface(decode(photo, side));
    if (!surface) {
        return {};
    }
    std::string file(size_t(surface->w) * size_t(surface->h) * 4 + 4096, '\0'); // surely enough
    SDL_RWops* stream = SDL_RWFromMem(file.data(), int(file.size()));
    if (!stream) {
        return {};
    }
    const bool written = IMG_SaveJPG_RW(surface.get(), stream, 0, kQuality) == 0;
    file.resize(written ? size_t(SDL_RWtell(stream)) : 0);
    SDL_RWclose(stream);
    return file;
}

Ref<Texture> Texture::fromFile(std::string_view name, const std::string& bytes)
{
    if (!hasUsualSize(bytes)) {
        return nullptr;
    }
    Ref<Texture> texture;
    if (const Size size = soundSize(bytes); size.width > 0 && size.height > 0) {
        texture = Ref<Texture>::adopt(new Texture);
        texture->m_size = size;
    } else {
        texture = fromSurface(decode(bytes));
    }
    if (texture) {
        texture->m_name = name;
    }
    return texture;
}

Texture::~Texture()
{
    leaveGpu();
    SDL_FreeSurface(m_pixels);
}

SDL_Surface* Texture::pixels() const
{
    if (m_pixels) {
        return SDL_DuplicateSurface(m_pixels);
    }
    SDL_Surface* surface = decodeAnew();
    if (surface) {
        multiplyByAlpha(*surface);
    }
    return surface;
}

// A damaged file gives way to the one behind it.
SDL_Surface* Texture::decodeAnew() const
{
    if (m_name.empty()) {
        return decode(m_bytes, kPhotoSide);
    }
    while (true) {
        if (SDL_Surface* surface = decode(files().read(m_name).value_or(""))) {
            return surface;
        }
        warn("damaged picture: %s", m_name.c_str());
        if (!files().passOver(files().fullPath(m_name))) {
            return nullptr;
        }
    }
}

bool Texture::showsAt(int x, int y) const
{
    constexpr int kHides = 128;
    if (x < 0 || y < 0 || x >= int(m_size.width) || y >= int(m_size.height)) {
        return false;
    }
    const Surface surface(pixels());
    return surface && row(*surface, y)[4 * x + 3] >= kHides;
}

const Spot& Texture::spot(bool half) const
{
    const bool isNew = m_viewNumber != view().number();
    if (isNew) {
        upload();
    }
    if (half && m_wantsHalf && (isNew || mayCopyNow())) { // a new one's pixels are at hand
        m_wantsHalf = false;
        uploadHalf();
    }
    if (isNew && (!m_name.empty() || !m_bytes.empty())) { // it can be decoded anew
        SDL_FreeSurface(std::exchange(m_pixels, nullptr));
    }
    return half && m_half.texture ? m_half : m_spot;
}

void Texture::prepare() const
{
    if (view().hasDrawn()) {
        spot(false);
    }
}

void Texture::upload() const
{
    m_spot = m_half = {};
    if (!view().renderer()) {
        return;
    }
    m_viewNumber = view().number();
    if (!m_pixels) {
        SDL_Surface* surface = decodeAnew();
        if (!surface) {
            return;
        }
        take(surface);
    }
    m_spot = put(*m_pixels, false);
    // Texts are hardly ever drawn small.
    m_wantsHalf = m_smooth && !m_repeat && (!m_name.empty() || !m_bytes.empty());
}

// Many pictures are never drawn small, so the copy waits until one is.
void Texture::uploadHalf() const
{
    if (const Surface whole(pixels()); whole) {
        if (const Surface half = halfSize(*whole)) {
            m_half = put(*half, true);
        }
    }
}

// On a page, or as a texture of its own.
Spot Texture::put(SDL_Surface& pixels, bool half) const
{
    const auto [width, height] = m_size;
    if (std::max(pixels.w, pixels.h) <= TexturePages::kLargestPicture && m_smooth && !m_repeat) {
        if (const Spot spot = pages(half).put(*this, pixels); spot.texture) {
            return spot;
        }
    }
    SDL_Texture* texture = SDL_CreateTextureFromSurface(view().renderer(), &pixels);
    if (texture) {
        SDL_SetTextureScaleMode(texture, m_smooth ? SDL_ScaleModeLinear : SDL_ScaleModeNearest);
    } else {
        warn("picture of %g x %g: %s", width, height, SDL_GetError());
    }
    return {texture, 0, 0, 1 / width, 1 / height};
}

// Nothing is left to do when the renderer has gone: it took its textures along.
void Texture::leaveGpu() const
{
    if (std::exchange(m_viewNumber, 0) != view().number()) {
        return;
    }
    view().end(); // a frame under way may show it already
    for (Spot* spot : {&m_spot, &m_half}) {
        if (spot->shared) {
            pages(spot == &m_half).giveBack(*spot);
        } else if (spot->texture) {
            SDL_DestroyTexture(spot->texture);
        }
        *spot = {};
    }
}

// What lies on a page that is almost empty goes to the others when it is drawn again.
void Texture::tidyPages()
{
    for (const bool half : {false, true}) {
        for (const Texture* texture : pages(half).scattered()) {
            texture->leaveGpu();
        }
    }
}

void Texture::setRepeat(bool on)
{
    if (on != m_repeat) {
        leaveGpu();
        m_repeat = on;
    }
}

void Texture::setSmooth(bool on)
{
    if (on != m_smooth) {
        leaveGpu();
        m_smooth = on;
    }
}

// --- cache ----------------------------------------------------------------------------------------------

struct TextureCache::Store
{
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
    auto bytes = files().read(file);
    Ref<Texture> texture = bytes ? Texture::fromFile(file, *bytes) : nullptr;
    if (!texture) {
        warn("damaged picture: %s", path.c_str());
        return files().passOver(path) ? read(file) : nullptr;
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
    Texture::tidyPages();
}

void TextureCache::dropAll()
{
    m_store->byName.clear();
    m_store->byPath.clear();
}

} // namespace engine
