/*
 * Judges a list of drawn items by geometry alone and returns one line of text for each mistake
 * found. The constructor of Judge sorts what lies in front into texts, pictures and buttons, and
 * faults() then runs each of these through its checks, which compare it with the same three lists
 * and pass what they find to report(). The lists hold pointers into the caller's vector, so a
 * greater pointer means drawn later, that is further in front. That vector must therefore stay
 * unchanged while a Judge works on it.
 */
#include "faults.h"

#include <algorithm>
#include <cmath>
#include <iomanip>
#include <sstream>

using engine::Rect;
using engine::Size;

namespace {

// Smaller ones than these aren't seen. Design units.
constexpr float kOffScreen = 1, kFrameOffScreen = 2, kOutOfArea = 1, kOutOfBox = 2, kOverlap = 1.5f;
// kAir is the least gap between neighbours; the other two are overlaps that are still let pass.
constexpr float kButtonOverlap = 3, kPictureOverlap = 4, kAir = 1.5f;
// Bounds for width to height, where 1 is the natural shape: letters may be squeezed by a quarter
// but hardly widened.
constexpr float kNarrowest = 0.75f, kWidest = 1.03f; // letters
constexpr float kSmallestLetters = 11, kDesignHeight = 480;
// The distance from 1 that is still let pass, so 1.05 is fine and 1.08 is reported.
constexpr float kOutOfShape = 0.07f; // pictures
constexpr float kReached = 0.4f;     // of a button

// Negative sides count as 0, or else two of them, say -2 and -3, would multiply to an area of 6.
float area(const Rect& r)
{
    return std::max(r.width, 0.0f) * std::max(r.height, 0.0f);
}

// What two boxes share; a side below 0 is the gap between them.
Size shared(const Rect& a, const Rect& b)
{
    // With a from 0 to 10 and b from 14 to 20 the width is 10 - 14 = -4, a gap of 4.
    return {std::min(a.right(), b.right()) - std::max(a.x, b.x),
            std::min(a.top(), b.top()) - std::max(a.y, b.y)};
}

float sharedArea(const Rect& a, const Rect& b)
{
    return area(engine::common(a, b));
}

// Both sides have to be larger than the limit, so boxes that merely touch along an edge don't
// count: 100 x 1 is no overlap at a limit of 1.5.
bool overlap(const Size& size, float least)
{
    return size.width > least && size.height > least;
}

// How far one leaves the other.
float aside(const Rect& a, const Rect& of)
{
    // Left and right only. From 5 to 30 against 0 to 20 gives max(-5, 10) = 10; a result below 0
    // means that it lies within.
    return std::max(of.x - a.x, a.right() - of.right());
}

// The same for all four sides: the largest overhang, not their sum.
float beyond(const Rect& a, const Rect& of)
{
    return std::max({aside(a, of), of.y - a.y, a.top() - of.top()});
}

// Made for one list and one call of faults(), which hands its result away.
class Judge
{
public:
    Judge(const std::vector<DrawnItem>& items, Size screen)
        : m_items(items), m_screen{0, 0, screen.width, screen.height}
    {
        sort();
    }

    // Texts come first, then buttons, then pictures, and the lines of the result keep that order.
    // Texts close to buttons are only looked at when a window is open.
    std::vector<std::string> faults()
    {
        for (const DrawnItem* text : m_texts) {
            placeOf(*text);
            shapeOf(*text);
            neighboursOf(*text);
            coverOf(*text);
            if (m_window) {
                buttonsBeside(*text);
            }
        }
        for (const DrawnItem* button : m_buttons) {
            reachOf(*button);
        }
        for (const DrawnItem* picture : m_pictures) {
            judgePicture(*picture);
        }
        // Moved out of the member, so a second call can't count on finding these lines again.
        return std::move(m_faults);
    }

private:
    using Items = std::vector<const DrawnItem*>;

    // Works only for an element of m_items itself; a copy of an item would give a meaningless
    // number.
    size_t place(const DrawnItem& item) const { return size_t(&item - m_items.data()); }
    // An item counts as inside itself, and end is the first place after its contents: with other
    // at 3 and an end of 7, the places 3 to 6 are inside.
    bool inside(const DrawnItem& item, const DrawnItem& other) const
    {
        return place(item) >= place(other) && place(item) < other.end;
    }
    // One holds the other, whichever way round. Such pairs are meant to overlap, so most checks
    // between two items leave them out.
    bool related(const DrawnItem& a, const DrawnItem& b) const { return inside(a, b) || inside(b, a); }
    bool scrolls(const DrawnItem& item) const { return item.scrolled; }
    bool isBackdrop(const DrawnItem& item) const { return area(item.ink) >= 0.9f * area(m_screen); }

