/*
 * Moves an inner node behind a smaller view, and stacks list items on it. The inner position runs
 * from view size minus inner size, where top and right show, up to 0, where bottom and left show.
 * touched() follows one finger and schedules update(), which measures the speed while the finger
 * is down. After that it pulls the content back inside the edges or lets it glide, and unschedules
 * itself at rest. ListView lays its items out anew after each change and sets the inner size from
 * them.
 */
#include "engine/scroll.h"

#include "engine/text.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr float kDragDistance = 10; // farther, and a touch scrolls instead of tapping
constexpr float kFriction = 4;      // share of the speed lost a second, roughly
constexpr float kSpringBack = 12;
constexpr float kSlowest = 8; // units a second
constexpr float kAtRest = 0.5f;

float length(Vec2 v)
{
    return std::hypot(v.x, v.y);
}

} // namespace

ScrollView::ScrollView()
{
    m_touchable = true;
    m_swallows = false;
    auto inner = make<Node>();
    add(inner);
    // Set only after add(), so holder() still names the view itself while the inner node is being
    // added.
    m_inner = inner;
}

Node& ScrollView::holder()
{
    return m_inner ? *m_inner : *this;
}

Size ScrollView::innerSize() const
{
    return m_inner->size();
}

Vec2 ScrollView::innerPosition() const
{
    return m_inner->position();
}

// A change of either size keeps the distance to the top.
void ScrollView::setSize(Size size)
{
    const float scrolled = innerPosition().y - range().low.y;
    Panel::setSize(size);
    const Size inner = innerSize();
    // The inner node is never smaller than the view. This keeps the low end of range() at or below
    // 0, as std::clamp requires.
    m_inner->setSize({std::max(inner.width, size.width), std::max(inner.height, size.height)});
    setInnerPosition({innerPosition().x, range().low.y + scrolled});
}

void ScrollView::setInnerSize(Size inner)
{
    // With a view of 100 and an inner height of 300, low is -200 and position -150 is 50 from the
    // top. If the inner height grows to 400, low is -300 and the position becomes -250.
    const float scrolled = innerPosition().y - range().low.y;
    m_inner->setSize({std::max(inner.width, size().width), std::max(inner.height, size().height)});
    setInnerPosition({innerPosition().x, range().low.y + scrolled});
}

ScrollView::Range ScrollView::range() const
{
    return {{size().width - innerSize().width, size().height - innerSize().height}, {0, 0}};
}

void ScrollView::setInnerPosition(Vec2 position)
{
    const Range edge = range();
    m_inner->setPosition(std::clamp(position.x, edge.low.x, edge.high.x),
                         std::clamp(position.y, edge.low.y, edge.high.y));
    // Any jump or change of size also ends a glide.
    m_speed = {};
}

void ScrollView::jumpToTop()
{
    setInnerPosition({innerPosition().x, range().low.y});
}

void ScrollView::jumpToBottom()
{
    setInnerPosition({innerPosition().x, 0});
}

void ScrollView::jumpToLeft()
{
    setInnerPosition({0, innerPosition().y});
}

void ScrollView::jumpToPercent(float percent)
{
    // 0 is the top and 100 the bottom: with low at -200, 25 percent gives -150.
    setInnerPosition({innerPosition().x, range().low.y * (1 - std::clamp(percent, 0.0f, 100.0f) / 100)});
}

// Moves in the allowed directions, beyond the edges at half the way, and tells the listener.
bool ScrollView::moveInner(Vec2 by, bool beyondEdges)
{
    const Range edge = range();
    const Vec2 from = innerPosition();
    const auto moved = [&](float at, float way, float low, float high, Direction direction) {
        if (m_direction != Direction::Both && m_direction != direction) {
            return at;
        }
        const bool outside = at + way < low || at + way > high;
        // The limits are widened to the current position, so content already outside is not
        // snapped back, yet gets no farther out. With high at 0 and the content at 10, a way of 5
        // leaves it at 10 and a way of -4 moves it to 6.
        return outside && beyondEdges ? at + way / 2
                                      : std::clamp(at + way, std::min(at, low), std::max(at, high));
    };
    const Vec2 to{moved(from.x, by.x, edge.low.x, edge.high.x, Direction::Horizontal),
                  moved(from.y, by.y, edge.low.y, edge.high.y, Direction::Vertical)};
    // False tells update() that a glide has reached its end.
    if (to == from) {
        return false;
    }
    m_inner->setPosition(to);
    // Calls a copy, so the handler may replace m_onScroll while it runs.
    if (const auto callback = m_onScroll) {
        callback(*this, ScrollEvent::Scrolling);
    }
    return true;
}

