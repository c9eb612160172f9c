/*
 * Carries finger and key events to the widgets and listeners of the top scene. touches() keeps a
 * Finger for each one that is down: begin() chooses its followers from takersAt(), and follow()
 * passes them the later phases. Widgets are told at once through tellWidget(), while most calls to
 * listeners are gathered in batches that deliver() makes at the end. Handlers may end listeners,
 * hide nodes or open windows, so nodes and listeners are held during a call and their state is
 * asked again before the next. beginFrame() must run each frame, to count frames, pay debts and
 * take away covered fingers.
 */
#include "engine/touch_dispatch.h"

#include "engine/edit_box.h"
#include "engine/family.h"
#include "engine/lifetime.h"
#include "engine/node_extras.h"
#include "engine/scroll.h"
#include "engine/stage.h"

#include <algorithm>
#include <iterator>
#include <ranges>

namespace engine {
namespace {

bool open(const Widget& widget)
{
    return widget.enabled() && widget.touchable() && widget.shown();
}

// The point is brought into the node's own space, where the box starts at 0, 0. At scale 2 a node
// of 100 by 50 holds the stage point 150, 80, which becomes 75, 40. A determinant of zero, as at
// scale 0, has no inverse, so it is ruled out first.
bool inBox(const Transform& toStage, Size size, Vec2 point)
{
    return toStage.a * toStage.d != toStage.b * toStage.c &&
           Rect{0, 0, size.width, size.height}.contains(toStage.inverse().apply(point));
}

// A listener with a key function hears keys and no touches; all others count as listeners to
// touches.
bool hearsTouches(const Listener& listener)
{
    return !listener.key;
}

const std::string& nameAround(const Node& node)
{
    const Node* around = &node;
    while (around->name().empty() && around->parent()) {
        around = around->parent();
    }
    return around->name();
}

} // namespace

TouchDispatcher& touchDispatcher()
{
    static auto& instance = *new TouchDispatcher; // outlives every static node
    return instance;
}

Widget* touchTarget(Vec2 stagePoint)
{
    return touchDispatcher().target(stagePoint);
}

const TouchAnswer& lastTouch()
{
    return touchDispatcher().lastAnswer();
}

void openedOutside()
{
    touchDispatcher().openedOutside();
}

// Followers are not told of any end. The frame count starts again at 0, and the -1000 in a fresh
// Tap keeps it from looking recent.
void TouchDispatcher::clear()
{
    *this = {};
}

void TouchDispatcher::beginFrame()
{
    ++m_frame;
    settleDebts();
    // takeAway() runs handlers, so the loop goes by index. It also empties the followers, after
    // which isCovered() is false and the finger isn't taken away a second time.
    for (size_t i = 0; i < m_fingers.size(); ++i) {
        if (isCovered(*m_fingers[i])) {
            takeAway(*m_fingers[i]);
        }
    }
}

// --- who lies at a point --------------------------------------------------------------------------------

// Front to back. Children stand before their parents.
void TouchDispatcher::collect(Node& node, const Transform& parent, Vec2 point, std::vector<Taker>& takers,
                              std::vector<Node*>& late)
{
    if (!node.visible()) {
        return;
    }
    const Transform transform = parent * node.toParent();
    // Outside the box of a node that clips, its children are skipped, but its own listeners are
    // still collected below: they hear touches anywhere, while a widget must have the point in its
    // box.
    if (node.m_family && (!node.clipsChildren() || inBox(transform, node.size(), point))) {
        for (Node* child : std::views::reverse(node.m_family->hearing())) {
            if (child->drawnLast()) {
                late.push_back(child);
            } else {
                collect(*child, transform, point, takers, late);
            }
        }
    }
    if (node.m_extras) {
        for (const auto& listener : node.m_extras->listeners) {
            if (hearsTouches(*listener)) {
                takers.push_back({&node, listener});
            }
        }
    }
    if (Widget* widget = node.asWidget(); widget && open(*widget) && inBox(transform, node.size(), point)) {
        takers.push_back({&node, nullptr});
    }
}

std::vector<TouchDispatcher::Taker> TouchDispatcher::takersAt(Vec2 point)
{
    std::vector<Taker> takers, above;
    Scene* scene = stage().top();
    if (!scene || stage().fading()) {
        return takers;
    }
    std::vector<Node*> late;
    collect(*scene, {}, point, takers, late);
    // What is drawn last lies in front.
    for (size_t i = 0; i < late.size(); ++i) {
        if (Node* node = late[i]; node->shown()) {
            collect(*node, node->parent()->toStage(), point, above, late);
        }
    }
    takers.insert(takers.begin(), above.begin(), above.end());
    return takers;
}

Widget* TouchDispatcher::target(Vec2 point)
{
    for (const Taker& taker : takersAt(point)) {
        if (!taker.listener) {
            return taker.node->asWidget();
        }
    }
    return nullptr;
}

// --- touches --------------------------------------------------------------------------------------------

void TouchDispatcher::touches(TouchPhase phase, const std::vector<FingerEvent>& fingers)
{
    std::vector<Batch> batches;
    for (const FingerEvent& event : fingers) {
        const Vec2 at{event.x, event.y};
        auto found = std::find_if(m_fingers.begin(), m_fingers.end(),
                                  [&](const auto& finger) { return finger->hostId == event.id; });
        if (phase == TouchPhase::Began) {
            // The old finger is cancelled and erased first, so that one host id stands for one
            // finger at a time.
            if (found != m_fingers.end()) { // its end was lost
                touches(TouchPhase::Cancelled, {event});
            }
            // The smallest free number: with 0 and 2 down, the new finger gets 1.
            int id = 0;
            while (std::any_of(m_fingers.begin(), m_fingers.end(),
                               [id](const auto& finger) { return finger->touch.id == id; })) {
                ++id;
            }
            m_fingers.push_back(std::make_unique<Finger>(Finger{event.id, {id, at, at, at}, {}}));
            begin(*m_fingers.back(), batches);
            continue;
        }
        if (found == m_fingers.end() || (phase == TouchPhase::Moved && (*found)->touch.location == at)) {
            continue;
        }
        Finger& finger = **found;
        finger.touch.previous = finger.touch.location;
        finger.touch.location = at;
        if (phase == TouchPhase::Ended) {
            noteTap(finger);
            // takeAway() cancels the followers and empties the list, so follow() below has nobody
            // left to tell of an ordinary end.
            if (isCovered(finger)) { // by what another finger has opened just now
                takeAway(finger);
            }
        }
        follow(finger, phase, batches);
        if (phase >= TouchPhase::Ended) {
            // Found by address, since a handler called in follow() may have changed the vector and
            // left the iterator stale.
            std::erase_if(m_fingers, [&](const auto& other) { return other.get() == &finger; });
        }
    }
    deliver(phase, batches);
}

void TouchDispatcher::cancelAll()
{
    // Copied first, because touches() erases from m_fingers as it goes.
    std::vector<FingerEvent> down;
    for (const auto& finger : m_fingers) {
        down.push_back({finger->hostId, finger->touch.location.x, finger->touch.location.y});
    }
    touches(TouchPhase::Cancelled, down);
}

void TouchDispatcher::begin(Finger& finger, std::vector<Batch>& batches)
{
    m_answer = {};
    // Both early returns leave finger.before empty. noteTap() knows by this that the finger was
    // turned away, and prolongs the wait after the last tap instead of noting a new one.
    if (isSecondTap(finger.touch.location)) {
        m_answer.refusal = "it is half of a double tap";
        return;
    }
    if (stage().fading()) {
        m_answer.refusal = "the screen changes";
        return;
    }
    // Looked at before typing ends or a handler runs, so that isSecondTap() can compare with what
    // lay there before the tap.
    finger.before = look(finger.touch.location);
    endTypingOutside(finger.touch.location);
    if (const Node* deaf = deafAround(*finger.before->there)) {
        m_answer.refusal = deaf->whyDeaf();
        scrollOnly(finger, *deaf);
        return;
    }
    m_answer.taker = nameAround(*finger.before->there);
    const auto follows = [&](const Node* node) {
        return std::any_of(finger.followers.begin(), finger.followers.end(),
                           [node](const Follower& f) { return !f.listener && f.node.get() == node; });
    };
    for (const Taker& taker : takersAt(finger.touch.location)) {
        const HandlerScope scope;
        if (const auto& listener = taker.listener) {
            if (listener->ended || !taker.node->shown()) {
                continue;
            }
            // A listener to all touches is not asked: it follows the finger, hears of it in
            // deliver() and can't stop it. A listener to single fingers is asked right here, and
            // its answer decides whether it follows.
            if (!listener->single.began) {
                finger.followers.push_back({taker.node, listener});
                batches.push_back({listener, {finger.touch}});
            } else if (listener->single.began(finger.touch)) {
                finger.followers.push_back({taker.node, listener});
                if (listener->single.swallow) {
                    return;
                }
            }
            continue;
        }
        Widget& widget = *taker.node->asWidget();
        if (!open(widget) || follows(&widget)) {
            continue;
        }
        // Read before the widget is told, as its handler may change it.
        const bool swallows = widget.swallowsTouches();
        if (!isFollowed(&widget)) { // a second finger on a pressed widget does nothing
            // The scroll views are gathered, from the inside out, before the widget hears of the
            // touch: its handler may take it out of the tree, and the way up would be lost.
            std::vector<Ref<Node>> around;
            for (Node* above = widget.parent(); above; above = above->parent()) {
                if (dynamic_cast<ScrollView*>(above)) {
                    around.push_back(above);
                }
            }
            finger.followers.push_back({taker.node, nullptr});
            tellWidget(finger, finger.followers.back(), TouchPhase::Began);
            for (const Ref<Node>& view : around) {
                if (open(*view->asWidget()) && !follows(view) && !isFollowed(view)) {
                    finger.followers.push_back({view, nullptr, true});
                    tellWidget(finger, finger.followers.back(), TouchPhase::Began);
                }
            }
        }
        if (swallows) {
            return;
        }
    }
}

// The lists of a window that waits can be read on.
void TouchDispatcher::scrollOnly(Finger& finger, const Node& window)
{
    for (const Taker& taker : takersAt(finger.touch.location)) {
        if (!taker.listener && dynamic_cast<ScrollView*>(taker.node.get()) && taker.node->liesIn(window) &&
            !isFollowed(taker.node)) {
            // Marked as around, so that a finger lifted without a drag ends as cancelled and
            // doesn't count as a tap in the list.
            finger.followers.push_back({taker.node, nullptr, true});
            tellWidget(finger, finger.followers.back(), TouchPhase::Began);
        }
    }
}

// Looks through all fingers, the asking one included. Followers that are listeners don't count,
// even when they sit on the same node.
bool TouchDispatcher::isFollowed(const Node* widget) const
{
    for (const auto& finger : m_fingers) {
        for (const Follower& follower : finger->followers) {
            if (!follower.listener && follower.node.get() == widget) {
                return true;
            }
        }
    }
    return false;
}

void TouchDispatcher::follow(Finger& finger, TouchPhase phase, std::vector<Batch>& batches)
{
    for (size_t i = 0; i < finger.followers.size(); ++i) {
        const HandlerScope scope;
        Follower& follower = finger.followers[i];
        const std::shared_ptr<Listener> listener = follower.listener;
        if (!listener) {
            tellWidget(finger, follower, phase);
            continue;
        }
        if (listener->ended) {
            continue;
        }
        const Ref<Node> node(listener->node);
        // The listener can't hear now. A move is dropped, but an end is kept as a debt, or the
        // listener would go on believing that the finger is down.
        if (!node->onStage() || stage().fading()) {
            if (phase >= TouchPhase::Ended) {
                m_debts.push_back({listener, {finger.touch}});
            }
        } else if (phase >= TouchPhase::Ended || node->shown()) {
            // On the stage but hidden, a node misses moves and still hears the end.
            batches.push_back({listener, {finger.touch}});
        }
    }
}

void TouchDispatcher::tellWidget(Finger& finger, Follower& follower, TouchPhase phase)
{
    const Ref<Node> node(follower.node.get());
    Widget* widget = node ? node->asWidget() : nullptr;
    if (!widget) {
        return;
    }
    auto* view = dynamic_cast<ScrollView*>(widget);
    // A widget that has closed since the touch began gets no call, only its state put back.
    // Without its node the follower no longer counts in isFollowed(), so a new finger can press
    // the widget later.
    if (!open(*widget)) {
        // Nobody tells it any more, so it must not wait for the end.
        widget->m_pressed = false;
        if (view) {
            view->m_finger = -1;
            view->m_dragging = false;
        }
        follower.node = nullptr;
        return;
    }
    if (follower.around && phase == TouchPhase::Ended && !view->dragging()) {
        phase = TouchPhase::Cancelled; // the tap belongs to the widget inside
    }
    const HandlerScope scope;
    widget->touched(phase, finger.touch);
    // Asked after the call, since it is this very move that may have started the drag.
    if (view && phase == TouchPhase::Moved && view->dragging()) {
        cancelInside(finger, *view);
    }
}

// A drag takes the finger away from what was touched inside the view.
void TouchDispatcher::cancelInside(Finger& finger, Node& view)
{
    for (Follower& follower : finger.followers) {
        Node* node = follower.node.get();
        if (!follower.listener && node && node != &view && node->liesIn(view) &&
            !dynamic_cast<ScrollView*>(node)) {
            // An empty follower stays in its place, so the list keeps its length for the loops
            // that are walking it, and a nested call doesn't find the widget again. Scroll views
            // and listeners keep the finger.
            Follower cancelled = std::exchange(follower, {});
            tellWidget(finger, cancelled, TouchPhase::Cancelled);
        }
    }
}

// Listeners to single fingers hear each by itself, the others all that changed together.
void TouchDispatcher::deliver(TouchPhase phase, std::vector<Batch>& batches)
{
    for (size_t i = 0; i < batches.size(); ++i) {
        const std::shared_ptr<Listener> listener = batches[i].listener;
        if (!listener) {
            continue;
        }
        // Later batches of the same listener are emptied into its first one. Batches of A with
        // finger 0, B with 0 and A with 1 become A with 0 and 1, then B with 0. Each comes with
        // exactly one touch, hence front().
        for (size_t j = i + 1; j < batches.size(); ++j) {
            if (batches[j].listener == listener) {
                batches[i].touches.push_back(batches[j].touches.front());
                batches[j].listener = nullptr;
            }
        }
        if (listener->ended) {
            continue;
        }
        const HandlerScope scope;
        const Ref<Node> hold(listener->node);
        if (listener->single.began) {
            const TouchListener& single = listener->single;
            // Began doesn't get here for single fingers: begin() has called that function itself
            // and made no batch of it.
            const auto& function = phase == TouchPhase::Moved   ? single.moved
                                   : phase == TouchPhase::Ended ? single.ended
                                                                : single.cancelled;
            for (const Touch& touch : batches[i].touches) {
                // Asked for each touch, as the function may end its own listener.
                if (function && !listener->ended) {
                    function(touch);
                }
            }
            continue;
        }
        const AllTouchesListener& all = listener->all;
        const auto& function = phase == TouchPhase::Began   ? all.began
                               : phase == TouchPhase::Moved ? all.moved
                               : phase == TouchPhase::Ended ? all.ended
                                                            : all.cancelled;
        if (function) {
            function(batches[i].touches);
        }
    }
}

void TouchDispatcher::settleDebts()
{
    if (m_debts.empty() || stage().fading()) {
        return;
    }
    std::vector<Batch> due;
    // A debt leaves the list when its listener has ended or is back on the stage; the others wait
    // on. Those due are delivered after the loop, because a handler may add new debts, which must
    // not happen while the list is being cleared. They hear Cancelled even if the finger was
    // lifted normally.
    std::erase_if(m_debts, [&](const Batch& debt) {
        const bool back = !debt.listener->ended && debt.listener->node->onStage();
        if (back) {
            due.push_back(debt);
        }
        return back || debt.listener->ended;
    });
    deliver(TouchPhase::Cancelled, due);
}

// --- keys -----------------------------------------------------------------------------------------------

void TouchDispatcher::listenersOf(Node& node, std::vector<std::shared_ptr<Listener>>& listeners)
{
    if (node.m_extras) {
        std::ranges::copy_if(node.m_extras->listeners, std::back_inserter(listeners),
                             [](const auto& listener) { return bool(listener->key); });
    }
}

// Children come before their parent and the last child first, the same order as for touches.
void TouchDispatcher::collectKeys(Node& node, std::vector<std::shared_ptr<Listener>>& listeners)
{
    if (node.m_family) {
        for (Node* child : std::views::reverse(node.m_family->hearing())) {
            collectKeys(*child, listeners);
        }
    }
    listenersOf(node, listeners);
}

// A key goes where a finger in the middle of the screen would go: to the nearest node around that listens.
// In the open everybody hears it; who acts on it tells the others by a latch of the game's own.
void TouchDispatcher::key(int key)
{
    if (!stage().top() || stage().fading()) {
        return;
    }
    std::vector<std::shared_ptr<Listener>> listeners;
    if (Node* widget = target(middleOfScreen())) {
        // Inside a deaf window the walk doesn't start, so nobody hears the key. Otherwise it ends
        // at the first node with key listeners, and all of that node's listeners are called.
        for (Node* node = deafAround(*widget) ? nullptr : widget; node && listeners.empty();
             node = node->parent()) {
            listenersOf(*node, listeners);
        }
    } else {
        collectKeys(*stage().top(), listeners);
    }
    const HandlerScope scope;
    for (const auto& listener : listeners) {
        // An earlier listener may have ended this one; the copied pointers keep it in memory until
        // then.
        if (!listener->ended) {
            const Ref<Node> hold(listener->node);
            listener->key(key);
        }
    }
}

} // namespace engine