    // --- what lies in front ---------------------------------------------------------------------

    // Only the front window counts: what comes after the last shield, and a page over the page hides the
    // rest.
    size_t front() const
    {
        // Gives the place of the first item to be judged. It only moves forward: past the last
        // shield, then on to each page that hides something drawn since.
        size_t first = 0;
        for (size_t i = 0; i < m_items.size(); ++i) {
            if (m_items[i].name == "Shield") {
                first = i + 1;
            }
        }
        for (size_t i = first; i < m_items.size(); ++i) {
            const DrawnItem& page = m_items[i];
            if ((page.kind != DrawnItem::Frame && page.kind != DrawnItem::Picture) || page.opacity < 0.3f ||
                area(page.box) < 0.25f * area(m_screen)) {
                continue;
            }
            // A text counts as hidden only under a page that is large and nearly opaque. For a
            // knob a smaller or fainter page will do, as its reach of 0 already shows that no
            // finger gets through to it.
            const bool whole = area(page.box) > 0.6f * area(m_screen) && page.opacity > 0.9f;
            for (size_t j = first; j < i; ++j) {
                const DrawnItem& under = m_items[j];
                const bool hidden = (under.kind == DrawnItem::Letters && whole && !inside(page, under)) ||
                                    (under.kind == DrawnItem::Knob && under.reach == 0);
                // Nine tenths of the hidden item must lie under the page. The page itself becomes
                // the new start, and the outer loop goes on from there to look for another page
                // above it.
                if (hidden && sharedArea(under.box, page.box) > 0.9f * area(under.box)) {
                    first = i;
                    break;
                }
            }
        }
        return first;
    }

    // Fills the three lists in drawing order, which boxUnder() and the pointer comparisons rely
    // on. An item can be both a picture and a button; letters are only ever a text.
    void sort()
    {
        m_window = std::any_of(m_items.begin(), m_items.end(),
                               [](const DrawnItem& item) { return item.name == "Shield"; });
        for (size_t i = front(); i < m_items.size(); ++i) {
            const DrawnItem& item = m_items[i];
            const Rect seen = engine::common(item.ink, item.clip);
            if (area(engine::common(item.box, m_screen)) <= 0) {
                continue; // kept there until it slides in
            }
            // An area that takes taps without a picture has nothing to see, so low opacity must
            // not drop it.
            if (item.opacity < 0.1f && !(item.plain && item.reach >= 0)) {
                continue;
            }
            if (item.kind == DrawnItem::Letters) {
                // A list cuts texts at its edge as it scrolls, so one that shows half or less is
                // left out. A text outside a list stays in, however little of it is seen.
                if (area(seen) > 0.5f * area(item.ink) || !scrolls(item)) {
                    m_texts.push_back(&item);
                }
                continue;
            }
            if (item.opacity > 0.3f && !item.plain && item.kind != DrawnItem::Group &&
                item.kind != DrawnItem::Light && area(seen) > 0) {
                m_pictures.push_back(&item);
            }
            // A reach of 0 belongs here too: it is a button that no finger finds, which reachOf()
            // has to see.
            if (item.reach >= 0) {
                m_buttons.push_back(&item);
            }
        }
    }

    // --- texts ------------------------------------------------------------------------------------

    void placeOf(const DrawnItem& text)
    {
        // A list may run on above and below the screen, so for its texts only the sides count.
        const float off = scrolls(text) ? aside(text.ink, m_screen) : beyond(text.ink, m_screen);
        if (off > kOffScreen) {
            report("text off the screen", text, nullptr, off);
        } else if (aside(text.ink, text.clip) > kOutOfBox) {
            report("text cut by its list", text, nullptr, aside(text.ink, text.clip));
        }
        if (text.fixed && beyond(text.ink, text.box) > kOutOfArea) {
            report("text leaves its area", text, nullptr, beyond(text.ink, text.box));
        }
        // Measured against what can be seen of the box, not against its node.
        if (const DrawnItem* box = boxUnder(text)) {
            const float out = scrolls(text) ? aside(text.ink, box->ink) : beyond(text.ink, box->ink);
            if (out > kOutOfBox) {
                report("text leaves its box", text, box, out);
            }
        }
    }

