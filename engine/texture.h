#pragma once

#include "engine/geometry.h"
#include "engine/object.h"

#include <memory>
#include <string>
#include <string_view>

struct SDL_Surface;
struct SDL_Texture;

namespace engine {

// A picture on the GPU, one pixel a design unit. It gets there when it is first drawn, so pictures can be
// loaded and measured without a view.
class Texture : public Object
{
public:
    ~Texture() override;
    Size size() const { return m_size; }
    SDL_Texture* handle() const; // null when the GPU can't hold it
    // Larger rectangles than the picture show it again and again.
    void setRepeat(bool on) { m_repeat = on; }
    bool repeats() const { return m_repeat; }
    void setSmooth(bool on);

    static Ref<Texture> fromPixels(int width, int height, const void* rgba);
    // PNG or JPEG, told by the bytes; null when they can't be read.
    static Ref<Texture> fromImage(std::string_view bytes);

private:
    Texture() = default;
    static Ref<Texture> fromSurface(SDL_Surface* surface);

    mutable SDL_Surface* m_pixels = nullptr; // until the upload; colours multiplied by alpha
    mutable SDL_Texture* m_handle = nullptr;
    mutable int m_viewNumber = 0;
    Size m_size;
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
