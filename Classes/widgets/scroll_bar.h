#pragma once

#include "engine/node.h"

namespace engine {
class NineSprite;
class ScrollView;
} // namespace engine

// A thin bar at a list's right edge: its length tells how much of the list is seen, its place where.
class ScrollBarView : public engine::ColorLayer
{
public:
    enum BarType {
        VerticalBar = 1,
        Vertical = 2,
    };

    // Stands beside the list, in the list's parent; null when the list has none.
    static ScrollBarView* create(engine::ScrollView* view, int zOrder, int tag, BarType type = Vertical);
    explicit ScrollBarView(engine::ScrollView* view);

    void refresh(); // for the list's scroll events
    void follow();  // after the list was moved by the game

private:
    void measure();
    void moveBar(float y);

    engine::Weak<engine::ScrollView> m_scrollView;
    engine::NineSprite* m_bar;
    float m_viewLength = 0;
    float m_contentLength = 0;
    float m_barLength = 0;
    bool m_first = true;
};

// The same for a bar that the layout brings along: sizes and places it once, then moves it.
void setScrollBar(engine::Node* bar, engine::ScrollView* view, bool setup);
