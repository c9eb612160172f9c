#pragma once

#include "engine/widget.h"

#include <functional>

namespace engine {

enum class Direction { None, Vertical, Horizontal, Both };

enum class ScrollEvent { ToTop = 0, ToBottom = 1, ToLeft = 2, ToRight = 3, Scrolling = 4, BounceTop = 5 };

// A window onto a larger inner container, which holds all children added here (origin lower left).
// At the top the inner y is view height − inner height, at the bottom 0.
class ScrollView : public Panel
{
public:
    ScrollView();
    Direction direction() const { return m_direction; }
    void setDirection(Direction direction) { m_direction = direction; }
    Size innerSize() const;
    void setInnerSize(Size size); // never smaller than the view
    Vec2 innerPosition() const;
    void setInnerPosition(Vec2 position);
    Node& inner() const { return *m_inner; }
    bool dragging() const { return m_dragging; }
    void jumpToTop();
    void jumpToBottom();
    void jumpToLeft();
    void jumpToPercent(float percent); // 0 = top
    void setClipping(bool on) { m_clipping = on; }
    void onScroll(std::function<void(ScrollView&, ScrollEvent)> callback)
    {
        m_onScroll = std::move(callback);
    }

    void setSize(Size size) override;
    void update(float seconds) override; // glides and bounces after a drag

protected:
    friend class TouchDispatcher;
    Node& holder() override;
    bool clipsChildren() const override { return m_clipping; }
    void touched(TouchPhase phase, const Touch& touch) override;
    void clicked() override; // a drag is no click

private:
    struct Range
    {
        Vec2 low, high; // where the inner container may rest
    };
    Range range() const;
    bool moveInner(Vec2 by, bool beyondEdges);

    Ref<Node> m_inner;
    std::function<void(ScrollView&, ScrollEvent)> m_onScroll;
    Direction m_direction = Direction::Vertical;
    Vec2 m_speed, m_dragFrom, m_moved;
    int m_finger = -1;
    bool m_clipping = true, m_dragging = false;
};

// A vertical scroll view that places its items below each other; their own positions are ignored.
class ListView : public ScrollView
{
public:
    float itemMargin() const { return m_margin; }
    void setItemMargin(float margin);
    void append(const Ref<Node>& item);
    void removeItems();
    Node* item(int index) const;
    int itemCount() const;

private:
    void arrange();
    float m_margin = 0;
};

} // namespace engine
