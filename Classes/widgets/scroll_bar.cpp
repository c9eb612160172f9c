/*
 * Shows the scroll position of a list by a thin bar, in two ways: ScrollBarView makes a bar of its
 * own beside the list, setScrollBar() works on a bar that exists already. ScrollBarView measures
 * the list when it is made; refresh() measures again if the height of the content has changed,
 * then turns the list's inner position into a height for the bar.
 */
#include "widgets/scroll_bar.h"

#include "engine/scroll.h"
#include "engine/sprite.h"

namespace {
constexpr float kBarWidth = 4;
constexpr float kShortestBar = 8;
} // namespace

ScrollBarView* ScrollBarView::create(engine::ScrollView* view, int zOrder, int tag, BarType)
{
    return view && view->parent() ? view->parent()->add(engine::make<ScrollBarView>(view), zOrder, tag)
                                  : nullptr;
}

ScrollBarView::ScrollBarView(engine::ScrollView* view)
    : ColorLayer(engine::Color{0, 0, 0, 0}), m_scrollView(view)
{
    setAnchor(0, 0);
    m_bar = add(engine::make<engine::NineSprite>("res/award/scroll.png", engine::Insets{1, 1, 1, 1},
                                                 engine::Rect{0, 0, kBarWidth, kShortestBar}));
    m_bar->setSize({kBarWidth, kShortestBar});
    m_bar->setAnchor(0.5f, 0);
    m_bar->setPosition(kBarWidth * 0.5f, 0);

    const engine::Rect box = view->box();
    setScale(view->scale());
    // The list's scale is taken over, so the bar's width has to be scaled as well to end at the
    // list's right edge. Inside this layer y runs from 0 at the bottom to m_viewLength.
    setPosition(box.right() - kBarWidth * scale(), box.y);
    m_viewLength = view->size().height;
    measure();
    moveBar(m_viewLength - m_barLength);
}

void ScrollBarView::measure()
{
    m_contentLength = m_scrollView->innerSize().height;
    setVisible(m_contentLength > m_viewLength);
    // The bar is to the view as the view is to the content: 300 of 1200 in sight gives 300 * 300 /
    // 1200 = 75.
    m_barLength = m_contentLength > 0 ? m_viewLength * m_viewLength / m_contentLength : m_viewLength;
    if (m_barLength >= kShortestBar && m_barLength < m_viewLength) {
        m_bar->setSize({kBarWidth, m_barLength});
    }
}

void ScrollBarView::moveBar(float y)
{
    m_bar->setPosition(m_bar->x(), y);
}

void ScrollBarView::refresh()
{
    if (!m_scrollView) {
        return;
    }
    if (m_scrollView->innerSize().height != m_contentLength) {
        measure();
    }
    const float top = m_viewLength - m_barLength;
    // The first call puts the bar at the top wherever the list stands. follow() clears the flag
    // beforehand, so that a jump made by the game shows at once.
    if (m_first) {
        m_first = false;
        moveBar(top);
        return;
    }
    if (m_contentLength <= 0) {
        return;
    }
    const float position = m_scrollView->innerPosition().y;
    // With a view of 300, content of 1200 and a bar of 75, the list's top has the inner position
    // -900: (900 - 300) / 1200 * 300 + 75 = 225, which equals top. At the list's end the position
    // is 0 and y becomes 0.
    const float y = (-position - m_viewLength) / m_contentLength * m_viewLength + m_barLength;
    // Beyond the ends the list is only bouncing.
    if (y >= 0 && y <= top + 1) {
        moveBar(y);
    }
}

void ScrollBarView::follow()
{
    m_first = false;
    refresh();
}

void setScrollBar(engine::Node* bar, engine::ScrollView* view, bool setup)
{
    if (!bar || !view) {
        return;
    }
    const float height = view->size().height, inner = view->innerSize().height;
    // Takes the view's position for its middle, so this is its upper edge.
    const float top = view->y() + height * 0.5f;
    if (setup) {
        if (inner > height) {
            bar->setSize({kBarWidth, height * height / inner});
        } else {
            bar->setVisible(false);
        }
        bar->setAnchor(0.5f, 0.5f);
        bar->setPosition(view->x() + (view->size().width - bar->size().width) * 0.5f,
                         top - bar->size().height * 0.5f);
        return;
    }
    const float range = inner - height;
    if (range > 0) {
        // From here on y means the bar's upper edge. With height 300, inner 1200 and a bar of 75,
        // position -900 leaves it at the top and position 0 lowers it by 225.
        bar->setAnchor(0.5f, 1);
        bar->setPosition(bar->x(),
                         top - (height - bar->size().height) * (range + view->innerPosition().y) / range);
    }
}
