/*
 * Answers which object covers a cell or has an object id, from two indexes built on demand. Each
 * lookup compares the address and length of build_objects with the stamp of its index and rebuilds
 * on a difference. A move or a swap can leave both alike, so changed() has to be called for it.
 */
#include "town/town_index.h"

#include "records/build_object.h"

#include <algorithm>
#include <utility>

TownIndex& townIndex()
{
    static TownIndex index;
    return index;
}

int TownIndex::first(Cell cell) const
{
    return isOnGrid(cell.x, cell.y) ? m_first[cellIndex(cell.x, cell.y)] : -1;
}

bool TownIndex::renew(Stamp& stamp)
{
    const Stamp now{build_objects.data(), build_objects.size()};
    return std::exchange(stamp, now) != now;
}

void TownIndex::refresh()
{
    if (!renew(m_cellsOf)) {
        return;
    }
    m_first.fill(-1);
    m_entries.clear();
    // Backwards, because each entry goes in front of its cell's chain: objects 2 and 5 on one cell
    // end up linked as 2, then 5.
    for (int i = int(build_objects.size()) - 1; i >= 0; --i) {
        const Build_Object& object = *build_objects[std::size_t(i)];
        eachCell(object.grid_x, object.grid_y, object.grid_w, object.grid_h, [&](std::size_t cell) {
            m_entries.push_back({i, m_first[cell]});
            m_first[cell] = int(m_entries.size()) - 1;
        });
    }
}

Build_Object* TownIndex::objectAt(Cell cell)
{
    refresh();
    const int entry = first(cell);
    return entry < 0 ? nullptr : build_objects[std::size_t(m_entries[std::size_t(entry)].object)].get();
}

Build_Object* TownIndex::roadAt(Cell cell)
{
    Build_Object* found = nullptr;
    eachAt(cell, [&](int i) {
        Build_Object& object = *build_objects[std::size_t(i)];
        if (!found && object.build_type == BUILD_ROAD && object.grid_x == cell.x && object.grid_y == cell.y) {
            found = &object;
        }
    });
    return found;
}

Build_Object* TownIndex::withObjectId(int object_id)
{
    if (renew(m_kindsOf)) {
        m_kinds.clear();
        for (int i = 0; i < int(build_objects.size()); ++i) {
            m_kinds.push_back({build_objects[std::size_t(i)]->object_id, i});
        }
        // Stable, so that among equal ids the lowest place stays in front, where lower_bound finds
        // it.
        std::ranges::stable_sort(m_kinds, {}, &Kind::object_id);
    }
    const auto found = std::ranges::lower_bound(m_kinds, object_id, {}, &Kind::object_id);
    return found != m_kinds.end() && found->object_id == object_id
               ? build_objects[std::size_t(found->object)].get()
               : nullptr;
}
