#pragma once

#include "engine/sprite.h"

#include <string>

// A framed bar that shows how far a value has got to its maximum, in length and in words.
class BarProgressSprite : public engine::Sprite
{
public:
    // Empty picture names take the award list's. Null when the frame can't be loaded.
    static engine::Ref<BarProgressSprite> createBar(engine::Size size, float value, float maximum,
                                                    const std::string& frameImage = {},
                                                    const std::string& barImage = {});

private:
    bool initWithBar(engine::Size size, float value, float maximum, const std::string& frameImage,
                     const std::string& barImage);
};
