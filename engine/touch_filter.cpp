#include "engine/director.h"
#include "engine/scroll.h"
#include "engine/stage.h"
#include "engine/touch_dispatch.h"

#include <algorithm>
#include <cmath>

// What a finger may no longer do, or not yet.

namespace engine {
namespace {

constexpr float kTapWay = 15; // farther, and it was a drag
constexpr int kSecondFrames = 10;
constexpr float kSecondWay = 40;
constexpr int kMostFrames = 30;     // for which people who go on tapping are held off
constexpr float kCoverShare = 0.1f; // of the screen; a long press may bring up smaller buttons

float distance(Vec2 a, Vec2 b)
{
    return std::hypot(a.x - b.x, a.y - b.y);
}

float area(Size size)
{
    return size.width * size.height;
}

// On the screen, whatever scales it.
float shownArea(const Node& node)
{
    const Transform at = node.toStage();
    return area(node.size()) * std::abs(at.a * at.d - at.b * at.c);
}

} // namespace

Vec2 middleOfScreen()
{
    const Size screen = director().visibleSize();
    return {screen.width / 2, screen.height / 2};
}

// --- the second half of a double tap ----------------------------------------------------------------------

Node* TouchDispatcher::front(Vec2 point)
{
    Widget* widget = target(point);
    return widget ? static_cast<Node*>(widget) : stage().top();
}

// What lies there as seen from a widget: the branch of the tree that leads away from it. A page may fill anew
// without another window, and a list may be made anew: what lies around it counts.
Node* TouchDispatcher::middle(const Node& from)
{
    Node* found = front(middleOfScreen());
    for (Node* around = found; around; around = around->parent()) {
        if (dynamic_cast<ScrollView*>(around)) {
            found = around->parent();
        }
    }
    while (found->parent() && !from.liesIn(*found->parent())) {
        found = found->parent();
    }
    return found;
}

TouchDispatcher::Sight TouchDispatcher::look(Vec2 point)
{
    Node* there = front(point);
    return {there, middle(*there), there == stage().top()};
}

// The first tap has opened or closed something: another widget lies there now, or in the middle of the
// screen. After a tap in the open the middle tells nothing, where people and their balloons walk about.
bool TouchDispatcher::isSecondTap(Vec2 point)
{
    const Tap& tap = m_lastTap;
    if (m_frame - tap.last > kSecondFrames || distance(point, tap.place) > kSecondWay) {
        return false;
    }
    Node* there = front(tap.place);
    return tap.outside || there != tap.before.there.get() ||
           (!tap.before.open && middle(*there) != tap.before.middle.get());
}

void TouchDispatcher::noteTap(const Finger& finger)
{
    if (distance(finger.touch.location, finger.touch.start) > kTapWay) {
        return;
    }
    if (finger.before) {
        m_lastTap = {finger.touch.start, *finger.before, m_frame, m_frame};
    } else if (m_frame - m_lastTap.first <= kMostFrames) {
        m_lastTap.last = m_frame;
    }
}

// --- a finger that was down when something opened over it -------------------------------------------------

// Something large that takes touches lies between the place where it came down and what it holds.
bool TouchDispatcher::isCovered(const Finger& finger)
{
    if (finger.followers.empty()) {
        return false;
    }
    const auto holds = [&](const Taker& taker) {
        return std::ranges::any_of(finger.followers, [&](const Follower& follower) {
            Node* held = follower.node.get();
            return (follower.listener && follower.listener == taker.listener) ||
                   (held && held->asWidget() && taker.node->liesIn(*held));
        });
    };
    const float large = area(director().visibleSize()) * kCoverShare;
    const auto covers = [&](const Taker& taker) {
        return !taker.listener && taker.node->asWidget()->swallowsTouches() &&
               shownArea(*taker.node) >= large;
    };
    const std::vector<Taker> takers = takersAt(finger.touch.start);
    const auto held = std::ranges::find_if(takers, holds);
    return held != takers.end() && std::any_of(takers.begin(), held, covers);
}

void TouchDispatcher::takeAway(Finger& finger)
{
    std::vector<Batch> batches;
    follow(finger, TouchPhase::Cancelled, batches);
    finger.followers.clear();
    deliver(TouchPhase::Cancelled, batches);
    m_answer.refusal = "something has opened over it";
}

// --- a window that waits or goes --------------------------------------------------------------------------

Node* TouchDispatcher::deafAround(Node& node)
{
    Node* around = &node;
    while (around && !around->whyDeaf()) {
        around = around->parent();
    }
    return around;
}

} // namespace engine
