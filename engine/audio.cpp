/*
 * Plays one piece of music and up to 64 effects at once through SDL_mixer. One Device holds the
 * loaded sounds and the volumes; device() makes it on first use, and close() destroys it with all
 * it remembers, so the volumes then start at 1 again. If the mixer can't open or the platform is
 * silent, volumes and the last effect's name are still kept, but nothing plays. Effects are
 * decoded once and cached by file name.
 */
#include "engine/audio.h"

#include "engine/files.h"
#include "engine/platform.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <memory>
#include <optional>
#include <unordered_map>
#include <utility>
#include <vector>

namespace engine {
namespace {

constexpr int kChannels = 64;

// Empty when missing or damaged. SDL_mixer takes a WAV's word: without a channel it crashes, and at one
// sample a second it makes hours of silence.
std::string readSound(std::string_view file)
{
    // Counted from "fmt ": four bytes of name, four of size and two of format come before the
    // channels.
    constexpr size_t kChannelsAt = 10, kRateAt = 12;
    constexpr uint32_t kLowestRate = 1000;
    std::string bytes = files().read(file).value_or("");
    const size_t format = bytes.starts_with("RIFF") ? bytes.find("fmt ") : bytes.npos;
    if (format != bytes.npos && bytes.size() >= format + kRateAt + sizeof(uint32_t)) {
        uint16_t channels;
        uint32_t rate;
        std::memcpy(&channels, &bytes[format + kChannelsAt], sizeof channels);
        std::memcpy(&rate, &bytes[format + kRateAt], sizeof rate);
        if (channels % 256 == 0 || rate < kLowestRate) { // the mixer keeps a byte of their number
            bytes.clear();
        }
    }
    return bytes;
}

struct ChunkDeleter
{
    void operator()(Mix_Chunk* chunk) const { Mix_FreeChunk(chunk); }
};
using Chunk = std::unique_ptr<Mix_Chunk, ChunkDeleter>;

struct Device
{
    bool open = false;
    // SDL reads the music from musicBytes without copying them, so they must outlive it.
    std::string musicBytes, lastEffect;
    Mix_Music* music = nullptr;
    std::unordered_map<std::string, Chunk> effects; // null = missing
    // Effects played at another pitch, kept until their channel plays something else.
    std::vector<Chunk> pitched{kChannels};
    std::vector<float> gains = std::vector<float>(kChannels, 1.0f);
    float musicVolume = 1, effectsVolume = 1;

    Device()
    {
        if (platform().silent) {
            return;
        }
        open = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && Mix_OpenAudio(44100, AUDIO_S16SYS, 2, 1024) == 0;
        if (open) {
            Mix_AllocateChannels(kChannels);
        }
    }
    // The device's thread plays from all this until it is closed.
    ~Device()
    {
        // Runs before the members are destroyed, so the mixer has stopped by the time their memory
        // goes.
        if (open) {
            Mix_HaltMusic();
            Mix_FreeMusic(music);
            Mix_CloseAudio();
            SDL_QuitSubSystem(SDL_INIT_AUDIO);
        }
    }
    Device(const Device&) = delete;
    Device& operator=(const Device&) = delete;

