#pragma once

#include "engine/canvas.h"
#include "engine/node.h"

#include <vector>

namespace engine {

// The stack of scenes, the fade between two of them, and the walk that draws the tree.
class Stage
{
public:
    void replace(const Ref<Scene>& scene, float fadeSeconds);
    void push(const Ref<Scene>& scene, float fadeSeconds);
    void pop();
    void clear();
    Scene* top() const { return m_scenes.empty() ? nullptr : m_scenes.back().get(); }

    void advance(double seconds); // of the fade
    bool fading() const { return bool(m_leaving); }

    void draw(Canvas& canvas);

private:
    struct Late
    {
        Node* node;
        Transform parent;
        float opacity;
    };
    void change(const Ref<Scene>& from, float fadeSeconds);
    void whiten(Canvas& canvas, float opacity);
    void drawScene(Canvas& canvas, Scene* scene);
    void drawNode(Canvas& canvas, Node& node, const Transform& parent, float inherited);
    void drawChildren(Canvas& canvas, Node& node, const Transform& transform, float opacity);

    std::vector<Ref<Scene>> m_scenes;
    Ref<Scene> m_leaving; // only drawn
    double m_fadeSeconds = 0, m_fadeElapsed = 0;
    std::vector<Late> m_late; // what lies above everything
    std::vector<uint32_t>
        m_seen; // children to draw, by place; those of inner nodes lie behind the outer ones
};

Stage& stage();

} // namespace engine
