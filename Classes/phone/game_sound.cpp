/*
 * Plays short sounds by number and keeps one switch for effects and music. The number indexes the
 * file table directly, so its order must follow SoundEffect.
 */
#include "phone/game_sound.h"

#include "engine/audio.h"

#include <iterator>

namespace {
constexpr float kMusicVolume = 0.8f;

// Numbers without a name have entries too: 17 to 19 and 26 to 28 play the first decide sound.
// Removing them would shift the later ones.
constexpr const char* kFiles[] = {
    "Sound/se_decide1.mp3",   "Sound/se_decide2.mp3",  "Sound/se_cancel.mp3",    "Sound/se_collec01t.mp3",
    "Sound/se_collec02t.mp3", "Sound/se_drop.mp3",     "Sound/se_build2.mp3",    "Sound/se_build2.mp3",
    "Sound/se_pop.mp3",       "Sound/se_gacha_1.mp3",  "Sound/se_gacha_2.mp3",   "Sound/se_heli.mp3",
    "Sound/se_plane.mp3",     "Sound/se_car.mp3",      "Sound/se_cleaning .mp3", // with its blank
    "Sound/se_rise.mp3",      "Sound/se_depo.mp3",     "Sound/se_decide1.mp3",   "Sound/se_decide1.mp3",
    "Sound/se_decide1.mp3",   "Sound/se_chara_01.mp3", "Sound/se_chara_02.mp3",  "Sound/se_chara_03.mp3",
    "Sound/se_chara_04.mp3",  "Sound/se_chara_05.mp3", "Sound/se_chara_06.mp3",  "Sound/se_decide1.mp3",
    "Sound/se_decide1.mp3",   "Sound/se_decide1.mp3",  "Sound/se_effect01.mp3",  "Sound/se_fanfare.mp3",
    "Sound/se_raid01.mp3",    "Sound/se_booing.mp3",
};
// Stops the build when the table and the last enum value drift apart.
static_assert(std::size(kFiles) == SE_BOOING + 1);
} // namespace

gameSound* gameSound::getInstance()
{
    static gameSound sound;
    return &sound;
}

void gameSound::setUseSound(bool use)
{
    m_useSound = use;
    engine::audio().setMusicVolume(use ? kMusicVolume : 0);
    engine::audio().setEffectsVolume(use ? 1.0f : 0);
}

int gameSound::playSe(int id, bool, float)
{
    // The range test also lets kNoSound (-1) pass silently.
    if (m_useSound && id >= 0 && id < static_cast<int>(std::size(kFiles))) {
        engine::audio().playEffect(kFiles[id]);
    }
    return 0;
}
