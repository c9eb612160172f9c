#pragma once

#include "engine/node.h"
#include "engine/text_hash.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

// The children of one node, made for tens of thousands of them: removing leaves a hole, adding appends, and
// both are put in order when somebody looks. What drawing asks of each child stands beside it in one array,
// so that children off the screen are never touched themselves.
class Family
{
public:
    struct Entry
    {
        uint64_t order = 0;      // z, then arrival
        Rect box;                // in the parent's coordinates
        bool stale = true;       // the rest is to be worked out anew
        bool undrawn = false;    // hidden, or a leaf without strength
        bool everywhere = false; // may draw outside its box
        bool last = false;       // above everything else
        bool deaf = false;       // no listener, no widget, no children
    };

    void add(Node* child, int z);
    void remove(Node* child);
    void setZ(Node* child, int z);
    void setTag(Node* child, int tag);
    void setName(Node* child, std::string_view name);
    void changed(const Node* child) { m_entries[child->m_slot].stale = true; }
    // The node has got its first listener or child, or has none any more.
    static void hearingChanged(const Node& child);

    Node* find(int tag);
    Node* find(std::string_view name);

    // In order and without holes.
    const std::vector<Ref<Node>>& nodes();
    // Those of them that fingers or keys may reach, themselves or something in them.
    const std::vector<Node*>& hearing();

    // For walks that mind the holes. Call arrange() first.
    void arrange();
    size_t slots() const { return m_nodes.size(); }
    Node* at(size_t slot) const { return m_nodes[slot].get(); }
    const Entry& entry(size_t slot)
    {
        Entry& e = m_entries[slot];
        if (e.stale) {
            refresh(e, m_nodes[slot].get());
        }
        return e;
    }

private:
    // Children by tag or name; those with the same one in order.
    template <class Key, class Hash, class View> struct Index
    {
        using Same = std::vector<std::pair<uint64_t, Node*>>;
        void add(View key, uint64_t order, Node* child);
        void remove(View key, uint64_t order);
        Node* first(View key) const;
        std::unordered_map<Key, Same, Hash, std::equal_to<>> map;
        bool built = false;
    };

    static void refresh(Entry& entry, Node* child);
    uint64_t nextOrder(int z);
    void append(Ref<Node> child, uint64_t order);
    void compact();
    void sortTail();

    std::vector<Ref<Node>> m_nodes;
    std::vector<Entry> m_entries;
    std::vector<Node*> m_hearing;
    bool m_hearingKnown = false;
    uint32_t m_arrivals = 0;
    uint32_t m_sorted = 0; // so many from the front are in order
    uint32_t m_holes = 0;
    Index<int, std::hash<int>, int> m_tags;
    Index<std::string, TextHash, std::string_view> m_names;
};

} // namespace engine
