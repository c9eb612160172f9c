#pragma once

namespace engine {

struct ContextRequest
{
    int red = 8, green = 8, blue = 8, alpha = 8, depth = 24, stencil = 8;
};

// What the host calls on the game.
class Application
{
public:
    virtual ~Application() = default;
    virtual ContextRequest requestContext() { return {}; } // before the view is made
    virtual void launch() = 0;
    virtual void toBackground() = 0;
    virtual void toForeground() = 0;
};

} // namespace engine