    // The smallest frame, field or bar that the text stands on, unless a ribbon on it holds the text.
    const DrawnItem* boxUnder(const DrawnItem& text) const
    {
        // Goes through the pictures from back to front and keeps the smallest that holds more than
        // 0.7 of the text's area.
        const DrawnItem* box = nullptr;
        for (const DrawnItem* under : m_pictures) {
            if (under > &text || isBackdrop(*under) ||
                sharedArea(text.ink, under->ink) <= 0.7f * area(text.ink)) {
                continue;
            }
            if (under->kind == DrawnItem::Picture) {
                // A ribbon that holds the whole text drops the box found so far, but a frame or
                // knob drawn after the ribbon can still be chosen.
                box = beyond(text.ink, under->ink) <= kOverlap ? nullptr : box;
            } else if (!box || area(under->ink) < area(box->ink)) {
                box = under;
            }
        }
        return box;
    }

    void shapeOf(const DrawnItem& text)
    {
        if (text.squeezed > kWidest || text.squeezed < kNarrowest) {
            report("letters out of shape", text, nullptr, text.squeezed);
        }
        // On screens lower than 480 the limit shrinks with them: at a height of 360 it is 11 *
        // 0.75 = 8.25. On higher ones it stays at 11.
        if (text.font < kSmallestLetters * std::min(1.0f, m_screen.height / kDesignHeight)) {
            report("letters too small", text, nullptr, text.font);
        }
    }

    // Compares only what is cut by the same clip, since a text in a list and one beside it may
    // share coordinates without being seen together.
    void neighboursOf(const DrawnItem& text)
    {
        for (const DrawnItem* other : m_texts) {
            // Only texts further in front, so that each pair is judged once.
            if (other <= &text || text.clip != other->clip) {
                continue;
            }
            const Size common = shared(text.ink, other->ink);
            // The same words drawn twice, less than 4 units apart both ways, are a text with its
            // shadow.
            const bool shadow = text.text == other->text && std::abs(text.ink.x - other->ink.x) < 4 &&
                                std::abs(text.ink.y - other->ink.y) < 4;
            if (overlap(common, kOverlap) && !shadow) {
                report("text on text", text, other, std::min(common.width, common.height));
            } else {
                airBeside(text, *other, other->ink);
            }
        }
        for (const DrawnItem* picture : m_pictures) {
            if (picture->kind == DrawnItem::Picture && !related(text, *picture) &&
                text.clip == picture->clip) {
                airBeside(text, *picture, picture->ink);
            }
        }
    }

    // Beside a small picture or another text of its line a text has some air.
    void airBeside(const DrawnItem& text, const DrawnItem& other, const Rect& ink)
    {
        // The negative width is the gap. A text that ends at 100 beside a picture from 101 on has
        // a gap of 1, less than the 1.5 wanted. An overlap of 1.5 or more is left to the other
        // checks. They are on one line if they share over half the height of the lower one, and a
        // picture three times as high as the text or more is not small.
        const Size common = shared(text.ink, ink);
        if (-common.width > -kOverlap && -common.width < kAir && ink.height < 3 * text.ink.height &&
            common.height > 0.5f * std::min(text.ink.height, ink.height)) {
            report("no air", text, &other, -common.width);
        }
    }

    // What matters depends on the order: a picture in front may cover the text, a button behind
    // must hold it whole, and any other picture behind is judged only if it is of middling size.
    void coverOf(const DrawnItem& text)
    {
        for (const DrawnItem* picture : m_pictures) {
            if (related(text, *picture)) {
                continue;
            }
            // Both are cut by their clips first, so that parts scrolled out of sight don't
            // collide.
            const Size common =
                shared(engine::common(text.ink, text.clip), engine::common(picture->ink, picture->clip));
            if (!overlap(common, kOverlap)) {
                continue;
            }
            // The first is how deep they run into each other, the second how far the text sticks
            // out of the picture.
            const float amount = std::min(common.width, common.height), out = beyond(text.ink, picture->ink);
            if (picture > &text) {
                // Up to a twenty-fifth of the text's area may be covered.
                if (common.width * common.height > 0.04f * area(text.ink) && !isVeil(*picture)) {
                    report("text covered", text, picture, amount);
                }
            } else if (picture->reach >= 0) {
                // A text that lies wholly on the button passes; only one that runs over its edge
                // is reported.
                if (out > kOutOfBox && !onBadge(text, *picture)) {
                    report("text crosses a button", text, picture, amount);
                }
            } else if (!onBadge(text, *picture) && picture->kind == DrawnItem::Picture && amount > 5 &&
                       out > kPictureOverlap && area(picture->ink) < 0.2f * area(m_screen) &&
                       picture->ink.height > 1.5f * text.ink.height) {
                report("text on a picture", text, picture, amount);
            }
        }
    }

