#pragma once

#include <string>
#include <string_view>

namespace engine {

// One looped tune beside any number of effects. A missing file is silent.
class Audio
{
public:
    void playMusic(std::string_view file, bool loop = true);
    void pauseMusic();
    void resumeMusic();
    void setMusicVolume(float volume); // 0 to 1
    float musicVolume() const;

    void preload(std::string_view file);
    void playEffect(std::string_view file, bool loop = false, float pitch = 1, float pan = 0, float gain = 1);
    void setEffectsVolume(float volume);
    void close(); // silence, until the next sound opens it again

    // The effect that was asked for last, and is forgotten by asking. For tests.
    static std::string lastEffect();
};

Audio& audio();

} // namespace engine
