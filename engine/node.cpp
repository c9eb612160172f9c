/*
 * Keeps the tree of nodes and carries changes along it. A parent owns its children through a
 * Family, which exists only while there are children; each child points back with a plain pointer
 * that is cleared on removal. Entering, leaving and cleaning up run downwards through the tree,
 * transforms are worked out upwards on demand, and a new size reaches the children through
 * parentResized(). Handlers may change the tree in the middle of these walks, hence the extra
 * references and the repeated checks of parent and family.
 */
#include "engine/node.h"

#include "engine/canvas.h"
#include "engine/director.h"
#include "engine/family.h"
#include "engine/layout.h"
#include "engine/lifetime.h"
#include "engine/node_extras.h"
#include "engine/scheduler.h"

#include <cmath>
#include <numbers>

namespace engine {
namespace {

float shareOf(float part, float whole)
{
    return whole != 0 ? part / whole : 0;
}

} // namespace

Node::Node() = default;

// Children may outlive this node through references held elsewhere, so their parent pointers are
// cleared. cleanUp() comes first, while it can still reach them through the family.
Node::~Node()
{
    cleanUp();
    if (m_family) {
        for (const Ref<Node>& child : m_family->nodes()) {
            child->m_parent = nullptr;
        }
    }
}

// Made on first need. Elsewhere a null m_extras means no name, share, listener or action, and is
// tested rather than created.
Node::Extras& Node::extras()
{
    if (!m_extras) {
        m_extras = std::make_unique<Extras>();
    }
    return *m_extras;
}

// --- children -------------------------------------------------------------------------------------------

void Node::addNode(Node* child, int z)
{
    if (!child) {
        return;
    }
    // A node with an inner container passes the child on to it; the call repeats until a node is
    // its own holder.
    Node& home = holder();
    if (&home != this) {
        home.addNode(child, z);
        return;
    }
    // The old parent may own the last reference, which removeFromParent() below would otherwise
    // let go.
    const Ref<Node> hold(child);
    for (Node* above = this; above; above = above->m_parent) {
        if (above == child) {
            return; // nothing can lie inside itself
        }
    }
    // A child that moves from another parent loses its actions, timers and listeners here. One
    // without a parent keeps those set before it was added.
    child->removeFromParent();
    if (!m_family) {
        m_family = std::make_unique<Family>();
        Family::hearingChanged(*this);
    }
    m_family->add(child, z);
    child->m_parent = this;
    // Shares can be worked out now that there is a parent, and before enter(), so that onEnter()
    // finds the final place and size.
    if (child->m_extras) {
        child->parentResized();
    }
    if (m_onStage) {
        child->enter();
    }
}

bool Node::liesIn(const Node& other) const
{
    const Node* node = this;
    while (node && node != &other) {
        node = node->parent();
    }
    return node;
}

// Leaves the stage while still attached, so onExit() can reach the parent. Handlers run by exit()
// may already have removed the node, which is why m_parent is tested a second time before the
// family is touched.
void Node::removeFromParent()
{
    if (!m_parent) {
        return;
    }
    Ref<Node> hold(this);
    if (m_onStage) {
        exit();
    }
    cleanUp();
    if (m_parent) {
        m_parent->m_family->remove(this);
        if (m_parent->m_family->slots() == 0) {
            m_parent->m_family = nullptr;
            Family::hearingChanged(*m_parent);
        }
        m_parent = nullptr;
    }
    // Inside a handler the node lives on until the outermost one returns; otherwise it goes with
    // the last reference, at the latest when hold ends if nobody else has one.
    HandlerScope::keep(hold);
}

void Node::removeChild(Node* child)
{
    if (child && child->m_parent == &holder()) {
        child->removeFromParent();
    }
}

bool Node::removeChild(int tag)
{
    Node* found = child(tag);
    if (found) {
        found->removeFromParent();
    }
    return found != nullptr;
}

void Node::removeAllChildren()
{
    Node& home = holder();
    if (!home.m_family) {
        return;
    }
    const Ref<Node> hold(&home);
    // Taken out first, so that handlers which look at the node or add to it find it empty.
    const std::unique_ptr<Family> gone = std::move(home.m_family);
    Family::hearingChanged(home);
    // All parents are cleared before the first exit(), so in the loop below a parent that is set
    // means that a handler has added the child elsewhere.
    for (const Ref<Node>& child : gone->nodes()) {
        child->m_parent = nullptr;
    }
    for (const Ref<Node>& child : gone->nodes()) {
        if (child->m_parent) {
            continue; // somebody has taken it over meanwhile
        }
        if (child->m_onStage) {
            child->exit();
        }
        child->cleanUp();
        HandlerScope::keep(child);
    }
}

// Don't keep the reference across removals: the list belongs to the family, which goes with the
// last child.
const std::vector<Ref<Node>>& Node::children() const
{
    static const std::vector<Ref<Node>> none;
    const Node& home = holder();
    return home.m_family ? home.m_family->nodes() : none;
}

Node* Node::child(std::string_view name) const
{
    const Node& home = holder();
    Node* found = home.m_family ? home.m_family->find(name) : nullptr;
    // Only names are noted as missed; a tag that isn't found goes unrecorded.
    if (!found) {
        missed(name);
    }
    return found;
}

void Node::missed(std::string_view name) const
{
    noteMissedName(*this, name);
}

Node* Node::child(int tag) const
{
    const Node& home = holder();
    return home.m_family ? home.m_family->find(tag) : nullptr;
}

const std::string& Node::name() const
{
    static const std::string none;
    return m_extras ? m_extras->name : none;
}

void Node::setName(std::string_view name)
{
    // An unchanged name returns before extras() would create anything.
    if (name == this->name()) {
        return;
    }
    if (m_parent) {
        m_parent->m_family->setName(this, name);
    }
    extras().name = name;
}

void Node::setTag(int tag)
{
    if (m_parent) {
        m_parent->m_family->setTag(this, tag);
    }
    m_tag = tag;
}

// With a parent the whole change is left to the family, because z decides the order among the
// siblings.
void Node::setZ(int z)
{
    if (m_parent) {
        m_parent->m_family->setZ(this, z);
    } else {
        m_z = z;
    }
}

// --- place ----------------------------------------------------------------------------------------------

// The parent's notes on this child are out of date.
void Node::lookChanged()
{
    if (m_parent) {
        m_parent->m_family->changed(this);
    }
}

// Only marks the matrix; toParent() works it out at the next reading, so several setters in a row
// cost one calculation.
void Node::transformChanged()
{
    m_transformDirty = true;
    lookChanged();
}

void Node::setPosition(Vec2 position)
{
    // A place set directly ends the share, so the node no longer follows its parent's size.
    // parentResized() relies on putting the share back afterwards.
    if (m_extras) {
        m_extras->positionShare = {kNoShare, kNoShare};
    }
    m_position = position;
    transformChanged();
}

void Node::setAnchor(float x, float y)
{
    m_anchor = {x, y};
    transformChanged();
}

void Node::setSize(Size size)
{
    // Stands before the comparison: setting the size a node already has still ends its share.
    if (m_extras) {
        m_extras->sizeShare = {kNoShare, kNoShare};
    }
    if (size == m_size) {
        return;
    }
    m_size = size;
    transformChanged();
    // Grandchildren follow only where a child's own size changes in turn, through its setSize().
    if (m_family) {
        for (const Ref<Node>& child : m_family->nodes()) {
            child->parentResized();
        }
    }
}

void Node::setScale(float x, float y)
{
    m_scale = {x, y};
    transformChanged();
}

void Node::setRotation(float degrees)
{
    m_rotation = degrees;
    transformChanged();
}

void Node::setPlacedByAnchor(bool on)
{
    m_placedByAnchor = on;
    transformChanged();
}

Rect Node::box() const
{
    return toParent().bounds({0, 0, m_size.width, m_size.height});
}

const Transform& Node::toParent() const
{
    if (m_transformDirty) {
        // Example: size 100 x 50, anchor (0.5, 0.5), position (10, 20) give the pivot (50, 25).
        // Placed by anchor, the pivot lands on (10, 20); otherwise on (60, 45), which puts the
        // lower left corner at (10, 20) while scale is 1 and rotation 0.
        const Vec2 pivot{m_anchor.x * m_size.width, m_anchor.y * m_size.height};
        const Vec2 place = m_placedByAnchor ? m_position : m_position + pivot;
        Transform t{m_scale.x, 0, 0, m_scale.y, 0, 0};
        if (m_rotation != 0) {
            // Degrees count clockwise while y points up, hence the minus. At 90 degrees c is 0 and
            // s is -1, so the point (1, 0) turns to (0, -1), downwards.
            const float angle = -m_rotation * std::numbers::pi_v<float> / 180;
            const float c = std::cos(angle), s = std::sin(angle);
            t = {c * m_scale.x, s * m_scale.x, -s * m_scale.y, c * m_scale.y, 0, 0};
        }
        // Moves the scaled and turned pivot onto its place, so both happen about the anchor. In
        // the example above, placed by anchor with scale 2, tx = 10 - 2 * 50 = -90 and ty = 20 - 2
        // * 25 = -30.
        t.tx = place.x - t.a * pivot.x - t.c * pivot.y;
        t.ty = place.y - t.b * pivot.x - t.d * pivot.y;
        m_toParent = t;
        m_transformDirty = false;
    }
    return m_toParent;
}

// Each parent's matrix goes on the left, so the nearest parent is applied first. The result isn't
// cached; every call climbs to the top.
Transform Node::toStage() const
{
    Transform t = toParent();
    for (const Node* above = m_parent; above; above = above->m_parent) {
        t = above->toParent() * t;
    }
    return t;
}

// --- shares of the parent -------------------------------------------------------------------------------

Vec2 Node::positionShare() const
{
    // Each axis stands alone: a set share is returned as it is, a NaN one is worked out, so x = 50
    // in a parent 200 wide reads 0.25. Without a parent the whole is 0 and so is the share.
    Vec2 share = m_extras ? m_extras->positionShare : Vec2{kNoShare, kNoShare};
    const Size whole = m_parent ? m_parent->size() : Size{};
    return {std::isnan(share.x) ? shareOf(m_position.x, whole.width) : share.x,
            std::isnan(share.y) ? shareOf(m_position.y, whole.height) : share.y};
}

// Replaces both axes; kNoShare leaves an axis at its present value. Without a parent the share
// waits until addNode() applies it.
void Node::setPositionShare(Vec2 share)
{
    extras().positionShare = share;
    parentResized();
}

Vec2 Node::sizeShare() const
{
    Vec2 share = m_extras ? m_extras->sizeShare : Vec2{kNoShare, kNoShare};
    const Size whole = m_parent ? m_parent->size() : Size{};
    return {std::isnan(share.x) ? shareOf(m_size.width, whole.width) : share.x,
            std::isnan(share.y) ? shareOf(m_size.height, whole.height) : share.y};
}

void Node::setSizeShare(Vec2 share)
{
    extras().sizeShare = share;
    parentResized();
}

void Node::parentResized()
{
    if (!m_extras || !m_parent) {
        return;
    }
    const Size whole = m_parent->size();
    // Copies, because setSize() and setPosition() below wipe the stored shares.
    const Vec2 size = m_extras->sizeShare, position = m_extras->positionShare;
    if (!std::isnan(size.x) || !std::isnan(size.y)) {
        // Example: a share of (0.5, NaN) in a parent of 200 x 100 gives a width of 100 and leaves
        // the height alone.
        setSize({std::isnan(size.x) ? m_size.width : size.x * whole.width,
                 std::isnan(size.y) ? m_size.height : size.y * whole.height});
        // Put back after setSize() has cleared it; otherwise the node would follow its parent only
        // once.
        m_extras->sizeShare = size;
    }
    if (!std::isnan(position.x) || !std::isnan(position.y)) {
        setPosition({std::isnan(position.x) ? m_position.x : position.x * whole.width,
                     std::isnan(position.y) ? m_position.y : position.y * whole.height});
        m_extras->positionShare = position;
    }
}

// --- look -----------------------------------------------------------------------------------------------

void Node::setVisible(bool visible)
{
    if (m_visible != visible) {
        m_visible = visible;
        lookChanged();
    }
}

bool Node::shown() const
{
    for (const Node* node = this; node; node = node->m_parent) {
        if (!node->m_visible) {
            return false;
        }
    }
    return m_onStage;
}

void Node::setOpacity(int opacity)
{
    const bool wasClear = m_opacity == 0;
    m_opacity = uint8_t(opacity);
    // The parent's family hears only of a change between clear and not clear: 255 to 128 passes
    // silently, 128 to 0 doesn't. The stored byte is compared, so 256 wraps to 0 and counts as
    // clear.
    if (wasClear != (m_opacity == 0)) {
        lookChanged();
    }
}

void Node::setColor(Color color)
{
    m_color = color;
}

void Node::setDrawsInsideBox(bool on)
{
    m_drawsInsideBox = on;
    lookChanged();
}

void Node::draw(Canvas&) {}

// --- stage ----------------------------------------------------------------------------------------------

void Node::onEnter() {}

void Node::onExit() {}

// The flag is set before onEnter(), so a child added there enters at once through addNode(), and
// passOnStage() then skips it. The extra reference keeps the node alive if a handler removes it.
void Node::enter()
{
    const Ref<Node> hold(this);
    m_onStage = true;
    onEnter();
    passOnStage(true);
}

void Node::exit()
{
    const Ref<Node> hold(this);
    // Cleared before onExit(), so a child added there isn't brought onto the stage.
    m_onStage = false;
    onExit();
    passOnStage(false);
}

// Handlers may add, remove and move children meanwhile, so the walk goes on until all have followed.
void Node::passOnStage(bool on)
{
    for (bool again = true; again;) {
        again = false;
        // Every condition is read anew at each step: a handler may take away the last child and
        // with it the family, or send this node the other way, in which case that call's own walk
        // takes the children along. Slots may be empty.
        for (size_t i = 0; m_family && m_onStage == on && i < m_family->slots(); ++i) {
            if (Node* child = m_family->at(i); child && child->m_onStage != on) {
                on ? child->enter() : child->exit();
                again = true;
            }
        }
    }
}

// Ends what would call this node or one below it.
void Node::cleanUp()
{
    if (m_extras) {
        scheduler().forget(*this);
        stopListening();
    }
    if (hasTimers()) {
        unscheduleAll(this);
    }
    // Goes by index and reads the family again each time, since functions let go on the way may
    // own other nodes and change the tree as they end.
    for (size_t i = 0; m_family && i < m_family->slots(); ++i) {
        if (Node* child = m_family->at(i)) {
            child->cleanUp();
        }
    }
}

Scene* Node::scene() const
{
    const Node* top = this;
    while (top->m_parent) {
        top = top->m_parent;
    }
    // Null when the topmost node isn't a Scene, as in a subtree that hasn't been added to one.
    return dynamic_cast<Scene*>(const_cast<Node*>(top));
}

// --- time -----------------------------------------------------------------------------------------------

void Node::update(float) {}

void Node::scheduleUpdate()
{
    scheduler().scheduleUpdate(*this);
}

void Node::unscheduleUpdate()
{
    scheduler().unscheduleUpdate(*this);
}

// A running timer of this name is ended first, so a second call starts afresh with the new
// interval and function. The flag can be set only once schedule() has made the timer.
void Node::every(float seconds, std::string_view name, std::function<void(float)> function)
{
    stopTimer(name);
    schedule(this, name, std::move(function), {.interval = seconds});
    scheduler().timer(this, name)->onStageOnly = true;
}

void Node::once(float seconds, std::string_view name, std::function<void()> function)
{
    stopTimer(name);
    schedule(this, name, [f = std::move(function)](float) { f(); }, {.interval = seconds, .calls = 1});
    scheduler().timer(this, name)->onStageOnly = true;
}

void Node::stopTimer(std::string_view name)
{
    unschedule(this, name);
}

void Node::run(const Ref<Action>& action)
{
    scheduler().run(*this, action);
}

void Node::stopActions()
{
    scheduler().stopActions(*this);
}

int Node::runningActions() const
{
    int count = 0;
    if (m_extras) {
        for (const RunningAction& running : m_extras->actions) {
            // Entries may stay in the list with their action already null; those don't count.
            count += bool(running.action);
        }
    }
    return count;
}

// Sets the flag of this node alone; nothing is passed to the children here.
void Node::pause()
{
    m_paused = true;
}

void Node::resume()
{
    m_paused = false;
}

// --- input ----------------------------------------------------------------------------------------------

void Node::listen(AllTouchesListener listener)
{
    extras().listeners.push_back(
        std::make_shared<Listener>(Listener{.node = this, .all = std::move(listener)}));
    Family::hearingChanged(*this);
}

void Node::listen(TouchListener listener)
{
    extras().listeners.push_back(
        std::make_shared<Listener>(Listener{.node = this, .single = std::move(listener)}));
    Family::hearingChanged(*this);
}

void Node::listenKeys(KeyListener listener)
{
    extras().listeners.push_back(
        std::make_shared<Listener>(Listener{.node = this, .key = std::move(listener)}));
    Family::hearingChanged(*this);
}

void Node::stopListening()
{
    if (m_extras && !m_extras->listeners.empty()) {
        Family::hearingChanged(*this);
        // Their functions may own the last references to other nodes, so they go last.
        for (const auto& listener : std::exchange(m_extras->listeners, {})) {
            // Tells whoever still shares the listener that it is over. The node's own list is
            // already empty by now, so a second call from within finds nothing to do.
            listener->ended = true;
        }
    }
}

// --- layers and scenes ----------------------------------------------------------------------------------

Layer::Layer()
{
    // Called from a constructor, the virtual setSize() doesn't reach an override in a class
    // derived from Layer.
    setSize(director().visibleSize());
    setAnchor(0.5f, 0.5f);
    setPlacedByAnchor(false);
}

ColorLayer::ColorLayer(Color color) : ColorLayer(color, director().visibleSize()) {}

ColorLayer::ColorLayer(Color color, Size size)
{
    setSize(size);
    // The alpha goes into the opacity instead of the colour, so fading the layer with setOpacity()
    // replaces it.
    setColor({color.r, color.g, color.b});
    setOpacity(color.a);
    setDrawsInsideBox(true);
}

void ColorLayer::draw(Canvas& canvas)
{
    // White, because the node's colour and opacity are already set on the canvas; filling with the
    // colour would apply it twice.
    canvas.fill({0, 0, size().width, size().height}, kWhite);
}

Scene::Scene()
{
    setSize(director().visibleSize());
}

Ref<Scene> Scene::with(const Ref<Node>& layer)
{
    auto scene = make<Scene>();
    // The new scene isn't on the stage yet, so the layer's onEnter() waits until the scene enters.
    scene->add(layer);
    return scene;
}

} // namespace engine