    Mix_Chunk* effect(const std::string& file)
    {
        // A failed load leaves null in the map, so a missing file is looked for only once.
        auto [entry, isNew] = effects.try_emplace(file);
        if (isNew) {
            // The bytes may go after this, since loading a chunk decodes them into its own memory.
            if (const std::string bytes = readSound(file); !bytes.empty()) {
                entry->second.reset(Mix_LoadWAV_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1));
            }
        }
        return entry->second.get();
    }
};

std::optional<Device> g_device; // opened by the first sound

Device& device()
{
    return g_device ? *g_device : g_device.emplace();
}

int toVolume(float share)
{
    return int(std::lround(std::clamp(share, 0.0f, 1.0f) * MIX_MAX_VOLUME));
}

// Reads the samples faster or slower. Effects are short, so nearest samples will do.
Chunk repitched(const Mix_Chunk& chunk, float pitch)
{
    // One frame is a 16-bit sample for each of the two channels opened above.
    constexpr uint32_t kFrameBytes = 4;
    // At pitch 2, 1000 frames become 500, and frame 3 takes source frame 6. The caller rules out
    // an empty chunk, for which the last index would wrap round.
    uint32_t frames = uint32_t(float(chunk.alen / kFrameBytes) / pitch);
    auto* samples = static_cast<uint32_t*>(SDL_malloc(std::max(frames, 1u) * kFrameBytes));
    auto* source = reinterpret_cast<const uint32_t*>(chunk.abuf);
    for (uint32_t i = 0; i < frames; ++i) {
        samples[i] = source[std::min(uint32_t(float(i) * pitch), chunk.alen / kFrameBytes - 1)];
    }
    Chunk result(Mix_QuickLoad_RAW(reinterpret_cast<Uint8*>(samples), frames * kFrameBytes));
    result->allocated = 1; // the mixer frees the samples with it
    return result;
}

} // namespace

void Audio::playMusic(std::string_view file, bool loop)
{
    Device& d = device();
    if (!d.open) {
        return;
    }
    // The old music still reads the old bytes, so it must be freed before they are replaced.
    Mix_HaltMusic();
    Mix_FreeMusic(d.music);
    d.music = nullptr;
    d.musicBytes = readSound(file);
    if (!d.musicBytes.empty()) {
        d.music = Mix_LoadMUS_RW(SDL_RWFromConstMem(d.musicBytes.data(), int(d.musicBytes.size())), 1);
    }
    if (d.music) {
        Mix_VolumeMusic(toVolume(d.musicVolume));
        Mix_PlayMusic(d.music, loop ? -1 : 0);
    }
}

void Audio::pauseMusic()
{
    if (device().open) {
        Mix_PauseMusic();
    }
}

void Audio::resumeMusic()
{
    if (device().open) {
        Mix_ResumeMusic();
    }
}

void Audio::setMusicVolume(float volume)
{
    device().musicVolume = volume;
    if (device().open) {
        Mix_VolumeMusic(toVolume(volume));
    }
}

float Audio::musicVolume() const
{
    return device().musicVolume;
}

void Audio::preload(std::string_view file)
{
    if (device().open) {
        device().effect(std::string(file));
    }
}

void Audio::playEffect(std::string_view file, bool loop, float pitch, float pan, float gain)
{
    Device& d = device();
    // Noted before anything can fail, so it is known even in silence.
    d.lastEffect = file;
    Mix_Chunk* chunk = d.open ? d.effect(d.lastEffect) : nullptr;
    if (!chunk) {
        return;
    }
    Chunk changed;
    if (pitch > 0 && pitch != 1 && chunk->alen > 0) {
        changed = repitched(*chunk, pitch);
        chunk = changed.get();
    }
    int channel = Mix_PlayChannel(-1, chunk, loop ? -1 : 0);
    if (channel < 0) {
        return;
    }
    // Frees the pitched copy this channel played before. At normal pitch null is stored; otherwise
    // chunk still points to the copy, which only changes its owner.
    d.pitched[size_t(channel)] = std::move(changed);
    // Kept apart from the common volume, so that setEffectsVolume can work out the product anew.
    d.gains[size_t(channel)] = gain;
    Mix_Volume(channel, toVolume(gain * d.effectsVolume));
    // Turns down the far side only: a pan of 0.5 gives 127 left and 255 right. The pan must lie
    // between -1 and 1.
    Mix_SetPanning(channel, Uint8(255 * std::min(1.0f, 1 - pan)), Uint8(255 * std::min(1.0f, 1 + pan)));
}

void Audio::setEffectsVolume(float volume)
{
    Device& d = device();
    d.effectsVolume = volume;
    for (int i = 0; d.open && i < kChannels; ++i) {
        Mix_Volume(i, toVolume(d.gains[size_t(i)] * volume));
    }
}

void Audio::close()
{
    g_device.reset();
}

std::string Audio::lastEffect()
{
    return std::exchange(device().lastEffect, {});
}

Audio& audio()
{
    static Audio audio;
    return audio;
}

} // namespace engine
