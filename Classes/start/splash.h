#pragma once

#include "engine/node.h"
#include "engine/sprite.h"

// The first picture: the logo fades in on white, then the title follows.
class HelloWorld : public engine::Layer
{
public:
    HelloWorld();
    static engine::Ref<engine::Scene> createScene();
    void update(float seconds) override;

private:
    engine::Sprite* m_logo = nullptr;
    int m_frame = 0;
};
