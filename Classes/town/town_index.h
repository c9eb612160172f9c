#pragma once

#include "records/grid.h"

#include <array>
#include <vector>

// Finds placed objects by cell, server id and node tag without walking the town. All answers are places in
// build_objects; of several the first, −1 for none.
class TownIndex
{
public:
    int objectAt(Cell cell);
    int roadAt(Cell cell); // whose origin is there
    int withId(int instance_id);
    int withTag(int node_tag);
    int withObjectId(int object_id);

    // Calls visit(place) for everything that covers the cell, in the order of build_objects.
    template <class Visit> void eachAt(Cell cell, Visit visit)
    {
        refresh();
        for (int entry = first(cell); entry >= 0; entry = m_entries[std::size_t(entry)].next) {
            visit(m_entries[std::size_t(entry)].object);
        }
    }

    // Objects have changed within this frame. Changes of the list are seen anyway.
    void changed() { m_cells = m_names = {}; }

private:
    struct Entry
    {
        int object, next;
    };
    struct Named
    {
        int name, object;
    };
    // What an index was made from.
    struct Stamp
    {
        const void* list = nullptr;
        std::size_t size = 0;
        int frame = -1;
        friend bool operator==(const Stamp&, const Stamp&) = default;
    };
    static bool renew(Stamp& stamp);
    void refresh();
    void refreshNames();
    int first(Cell cell) const;
    static int find(const std::vector<Named>& names, int name);

    std::array<int, std::size_t(kGridHigh - kGridLow + 1) * (kGridHigh - kGridLow + 1)> m_first{};
    std::vector<Entry> m_entries;
    std::vector<Named> m_ids, m_tags, m_objectIds;
    Stamp m_cells, m_names;
};

TownIndex& townIndex();
