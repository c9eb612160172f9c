/*
 * Builds a tree of nodes from a layout file, in which each line is a node and the indentation says
 * whose child it is. loadLayout() makes the root, takes the parsed lines from a cache and lets
 * build() go through them: make the node by its kind, add it to its parent, set its state, then
 * its size and place. That order matters, since shares are reckoned from the parent's size.
 * Language, cache and missed names are shared by all layouts and have no lock.
 */
#include "engine/layout.h"

#include "engine/button.h"
#include "engine/director.h"
#include "engine/edit_box.h"
#include "engine/files.h"
#include "engine/keyvalues.h"
#include "engine/platform.h"
#include "engine/scroll.h"

#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <memory>
#include <set>

namespace engine {
namespace {

constexpr int kIndent = 2;
constexpr std::string_view kShield = "Shield"; // what a window begins with

using Lines = std::vector<KeyValueLine>;

// A type of its own, so that noteMissedName() can recognise the top of a layout and tell which
// file it came from.
class LayoutRoot : public Node
{
public:
    explicit LayoutRoot(std::string_view file) : file(file) {}
    const std::string file;
};

// Parsed files; one that was written anew is read anew.
std::shared_ptr<const Lines> parsedLayout(std::string_view file)
{
    struct Entry
    {
        std::filesystem::file_time_type time;
        uintmax_t size = 0;
        // Shared, so that a layout still being built keeps its lines when the entry is replaced.
        std::shared_ptr<const Lines> lines;
    };
    static std::map<std::string, Entry> cache;

    const std::string path = files().fullPath(file);
    std::error_code error;
    const auto time = std::filesystem::last_write_time(path, error);
    const uintmax_t size = error ? 0 : std::filesystem::file_size(path, error);
    Entry& entry = cache[path];
    // A file whose time or size can't be read is never taken from the cache, but read again at
    // each load.
    if (!entry.lines || error || entry.time != time || entry.size != size) {
        Lines lines = readKeyValueLines(files().read(file).value_or(""));
        if (lines.empty() || lines[0].words[0] != "layout") {
            debugLog("layout %.*s is missing or damaged", int(file.size()), file.data());
            // If the bad file can be passed over, the search begins anew with fullPath().
            // Otherwise an empty list is stored, and the layout becomes a root without children.
            if (files().passOver(path)) {
                return parsedLayout(file);
            }
            lines.clear();
        }
        entry = {time, size, std::make_shared<Lines>(std::move(lines))};
    }
    return entry.lines;
}

// What texts are shown in: text="道" en="Road".
std::string& shownLanguage()
{
    // The language is itself the key that readText() looks for, and the beginning of the one for
    // font sizes. Nodes read it while they are made, so a change shows only in layouts loaded
    // later.
    static std::string language;
    return language;
}

std::string readText(const KeyValueLine& line)
{
    const std::string* own = line.find(shownLanguage());
    return own ? *own : line.text("text");
}

// Words of another language may need another size: font=12 enfont=17.
float readFontSize(const KeyValueLine& line)
{
    return line.number(shownLanguage() + "font", line.number("font", 20));
}

// --- values -----------------------------------------------------------------------------------------------

// "12,50%": a length, or a share of the parent, for each axis; "98%-30" is the share less 30.
struct Pair
{
    Vec2 fixed; // beside a share: the way from it
    Vec2 share{kNoShare, kNoShare};
    // NaN marks an axis without a share, and it has to be tested with isnan(), as NaN equals
    // nothing, not even itself.
    bool hasShare() const { return !std::isnan(share.x) || !std::isnan(share.y); }
};

void readLength(const std::string& text, float& fixed, float& share)
{
    const size_t percent = text.find('%');
    if (percent != text.npos) {
        // "98%-30" gives a share of 0.98 here; below, the text after the sign gives -30. "50%"
        // leaves nothing after it and so a fixed part of 0, and "12" has no sign and leaves share
        // as it was.
        share = numberList(text)[0] / 100;
    }
    fixed = numberList(text.substr(percent == text.npos ? 0 : percent + 1))[0];
}

Pair readPair(const std::string& text)
{
    Pair pair;
    const size_t comma = text.find(',');
    readLength(text.substr(0, comma), pair.fixed.x, pair.share.x);
    // Without a comma the second axis keeps its defaults, unlike KeyValueLine::pair(), where one
    // number counts for both.
    if (comma != text.npos) {
        readLength(text.substr(comma + 1), pair.fixed.y, pair.share.y);
    }
    return pair;
}

Size readSize(const KeyValueLine& line, std::string_view key)
{
    const Vec2 v = line.pair(key);
    return {std::max(v.x, 0.0f), std::max(v.y, 0.0f)};
}

Color readColor(std::string_view text, Color fallback = kWhite)
{
    // Only the first seven characters count, so more may follow: readOutline() passes "#FF8000,3"
    // in whole and gets 255, 128, 0.
    if (text.size() < 7 || text[0] != '#') {
        return fallback;
    }
    const unsigned long rgb = std::strtoul(std::string(text.substr(1, 6)).c_str(), nullptr, 16);
    return {uint8_t(rgb >> 16), uint8_t(rgb >> 8), uint8_t(rgb), 255};
}

Insets readInsets(const KeyValueLine& line)
{
    std::vector<float> n = numberList(line.text("caps"));
    // Missing numbers become 0, and a line without caps gives four zeros.
    n.resize(4);
    return {n[0], n[1], n[2], n[3]};
}

void readOutline(const KeyValueLine& line, Text& text)
{
    if (const std::string* outline = line.find("outline")) {
        const size_t comma = outline->find(',');
        // "#000000,3" is three wide; without a comma the width is 1.
        const int width = comma == outline->npos ? 1 : std::atoi(outline->c_str() + comma + 1);
        text.setOutline(readColor(*outline, kBlack), width);
    }
}

std::string readFace(const KeyValueLine& line)
{
    const std::string* face = line.find("face");
    return face ? *face : std::string(kGameFont);
}

Direction readDirection(const std::string& text)
{
    return text == "horizontal" ? Direction::Horizontal
           : text == "both"     ? Direction::Both
                                : Direction::Vertical;
}

// --- kinds ----------------------------------------------------------------------------------------------

Ref<Node> makePlain(const KeyValueLine&)
{
    return make<Node>();
}

void dressPanel(Panel& panel, const KeyValueLine& line)
{
    if (const std::string* picture = line.find("picture")) {
        panel.setPicture(*picture, readInsets(line));
    }
    if (const std::string* fill = line.find("fill")) {
        panel.setFill(readColor(*fill), int(line.number("fillopacity", 255)));
    }
}

Ref<Node> makePanel(const KeyValueLine& line)
{
    auto panel = make<Panel>();
    dressPanel(*panel, line);
    return panel;
}

Ref<Node> makeSprite(const KeyValueLine& line)
{
    auto sprite = make<Sprite>();
    if (const std::string* picture = line.find("picture")) {
        sprite->setTexture(*picture);
    }
    const std::string flip = line.text("flip");
    // Both letters may stand in one value: flip=xy turns the picture over both ways.
    sprite->setFlipX(flip.find('x') != flip.npos);
    sprite->setFlipY(flip.find('y') != flip.npos);
    return sprite;
}

Ref<Node> makeImage(const KeyValueLine& line)
{
    auto image = make<ImageView>();
    if (const std::string* picture = line.find("picture")) {
        image->setTexture(*picture);
    }
    image->setNineSlice(readInsets(line));
    return image;
}

Ref<Node> makeText(const KeyValueLine& line)
{
    const std::string align = line.text("align"), valign = line.text("valign");
    auto text = make<Text>(readText(line), line.number("font", 20), readFace(line));
    text->setTextColor(readColor(line.text("textcolor")));
    readOutline(line, *text);
    text->setAlign(align == "center"  ? Align::Center
                   : align == "right" ? Align::Right
                                      : Align::Left,
                   valign == "center"   ? VAlign::Center
                   : valign == "bottom" ? VAlign::Bottom
                                        : VAlign::Top);
    text->setArea(readSize(line, "area"));
    return text;
}

Ref<Node> makeButton(const KeyValueLine& line)
{
    auto button = make<Button>(line.text("picture"), line.text("pressed"), line.text("disabled"));
    button->setNineSlice(readInsets(line));
    // The key "text" must be there for a button to get a title; one in the shown language alone
    // isn't enough.
    if (line.find("text")) {
        button->setTitle(readText(line));
        button->setTitleFont(readFace(line));
        button->setTitleSize(readFontSize(line));
        button->setTitleColor(readColor(line.text("textcolor")));
        readOutline(line, *button->titleText());
    }
    return button;
}

Ref<Node> makeBar(const KeyValueLine& line)
{
    auto bar = make<LoadingBar>();
    bar->setTexture(line.text("picture"));
    bar->setNineSlice(readInsets(line));
    bar->setPercent(line.number("percent", 100));
    return bar;
}

Ref<Node> makeCheck(const KeyValueLine& line)
{
    auto check = make<CheckBox>();
    check->setPictures(line.text("picture"), line.text("tick"));
    check->setTicked(line.has("ticked"));
    return check;
}

Ref<Node> makeScroll(const KeyValueLine& line)
{
    auto scroll = make<ScrollView>();
    dressPanel(*scroll, line);
    scroll->setDirection(readDirection(line.text("dir")));
    return scroll;
}

Ref<Node> makeList(const KeyValueLine& line)
{
    auto list = make<ListView>();
    dressPanel(*list, line);
    return list;
}

Ref<Node> makeField(const KeyValueLine& line)
{
    // Made without a size, which placeSize() sets later from the line.
    auto field = make<EditBox>(Size{}, line.text("picture"), readInsets(line));
    const float size = line.number("font", 20);
    field->setFont(readFace(line), size);
    field->setPlaceholderFont(readFace(line), size);
    field->setTextColor(readColor(line.text("textcolor"), kBlack));
    field->setPlaceholder(readText(line));
    return field;
}

struct Kind
{
    std::string_view name;
    Ref<Node> (*make)(const KeyValueLine&);
};
// A new kind needs its function and an entry here; the name is the first word of a line.
constexpr Kind kKinds[] = {{"node", makePlain},  {"panel", makePanel}, {"sprite", makeSprite},
                           {"image", makeImage}, {"text", makeText},   {"button", makeButton},
                           {"bar", makeBar},     {"check", makeCheck}, {"scroll", makeScroll},
                           {"list", makeList},   {"field", makeField}};

Ref<Node> makeNode(const KeyValueLine& line)
{
    for (const Kind& kind : kKinds) {
        if (kind.name == line.word(0)) {
            return kind.make(line);
        }
    }
    return makePlain(line); // its children still count
}

// --- place and state ------------------------------------------------------------------------------------

// What is drawn on it would be seen out of shape; only caps allow to stretch it.
bool isPicture(const Node& node)
{
    return dynamic_cast<const Sprite*>(&node) || dynamic_cast<const ImageView*>(&node) ||
           dynamic_cast<const Button*>(&node);
}

// The node must already have its parent, whose size is read here. In a parent of 400 by 300,
// size=50%,40 gives 200 by 40.
void placeSize(Node& node, const KeyValueLine& line)
{
    const std::string* text = line.find("size");
    if (!text) {
        return;
    }
    const Pair size = readPair(*text);
    const Size parent = node.parent()->size();
    Size wanted{size.fixed.x + (std::isnan(size.share.x) ? 0 : size.share.x * parent.width),
                size.fixed.y + (std::isnan(size.share.y) ? 0 : size.share.y * parent.height)};
    const Size own = node.size();
    // Without caps a picture keeps its proportions. One without a size of its own, for instance
    // because it has no picture, has none to keep.
    const bool keepsShape = !line.find("caps") && isPicture(node) && own.width > 0 && own.height > 0;
    if (keepsShape) {
        // The smaller ratio makes it fit inside: a picture of 100 by 50 with size=200,200 has
        // ratios of 2 and 4, so it becomes 200 by 100.
        const float scale = std::min(wanted.width / own.width, wanted.height / own.height);
        wanted = {own.width * scale, own.height * scale};
    }
    if (dynamic_cast<Sprite*>(&node)) {
        // A sprite is as large as its picture; here its scale does the rest.
        if (own.width > 0 && own.height > 0) {
            // Multiplies the scale that place() set just before, so scale= and size= work
            // together.
            node.setScale(node.scaleX() * wanted.width / own.width,
                          node.scaleY() * wanted.height / own.height);
        }
        return;
    }
    node.setSize(wanted);
    // A picture that keeps its shape gets no share, as shares for each axis could pull it out of
    // shape later.
    if (size.hasShare() && !keepsShape) {
        // The fixed part is turned into a share too: "98%-30" in a parent 300 wide is 0.98 - 0.1 =
        // 0.88, which is 264. An axis without a share remains NaN through the sum. The max()
        // avoids a division by 0.
        node.setSizeShare({size.share.x + size.fixed.x / std::max(parent.width, 1.0f),
                           size.share.y + size.fixed.y / std::max(parent.height, 1.0f)});
    }
}

void place(Node& node, const KeyValueLine& line)
{
    const Vec2 anchor = line.pair("anchor", {0.5f, 0.5f});
    const Vec2 scale = line.pair("scale", {1, 1});
    node.setAnchor(anchor.x, anchor.y);
    // Has to come before placeSize(), which multiplies this scale for sprites.
    node.setScale(scale.x, scale.y);
    node.setRotation(line.number("rotation"));
    placeSize(node, line);
    if (const std::string* text = line.find("at")) {
        const Pair at = readPair(*text);
        // Where there is a share, this is only the way from it, and setPositionShare() follows
        // with both parts in one.
        node.setPosition(at.fixed);
        if (at.hasShare()) {
            const Size parent = node.parent()->size();
            node.setPositionShare({at.share.x + at.fixed.x / std::max(parent.width, 1.0f),
                                   at.share.y + at.fixed.y / std::max(parent.height, 1.0f)});
        }
    }
    if (auto* scroll = dynamic_cast<ScrollView*>(&node)) {
        scroll->setInnerSize(readSize(line, "inner"));
        // Comes last, when both the outer and the inner size are set.
        scroll->jumpToTop();
    }
}

void setState(Node& node, const KeyValueLine& line)
{
    // Besides its effect on drawing, this marks the node as part of a layout: noteMissedName()
    // climbs only through nodes that have it.
    node.setPassesOpacity(true);
    // A "-" holds the place of the name for a node without one, so that flags can follow it.
    if (line.word(1) != "-") {
        node.setName(line.word(1));
    }
    node.setTag(int(line.number("tag", kNoTag)));
    node.setOpacity(int(line.number("opacity", 255)));
    if (const std::string* color = line.find("color")) {
        node.setColor(readColor(*color));
    }
    node.setVisible(!line.has("hidden"));
    if (auto* widget = dynamic_cast<Widget*>(&node)) {
        // With neither flag the widget keeps its own setting; with both, touch wins.
        if (line.has("touch") || line.has("notouch")) {
            widget->setTouchable(line.has("touch"));
        }
    }
}

void build(Node& root, const Lines& lines)
{
    // parents[d] is the node that takes children at depth d, with the root at 0. The tree owns the
    // nodes, so plain pointers are enough.
    std::vector<Node*> parents{&root};
    for (size_t i = 1; i < lines.size(); ++i) { // after the one that makes it a layout
        const KeyValueLine& line = lines[i];
        // A line indented too far goes under the node just before it, and an odd blank is dropped:
        // 3 / 2 = 1. For indents of 0, 2, 4 and 2, the fourth line has depth 1, so the list is cut
        // to two and the node goes to the first line's node, beside the second.
        const size_t depth = std::min(size_t(line.indent / kIndent), parents.size() - 1);
        parents.resize(depth + 1);
        const Ref<Node> node = makeNode(line);
        // Before place(), which asks the node for its parent.
        parents.back()->add(node);
        setState(*node, line);
        place(*node, line);
        if (auto* list = dynamic_cast<ListView*>(parents.back())) {
            // The margin stays the same; the call is for what the setter does to the list, now
            // that the child has its size. When add() ran, it had none from the line yet.
            list->setItemMargin(list->itemMargin());
        }
        parents.push_back(node.get());
    }
}

bool isWindow(const Lines& lines)
{
    return lines.size() > 1 && lines[1].word(1) == kShield;
}

// All sizes and places in a window are those of its design. A strip along the bottom has room on any screen.
void fitToScreen(Node& root, bool strip)
{
    const Size screen = director().visibleSize(), design = director().designSize();
    root.setAnchor(0.5f, strip ? 0 : 0.5f);
    root.setPosition(screen.width / 2, strip ? 0 : screen.height / 2);
    root.setSize(design);
    // Shrinks but never enlarges: a design of 1000 by 500 on a screen of 900 by 600 gets min(1,
    // 0.9, 1.2) = 0.9.
    root.setScale(strip ? 1 : std::min({1.0f, screen.width / design.width, screen.height / design.height}));
}

bool noting = false;
std::set<std::string>& missed()
{
    // A set, so a name missed many times is listed once, and the list comes out sorted.
    static std::set<std::string> names;
    return names;
}

} // namespace

Ref<Node> loadLayout(std::string_view file)
{
    auto root = make<LayoutRoot>(file);
    // noteMissedName() tests this on the root as well before it looks at its type.
    root->setPassesOpacity(true);
    root->setSize(director().visibleSize());
    const std::shared_ptr<const Lines> lines = parsedLayout(file);
    // Must happen before build(), because it changes the size from which the children's shares are
    // taken. An empty list is no window, so front() is there when it is used.
    if (isWindow(*lines)) {
        fitToScreen(*root, lines->front().has("strip"));
    }
    build(*root, *lines);
    return root;
}

void setLayoutLanguage(std::string_view language)
{
    shownLanguage() = language;
}

void layOutAgain(Node& root)
{
    for (const Ref<Node>& child : root.children()) {
        // A parent comes before its children, so that they find its new size. The root itself
        // isn't told, only what is below it.
        child->parentResized();
        layOutAgain(*child);
    }
}

std::vector<std::string> missedLayoutNames()
{
    return {missed().begin(), missed().end()};
}

void noteMissedLayoutNames(bool on)
{
    noting = on;
    // Clears when switched off too, so fetch the names before that.
    missed().clear();
}

void noteMissedName(const Node& node, std::string_view name)
{
    if (!noting) {
        return;
    }
    // Nodes of a layout pass their opacity on; what the code made and put in between does not.
    for (const Node* at = &node; at && at->passesOpacity(); at = at->parent()) {
        if (const auto* root = dynamic_cast<const LayoutRoot*>(at)) {
            // The nearest root counts: in a layout put inside another, the name is noted for the
            // inner file.
            missed().insert(root->file + ": " + std::string(name));
            return;
        }
    }
}

} // namespace engine
