#pragma once

#include "records/grid.h"

#include <array>
#include <vector>

struct Build_Object;

// Finds placed objects by cell and kind without walking the town: of several the first in build_objects, null
// for none.
class TownIndex
{
public:
    Build_Object* objectAt(Cell cell);
    Build_Object* roadAt(Cell cell); // whose origin is there
    Build_Object* withObjectId(int object_id);

    // Calls visit(place) for everything that covers the cell, in the order of build_objects.
    template <class Visit> void eachAt(Cell cell, Visit visit)
    {
        refresh();
        for (int entry = first(cell); entry >= 0; entry = m_entries[std::size_t(entry)].next) {
            visit(m_entries[std::size_t(entry)].object);
        }
    }

    // Whoever puts, moves or takes away a placed object, or makes another one of it, says so.
    void changed() { m_cellsOf = m_kindsOf = {}; }

private:
    // Both keep the object's place in build_objects.
    struct Entry
    {
        int object, next;
    };
    struct Kind
    {
        int object_id, object;
    };
    // The list that an index was made from.
    struct Stamp
    {
        const void* list = nullptr;
        std::size_t size = std::size_t(-1); // not made yet
        friend bool operator==(const Stamp&, const Stamp&) = default;
    };
    static bool renew(Stamp& stamp);
    void refresh();
    int first(Cell cell) const;

    std::array<int, std::size_t(kGridCells) * kGridCells> m_first{};
    std::vector<Entry> m_entries;
    std::vector<Kind> m_kinds;
    Stamp m_cellsOf, m_kindsOf;
};

TownIndex& townIndex();
