#pragma once

#include "engine/actions.h"
#include "engine/geometry.h"
#include "engine/input.h"
#include "engine/object.h"

#include <functional>
#include <limits>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Canvas;
class Family;
class Scene;
class Widget;

inline constexpr int kNoTag = -1;
inline constexpr float kNoShare = std::numeric_limits<float>::quiet_NaN(); // on an axis without a share

// A thing on the screen, or a group of them. Owns its children; everybody else holds plain or weak pointers.
class Node : public Object
{
public:
    Node();
    ~Node() override;

    // --- children -------------------------------------------------------------------------------
    // Children stand in order of z, equals by arrival; drawn first to last, touched last to first.
    template <class T> T* add(const Ref<T>& child, int z = 0)
    {
        addNode(child.get(), z);
        return child.get();
    }
    template <class T> T* add(const Ref<T>& child, int z, int tag)
    {
        child->setTag(tag);
        return add(child, z);
    }
    template <class T> T* add(const Ref<T>& child, int z, std::string_view name)
    {
        child->setName(name);
        return add(child, z);
    }

    // Leaves the parent for good: ends actions, timers, updates, listeners and pending callbacks of the
    // whole subtree. Harmless without a parent.
    void removeFromParent();
    void removeChild(Node* child);
    bool removeChild(int tag); // takes exactly one, the first match
    void removeAllChildren();

    Node* parent() const { return m_parent; }
    bool liesIn(const Node& other) const; // at any depth; also in itself
    const std::vector<Ref<Node>>& children() const;

    // Direct children only; the first match in child order.
    Node* child(std::string_view name) const;
    Node* child(int tag) const;
    // Null also when the child is of another kind.
    template <class T> T* find(std::string_view name) const
    {
        Node* any = child(name);
        T* found = dynamic_cast<T*>(any);
        if (any && !found) {
            missed(name);
        }
        return found;
    }
    template <class T> T* find(int tag) const { return dynamic_cast<T*>(child(tag)); }

    virtual Widget* asWidget() { return nullptr; }

    const std::string& name() const;
    void setName(std::string_view name);
    int tag() const { return m_tag; }
    void setTag(int tag);
    int z() const { return m_z; }
    void setZ(int z); // puts the node last among its equals

    // --- place ----------------------------------------------------------------------------------
    Vec2 position() const { return m_position; }
    float x() const { return m_position.x; }
    float y() const { return m_position.y; }
    void setPosition(Vec2 position);
    void setPosition(float x, float y) { setPosition(Vec2{x, y}); }
    Vec2 anchor() const { return m_anchor; }
    void setAnchor(float x, float y);
    Size size() const { return m_size; }
    virtual void setSize(Size size);
    float scaleX() const { return m_scale.x; }
    float scaleY() const { return m_scale.y; }
    float scale() const { return m_scale.x; }
    void setScale(float scale) { setScale(scale, scale); }
    void setScale(float x, float y);
    void setScaleY(float y) { setScale(m_scale.x, y); }
    float rotation() const { return m_rotation; } // degrees, clockwise
    void setRotation(float degrees);
    // A layer ignores its anchor when it is placed: its position means its lower left corner.
    bool placedByAnchor() const { return m_placedByAnchor; }
    void setPlacedByAnchor(bool on);
    // The box in the parent's coordinates.
    Rect box() const;

    // Place and size as shares of the parent, as layouts give them; they follow its size until place or size
    // are set otherwise. Reading works the share out when none was set.
    Vec2 positionShare() const;
    void setPositionShare(Vec2 share);
    Vec2 sizeShare() const;
    void setSizeShare(Vec2 share);

    const Transform& toParent() const; // own coordinates → parent's
    Transform toStage() const;         // own coordinates → screen
    Vec2 toStage(Vec2 point) const { return toStage().apply(point); }
    Vec2 fromStage(Vec2 point) const { return toStage().inverse().apply(point); }

