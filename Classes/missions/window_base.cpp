#include "missions/window_base.h"

#include "engine/input.h"
#include "phone/game_sound.h"
#include "records/effect_records.h"
#include "records/scene_data.h"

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
    listenKeys([this](int key) {
        if (obeysBackKey() && takeBackKey(key)) {
            button_close_Action();
        }
    });
    m_asDialog.open();
    mydata->result_effect = false;
    hidePointGains();
}

void MissionWindow::close()
{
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
