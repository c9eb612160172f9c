/*
 * Checks the tree of nodes: the order of children, look-ups, placing, shares of the parent's size,
 * entering and leaving the stage, and lifetime. Children stand by z and, where z is equal, by
 * arrival, and look-ups by tag follow the same order. A parent holds the counted references to its
 * children, so removing a child may destroy it unless a test keeps a Ref of its own. Several tests
 * therefore hold on to a root while they inspect what was removed.
 */
#include "engine_test.h"

#include "engine/sprite.h"

#include <algorithm>
#include <random>

using namespace engine;

namespace {

using TreeTest = EngineTest;

std::string namesOf(const Node& parent)
{
    std::string all;
    for (const Ref<Node>& child : parent.children()) {
        all += child->name();
    }
    return all;
}

} // namespace

TEST_F(TreeTest, ChildrenStandByZThenArrival)
{
    Node& parent = *m_layer;
    Node* a = parent.add(make<Node>(), 5, "a");
    parent.add(make<Node>(), -3, "b");
    parent.add(make<Node>(), 5, "c");
    parent.add(make<Node>(), 20001, "d");
    EXPECT_EQ(namesOf(parent), "bacd");
    // The value is unchanged, but setting it counts as a new arrival, so a moves behind c.
    a->setZ(5); // last among its equals
    EXPECT_EQ(namesOf(parent), "bcad");
    a->setZ(-4);
    EXPECT_EQ(namesOf(parent), "abcd");
}

// A large family against a plain sorted list, through every mixture of changes and look-ups.
TEST_F(TreeTest, ManyChildrenKeepOrderAndAreFound)
{
    // The plain model of one child. arrival settles ties of z and is renewed whenever z is set,
    // but not when the tag changes.
    struct Known
    {
        int z, arrival, tag;
        Node* node;
    };
    std::vector<Known> known;
    // A fixed seed makes each run take the same steps, so a failure can be repeated.
    std::mt19937 random(7);
    const auto any = [&](int below) { return int(random() % unsigned(below)); };
    int arrivals = 0;
    for (int step = 0; step < 6000; ++step) {
        // Only adds until there are 200 children, so the other branches never pick from an empty
        // list. After that about a third of the steps add, a third try to remove, and the rest
        // change z or tag.
        const int what = known.size() < 200 ? 0 : any(6);
        if (what <= 1) {
            const int z = any(50) - 10, tag = any(40);
            known.push_back({z, arrivals++, tag, m_layer->add(make<Node>(), z, tag)});
        } else if (what == 2) {
            Known& moved = known[size_t(any(int(known.size())))];
            moved.z = any(50) - 10;
            moved.arrival = arrivals++;
            moved.node->setZ(moved.z);
        } else if (what == 3) {
            Known& renamed = known[size_t(any(int(known.size())))];
            renamed.tag = any(40);
            renamed.node->setTag(renamed.tag);
        } else {
            const int tag = any(40);
            auto first = known.end();
            // The model is sorted only now and then, so the lowest z and arrival must be searched
            // for. With 40 tags among 200 children or more, several usually share one.
            for (auto it = known.begin(); it != known.end(); ++it) {
                if (it->tag == tag && (first == known.end() ||
                                       std::pair(it->z, it->arrival) < std::pair(first->z, first->arrival))) {
                    first = it;
                }
            }
            ASSERT_EQ(m_layer->child(tag), first == known.end() ? nullptr : first->node);
            // Must remove the very child that the look-up gave; if it took another with the same
            // tag, a later comparison would fail.
            ASSERT_EQ(m_layer->removeChild(tag), first != known.end());
            if (first != known.end()) {
                known.erase(first);
            }
        }
        // Comparing the whole order only now and then lets many changes pile up in between, so
        // that sorting has to cope with all of them at once.
        if (step % 97 == 0) {
            std::sort(known.begin(), known.end(), [](const Known& a, const Known& b) {
                return std::pair(a.z, a.arrival) < std::pair(b.z, b.arrival);
            });
            ASSERT_EQ(m_layer->children().size(), known.size());
            for (size_t i = 0; i < known.size(); ++i) {
                ASSERT_EQ(m_layer->children()[i].get(), known[i].node);
            }
            frames(1, step % 970 == 0);
        }
    }
}

TEST_F(TreeTest, LookUpsFitKindAndDirectChildrenOnly)
{
    Node* group = m_layer->add(make<Node>(), 0, "group");
    group->add(make<Sprite>(), 0, "inner");
    group->add(make<Node>(), 0, 7);
    // child() looks one level down, and inner is a grandchild of the layer.
    EXPECT_EQ(m_layer->child("inner"), nullptr);
    EXPECT_NE(group->find<Sprite>("inner"), nullptr);
    // The name fits but the kind does not: a Sprite is no Layer.
    EXPECT_EQ(group->find<Layer>("inner"), nullptr);
    EXPECT_EQ(group->child(0), nullptr); // nodes have tag -1 until one is set
    EXPECT_FALSE(group->removeChild(8));
    EXPECT_TRUE(group->removeChild(7));
}

