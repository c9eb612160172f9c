/*
 * Flattens a scene into a list of what it draws, with boxes in stage coordinates and, for whatever
 * takes taps, the share of it that a finger really reaches. The walk goes depth first and hands
 * clip, opacity and scrolling down from parent to child. Items refer to each other by index: a
 * parent comes before its children, and its end is one past its last descendant. Touches are tried
 * on the live engine, so whatever covers a button there lowers its reach.
 */
#include "boxes.h"

#include "engine/button.h"
#include "engine/director.h"
#include "engine/edit_box.h"
#include "engine/scroll.h"
#include "engine/web_view.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace {

constexpr int kFingers = 5; // points tried along each side of a button

// A finger finds the node: it, or something in it, would get the touch.
bool foundAt(const Node& node, Vec2 point)
{
    // The climb goes from the node that was hit up through its parents; past the root it ends with
    // null, which means not found.
    const Node* at = touchTarget(point);
    while (at && at != &node) {
        at = at->parent();
    }
    return at;
}

// Gives the share of 25 points that find the node, so 10 hits make 0.4. The points lie at 1/6 to
// 5/6 of each side, so the very edges aren't tried.
float reachOf(const Node& node, const Rect& seen)
{
    int found = 0;
    for (int i = 0; i < kFingers * kFingers; ++i) {
        const float x = float(i % kFingers + 1) / (kFingers + 1),
                    y = float(i / kFingers + 1) / (kFingers + 1);
        found += foundAt(node, {seen.x + seen.width * x, seen.y + seen.height * y});
    }
    return float(found) / (kFingers * kFingers);
}

bool takesTaps(const Widget& widget)
{
    return widget.touchable() && widget.enabled() &&
           (dynamic_cast<const Button*>(&widget) || dynamic_cast<const CheckBox*>(&widget) ||
            dynamic_cast<const EditBox*>(&widget));
}

class Collector
{
public:
    explicit Collector(const Node* hidden) : m_hidden(hidden) {}

    void walk(Node& node, size_t parent, const Rect& clip, float opacity, bool scrolled = false)
    {
        if (!node.visible() || &node == m_hidden) {
            return;
        }
        // Kept as an index, because the list grows during the walk and a reference into it could
        // be left dangling.
        const size_t me = items.size();
        items.push_back(look(node, parent, clip, opacity * float(node.opacity()) / 255));
        items[me].scrolled = scrolled;
        if (auto* button = dynamic_cast<Button*>(&node); button && !button->title().empty()) {
            addTitle(*button, me);
        }
        const bool cuts = dynamic_cast<ScrollView*>(&node);
        const Rect inner = cuts ? common(clip, items[me].box) : clip;
        // A node that doesn't pass its opacity on lets its children start from 1 again. Otherwise
        // it multiplies: 51 of 255 leaves 0.2 for everything below.
        const float passed = node.passesOpacity() ? opacity * float(node.opacity()) / 255 : 1;
        // A copy that holds the children, so the loop stands even if the node's own list changes
        // meanwhile.
        for (const Ref<Node>& child : std::vector<Ref<Node>>(node.children())) {
            walk(*child, me, inner, passed, scrolled || cuts);
        }
        items[me].end = items.size();
    }

    std::vector<DrawnItem> items;

private:
    static DrawnItem look(Node& node, size_t parent, const Rect& clip, float opacity)
    {
        DrawnItem item;
        const Transform t = node.toStage();
        item.name = node.name();
        item.parent = parent;
        item.clip = clip;
        item.ink = item.box = t.bounds({0, 0, node.size().width, node.size().height});
        dress(item, node, t);
        // Known only after dress() has set the kind; a group draws nothing itself and so gets 0.
        item.opacity = item.kind == DrawnItem::Group ? 0 : opacity;
        if (auto* widget = node.asWidget(); widget && takesTaps(*widget)) {
            const Rect seen = common(item.box, clip);
            // -1 says that less than one unit of it is in view, while 0 says that it is seen but
            // every touch goes elsewhere.
            item.reach = seen.width < 1 || seen.height < 1 ? -1 : reachOf(node, seen);
        }
        return item;
    }

