#pragma once

#include <string>
#include <string_view>

namespace engine {

// One looped tune beside any number of effects. A missing file is silent.
class Audio
{
public:
    void playMusic(std::string_view file, bool loop = true);
    void stopMusic();
    void pauseMusic();
    void resumeMusic();
    void rewindMusic();
    bool musicPlaying() const;
    const std::string& musicFile() const;
    void setMusicVolume(float volume); // 0 to 1
    float musicVolume() const;

    void preload(std::string_view file);
    // Returns the effect's number, 0 when nothing plays.
    unsigned playEffect(std::string_view file, bool loop = false, float pitch = 1, float pan = 0,
                        float gain = 1);
    void stopEffect(unsigned effect);
    void stopEffects();
    void setEffectsVolume(float volume);
    float effectsVolume() const;

    // Files asked for since the last call, music with its name too. For tests.
    static std::string lastEffect();
};

Audio& audio();

} // namespace engine