    // Laid over the whole of a card or row that is locked or used up.
    bool isVeil(const DrawnItem& picture) const
    {
        // Neither box leaves the other by 4 units or more, so they are nearly the same; testing
        // one way alone would also accept a small picture on a large card.
        return std::any_of(m_pictures.begin(), m_pictures.end(), [&](const DrawnItem* card) {
            return card < &picture && beyond(card->box, picture.box) < kPictureOverlap &&
                   beyond(picture.box, card->box) < kPictureOverlap;
        });
    }

    // A picture of its own keeps the text readable, whatever lies below.
    bool onBadge(const DrawnItem& text, const DrawnItem& below) const
    {
        // The badge has to be drawn between the two: above what lies below, but under the text.
        return std::any_of(m_pictures.begin(), m_pictures.end(), [&](const DrawnItem* badge) {
            return badge->kind == DrawnItem::Picture && badge > &below && badge < &text &&
                   beyond(text.ink, badge->ink) < kOutOfBox;
        });
    }

    void buttonsBeside(const DrawnItem& text)
    {
        for (const DrawnItem* button : m_buttons) {
            if (scrolls(text) || scrolls(*button) || button->plain || button->opacity < 0.3f ||
                related(text, *button)) {
                continue;
            }
            const Size common = shared(text.ink, button->box);
            // Over 8 units side by side, with anything from a gap of just under 1.5 to an overlap
            // of 1.5 in height. Deeper overlaps are a matter for coverOf(). The amount reported is
            // the gap, below 0 when they overlap.
            if (common.width > 8 && common.height > -kAir && common.height <= kOverlap) {
                report("text touches a button", text, button, -common.height);
            }
        }
    }

    // --- buttons ------------------------------------------------------------------------------------

    void reachOf(const DrawnItem& button)
    {
        // The part of the button that is both within its clip and on the screen.
        const Rect seen = engine::common(engine::common(button.box, button.clip), m_screen);
        const float off = beyond(button.box, m_screen);
        // A quarter of the shorter side may hang out: 10 units for a button of 80 x 40.
        if (!button.plain && !scrolls(button) &&
            off > 0.25f * std::min(button.box.width, button.box.height)) {
            report("button off the screen", button, nullptr, off);
        }
        bool takenOver = false;
        for (const DrawnItem* other : m_buttons) {
            if (other <= &button) {
                continue;
            }
            // A button in front that can be tapped and covers over 0.6 of this one answers in its
            // place, so the poor reach of this one is no mistake.
            takenOver = takenOver ||
                        (other->reach > 0 && sharedArea(other->box, button.box) > 0.6f * area(button.box));
            const Size common = shared(seen, engine::common(other->box, other->clip));
            // A button that lies wholly within the other stands on it and is left out, even if it
            // isn't its child.
            if (!button.plain && !other->plain && !inside(*other, button) &&
                beyond(other->box, button.box) > 0 && button.opacity > 0.3f && other->opacity > 0.3f &&
                overlap(common, kButtonOverlap)) {
                report("button on button", button, other, std::min(common.width, common.height));
            }
        }
        // Only if more than half of it is seen, as a button scrolled out of its list can't be
        // reached anyway.
        if (button.reach < kReached && !takenOver && area(seen) > 0.5f * area(button.box)) {
            report("button out of reach", button, nullptr, button.reach);
        }
        leavesPanel(button);
    }

    // A button or a row that stands on a panel stays on it.
    void leavesPanel(const DrawnItem& item)
    {
        if (item.plain || item.opacity < 0.3f || scrolls(item) ||
            item.name.find("close") != std::string::npos) {
            return;
        }
        // The smallest frame behind the item that holds over 0.7 of its box. The box decides where
        // it stands, but what can be seen of it decides whether it sticks out.
        const DrawnItem* panel = nullptr;
        for (const DrawnItem* under : m_pictures) {
            if (under < &item && under->kind == DrawnItem::Frame && !isBackdrop(*under) &&
                sharedArea(item.box, under->ink) > 0.7f * area(item.box) &&
                (!panel || area(under->ink) < area(panel->ink))) {
                panel = under;
            }
        }
        if (panel && beyond(item.ink, panel->ink) > kButtonOverlap) {
            report("leaves its panel", item, panel, beyond(item.ink, panel->ink));
        }
    }