    // The first type that fits decides; a node that fits none keeps the kind a fresh DrawnItem
    // has.
    static void dress(DrawnItem& item, Node& node, const Transform& t)
    {
        if (auto* text = dynamic_cast<Text*>(&node)) {
            write(item, *text, t);
        } else if (auto* button = dynamic_cast<Button*>(&node)) {
            item.kind = DrawnItem::Knob;
            item.plain = !button->picture();
            fill(item, node, t, button->picture(), button->nineSlice());
        } else if (auto* sprite = dynamic_cast<Sprite*>(&node)) {
            draw(item, *sprite, t);
        } else if (auto* image = dynamic_cast<ImageView*>(&node)) {
            item.kind = !image->texture()       ? DrawnItem::Group
                        : node.name() == "rays" ? DrawnItem::Light
                                                : DrawnItem::Picture;
            fill(item, node, t, image->texture(), image->nineSlice());
        } else if (auto* panel = dynamic_cast<Panel*>(&node)) {
            item.kind = panel->shows() ? DrawnItem::Frame : DrawnItem::Group;
        } else if (dynamic_cast<EditBox*>(&node) || dynamic_cast<CheckBox*>(&node)) {
            item.kind = DrawnItem::Knob;
        } else if (dynamic_cast<LoadingBar*>(&node) || dynamic_cast<NineSprite*>(&node) ||
                   dynamic_cast<ColorLayer*>(&node) || dynamic_cast<WebView*>(&node)) {
            item.kind = DrawnItem::Frame;
        }
    }

    // A line's box has air above and below the letters.
    static void write(DrawnItem& item, const Text& text, const Transform& t)
    {
        // The lengths of the transform's two axes give the scale even when the text is turned: a
        // quarter turn at double size has a = 0 and b = 2, which still makes 2.
        const float height = std::hypot(t.c, t.d), width = std::hypot(t.a, t.b);
        const Rect lines = t.bounds(text.linesBox());
        item.kind =
            text.text().find_first_not_of(" \n") == std::string::npos ? DrawnItem::Group : DrawnItem::Letters;
        item.text = text.text();
        item.font = text.fontSize() * height;
        item.squeezed = width / std::max(height, 0.001f);
        item.fixed = text.area().width > 0;
        // The air is at most 0.3 of the height on either side, so 0.4 is always left for the
        // letters. Font 20 in a box 24 high gives 4.4 of air and ink 15.2 high.
        const float air = std::min(0.22f * item.font, lines.height * 0.3f);
        item.ink = {lines.x + 1, lines.y + air, lines.width - 2, lines.height - 2 * air};
    }

    static void draw(DrawnItem& item, const Sprite& sprite, const Transform& t)
    {
        const Texture* texture = sprite.texture();
        if (!texture || texture->size().width <= 1) {
            return;
        }
        texture->spot(false); // its outline is known once it is read
        const bool sparkles = sprite.additive() || sprite.name().starts_with("kira_");
        item.kind = sparkles ? DrawnItem::Light : DrawnItem::Picture;
        item.opaque = texture->opaque();
        // The outline belongs to the whole picture, so it isn't used for a sprite that shows only
        // part of the width.
        if (sprite.rect().width == texture->size().width) {
            const Rect seen = texture->outline().box;
            // The outline counts from the top and the node from the bottom: in a sprite 100 high,
            // an outline at y 10 with height 60 starts at 30.
            item.ink =
                t.bounds({seen.x, sprite.rect().height - seen.y - seen.height, seen.width, seen.height});
            fill(item, sprite, t, texture, {});
        }
    }

    static void fill(DrawnItem& item, const Node& node, const Transform& t, const Texture* file, Insets caps)
    {
        // Nine-sliced pictures are left out, as they are meant to change their proportions. For
        // the others 1 means true proportions: a 100 by 50 picture shown at 200 by 50 gives 2.
        if (file && caps.left + caps.top + caps.right + caps.bottom == 0 && item.box.height > 1) {
            item.stretched = std::hypot(t.a, t.b) * node.size().width / file->size().width /
                             (std::hypot(t.c, t.d) * node.size().height / file->size().height);
        }
    }

    void addTitle(Button& button, size_t parent)
    {
        Text& title = *button.titleText();
        // Centred on the real button before its transform is read below, so the ink is measured
        // where the title now stands.
        title.setPosition(button.size().width / 2, button.size().height / 2);
        DrawnItem item;
        item.parent = parent;
        item.clip = items[parent].clip;
        item.scrolled = items[parent].scrolled;
        item.opacity = items[parent].opacity;
        const Transform t = button.toStage() * title.toParent();
        write(item, title, t);
        // The box is the button's while the ink is that of the letters, so a title too long for
        // its button shows as ink beyond the box.
        item.box = items[parent].box;
        item.fixed = true;
        // Taken before the title is added, hence the 1: as item 5 it ends at 6.
        item.end = items.size() + 1;
        items.push_back(item);
    }

    const Node* m_hidden;
};

} // namespace

std::vector<DrawnItem> boxesOf(Node& scene, const Node* hidden)
{
    const Size screen = director().visibleSize();
    Collector collector(hidden);
    // The root is item 0 and has 0 as its parent too, so anyone climbing up the list must stop
    // there. A scene that is invisible or itself the hidden node gives an empty list.
    collector.walk(scene, 0, {0, 0, screen.width, screen.height}, 1);
    return std::move(collector.items);
}
