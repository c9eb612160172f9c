#pragma once

#include "engine/application.h"
#include "engine/input.h"
#include "engine/platform.h"

#include <string>
#include <vector>

namespace engine {

// The host program's side of the engine: start, frames, input, end.
void start(Platform platform); // before anything else
void launch(Application& application);
void stop(); // frees scenes, textures and devices; start() may follow

// One frame: what came from outside, then actions, animations, updates and timers with the time given,
// then drawing, at the latest when a picture is wanted. Returns false once the game has ended itself.
bool frame(double seconds, bool draw = true);

void toBackground();
void toForeground();

// Input is handled in step 1 of the next frame, in order of arrival.
struct FingerEvent
{
    int id = 0;
    float x = 0, y = 0; // design units, origin lower left
};
void postTouches(TouchPhase phase, std::vector<FingerEvent> fingers);
void postKey(int key);
void postText(std::string text); // typed into the edit box that is open; "\n" ends the editing

// Saves the screen as it stands, also when the last frames were not drawn.
bool savePicture(const std::string& path);

// Frames that draw nothing still need the window's events; the desktop program passes them on here.
void* window(); // SDL_Window*, null without a view

} // namespace engine
