#pragma once

#include "engine/geometry.h"
#include "engine/object.h"
#include "engine/texture_pages.h"

#include <memory>
#include <string>
#include <string_view>

namespace engine {

// What of a picture shows anything: a box without its corners. Half of a building's picture is clear, and
// clear pixels take as long to draw as others.
struct Outline
{
    Rect box;           // pixels from the upper left
    float corners[4]{}; // what is cut off the upper left, upper right, lower left, lower right; half as high
    float spared = 0;   // share of the picture that lies outside
};

// A picture for the GPU, one pixel a design unit. It gets there when it is first drawn, so pictures can be
// loaded and measured without a view, and again whenever the GPU has lost it.
class Texture : public Object
{
public:
    ~Texture() override;
    Size size() const { return m_size; }
    // Known once spot() was asked for.
    bool opaque() const { return m_opaque; } // no pixel lets anything through
    const Outline& outline() const { return m_outline; }
    // Larger rectangles than the picture show it again and again.
    void setRepeat(bool on);
    bool repeats() const { return m_repeat; }
    void setSmooth(bool on);

    // Without a texture when the GPU can't hold it. Drawn at half its size or less, a picture looks smoother
    // from a copy of half the size.
    const Spot& spot(bool half) const;
    // Sends it to the GPU now, if there is one: large pictures take too long for the frame that needs them.
    void prepare() const;
    bool showsAt(int x, int y) const; // a pixel from the upper left that hides what lies behind it
    // Its pixels; colours multiplied by alpha. The caller frees them.
    SDL_Surface* pixels() const;

    static Ref<Texture> fromPixels(int width, int height, const void* rgba);
    // A photo, PNG or JPEG, no larger than it is shown; null when it can't be read or has too many pixels.
    static Ref<Texture> fromImage(std::string bytes);
    // A photo with as few pixels as its shorter side needs, in its own format or as JPEG; empty when it can't
    // be read.
    static std::string smallerPhoto(std::string photo, int side);
    // The file's bytes are checked now and read again whenever the GPU needs them: many pictures are never
    // drawn.
    static Ref<Texture> fromFile(std::string_view name, const std::string& bytes);
    static void tidyPages();

private:
    Texture() = default;
    static Ref<Texture> fromSurface(SDL_Surface* surface);
    void take(SDL_Surface* surface) const;
    SDL_Surface* decodeAnew() const;
    void upload() const;
    void uploadHalf() const;
    Spot put(SDL_Surface& pixels, bool half) const;
    void leaveGpu() const;

    std::string m_name;                      // of the file it came from
    std::string m_bytes;                     // else encoded, when it came so
    mutable SDL_Surface* m_pixels = nullptr; // else for good, else until the upload
    mutable Spot m_spot, m_half;
    mutable bool m_wantsHalf = false; // may get one still
    mutable int m_viewNumber = 0;
    Size m_size;
    mutable Outline m_outline;
    mutable bool m_opaque = false;
    bool m_repeat = false, m_smooth = true;
};

// Textures by file name. Nodes keep what they use, whatever is dropped here.
class TextureCache
{
public:
    TextureCache();
    ~TextureCache();
    Texture* load(std::string_view file); // null when missing or damaged
    void drop(std::string_view file);     // read anew next time
    void dropUnused();
    void dropAll();

private:
    struct Store;
    Texture* read(std::string_view file);
    std::unique_ptr<Store> m_store;
};

TextureCache& textures();

} // namespace engine
