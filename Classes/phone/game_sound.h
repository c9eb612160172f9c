#pragma once

enum SoundEffect : int {
    SE_DECIDE = 0,
    SE_DECIDE2 = 1,
    SE_CANCEL = 2,
    SE_COLLECT = 3,
    SE_COLLECT2 = 4,
    SE_DROP = 5,
    SE_BUILD = 6,
    SE_BUILD2 = 7,
    SE_POP = 8,
    SE_GACHA = 9,
    SE_GACHA2 = 10,
    SE_HELICOPTER = 11,
    SE_PLANE = 12,
    SE_CAR = 13,
    SE_CLEANING = 14,
    SE_RISE = 15,
    SE_DEPO = 16,
    SE_CHARACTER = 20, // to 25
    SE_EFFECT = 29,
    SE_FANFARE = 30,
    SE_RAID = 31,
    SE_BOOING = 32,
};
inline constexpr int kNoSound = -1; // of those who return one to play

// Short sounds by number, and the switch for all sound. Silent until the switch is set for the first time.
class gameSound
{
public:
    static gameSound* getInstance();
    void setUseSound(bool use);
    // Always once and at full strength. Returns 0.
    int playSe(int id, bool loop = false, float volume = 1.0f);

private:
    bool m_useSound = false;
};

inline void playSound(int id) // SoundEffect
{
    gameSound::getInstance()->playSe(id);
}
