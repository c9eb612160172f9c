#pragma once

#include "engine/input.h"
#include "engine/loop.h"
#include "engine/node.h"

#include <memory>
#include <vector>

namespace engine {

struct Listener;

// Hands fingers and keys to the running scene, front to back.
class TouchDispatcher
{
public:
    void touches(TouchPhase phase, const std::vector<FingerEvent>& fingers);
    void cancelAll(); // the app goes to the background: nobody tells where the fingers end
    void key(int key);
    // Listeners whose scene was covered when a finger was lifted hear of it once they are back.
    void settleDebts();
    Widget* target(Vec2 point);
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
    struct Finger
    {
        int hostId;
        Touch touch;
        std::vector<Follower> followers;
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
    void collectKeys(Node& node, std::vector<std::shared_ptr<Listener>>& listeners);

    void begin(Finger& finger, std::vector<Batch>& batches);
    void follow(Finger& finger, TouchPhase phase, std::vector<Batch>& batches);
    void tellWidget(Finger& finger, Follower& follower, TouchPhase phase);
    void cancelInside(Finger& finger, Node& view);
    bool isFollowed(const Node* widget) const;
    bool isCovered(Node& widget, Vec2 point);
    void deliver(TouchPhase phase, std::vector<Batch>& batches);

    std::vector<std::unique_ptr<Finger>> m_fingers;
    std::vector<Batch> m_debts;
};

TouchDispatcher& touchDispatcher();

} // namespace engine
