/*
 * Gives nodes a touchable box and builds pictures, panels and loading bars on it. A touch enters
 * through touched(), which tests it with hitBy(), reports it to the touch callback and, if it
 * ended inside, goes on to clicked(); click() joins at that last step. The drawing classes share
 * the rule that size() is the target box, but each decides for itself when a picture may change
 * that size.
 */
#include "engine/widget.h"

#include "engine/canvas.h"

#include <algorithm>

namespace engine {
namespace {

Rect whole(Size size)
{
    return {0, 0, size.width, size.height};
}

} // namespace

Widget::Widget()
{
    setAnchor(0.5f, 0.5f);
}

bool Widget::hitBy(Vec2 stagePoint) const
{
    const Transform transform = toStage();
    // A zero determinant, as with a scale of 0, has no inverse, so such a widget can't be hit.
    const bool flat = transform.a * transform.d == transform.b * transform.c;
    return !flat && whole(size()).contains(transform.inverse().apply(stagePoint));
}

void Widget::touched(TouchPhase phase, const Touch& touch)
{
    // A callback may remove the widget and release its last other reference; this one keeps it
    // alive to the end.
    const Ref<Widget> keep(this);
    const bool inside = hitBy(touch.location);
    if (phase == TouchPhase::Began) {
        m_touchDown = touch.location;
    } else if (phase == TouchPhase::Ended) {
        m_release = touch.location;
        if (!inside) {
            phase = TouchPhase::Cancelled;
        }
    }
    // Set before the callbacks, so they already see the new state.
    m_pressed = inside && (phase == TouchPhase::Began || phase == TouchPhase::Moved);

    // The callbacks are copied: they may replace themselves.
    const bool wasOnStage = onStage();
    if (const auto callback = m_onTouch) {
        callback(*this, phase);
    }
    const bool gone = wasOnStage && !onStage();
    // Asked after the touch callback, which may have disabled, hidden or removed the widget; then
    // no click follows. A disabled widget still gets its touch callback.
    if (phase == TouchPhase::Ended && !gone && m_enabled && m_touchable && visible()) {
        clicked();
    }
}

void Widget::clicked()
{
    if (const auto callback = m_onClick) {
        callback(*this);
    }
}

// Skips the touch callback and, unlike a real tap, asks neither for touchable nor for visible.
void Widget::click()
{
    const Ref<Widget> keep(this);
    if (m_enabled) {
        clicked();
    }
}

// --- ImageView ------------------------------------------------------------------------------------------

ImageView::ImageView()
{
    setDrawsInsideBox(true);
}

ImageView::ImageView(std::string_view file) : ImageView()
{
    setTexture(file);
}

bool ImageView::setTexture(std::string_view file)
{
    Texture* texture = textures().load(file);
    // When loading fails, the old picture stays.
    if (texture) {
        setTexture(Ref<Texture>(texture));
    }
    return texture != nullptr;
}

void ImageView::setTexture(const Ref<Texture>& texture)
{
    m_texture = texture;
    if (!m_sized && texture) {
        // The base version leaves m_sized false, so the next picture may change the size again.
        Widget::setSize(texture->size());
    }
}

void ImageView::setSize(Size size)
{
    m_sized = true;
    Widget::setSize(size);
}

void ImageView::draw(Canvas& canvas)
{
    if (m_texture) {
        canvas.nineSlice(*m_texture, whole(m_texture->size()), whole(size()), m_insets);
    }
}

// --- Panel ----------------------------------------------------------------------------------------------

Panel::Panel()
{
    setAnchor(0, 0);
    setDrawsInsideBox(true);
}

bool Panel::setPicture(std::string_view file, Insets insets)
{
    // Unlike in ImageView, a failed load takes the old picture away.
    m_texture = textures().load(file);
    m_insets = insets;
    return bool(m_texture);
}

void Panel::setFill(Color color, int opacity)
{
    m_fill = color;
    // Replaces the colour's own alpha. Without the clamp, 300 would wrap round to 44.
    m_fill.a = uint8_t(std::clamp(opacity, 0, 255));
    m_filled = true;
}

void Panel::draw(Canvas& canvas)
{
    if (m_filled) {
        canvas.fill(whole(size()), m_fill);
    }
    if (m_texture) {
        canvas.nineSlice(*m_texture, whole(m_texture->size()), whole(size()), m_insets);
    }
}

// --- LoadingBar -----------------------------------------------------------------------------------------

bool LoadingBar::setTexture(std::string_view file)
{
    m_texture = textures().load(file);
    // Only a bar without a size takes the picture's, so a second picture leaves the size as it is.
    if (m_texture && size() == Size{}) {
        setSize(m_texture->size());
    }
    return bool(m_texture);
}

void LoadingBar::setPercent(float percent)
{
    m_percent = percent > 0 ? std::min(percent, 100.0f) : 0; // also when it is no number
}

void LoadingBar::draw(Canvas& canvas)
{
    const float share = m_percent / 100;
    if (!m_texture || share <= 0) {
        return;
    }
    const Size picture = m_texture->size();
    const Rect target{0, 0, size().width * share, size().height};
    // The slices need room for both ends. With insets of 20 + 20, a bar 200 wide is sliced at 25
    // percent (50 wide) but not at 10 (20 wide).
    if (m_insets.left + m_insets.right > 0 && target.width >= m_insets.left + m_insets.right) {
        canvas.nineSlice(*m_texture, whole(picture), target, m_insets); // keeps its round end
    } else {
        // Cuts the picture by the same share instead of squeezing it: at 10 percent, the left 10
        // of 100 pixels show.
        canvas.picture(*m_texture, {0, 0, picture.width * share, picture.height}, target);
    }
}

} // namespace engine
