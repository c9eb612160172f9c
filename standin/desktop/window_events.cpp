/*
 * Turns what SDL reports about the window into the touches, keys and text that the engine takes.
 * takeWindowEvents empties the queue in one go, in the order of the events, and never waits for
 * more. Mouse places are scaled on the way; closing the window only clears m_running, so events
 * behind it in the queue are still handled.
 */
#include "standin/desktop/driver.h"

#include <SDL.h>

namespace standin {
namespace {

void postMouse(engine::TouchPhase phase, int x, int y)
{
    // Starting at 1 keeps the division below defined if no size is filled in.
    int width = 1, height = 1;
    SDL_GetWindowSize(static_cast<SDL_Window*>(engine::window()), &width, &height);
    engine::Size screen = engine::director().visibleSize();
    // SDL counts y from the top, the engine from the bottom. In a 1600x960 window over an 800x480
    // screen, 400,240 becomes 200,360.
    engine::postTouches(phase, {{0, float(x) * screen.width / float(width),
                                 screen.height - float(y) * screen.height / float(height)}});
}

// SDL sends no text input for these keys, so they are posted as characters here.
void postTypedKey(SDL_Keycode key)
{
    if (key == SDLK_BACKSPACE) {
        engine::postText("\b");
    } else if (key == SDLK_RETURN || key == SDLK_KP_ENTER) {
        engine::postText("\n");
    }
}

} // namespace

// Mouse and keyboard stand for finger, back key and the phone's keyboard; a minimised window for the
// background.
void Driver::takeWindowEvents()
{
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        switch (event.type) {
        case SDL_QUIT:
            m_running = false;
            break;
        case SDL_WINDOWEVENT:
            // m_away lets each change through once.
            if (event.window.event == SDL_WINDOWEVENT_MINIMIZED && !m_away) {
                background();
            } else if (event.window.event == SDL_WINDOWEVENT_RESTORED && m_away) {
                foreground();
            }
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT) {
                bool down = event.type == SDL_MOUSEBUTTONDOWN;
                postMouse(down ? engine::TouchPhase::Began : engine::TouchPhase::Ended, event.button.x,
                          event.button.y);
            }
            break;
        case SDL_MOUSEMOTION:
            // Without the button held there is no finger down to move.
            if (event.motion.state & SDL_BUTTON_LMASK) {
                postMouse(engine::TouchPhase::Moved, event.motion.x, event.motion.y);
            }
            break;
        case SDL_KEYDOWN:
            postTypedKey(event.key.keysym.sym);
            break;
        case SDL_KEYUP:
            if (event.key.keysym.sym == SDLK_ESCAPE || event.key.keysym.sym == SDLK_AC_BACK) {
                engine::postKey(engine::kKeyBack);
            }
            break;
        case SDL_TEXTINPUT:
            engine::postText(event.text.text);
            break;
        default:
            break;
        }
    }
}

} // namespace standin
