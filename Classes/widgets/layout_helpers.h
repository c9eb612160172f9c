#pragma once

#include "engine/platform.h"
#include "engine/text.h"

#include <functional>
#include <string>

// A layout, by its name in the editor (NAME.csd).
engine::Ref<engine::Node> loadNodeEX(const std::string& name);

// Lengths of the 800 × 480 design on the screen at hand, for the town. Windows keep those of the design.
float calcScreenScaleWidth(float x);
float calcScreenScaleHeight(float x);

engine::Ref<engine::Text> createLabel(const std::string& text, int size, const std::string& font = {});

// Sets a text of a layout and returns it, null without one. The font stays for an empty name, and
// becomes the system's for "empty"; the size stays for 0.
engine::Text* setChildText(engine::Node* parent, const std::string& childName, const std::string& text,
                           int fontSize = 0, const std::string& fontName = {});

// The text follows what it tells, whatever changes that.
engine::Text* followText(engine::Node* parent, const std::string& childName,
                         std::function<std::string()> tells);

// Deletes downloaded master tables or resource packs, so that they are fetched again.
void removeLocalFile(bool masters, bool resources);

// Diagnostic messages. Players never see them, whoever runs the game on a desk does.
struct Log
{
    static constexpr auto d = engine::debugLog, i = d, w = d, e = d;
};
