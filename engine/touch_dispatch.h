#pragma once

#include "engine/input.h"
#include "engine/loop.h"
#include "engine/node.h"

#include <memory>
#include <optional>
#include <vector>

namespace engine {

struct Listener;

// Hands fingers and keys to the running scene, front to back. Whoever hears them may act at once: what comes
// too quick, too late or while a window waits is kept back here (touch_filter.cpp).
class TouchDispatcher
{
public:
    void beginFrame();
    void touches(TouchPhase phase, const std::vector<FingerEvent>& fingers);
    void cancelAll(); // the app goes to the background: nobody tells where the fingers end
    void key(int key);
    Widget* target(Vec2 point);
    const TouchAnswer& lastAnswer() const { return m_answer; }
    void openedOutside() { m_lastTap.outside = true; }
    void clear();

private:
    // Whoever may take a touch: a widget or a listener.
    struct Taker
    {
        Ref<Node> node;
        std::shared_ptr<Listener> listener;
    };
    struct Follower
    {
        Weak<Node> node;
        std::shared_ptr<Listener> listener;
        bool around = false; // a scroll view around the widget that was touched
    };
    // What lay in front when a finger went down. In the open that is the scene.
    struct Sight
    {
        Weak<Node> there, middle;
        bool open = false;
    };
    struct Finger
    {
        int hostId;
        Touch touch;
        std::vector<Follower> followers;
        std::optional<Sight> before; // none: it was turned away
    };
    struct Tap
    {
        Vec2 place;
        Sight before;
        int first = -1000, last = -1000; // frames in which it ended, and those turned away after it
        bool outside = false;            // what it opened isn't on this screen
    };
    // What listeners to all touches hear together.
    struct Batch
    {
        std::shared_ptr<Listener> listener;
        Touches touches;
    };

    std::vector<Taker> takersAt(Vec2 point);
    void collect(Node& node, const Transform& parent, Vec2 point, std::vector<Taker>& takers,
                 std::vector<Node*>& late);
    static void listenersOf(Node& node, std::vector<std::shared_ptr<Listener>>& listeners);
    void collectKeys(Node& node, std::vector<std::shared_ptr<Listener>>& listeners);

    // --- touch_filter.cpp ---
    Node* front(Vec2 point);
    Node* middle(const Node& from); // of the screen
    Sight look(Vec2 point);
    bool isSecondTap(Vec2 point);
    void noteTap(const Finger& finger);
    bool isCovered(const Finger& finger);
    void takeAway(Finger& finger);
    static Node* deafAround(Node& node);

    void begin(Finger& finger, std::vector<Batch>& batches);
    void follow(Finger& finger, TouchPhase phase, std::vector<Batch>& batches);
    void scrollOnly(Finger& finger, const Node& window);
    void tellWidget(Finger& finger, Follower& follower, TouchPhase phase);
    void cancelInside(Finger& finger, Node& view);
    bool isFollowed(const Node* widget) const;
    void deliver(TouchPhase phase, std::vector<Batch>& batches);
    // Listeners whose scene was covered when a finger was lifted hear of it once they are back.
    void settleDebts();

    std::vector<std::unique_ptr<Finger>> m_fingers;
    std::vector<Batch> m_debts;
    int m_frame = 0;
    Tap m_lastTap;
    TouchAnswer m_answer;
};

TouchDispatcher& touchDispatcher();
Vec2 middleOfScreen();

} // namespace engine
