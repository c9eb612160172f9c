#pragma once

#include "engine/geometry.h"
#include "engine/object.h"

#include <memory>
#include <string>
#include <string_view>

struct SDL_Texture;

namespace engine {

// A picture on the GPU, one pixel a design unit.
class Texture : public Object
{
public:
    ~Texture() override;
    Size size() const { return m_size; }
    SDL_Texture* handle() const { return m_handle; }
    // Larger rectangles than the picture show it again and again.
    void setRepeat(bool on) { m_repeat = on; }
    bool repeats() const { return m_repeat; }
    void setSmooth(bool on);

    static Ref<Texture> fromPixels(int width, int height, const void* rgba);
    // PNG or JPEG, told by the bytes; null when they can't be read.
    static Ref<Texture> fromImage(std::string_view bytes);

private:
    friend class TextureCache;
    SDL_Texture* m_handle = nullptr;
    Size m_size;
    bool m_repeat = false;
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
    std::unique_ptr<Store> m_store;
};

TextureCache& textures();

} // namespace engine