    // --- pictures -----------------------------------------------------------------------------------

    void judgePicture(const DrawnItem& picture)
    {
        const bool frame = picture.kind == DrawnItem::Frame;
        const float off = beyond(picture.ink, m_screen);
        if (frame && !scrolls(picture) && !isBackdrop(picture) && off > kFrameOffScreen &&
            picture.ink.width < 0.95f * m_screen.width) { // those as wide as the screen grow out of its edge
            report("frame off the screen", picture, nullptr, off);
        }
        // A frame that takes taps is also among the buttons, and reachOf() has already sent it
        // there; without this test it would be reported twice.
        if (frame && picture.reach < 0) {
            leavesPanel(picture);
        }
        // Small pictures, 12 units or less on the shorter side, and those that fill 0.6 of the
        // screen or more may have any shape.
        if (std::abs(picture.stretched - 1) > kOutOfShape &&
            std::min(picture.ink.width, picture.ink.height) > 12 &&
            area(picture.ink) < 0.6f * area(m_screen)) {
            report("picture out of shape", picture, nullptr, picture.stretched);
        }
        if (picture.kind == DrawnItem::Picture && picture.reach < 0) {
            buttonsUnder(picture);
        }
    }

    // Two rounds, because the sum over all buttons must be known before a single one can be
    // judged.
    void buttonsUnder(const DrawnItem& picture)
    {
        Items met;
        float covered = 0;
        for (const DrawnItem* button : m_buttons) {
            if (!button->plain && !related(picture, *button)) {
                covered += sharedArea(picture.ink, button->box);
                met.push_back(button);
            }
        }
        if (covered > 0.6f * area(picture.ink)) {
            return; // it belongs behind them
        }
        for (const DrawnItem* button : met) {
            // What is reported is a partial overlap. For a picture of 40 x 40 and a button of 100
            // x 40 the shared area must be over 32 and under 800. A picture of 1200 or less would
            // be too small beside that button to count.
            const Size common = shared(engine::common(picture.ink, picture.clip), button->box);
            const float size = common.width * common.height;
            if (overlap(common, kPictureOverlap) && !scrolls(*button) && button->opacity > 0.3f &&
                size > 0.02f * area(picture.ink) && area(picture.ink) > 0.3f * area(button->box) &&
                size < 0.5f * std::min(area(picture.ink), area(button->box))) {
                report("picture on a button", picture, button, std::min(common.width, common.height));
            }
        }
    }

    // --- words --------------------------------------------------------------------------------------

    std::string label(const DrawnItem& item) const
    {
        if (item.kind == DrawnItem::Letters) {
            std::string line = item.text;
            // Keeps each fault on one line.
            std::replace(line.begin(), line.end(), '\n', ' ');
            return '"' + line + '"';
        }
        const DrawnItem* named = &item;
        // An item without a name goes by its nearest named ancestor, marked with "/-". The climb
        // ends at the first item of the list at the latest.
        while (named->name.empty() && named != m_items.data()) {
            named = &m_items[named->parent];
        }
        std::ostringstream out;
        out << named->name << (named == &item ? "" : "/-") << '(' << std::lround(item.box.x) << ','
            << std::lround(item.box.y) << ' ' << std::lround(item.box.width) << 'x'
            << std::lround(item.box.height) << ')';
        return out.str();
    }

    void report(const char* rule, const DrawnItem& item, const DrawnItem* other, float amount)
    {
        std::ostringstream out;
        // Two significant digits, not two decimals: 0.756 becomes 0.76 and 12.3 becomes 12.
        out << rule << " (" << std::setprecision(2) << amount << "): " << label(item);
        if (other) {
            out << " | " << label(*other);
        }
        m_faults.push_back(out.str());
    }

    // A reference, not a copy: the pointers in the lists below point into it.
    const std::vector<DrawnItem>& m_items;
    const Rect m_screen;
    // Whether there is a shield anywhere in the list, which means that a window is open.
    bool m_window = false;
    Items m_texts, m_pictures, m_buttons;
    std::vector<std::string> m_faults;
};

} // namespace

// The Judge lives only for this call, and the strings returned don't depend on the items.
std::vector<std::string> faultsOf(const std::vector<DrawnItem>& items, Size screen)
{
    return Judge(items, screen).faults();
}
