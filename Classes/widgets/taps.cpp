/*
 * Lets one press of the back key count once and keeps the number of open dialogs. The number is
 * shared through mynetdata, while each DialogCount remembers the generation it was counted in.
 */
#include "widgets/taps.h"

#include "engine/widgets.h"
#include "records/scene_data.h"
#include "records/session.h"

#include <utility>

namespace {

// Starts at 1, since 0 in a DialogCount means not counted.
int generation = 1; // of the dialogs that count

} // namespace

bool takeBackKey(int key)
{
    // The latch is tested last, so other keys and other modes leave it untouched.
    return key == engine::kKeyBack && mydata->scene_mode == SCENE_PLAY &&
           !std::exchange(mydata->back_key_latch, true);
}

bool isSwiping()
{
    return mynetdata->itemselectmove_select || mynetdata->productselectmove_select;
}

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
    // After forgetAll() an older dialog, say of generation 1 when 2 is current, leaves the number
    // alone but still reports that it was open.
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