void ScrollView::touched(TouchPhase phase, const Touch& touch)
{
    // Handlers called below may drop the last other reference to the view.
    const Ref<ScrollView> keep(this);
    // Only the first finger scrolls; a negative m_finger means that none is down.
    if (phase == TouchPhase::Began && m_finger < 0) {
        m_finger = touch.id;
        m_dragFrom = fromStage(touch.location);
        m_speed = m_moved = {};
        m_dragging = false;
    }
    if (touch.id == m_finger && phase == TouchPhase::Moved) {
        const Vec2 at = fromStage(touch.location);
        const Vec2 way = at - m_dragFrom;
        const float across = m_direction == Direction::Vertical     ? std::abs(way.y)
                             : m_direction == Direction::Horizontal ? std::abs(way.x)
                             : m_direction == Direction::Both       ? length(way)
                                                                    : 0;
        // Measured from where the finger came down, and only along the allowed direction. The way
        // up to this point is not made up for, as only the latest step moves the content.
        if (!m_dragging && across >= kDragDistance) {
            m_dragging = true;
            scheduleUpdate();
        }
        if (m_dragging) {
            const Vec2 step = at - fromStage(touch.previous);
            m_moved = m_moved + step;
            moveInner(step, true);
        }
    }
    // Comes before m_dragging is reset, so that clicked() can still tell the end of a drag from a
    // tap.
    Widget::touched(phase, touch);
    if (touch.id == m_finger && phase >= TouchPhase::Ended) {
        m_finger = -1;
        m_dragging = false;
    }
}

void ScrollView::clicked()
{
    if (!m_dragging) {
        Panel::clicked();
    }
}

void ScrollView::update(float seconds)
{
    if (seconds <= 0) {
        return;
    }
    if (m_finger >= 0) {
        // Smooths the speed over frames: 10 units in 0.05 s are 200 a second, which from rest
        // gives 120, then 168. A finger that holds still adds nothing, so the speed fades and the
        // release starts no glide.
        m_speed = m_speed * 0.4f + m_moved * (0.6f / seconds);
        m_moved = {};
        return;
    }
    const Range edge = range();
    const Vec2 at = innerPosition();
    const Vec2 rest{std::clamp(at.x, edge.low.x, edge.high.x), std::clamp(at.y, edge.low.y, edge.high.y)};
    if (rest != at) {
        m_speed = {};
        const Vec2 back = rest - at;
        const bool close = length(back) < kAtRest;
        // At 1/30 s a frame covers 0.4 of the way back. The limit of 1 stops a slow frame from
        // overshooting, and the last half unit is closed in one go, so the approach ends.
        m_inner->setPosition(close ? rest : at + back * std::min(1.0f, kSpringBack * seconds));
        if (const auto callback = m_onScroll) {
            callback(*this, ScrollEvent::Scrolling);
        }
        return;
    }
    const bool moved = length(m_speed) > kSlowest && moveInner(m_speed * seconds, false);
    // The exponential makes the slowing independent of the frame rate.
    m_speed = m_speed * std::exp(-kFriction * seconds);
    if (!moved) {
        m_speed = {};
        unscheduleUpdate();
    }
}

// --- ListView -------------------------------------------------------------------------------------------

void ListView::setItemMargin(float margin)
{
    m_margin = margin;
    arrange();
}

void ListView::append(const Ref<Node>& item)
{
    auto* text = dynamic_cast<Text*>(item.get());
    if (text && text->area().width <= 0 && text->size().width > size().width && size().width > 0) {
        text->setArea({size().width, 0}); // what sticks out could never be read
    }
    add(item);
    arrange();
}

void ListView::removeItems()
{
    inner().removeAllChildren();
    arrange();
    jumpToTop();
}

Node* ListView::item(int index) const
{
    return index >= 0 && index < itemCount() ? inner().children()[size_t(index)].get() : nullptr;
}

int ListView::itemCount() const
{
    return int(inner().children().size());
}

void ListView::arrange()
{
    const auto height = [](const Node& item) { return item.size().height * std::abs(item.scaleY()); };
    // Starts one margin short because n items have n - 1 gaps: heights 20 and 30 with margin 5
    // give -5 + 25 + 35 = 55. The negative total of an empty list is raised to the view's height
    // by setInnerSize.
    float total = -m_margin;
    for (const Ref<Node>& item : inner().children()) {
        total += height(*item) + m_margin;
    }
    setInnerSize({size().width, total});
    // Uses the real inner height, not total, so a short list hangs from the top of the view.
    float top = innerSize().height;
    for (const Ref<Node>& item : inner().children()) {
        const Vec2 anchor = item->placedByAnchor() ? item->anchor() : Vec2{};
        // Puts the left edge at 0 and the upper edge at top, wherever the anchor lies: with top
        // 100, height 20 and anchor.y 0.5, y is 90.
        item->setPosition(anchor.x * item->size().width * std::abs(item->scaleX()),
                          top - (1 - anchor.y) * height(*item));
        top -= height(*item) + m_margin;
    }
}

} // namespace engine