    // --- look -----------------------------------------------------------------------------------
    bool visible() const { return m_visible; } // the own flag, whatever the parents show
    void setVisible(bool visible);
    bool shown() const; // on the stage, and visible with all its parents
    int opacity() const { return m_opacity; }
    void setOpacity(int opacity); // one byte: larger values wrap
    Color color() const { return m_color; }
    virtual void setColor(Color color); // never passes down
    // Nodes of a layout pass their opacity to everything below them; nodes made in code don't.
    bool passesOpacity() const { return m_passesOpacity; }
    void setPassesOpacity(bool on) { m_passesOpacity = on; }

    // --- time -----------------------------------------------------------------------------------
    // Once a frame until unscheduled; overridden by whoever schedules it.
    virtual void update(float seconds);
    void scheduleUpdate();
    void unscheduleUpdate();
    // At most one call a frame. The name serves to stop or replace the timer.
    void every(float seconds, std::string_view name, std::function<void(float)> function);
    void once(float seconds, std::string_view name, std::function<void()> function);
    void stopTimer(std::string_view name);

    void run(const Ref<Action>& action);
    void stopActions();
    int runningActions() const;

    void pause(); // no updates, timers or actions until resume()
    void resume();
    bool paused() const { return m_paused; }

    bool onStage() const { return m_onStage; }
    Scene* scene() const;

    // --- input ----------------------------------------------------------------------------------
    // Listeners end with the node. Several may be set.
    void listen(AllTouchesListener listener);
    void listen(TouchListener listener);
    void listenKeys(KeyListener listener);
    void stopListening();
    // Why neither it nor anything in it takes taps and keys just now; null when they do.
    virtual const char* whyDeaf() const { return nullptr; }

protected:
    // Entering and leaving the stage; call the base.
    virtual void onEnter();
    virtual void onExit();
    // Draws the node itself; its transform, colour and opacity are set on the canvas.
    virtual void draw(Canvas& canvas);
    // True for a node that draws nothing outside its box: it is skipped while that is off the screen.
    void setDrawsInsideBox(bool on);
    // True for what cuts its children off at its box (scroll views).
    virtual bool clipsChildren() const { return false; }
    // True for what lies above everything else, whatever its z (web views).
    virtual bool drawnLast() const { return false; }
    // Where children go that are added from outside: scroll views have an inner container.
    virtual Node& holder() { return *this; }
    const Node& holder() const { return const_cast<Node*>(this)->holder(); }
    // The parent changed its size: shares are worked out anew.
    virtual void parentResized();
    void addNode(Node* child, int z);

private:
    friend class Family;          // keeps the children
    friend class Scheduler;       // updates, timers, actions
    friend class Stage;           // scenes, drawing
    friend class TouchDispatcher; // hit tests
    friend void layOutAgain(Node& root);
    struct Extras; // what few nodes have: name, shares, listeners, actions

    void missed(std::string_view name) const; // counted for tests
    Extras& extras();
    void enter();
    void exit();
    void passOnStage(bool on);
    void cleanUp();
    void transformChanged();
    void lookChanged();

    // In the order in which drawing reads them.
    std::unique_ptr<Family> m_family;
    mutable Transform m_toParent;
    Color m_color;
    uint8_t m_opacity = 255;
    bool m_visible : 1 = true;
    bool m_passesOpacity : 1 = false;
    mutable bool m_transformDirty : 1 = true;
    bool m_placedByAnchor : 1 = true;
    bool m_paused : 1 = false;
    bool m_onStage : 1 = false;
    bool m_drawsInsideBox : 1 = false;
    Size m_size;
    Vec2 m_position, m_anchor, m_scale{1, 1};
    float m_rotation = 0;
    int m_tag = kNoTag;
    int m_z = 0;
    uint32_t m_slot = 0; // place among the parent's children
    Node* m_parent = nullptr;
    std::unique_ptr<Extras> m_extras;
};

// As large as the visible area, scales about its centre.
class Layer : public Node
{
public:
    Layer();
};

class ColorLayer : public Layer
{
public:
    explicit ColorLayer(Color color);
    ColorLayer(Color color, Size size);

protected:
    void draw(Canvas& canvas) override;
};

class Scene : public Node
{
public:
    Scene();
    // A scene that holds one layer.
    static Ref<Scene> with(const Ref<Node>& layer);
};

} // namespace engine
