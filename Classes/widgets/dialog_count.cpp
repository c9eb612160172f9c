/*
 * Keeps the shared number of open dialogs, which isDialogOpen() reads.
 */
#include "widgets/dialog_count.h"

#include "records/session.h"

#include <utility>

namespace {

// Starts at 1, because 0 in a DialogCount means not counted.
int generation = 1; // of the dialogs that count

} // namespace

bool isDialogOpen()
{
    return mynetdata->dialog_count > 0;
}

bool DialogCount::open()
{
    if (!mynetdata || m_generation != 0) {
        return false;
    }
    ++mynetdata->dialog_count;
    m_generation = generation;
    return true;
}

bool DialogCount::close()
{
    const int counted = std::exchange(m_generation, 0);
    // One counted before forgetAll() has an older generation and must not lower the count of newer
    // dialogs.
    if (counted == generation && mynetdata && isDialogOpen()) {
        --mynetdata->dialog_count;
    }
    return counted != 0;
}

void DialogCount::forgetAll()
{
    ++generation;
    if (mynetdata) {
        mynetdata->dialog_count = 0;
    }
}
