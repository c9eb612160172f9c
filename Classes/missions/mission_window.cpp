/*
 * Keeps the state that mission windows share while they are open: the constructor counts the
 * window in dialog_count and hides the point gains, and close() takes the count back and clears
 * the mission flags. The close button and the back key both end in the same close(), which works
 * once.
 */
#include "missions/mission_window.h"

#include "engine/input.h"
#include "phone/game_sound.h"
#include "records/effect_records.h"
#include "records/scene_data.h"
#include "records/session.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int kPointGain = 30; // effect_Object::type

// They would shine through.
void hidePointGains()
{
    for (const auto& effect : effect_Objects_c) {
        if (effect->type == kPointGain) {
            if (effect->sprite) {
                effect->sprite->setVisible(false);
            }
            for (const auto& label : effect->labels) {
                if (label) {
                    label->setVisible(false);
                }
            }
        }
    }
}

} // namespace

MissionWindow::MissionWindow()
{
    listenKeys([this](int key) { onKeyReleased(key); });
    ++mynetdata->dialog_count;
    mydata->result_effect = false;
    hidePointGains();
}

void MissionWindow::close()
{
    // Later calls find m_open false and return, so dialog_count drops once for each window.
    if (!std::exchange(m_open, false)) {
        return;
    }
    mynetdata->dialog_count = std::max(mynetdata->dialog_count - 1, 0);
    mydata->mission_clear_on = 0;
    mydata->mission_window_level = 0;
    leaveTown();
}

void MissionWindow::button_close_Action(engine::Widget*)
{
    if (m_open && acceptTap()) {
        close();
        playSound(SE_CANCEL);
    }
}

// Only while nothing lies over it.
void MissionWindow::onKeyReleased(int key)
{
    // The constructor has counted this window, so a count of 1 means that no other counted dialog
    // is open. The latch keeps further key events from closing anything while it is set.
    if (key == engine::kKeyBack && mydata->scene_mode == SCENE_PLAY && mynetdata->dialog_count == 1 &&
        !mydata->back_key_latch && obeysBackKey()) {
        button_close_Action();
        mydata->back_key_latch = true;
    }
}
