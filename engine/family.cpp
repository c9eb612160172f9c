/*
 * Keeps the children of a node ordered by z and arrival, in two parallel arrays: m_nodes holds the
 * references and m_entries what is known of each child. A child's m_slot is its place in both. The
 * first m_sorted slots are in order, and new children may wait unsorted behind them until arrange
 * merges them in. Removing a child can leave a hole, a null node whose entry keeps its order;
 * nodes returns the list without holes. Larger families get an index by tag or name at the first
 * look-up, and later changes keep it up to date.
 */
#include "engine/family.h"

#include "engine/node_extras.h"

#include <algorithm>

namespace engine {
namespace {

constexpr size_t kIndexFrom = 24; // fewer children are searched one by one

} // namespace

// --- index ----------------------------------------------------------------------------------------------

template <class Key, class Hash, class View>
void Family::Index<Key, Hash, View>::add(View key, uint64_t order, Node* child)
{
    auto found = map.find(key);
    if (found == map.end()) {
        found = map.emplace(Key(key), Same()).first;
    }
    Same& same = found->second;
    // Kept sorted by order, so that the front is the child that comes first.
    same.insert(std::upper_bound(same.begin(), same.end(), std::pair(order, child)), {order, child});
}

template <class Key, class Hash, class View>
void Family::Index<Key, Hash, View>::remove(View key, uint64_t order)
{
    auto found = map.find(key);
    if (found == map.end()) {
        return;
    }
    Same& same = found->second;
    auto at = std::lower_bound(same.begin(), same.end(), order,
                               [](const auto& entry, uint64_t value) { return entry.first < value; });
    if (at != same.end() && at->first == order) {
        same.erase(at);
    }
    // A key without children goes, so first can take the front of whatever it finds.
    if (same.empty()) {
        map.erase(found);
    }
}

template <class Key, class Hash, class View> Node* Family::Index<Key, Hash, View>::first(View key) const
{
    auto found = map.find(key);
    return found == map.end() ? nullptr : found->second.front().second;
}

// --- order ----------------------------------------------------------------------------------------------

uint64_t Family::nextOrder(int z)
{
    // Flipping the sign bit makes negative z sort below the rest as unsigned numbers: -1 gives
    // 0x7FFFFFFF, 0 gives 0x80000000 and 1 gives 0x80000001. The arrival number in the low half
    // puts a later child behind earlier ones of the same z.
    return uint64_t(uint32_t(z) ^ 0x80000000u) << 32 | m_arrivals++;
}

void Family::append(Ref<Node> child, uint64_t order)
{
    // The sorted front grows only if it reached the end and the newcomer belongs last; otherwise
    // arrange has work to do.
    if (m_sorted == m_nodes.size() && (m_entries.empty() || m_entries.back().order < order)) {
        ++m_sorted;
    }
    child->m_slot = uint32_t(m_nodes.size());
    m_nodes.push_back(std::move(child));
    m_entries.push_back({order, {}});
    m_hearingKnown = false;
}

void Family::add(Node* child, int z)
{
    const uint64_t order = nextOrder(z);
    child->m_z = z;
    append(child, order);
    if (m_tags.built && child->tag() != kNoTag) {
        m_tags.add(child->tag(), order, child);
    }
    if (m_names.built && !child->name().empty()) {
        m_names.add(child->name(), order, child);
    }
}

void Family::remove(Node* child)
{
    const uint32_t slot = child->m_slot;
    const uint64_t order = m_entries[slot].order;
    // The indexes come first, while the child is still held: giving up the reference below may
    // delete it.
    if (m_tags.built && child->tag() != kNoTag) {
        m_tags.remove(child->tag(), order);
    }
    if (m_names.built && !child->name().empty()) {
        m_names.remove(child->name(), order);
    }
    ++m_holes;
    m_hearingKnown = false;
    m_nodes[slot] = nullptr;
    // The hole keeps its order, so binary searches still work across it. It is not stale, since
    // refresh needs a child to read, and it is deaf, so hearing passes over it.
    m_entries[slot] = {.order = order, .stale = false, .undrawn = true, .deaf = true};
    // Holes at the end go at once: of four children, removing slot 2 leaves a hole, and removing
    // slot 3 then shortens both arrays to two.
    while (!m_nodes.empty() && !m_nodes.back()) {
        m_nodes.pop_back();
        m_entries.pop_back();
        --m_holes;
    }
    m_sorted = std::min(m_sorted, uint32_t(m_nodes.size()));
}

void Family::setZ(Node* child, int z)
{
    const uint32_t slot = child->m_slot;
    // The order is new even if z is not, so the child moves behind its equals.
    const uint64_t before = m_entries[slot].order, order = nextOrder(z);
    child->m_z = z;
    m_hearingKnown = false;
    if (m_tags.built && child->tag() != kNoTag) {
        m_tags.add(child->tag(), order,
                   child); // first, so that the entry never empties and nothing is allocated
        m_tags.remove(child->tag(), before);
    }
    if (m_names.built && !child->name().empty()) {
        m_names.add(child->name(), order, child);
        m_names.remove(child->name(), before);
    }
    m_entries[slot].order = order;
    if (m_sorted != m_nodes.size()) {
        // The new order may not fit its old place, so the sorted front must end before this slot.
        m_sorted = std::min(m_sorted, slot);
        return;
    }
    // Everything is in order: the child moves past those between its old place and its new one.
    const auto less = [](uint64_t value, const Entry& e) { return value < e.order; };
    const auto first = m_entries.begin(), at = first + slot;
    uint32_t from = slot, to = slot;
    if (order > before) {
        // With orders 10, 20, 30, 40 and slot 1 set to 35, the search stops at 40, to becomes 2
        // and the rotation gives 10, 30, 35, 40.
        to = uint32_t(std::upper_bound(at + 1, m_entries.end(), order, less) - first) - 1;
        std::rotate(at, at + 1, first + to + 1);
        std::rotate(m_nodes.begin() + slot, m_nodes.begin() + slot + 1, m_nodes.begin() + to + 1);
    } else {
        from = uint32_t(std::upper_bound(first, at, order, less) - first);
        std::rotate(first + from, at, at + 1);
        std::rotate(m_nodes.begin() + from, m_nodes.begin() + slot, m_nodes.begin() + slot + 1);
    }
    for (uint32_t i = from; i <= to; ++i) {
        if (m_nodes[i]) {
            m_nodes[i]->m_slot = i;
        }
    }
}

// Must run before the child's m_tag changes, as the old tag leads to its place in the index.
// setName needs the old name in the same way.
void Family::setTag(Node* child, int tag)
{
    const uint64_t order = m_entries[child->m_slot].order;
    if (m_tags.built && child->m_tag != kNoTag) {
        m_tags.remove(child->m_tag, order);
    }
    if (m_tags.built && tag != kNoTag) {
        m_tags.add(tag, order, child);
    }
}

void Family::setName(Node* child, std::string_view name)
{
    const uint64_t order = m_entries[child->m_slot].order;
    if (m_names.built && !child->name().empty()) {
        m_names.remove(child->name(), order);
    }
    if (m_names.built && !name.empty()) {
        m_names.add(name, order, child);
    }
}

void Family::arrange()
{
    if (m_sorted != m_nodes.size()) {
        sortTail();
    }
    // A few holes may stay: 25 in 100 slots are left, 26 are closed.
    if (m_holes * 4 > m_nodes.size()) {
        compact();
    }
}

const std::vector<Ref<Node>>& Family::nodes()
{
    arrange();
    if (m_holes) {
        compact();
    }
    return m_nodes;
}

void Family::hearingChanged(const Node& child)
{
    if (child.m_parent) {
        child.m_parent->m_family->changed(&child);
        child.m_parent->m_family->m_hearingKnown = false;
    }
}

const std::vector<Node*>& Family::hearing()
{
    if (!m_hearingKnown) {
        arrange();
        m_hearing.clear();
        for (size_t i = 0; i < m_nodes.size(); ++i) {
            if (!entry(i).deaf) {
                m_hearing.push_back(m_nodes[i]);
            }
        }
        m_hearingKnown = true;
    }
    return m_hearing;
}

// Needs everything in order already, since it declares all that remains sorted; arrange therefore
// calls it after sortTail.
void Family::compact()
{
    uint32_t out = 0;
    for (uint32_t i = 0; i < m_nodes.size(); ++i) {
        if (!m_nodes[i]) {
            continue;
        }
        if (i != out) {
            m_nodes[out] = std::move(m_nodes[i]);
            m_entries[out] = m_entries[i];
            m_nodes[out]->m_slot = out;
        }
        ++out;
    }
    m_nodes.resize(out);
    m_entries.resize(out);
    m_sorted = out;
    m_holes = 0;
}

// Merges the unsorted rest into the sorted front, from the back, so that only those behind a new child move.
void Family::sortTail()
{
    struct Moved
    {
        Entry entry;
        Ref<Node> node;
    };
    static std::vector<Moved> tail; // kept for its memory
    for (size_t i = m_sorted; i < m_nodes.size(); ++i) {
        if (m_nodes[i]) {
            tail.push_back({m_entries[i], std::move(m_nodes[i])});
        } else {
            --m_holes;
        }
    }
    std::sort(tail.begin(), tail.end(),
              [](const Moved& a, const Moved& b) { return a.entry.order < b.entry.order; });
    m_nodes.resize(m_sorted + tail.size());
    m_entries.resize(m_nodes.size());
    size_t front = m_sorted;
    // With 10, 20, 40 in front and 30, 50 in the tail, 50 goes to slot 4, 40 moves to slot 3 and
    // 30 goes to slot 2. Then the tail is empty, and 10 and 20 are already in place. While the
    // tail holds something, to lies behind the unmoved front, so nothing still needed is
    // overwritten.
    for (size_t out = m_nodes.size(); !tail.empty(); --out) {
        const size_t to = out - 1;
        if (front > 0 && m_entries[front - 1].order > tail.back().entry.order) {
            --front;
            m_nodes[to] = std::move(m_nodes[front]);
            m_entries[to] = m_entries[front];
        } else {
            m_nodes[to] = std::move(tail.back().node);
            m_entries[to] = tail.back().entry;
            tail.pop_back();
        }
        if (m_nodes[to]) {
            m_nodes[to]->m_slot = uint32_t(to);
        }
    }
    m_sorted = uint32_t(m_nodes.size());
}

// --- look-up --------------------------------------------------------------------------------------------

Node* Family::find(int tag)
{
    // Children without a tag are not in the index, so a search for kNoTag goes one by one. Once
    // built, the index is kept up by add, remove, setZ and setTag.
    if (tag != kNoTag && m_nodes.size() > kIndexFrom) {
        if (!m_tags.built) {
            arrange(); // so that each entry of the index is appended
            m_tags.built = true;
            for (size_t i = 0; i < m_nodes.size(); ++i) {
                if (m_nodes[i] && m_nodes[i]->tag() != kNoTag) {
                    m_tags.add(m_nodes[i]->tag(), m_entries[i].order, m_nodes[i]);
                }
            }
        }
        return m_tags.first(tag);
    }
    // Sorted first, so that of several matches the first in order is returned, as by the index.
    arrange();
    for (const Ref<Node>& node : m_nodes) {
        if (node && node->tag() == tag) {
            return node;
        }
    }
    return nullptr;
}

Node* Family::find(std::string_view name)
{
    if (!name.empty() && m_nodes.size() > kIndexFrom) {
        if (!m_names.built) {
            arrange();
            m_names.built = true;
            for (size_t i = 0; i < m_nodes.size(); ++i) {
                if (m_nodes[i] && !m_nodes[i]->name().empty()) {
                    m_names.add(m_nodes[i]->name(), m_entries[i].order, m_nodes[i]);
                }
            }
        }
        return m_names.first(name);
    }
    arrange();
    for (const Ref<Node>& node : m_nodes) {
        if (node && node->name() == name) {
            return node;
        }
    }
    return nullptr;
}

void Family::refresh(Entry& entry, Node* child)
{
    const bool leaf = !child->m_family;
    entry.box = child->box();
    entry.undrawn = !child->m_visible || (leaf && child->m_opacity == 0);
    // Children may reach beyond their parent's box, so that box sets no limit for a node that has
    // some.
    entry.everywhere = !leaf || !child->m_drawsInsideBox;
    entry.last = child->drawnLast();
    // A node with children is not deaf, as something below it may listen.
    entry.deaf = leaf && !child->asWidget() && (!child->m_extras || child->m_extras->listeners.empty());
    entry.stale = false;
}

} // namespace engine
