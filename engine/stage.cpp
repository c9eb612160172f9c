/*
 * Runs a stack of scenes and draws the one on top, or during a fade first the one leaving and then
 * the one on top. replace(), push() and pop() exit the old scene, alter the stack and hand over to
 * change(), which starts the fade and enters the new scene; advance() ends the fade. Drawing goes
 * down the tree through drawNode() and drawChildren(), which hand on transform and opacity, while
 * nodes marked to come last wait in m_late until the walk is over.
 */
#include "engine/stage.h"

#include "engine/batch.h"
#include "engine/family.h"
#include "engine/lifetime.h"
#include "engine/sprite.h"

#include <algorithm>

namespace engine {
namespace {

constexpr size_t kAhead = 8; // children

// Thousands of nodes come from far memory: the next ones are on their way while one is drawn.
void fetch(const Node* node)
{
    constexpr size_t kLine = 64;
    // Prefetching does not fault, so the range may reach past a node smaller than a Sprite.
    for (size_t line = 0; line < sizeof(Sprite); line += kLine) {
        __builtin_prefetch(reinterpret_cast<const char*>(node) + line);
    }
}

} // namespace

Stage& stage()
{
    static auto& instance = *new Stage; // outlives every static node
    return instance;
}

// --- scenes ---------------------------------------------------------------------------------------------

void Stage::replace(const Ref<Scene>& scene, float fadeSeconds)
{
    // A Ref, because pop_back() may drop the last other one while the scene is still needed for
    // the fade.
    Ref<Scene> from = top();
    if (!scene || scene == from) {
        return;
    }
    if (from) {
        from->exit();
        m_scenes.pop_back();
    }
    m_scenes.push_back(scene);
    change(from, fadeSeconds);
}

void Stage::push(const Ref<Scene>& scene, float fadeSeconds)
{
    if (!scene || std::find(m_scenes.begin(), m_scenes.end(), scene) != m_scenes.end()) {
        return;
    }
    const Ref<Scene> from = top();
    if (from) {
        from->exit();
    }
    m_scenes.push_back(scene);
    change(from, fadeSeconds);
}

void Stage::pop()
{
    if (m_scenes.size() > 1) {
        const Ref<Scene> from = m_scenes.back();
        from->exit();
        m_scenes.pop_back();
        change(from, 0);
    }
}

// The scene on top begins; the one before it is drawn until the fade is over.
void Stage::change(const Ref<Scene>& from, float fadeSeconds)
{
    const Ref<Scene> before = std::exchange(m_leaving, from);
    m_fadeSeconds = fadeSeconds;
    m_fadeElapsed = 0;
    for (const Ref<Scene>& left : {before, from}) {
        // A scene covered by push() is still in the stack and is left as it is; a replaced or
        // popped one is not and gets cleaned up.
        if (left && std::find(m_scenes.begin(), m_scenes.end(), left) == m_scenes.end()) {
            left->cleanUp();
            HandlerScope::keep(left);
        }
    }
    // Clearing m_leaving here also keeps draw() from dividing by a fade time of zero.
    if (!from || fadeSeconds <= 0) {
        m_leaving = nullptr;
    }
    top()->enter();
}

void Stage::clear()
{
    m_leaving = nullptr;
    // Just the top scene exits here, as those below did so when they were covered.
    if (Ref<Scene> scene = top()) {
        scene->exit();
    }
    while (!m_scenes.empty()) {
        const Ref<Scene> scene = m_scenes.back();
        m_scenes.pop_back();
        scene->cleanUp();
    }
}

void Stage::advance(double seconds)
{
    if (m_leaving) {
        m_fadeElapsed += seconds;
        if (m_fadeElapsed >= m_fadeSeconds) {
            m_leaving = nullptr;
        }
    }
}

// --- drawing --------------------------------------------------------------------------------------------

void Stage::draw(Canvas& canvas)
{
    if (!m_leaving) {
        drawScene(canvas, top());
        return;
    }
    // The old scene whitens, then the new one clears up.
    const float share = float(m_fadeElapsed / m_fadeSeconds);
    whiten(canvas, 1); // a scene that has emptied itself leaves no black behind
    drawScene(canvas, share < 0.5f ? m_leaving.get() : top());
    // At a quarter of the fade the old scene lies under half white, at the middle the new one
    // under full white, at three quarters under half.
    whiten(canvas, share < 0.5f ? 2 * share : 2 - 2 * share);
}

void Stage::whiten(Canvas& canvas, float opacity)
{
    canvas.opacity = opacity;
    canvas.color = kWhite;
    if (const Scene* scene = top()) {
        canvas.fill({0, 0, scene->size().width, scene->size().height}, kWhite);
    }
}

void Stage::drawScene(Canvas& canvas, Scene* scene)
{
    if (!scene || !scene->visible()) {
        return;
    }
    const Transform screen = canvas.transform;
    drawNode(canvas, *scene, screen, 1);
    // Grows no further: what lies inside a late node is drawn with it.
    for (size_t i = 0; i < m_late.size(); ++i) {
        // Copied, because drawNode() takes the transform by reference and an append to m_late
        // would move its storage. The clips set on the way down are undone by now, so a late node
        // is not cut by its ancestors.
        const Late late = m_late[i];
        drawNode(canvas, *late.node, late.parent, late.opacity);
    }
    m_late.clear();
    canvas.transform = screen;
}

void Stage::drawNode(Canvas& canvas, Node& node, const Transform& parent, float inherited)
{
    const Transform transform = parent * node.toParent();
    const float own = inherited * float(node.m_opacity) * (1 / 255.0f);
    if (own > 0) {
        canvas.transform = transform;
        canvas.opacity = own;
        canvas.color = node.m_color;
        node.draw(canvas);
    }
    // A node at opacity 0 is not drawn itself, but its children still are if it does not pass its
    // opacity on.
    const float below = node.m_passesOpacity ? own : inherited;
    if (node.m_family && below > 0) {
        drawChildren(canvas, node, transform, below);
    }
}

void Stage::drawChildren(Canvas& canvas, Node& node, const Transform& transform, float opacity)
{
    Canvas::Batch& batch = *canvas.m_batch;
    const Rect outside = batch.clip;
    const bool clips = node.clipsChildren();
    if (clips) {
        const Rect inside = common(outside, transform.bounds({0, 0, node.m_size.width, node.m_size.height}));
        if (inside.width <= 0 || inside.height <= 0) {
            return;
        }
        batch.setClip(inside);
    }
    // What can be seen, in the coordinates in which the children's boxes stand.
    const Rect seen = transform.inverse().bounds(batch.clip);
    Family& family = *node.m_family;
    family.arrange();
    // m_seen serves as a stack for the recursion: if this list ends at place 5, a child's list
    // begins there and is cut off again by its own resize. Indices stay valid when the vector
    // grows, where iterators would not.
    const size_t first = m_seen.size(), count = family.slots();
    for (size_t i = 0; i < count; ++i) {
        const Family::Entry& entry = family.entry(i);
        if (!entry.undrawn && (entry.everywhere || entry.box.touches(seen))) {
            m_seen.push_back(uint32_t(i));
        }
    }
    const size_t end = m_seen.size();
    for (size_t i = first; i < end; ++i) {
        if (i + kAhead < end) {
            fetch(family.at(m_seen[i + kAhead]));
        }
        if (const uint32_t slot = m_seen[i]; family.entry(slot).last) {
            m_late.push_back({family.at(slot), transform, opacity});
        } else {
            drawNode(canvas, *family.at(slot), transform, opacity);
        }
    }
    m_seen.resize(first);
    if (clips) {
        batch.setClip(outside);
    }
}

} // namespace engine
