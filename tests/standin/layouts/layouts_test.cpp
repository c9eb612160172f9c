/*
 * Checks the layouts against what the game needs from them: named nodes of the right kind, a
 * shield against taps, and room for the texts. required.txt lists the nodes as an indented tree,
 * which the first test follows through the loaded layout by way of expectChild(). The text test
 * measures each layout twice, in Japanese and then in English after translate().
 */
#include "engine/button.h"
#include "engine/scroll.h"
#include "engine/text.h"
#include "folders.h"
#include "layouts.h"

#include <fstream>
#include <map>
#include <sstream>
#include <vector>

using namespace engine;

namespace {

class LayoutFiles : public Layouts
{
};

template <class T> bool isA(const Node* node)
{
    return dynamic_cast<const T*>(node) != nullptr;
}

bool isOfKind(const Node* node, const std::string& kind)
{
    // A subclass passes for its base, so "node" takes anything and "field" any widget. A kind that
    // isn't listed makes at() throw, which fails the test.
    static const std::map<std::string, bool (*)(const Node*)> kinds{
        {"node", isA<Node>},     {"panel", isA<Panel>},    {"scroll", isA<ScrollView>},
        {"sprite", isA<Sprite>}, {"text", isA<Text>},      {"image", isA<ImageView>},
        {"button", isA<Button>}, {"check", isA<CheckBox>}, {"bar", isA<LoadingBar>},
        {"field", isA<Widget>},
    };
    return kinds.at(kind)(node);
}

// One name of required.txt: "~hidden", "!shown", "Name#12", "-#12".
Node* expectChild(const std::string& where, Node& parent, const std::string& kind, std::string name)
{
    const bool hidden = name[0] == '~', shown = name[0] == '!';
    // Erases one character if there is a prefix, else none. "~Panel#12" thus becomes hidden, tag
    // 12 and the name "Panel"; in "-#12" the dash means that the node is looked up by its tag
    // alone.
    name.erase(0, hidden || shown);
    const size_t mark = name.find('#');
    const int tag = mark == name.npos ? -1 : std::stoi(name.substr(mark + 1));
    name.resize(std::min(mark, name.size()));
    Node* const found = name == "-" ? parent.child(tag) : parent.child(name);
    if (!found) {
        ADD_FAILURE() << where << ": no " << kind << " " << name;
        return nullptr;
    }
    EXPECT_TRUE(isOfKind(found, kind)) << where << "/" << name << " is no " << kind;
    EXPECT_TRUE(tag < 0 || found->tag() == tag) << where << "/" << name << " has the tag " << found->tag();
    EXPECT_TRUE(!hidden || !found->visible()) << where << "/" << name << " must start hidden";
    EXPECT_TRUE(!shown || found->visible()) << where << "/" << name << " is faded in, never shown";
    return found;
}

TEST_F(LayoutFiles, HoldWhatTheGameLooksUp)
{
    std::ifstream file(std::string(BRICKHAVEN_SOURCE) + "/tests/standin/layouts/required.txt");
    std::string layout;
    Ref<Node> root;
    std::vector<Node*> parents; // by depth of indentation
    std::vector<std::string> unlisted = names();
    for (std::string line; std::getline(file, line);) {
        // Two spaces make one level. For a blank line the result is huge, but such lines are
        // skipped before depth is used.
        const size_t depth = line.find_first_not_of(' ') / 2;
        std::istringstream words(line);
        std::string kind, name;
        words >> kind;
        if (kind == "#" || kind.empty()) {
            continue;
        }
        if (depth == 0) {
            layout = kind;
            root = loadLayout(layout + ".csb");
            ASSERT_TRUE(root) << layout;
            parents = {root.get()};
            std::erase(unlisted, layout);
            continue;
        }
        ASSERT_LE(depth, parents.size()) << line;
        // Drops what is deeper than this line's parent: at depth 1 only the root stays. The last
        // name on a line becomes the parent of deeper lines; if it is missing, null is pushed and
        // its children are skipped, so one gap gives one report.
        parents.resize(depth);
        Node* last = nullptr;
        while (parents.back() && words >> name) {
            last = expectChild(layout, *parents.back(), kind, name);
        }
        parents.push_back(last);
    }
    EXPECT_EQ(unlisted, std::vector<std::string>{}) << "required.txt lacks them";
}

TEST_F(LayoutFiles, KeepTapsFromWhatLiesBehind)
{
    for (const std::string& layout : names()) {
        if (layout == "mainemenu" || layout == "buildScene" || layout == "loginScene" ||
            layout == "gachaMain") {
            continue; // these leave the town or the title in reach
        }
        const Ref<Node> root = loadLayout(layout + ".csb");
        ASSERT_FALSE(root->children().empty()) << layout;
        const auto* shield = dynamic_cast<Panel*>(root->children().front().get());
        ASSERT_TRUE(shield && shield->name() == "Shield") << layout;
        EXPECT_TRUE(shield->touchable()) << layout;
        // Twice the design size of launch() in both directions.
        EXPECT_EQ(shield->size(), Size(1600, 960)) << layout;
    }
}

// Looks whether the text stands in its area, and no word is cut in two.
void expectFits(const std::string& where, const Text& text)
{
    const Size area = text.area();
    if (area.width <= 0 || text.text().empty()) {
        return;
    }
    const auto lines = make<Text>(text.text(), text.fontSize(), text.font());
    // Lays the same text out in the area's width with the height left at 0, to learn how tall it
    // gets.
    lines->setArea({area.width, 0});
    EXPECT_LE(lines->size().height, area.height) << where << ": " << text.text();
    std::istringstream words(text.text());
    for (std::string word; words >> word;) {
        // Only words that start with an ASCII character are checked; in UTF-8 the first byte of a
        // Japanese one has its top bit set.
        if ((word[0] & 0x80) == 0) {
            const auto alone = make<Text>(word, text.fontSize(), text.font());
            EXPECT_LE(alone->size().width, area.width) << where << ": " << word;
        }
    }
}

void expectTextsFit(const std::string& where, const Node& node)
{
    if (const auto* button = dynamic_cast<const Button*>(&node); button && button->titleText()) {
        const Size title = button->titleText()->size();
        EXPECT_TRUE(title.width <= button->size().width && title.height <= button->size().height)
            << where << ": " << button->title();
    }
    if (const auto* text = dynamic_cast<const Text*>(&node)) {
        expectFits(where, *text);
    }
    for (const Ref<Node>& child : node.children()) {
        expectTextsFit(where + "/" + child->name(), *child);
    }
}

TEST_F(LayoutFiles, HaveRoomForTheirTextsInBothLanguages)
{
    for (const std::string& layout : names()) {
        setLayoutLanguage("ja");
        expectTextsFit(layout, *loadLayout(layout + ".csb"));
        setLayoutLanguage("en");
        const Ref<Node> root = loadLayout(layout + ".csb");
        translate(*root);
        expectTextsFit(layout + " in English", *root);
    }
}

} // namespace
