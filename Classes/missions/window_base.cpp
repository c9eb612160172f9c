/*
 * Opens a mission window as a counted dialog and undoes that once in close(), which the button and
 * the back key both reach through button_close_Action.
 */
#include "missions/window_base.h"

#include "engine/input.h"
#include "phone/game_sound.h"
#include "records/effect_records.h"
#include "records/scene_data.h"
#include "town/effect_pool.h"

#include <utility>

namespace {

// They would shine through.
void hideEventProducts()
{
    for (const auto& effect : effect_Objects_c) {
        if (effect->type == EFFECT_EVENT_PRODUCT) {
            hideEffect(*effect);
        }
    }
}

} // namespace

MissionWindow::MissionWindow()
{
    listenKeys([this](int key) {
        // obeysBackKey() is asked first, so a page that refuses the key does not take it.
        if (obeysBackKey() && takeBackKey(key)) {
            button_close_Action();
        }
    });
    m_asDialog.open();
    mydata->result_effect = false;
    hideEventProducts();
}

void MissionWindow::close()
{
    // A second call finds the flag cleared and returns, so the dialog is closed once.
    if (!std::exchange(m_open, false)) {
        return;
    }
    m_asDialog.close();
    mydata->mission_clear_on = 0;
    mydata->mission_window_level = 0;
    removeFromParent();
}

void MissionWindow::button_close_Action(engine::Widget*)
{
    if (m_open) {
        close();
        playSound(SE_CANCEL);
    }
}
