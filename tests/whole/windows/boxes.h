#pragma once

#include "engine/node.h"

#include <string>
#include <vector>

// What a screen shows, as boxes in design units, from back to front.
struct DrawnItem
{
    enum Kind { Group, Letters, Knob, Picture, Frame, Light };
    Kind kind = Group;
    std::string name, text;
    size_t end = 0; // of what lies in it, as places in the list
    size_t parent = 0;
    engine::Rect box;                  // of the node
    engine::Rect ink;                  // of what can be seen of it
    engine::Rect clip;                 // beyond it nothing is seen: a list's edge, or the screen's
    float opacity = 0;                 // 0 also without anything to see
    float font = 0;                    // height of the letters
    float squeezed = 1, stretched = 1; // width to height, of letters and of pictures without caps
    float reach = -1;                  // share of its box where a finger finds it; -1 = it takes none
    bool plain = false;                // takes taps without a picture
    bool opaque = false;
    bool scrolled = false; // by a list, which may reach to the screen's edge
    bool fixed = false;    // a text with an area, or a button's title
};

std::vector<DrawnItem> boxesOf(engine::Node& scene, const engine::Node* hidden);