TEST_F(TreeTest, PlaceFollowsAnchorScaleAndRotation)
{
    auto node = make<Node>();
    m_layer->add(node);
    node->setSize({100, 50});
    node->setPosition(300, 200);
    struct Case
    {
        Vec2 anchor;
        float scaleX, scaleY, rotation;
        Vec2 corner; // of (100, 50) on the stage
    };
    // The anchor is a share of the size and is the point that stands at (300, 200). In the third
    // case it lies at (-300, 100), so the corner is (100 + 300) * 0.5 = 200 to the right and 50
    // below: (500, 150).
    const Case cases[] = {
        {{0, 0}, 1, 1, 0, {400, 250}},     {{0.5f, 0.5f}, 2, 2, 0, {400, 250}},
        {{-3, 2}, 0.5f, 1, 0, {500, 150}}, {{0, 0}, 1, 1, 90, {350, 100}}, // clockwise
        {{0, 0}, -1, 1, 0, {200, 250}},
    };
    for (const Case& c : cases) {
        node->setAnchor(c.anchor.x, c.anchor.y);
        node->setScale(c.scaleX, c.scaleY);
        node->setRotation(c.rotation);
        const Vec2 corner = node->toStage({100, 50});
        EXPECT_NEAR(corner.x, c.corner.x, 0.01f) << c.rotation;
        EXPECT_NEAR(corner.y, c.corner.y, 0.01f) << c.rotation;
        EXPECT_EQ(node->rotation(), c.rotation);
        // The way back must undo scale and rotation too, and with a scale of -1 the mirroring.
        const Vec2 back = node->fromStage(corner);
        EXPECT_NEAR(back.x, 100, 0.01f);
    }
    // A layer scales about its centre and is placed by its lower left corner.
    m_layer->setScale(0.5f);
    m_layer->setPosition(10, 0);
    EXPECT_EQ(m_layer->toStage(Vec2{400, 240}), (Vec2{410, 240}));
    // The centre (400, 240) stays put under the scale, so the corner moves to (200, 120), and the
    // position adds 10.
    EXPECT_EQ(m_layer->toStage(Vec2{0, 0}), (Vec2{210, 120}));
}

TEST_F(TreeTest, SharesFollowTheParentUntilSetOtherwise)
{
    auto parent = make<Node>();
    parent->setSize({200, 100});
    auto child = make<Node>();
    child->setPosition(5, 9);
    parent->add(child);
    // NAN leaves that axis without a share: y stays at 9 while x follows the parent.
    child->setPositionShare({0.5f, NAN});
    child->setSizeShare({NAN, 0.1f});
    parent->setSize({400, 300});
    EXPECT_EQ(child->position(), (Vec2{200, 9}));
    EXPECT_EQ(child->size(), (Size{0, 30}));
    // For an axis without a share the current one is worked out: 9 / 300 = 0.03.
    EXPECT_EQ(child->positionShare(), (Vec2{0.5f, 0.03f}));
    child->setPosition(7, 8);
    parent->setSize({600, 300});
    // Setting a position ends the share; otherwise x would now be 300.
    EXPECT_EQ(child->position(), (Vec2{7, 8}));
}

TEST_F(TreeTest, RemovalEndsWhatWouldCallTheSubtree)
{
    int calls = 0;
    auto root = make<Node>();
    m_layer->add(root);
    Node* leaf = root->add(make<Node>());
    leaf->every(0, "tick", [&](float) { ++calls; });
    leaf->run(repeatForever(sequence({delay(0.01f), call([&] { ++calls; })})));
    leaf->listenKeys([&](int) { ++calls; });
    leaf->listen(AllTouchesListener{.began = [&](const Touches&) { ++calls; }});
    frames(2);
    EXPECT_GT(calls, 0);
    EXPECT_TRUE(leaf->onStage());
    // Only the root is taken out, yet the timer, action and listeners of the leaf below must end
    // as well. The test's own reference keeps both nodes alive.
    root->removeFromParent();
    root->removeFromParent(); // harmless
    EXPECT_FALSE(leaf->onStage());
    // Back on the stage, the leaf does not regain what the removal had ended.
    m_layer->add(root);
    calls = 0;
    postKey(kKeyBack);
    tap(10, 10);
    EXPECT_EQ(calls, 0);
}

TEST_F(TreeTest, EveryChildEntersAndLeavesWhateverTheOthersDo)
{
    // Changes its parent's list of children while the parent is still going through it to let them
    // enter. An index or iterator kept across onEnter would then skip a child or point past the
    // end.
    struct Restless : Node
    {
        bool entered = false;
        void onEnter() override
        {
            entered = true;
            parent()->removeChild(99); // makes the others move up
            parent()->children();
        }
        void onExit() override { entered = false; }
    };
    auto group = make<Node>();
    std::vector<Restless*> all;
    for (int i = 0; i < 9; ++i) {
        // Each restless node gets a plain one with tag 99 before it, so each of the nine finds one
        // to remove.
        group->add(make<Node>(), 0, 99);
        all.push_back(group->add(make<Restless>()));
    }
    m_layer->add(group);
    for (const Restless* node : all) {
        EXPECT_TRUE(node->entered && node->onStage());
    }
    m_layer->removeAllChildren();
    // The plain pointers are still good, because group is held here and holds its children.
    for (const Restless* node : all) {
        EXPECT_FALSE(node->entered || node->onStage());
    }
}

TEST_F(TreeTest, ReferencesAreCounted)
{
    auto sprite = make<Sprite>();
    Sprite* plain = m_layer->add(sprite);
    Weak<Sprite> weak = sprite;
    sprite = nullptr;
    // What is left is the layer's reference.
    EXPECT_EQ(plain->referenceCount(), 1);
    plain->run(delay(1));
    plain->scheduleUpdate();
    // Neither the action nor the update holds a counted reference, or the sprite would outlive its
    // removal below.
    EXPECT_EQ(plain->referenceCount(), 1);
    m_layer->removeAllChildren();
    EXPECT_FALSE(weak);
}
