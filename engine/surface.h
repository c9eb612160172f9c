#pragma once

#include <SDL_surface.h>

#include <memory>

namespace engine {

struct SurfaceFree
{
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, SurfaceFree>; // pixels in memory

} // namespace engine
