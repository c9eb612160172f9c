#pragma once

#include <memory>
#include <vector>

// A list that alone owns its records.
template <class T> using OwnedList = std::vector<std::unique_ptr<T>>;

// A list whose records may stand in other lists too, such as the own town's while a friend's is shown.
// A record lives as long as one list holds it.
template <class T> using SharedList = std::vector<std::shared_ptr<T>>;

// Empties a list of records; a null pointer is no list.
template <class List> void deleteVector(List* list)
{
    if (list) {
        // Records may look at the list while they go.
        List going;
        going.swap(*list);
    }
}
