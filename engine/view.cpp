/*
 * Owns the one window with its SDL renderer and leads each frame through them: begin() prepares
 * the canvas, end() flushes its batches, present() shows the result. With a display, open() makes
 * both at once; headless, they wait until renderer() is first asked for, which begin() does. A
 * failure is remembered in m_failed and not tried again until close(). m_number changes whenever a
 * renderer is made or the view closes, so textures can tell that theirs is gone.
 */
#include "engine/view.h"

#include "engine/batch.h"
#include "engine/director.h"
#include "engine/platform.h"
#include "engine/stage.h"
#include "engine/surface.h"

#include <SDL.h>
#include <SDL_image.h>

namespace engine {

View& view()
{
    static auto& instance = *new View; // outlives every static node
    return instance;
}

void View::open(const std::string& title)
{
    if (m_open) {
        return;
    }
    m_open = true;
    m_title = title;
    if (!platform().headless) {
        create();
    }
}

bool View::create()
{
    if (m_renderer || m_failed) {
        return m_renderer != nullptr;
    }
    // Set ahead of the work, so that the early return below also counts as a failure and later
    // frames don't start over.
    m_failed = true;
    if (platform().headless) {
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    }
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengl,opengles2");
    // SDL turns batching off by default once a render driver is named, as it is above.
    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        warn("no video: %s", SDL_GetError());
        return false;
    }
    // SDL reads these attributes when it creates the window, so they have to come first.
    SDL_GL_SetAttribute(SDL_GL_RED_SIZE, m_context.red);
    SDL_GL_SetAttribute(SDL_GL_GREEN_SIZE, m_context.green);
    SDL_GL_SetAttribute(SDL_GL_BLUE_SIZE, m_context.blue);
    SDL_GL_SetAttribute(SDL_GL_ALPHA_SIZE, m_context.alpha);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, m_context.depth);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, m_context.stencil);
    const Uint32 flags =
        SDL_WINDOW_OPENGL | (platform().headless ? SDL_WINDOW_HIDDEN : SDL_WINDOW_ALLOW_HIGHDPI);
    m_window = SDL_CreateWindow(m_title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                platform().windowWidth, platform().windowHeight, flags);
    if (m_window) {
        SDL_AddEventWatch(hear, this);
    }
    m_failed = !createRenderer();
    return !m_failed;
}

bool View::createRenderer()
{
    // Cleared before the renderer is made, so a reset reported during the creation is kept for the
    // next begin().
    m_lost = false;
    m_renderer = m_window ? SDL_CreateRenderer(m_window, -1, SDL_RENDERER_ACCELERATED) : nullptr;
    if (!m_renderer) {
        warn("no renderer: %s", SDL_GetError());
        return false;
    }
    ++m_number;
    return true;
}

// SDL may call an event watch from another thread. So this only sets the atomic flag and leaves
// rebuilding the renderer to begin().
int View::hear(void* view, SDL_Event* event)
{
    if (event->type == SDL_RENDER_DEVICE_RESET) {
        static_cast<View*>(view)->m_lost = true;
    }
    return 0;
}

void View::close()
{
    if (m_renderer) {
        SDL_DestroyRenderer(m_renderer);
    }
    if (m_window) {
        // The watch holds a pointer to this view and was added only with a window, so it goes
        // along with it.
        SDL_DelEventWatch(hear, this);
        SDL_DestroyWindow(m_window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
    m_renderer = nullptr;
    m_window = nullptr;
    m_open = m_failed = false;
    ++m_number;
}

SDL_Renderer* View::renderer()
{
    return m_open && create() ? m_renderer : nullptr;
}

// On a high-density display the output can be larger than the window; the window's size serves
// only until there is a renderer.
Size View::pixels() const
{
    int width = platform().windowWidth, height = platform().windowHeight;
    if (m_renderer) {
        SDL_GetRendererOutputSize(m_renderer, &width, &height);
    }
    return {float(width), float(height)};
}

Canvas& View::begin(Size design)
{
    if (m_renderer && m_lost) { // textures see its number and come back as they are drawn
        SDL_DestroyRenderer(m_renderer);
        m_failed = !createRenderer();
    }
    const Size size = pixels();
    m_canvas.m_batch->begin(renderer(), {0, 0, size.width, size.height});
    // The width alone decides the scale. A design 640 wide on 1280 x 720 pixels gives 2.
    const float scale = design.width > 0 ? size.width / design.width : 1;
    // Turns y upwards, with the origin at the lower left: at scale 2 and height 720, the point
    // (10, 20) lands on pixel (20, 680).
    m_canvas.transform = {scale, 0, 0, -scale, 0, size.height};
    m_canvas.opacity = 1;
    m_canvas.color = kWhite;
    return m_canvas;
}

void View::end()
{
    m_canvas.flush();
}

void View::present()
{
    if (m_renderer) {
        SDL_RenderPresent(m_renderer);
    }
}

int View::batches() const
{
    return m_canvas.m_batch->count;
}

void View::rehearse()
{
    begin(director().visibleSize());
    // Taken away after begin() has set it; the next begin() puts it back.
    m_canvas.m_batch->renderer = nullptr;
    stage().draw(m_canvas);
    end();
}

// Call it before present(), after which the contents of the back buffer are undefined. False when
// nothing was drawn yet or any step fails.
bool View::save(const std::string& path)
{
    if (!m_renderer) {
        return false;
    }
    const Size size = pixels();
    const Surface picture(
        SDL_CreateRGBSurfaceWithFormat(0, int(size.width), int(size.height), 24, SDL_PIXELFORMAT_RGB24));
    return picture &&
           SDL_RenderReadPixels(m_renderer, nullptr, SDL_PIXELFORMAT_RGB24, picture->pixels,
                                picture->pitch) == 0 &&
           IMG_SavePNG(picture.get(), path.c_str()) == 0;
}

} // namespace engine
