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
    if (!renew(m_cells)) {
        return;
    }
    m_first.fill(-1);
    m_entries.clear();
    for (int i = int(build_objects.size()) - 1; i >= 0; --i) {
        const Build_Object& object = *build_objects[std::size_t(i)];
        eachCell(object.grid_x, object.grid_y, object.grid_w, object.grid_h, [&](std::size_t cell) {
            m_entries.push_back({i, m_first[cell]});
            m_first[cell] = int(m_entries.size()) - 1;
        });
    }
}

int TownIndex::objectAt(Cell cell)
{
    refresh();
    const int entry = first(cell);
    return entry < 0 ? -1 : m_entries[std::size_t(entry)].object;
}

int TownIndex::roadAt(Cell cell)
{
    int found = -1;
    eachAt(cell, [&](int i) {
        const Build_Object& object = *build_objects[std::size_t(i)];
        if (found < 0 && object.build_type == BUILD_ROAD && object.grid_x == cell.x &&
            object.grid_y == cell.y) {
            found = i;
        }
    });
    return found;
}

void TownIndex::refreshNames()
{
    if (!renew(m_names)) {
        return;
    }
    m_tags.clear();
    m_objectIds.clear();
    for (int i = 0; i < int(build_objects.size()); ++i) {
        const Build_Object& object = *build_objects[std::size_t(i)];
        m_tags.push_back({object.node_tag, i});
        m_objectIds.push_back({object.object_id, i});
    }
    for (std::vector<Named>* names : {&m_tags, &m_objectIds}) {
        std::sort(names->begin(), names->end(), [](const Named& a, const Named& b) {
            return a.name != b.name ? a.name < b.name : a.object < b.object;
        });
    }
}

int TownIndex::find(const std::vector<Named>& names, int name)
{
    const auto found = std::lower_bound(names.begin(), names.end(), name,
                                        [](const Named& entry, int wanted) { return entry.name < wanted; });
    return found != names.end() && found->name == name ? found->object : -1;
}

int TownIndex::withTag(int node_tag)
{
    refreshNames();
    return find(m_tags, node_tag);
}

int TownIndex::withObjectId(int object_id)
{
    refreshNames();
    return find(m_objectIds, object_id);
}
