#pragma once

#include "engine/application.h"
#include "engine/canvas.h"

#include <atomic>
#include <string>

union SDL_Event;
struct SDL_Renderer;
struct SDL_Surface;
struct SDL_Window;

namespace engine {

// The window and its renderer; without a display, a picture in memory that is made when something is drawn.
class View
{
public:
    void setContext(const ContextRequest& context) { m_context = context; } // before it opens
    void open(const std::string& title);
    void close();
    bool isOpen() const { return m_open; }
    SDL_Window* window() const { return m_window; }
    SDL_Renderer* renderer();
    bool hasDrawn() const { return m_renderer; }
    int number() const { return m_number; } // each renderer has its own textures
    Size pixels() const;

    // Starts a frame: black, with the design size fitted to the pixels.
    Canvas& begin(Size design);
    void end(); // hands the batches to the GPU
    void present();
    bool save(const std::string& path); // what was drawn since begin()
    int batches() const;                // that the last frame took
    void rehearse();                    // draws the stage without the GPU's part; for measuring

private:
    bool create();
    bool createRenderer();
    static int hear(void* view, SDL_Event* event);

    std::string m_title;
    ContextRequest m_context;
    SDL_Window* m_window = nullptr;
    SDL_Renderer* m_renderer = nullptr;
    Canvas m_canvas;
    int m_number = 0;
    bool m_open = false, m_failed = false;
    std::atomic<bool> m_lost = false; // the GPU forgot everything, as phones do in the background
};

View& view();

} // namespace engine
