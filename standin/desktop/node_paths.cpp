/*
 * Finds nodes of the scene tree by a written path and prints the tree as text. findNodes cuts the
 * path at each slash, has parseStep read the part, and lets collect search below everything the
 * part before has matched, so the set of matches is replaced step by step. printTree goes through
 * the same children and writes the names and #tags that such a path can use. Both only look at the
 * tree; the pointers handed out belong to the nodes' parents and are good only as long as those
 * nodes live.
 */
#include "standin/desktop/node_paths.h"

#include "engine/animation.h"
#include "engine/button.h"
#include "engine/edit_box.h"
#include "engine/scroll.h"
#include "engine/web_view.h"

#include <charconv>
#include <cmath>
#include <unordered_set>

namespace standin {
namespace {

using engine::Node;

struct Step
{
    std::string_view name;
    std::optional<int> tag;
    size_t nth = 0; // 0 = all matches
};

// "Button[2]" gives the name "Button" and nth 2; "#14" gives tag 14. Brackets or a # that don't
// hold a plain number are left in the name.
Step parseStep(std::string_view text)
{
    Step step;
    size_t bracket = text.rfind('[');
    // back() is reached only when a bracket was found, so an empty part never gets to it.
    if (bracket != text.npos && text.back() == ']') {
        const char* end = text.data() + text.size() - 1;
        if (std::from_chars(text.data() + bracket + 1, end, step.nth).ptr == end) {
            text = text.substr(0, bracket);
        }
    }
    int tag = 0;
    if (text.starts_with('#') &&
        std::from_chars(text.data() + 1, text.data() + text.size(), tag).ptr == text.data() + text.size()) {
        step.tag = tag;
    }
    step.name = text;
    return step;
}

// Tests a child before what lies below it, which gives the depth-first order that nth counts in.
// `below` itself is not tested, and the search goes on beneath a match.
void collect(const Node& below, const Step& step, std::vector<Node*>& found)
{
    for (const engine::Ref<Node>& child : below.children()) {
        if (step.tag ? child->tag() == *step.tag : child->name() == step.name) {
            found.push_back(child.get());
        }
        collect(*child, step, found);
    }
}

// A plain function for each type, so that its address can stand in the constant table of kindOf.
template <class T> bool is(const Node& node)
{
    return dynamic_cast<const T*>(&node) != nullptr;
}

// The first kind that fits, derived ones before their bases.
const char* kindOf(const Node& node)
{
    struct Kind
    {
        bool (*fits)(const Node&);
        const char* name;
    };
    static constexpr Kind kKinds[] = {
        {is<engine::Scene>, "scene"},       {is<engine::ColorLayer>, "color"},
        {is<engine::Layer>, "layer"},       {is<engine::Sprite>, "sprite"},
        {is<engine::NineSprite>, "sprite"}, {is<ss::Player>, "player"},
        {is<engine::Button>, "button"},     {is<engine::Text>, "text"},
        {is<engine::ImageView>, "image"},   {is<engine::LoadingBar>, "bar"},
        {is<engine::CheckBox>, "check"},    {is<engine::ListView>, "list"},
        {is<engine::ScrollView>, "scroll"}, {is<engine::Panel>, "panel"},
        {is<engine::EditBox>, "field"},     {is<engine::WebView>, "web"},
    };
    for (const Kind& kind : kKinds) {
        if (kind.fits(node)) {
            return kind.name;
        }
    }
    return "node";
}

} // namespace

std::vector<Node*> findNodes(Node& root, std::string_view path)
{
    // An empty path, or the end of one, leaves what was found so far: the root itself if there was
    // no part at all.
    std::vector<Node*> found{&root};
    while (!path.empty()) {
        size_t slash = path.find('/');
        Step step = parseStep(path.substr(0, slash));
        path = slash == path.npos ? std::string_view() : path.substr(slash + 1);

        std::vector<Node*> next;
        for (const Node* node : found) {
            collect(*node, step, next);
        }
        // Matches that lie in each other find what is below them twice.
        std::unordered_set<Node*> seen;
        // insert() refuses a node seen before, so its first place in the order is the one kept.
        // With "a/b" and one a inside another, a b in the inner one is collected twice.
        std::erase_if(next, [&](Node* node) { return !seen.insert(node).second; });
        // Counts over the matches of all parents together, from 1, after the doubles are gone. A
        // number past the last match leaves nothing, and later parts then find nothing either.
        if (step.nth) {
            next = step.nth <= next.size() ? std::vector<Node*>{next[step.nth - 1]} : std::vector<Node*>{};
        }
        found = std::move(next);
    }
    return found;
}

std::optional<std::string> textOf(const Node& node)
{
    if (auto* label = dynamic_cast<const engine::Text*>(&node)) {
        return label->text();
    }
    if (auto* button = dynamic_cast<const engine::Button*>(&node)) {
        return button->title();
    }
    if (auto* field = dynamic_cast<const engine::EditBox*>(&node)) {
        return field->text();
    }
    return {};
}

std::string oneLine(std::string_view text)
{
    std::string line;
    for (char c : text) {
        line += c == '\n' ? std::string("\\n") : std::string(1, c);
    }
    return line;
}

void printTree(std::ostream& out, const Node& node, int depth)
{
    // One decimal is kept. Adding 0.0f turns a negative zero into a plain one: -0.04 would
    // otherwise be printed as -0.
    auto rounded = [](float value) { return std::round(value * 10) / 10 + 0.0f; };
    engine::Rect box = node.toStage().bounds({0, 0, node.size().width, node.size().height});
    // A nameless node gets "-", so that the name's place in the line is never empty.
    out << std::string(size_t(depth) * 2, ' ') << kindOf(node) << ' '
        << (node.name().empty() ? "-" : node.name());
    if (node.tag() != engine::kNoTag) {
        out << " #" << node.tag();
    }
    out << " at=" << rounded(box.x) << ',' << rounded(box.y) << " size=" << rounded(box.width) << ','
        << rounded(box.height) << " z=" << node.z() << " opacity=" << node.opacity();
    if (!node.visible()) {
        out << " hidden";
    }
    if (auto* widget = dynamic_cast<const engine::Widget*>(&node)) {
        out << (widget->touchable() ? " touch" : "") << (widget->enabled() ? "" : " disabled")
            << (widget->bright() ? "" : " dim");
    }
    if (auto* bar = dynamic_cast<const engine::LoadingBar*>(&node)) {
        out << " percent=" << bar->percent();
    }
    if (auto* check = dynamic_cast<const engine::CheckBox*>(&node); check && check->ticked()) {
        out << " ticked";
    }
    if (auto* player = dynamic_cast<const ss::Player*>(&node)) {
        out << " plays=" << player->animationName();
    }
    // Text comes last in the line, since it may hold spaces; oneLine keeps its line breaks from
    // splitting the node's line.
    if (auto text = textOf(node); text && !text->empty()) {
        out << " text=\"" << oneLine(*text) << '"';
    }
    out << '\n';
    for (const engine::Ref<Node>& child : node.children()) {
        printTree(out, *child, depth + 1);
    }
}

} // namespace standin
