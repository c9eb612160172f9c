// Short effects and two gentle tunes, made of a few simple tones; written as WAV data.

#include "plan.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <numbers>

namespace art {

namespace {

// Samples a second. Tone positions, pitch steps and the WAV header all derive from it, so it can
// be changed here alone.
constexpr int kRate = 22050;
constexpr double kTurn = 2 * std::numbers::pi;

enum class Wave { soft, bell, pluck, reed, noise };

// Mixes tones by adding them into one buffer of doubles, which may go beyond 1 while it fills;
// wav() scales the sum once at the end. Tones can therefore overlap freely.
class Track
{
public:
    // The length must give at least one sample, because tone() takes a remainder by the size of
    // the buffer.
    explicit Track(double seconds) : m_samples(static_cast<size_t>(seconds * kRate)) {}

    // One tone that glides from one pitch to another; beyond the end it wraps round, so that loops close.
    void tone(double start, double seconds, double from, double to, double volume, Wave wave = Wave::soft)
    {
        // The start must not be negative, as it becomes an unsigned index. A tone shorter than one
        // sample adds nothing.
        auto first = static_cast<size_t>(start * kRate);
        auto count = static_cast<size_t>(seconds * kRate);
        double phase = 0;
        double low = 0;
        for (size_t i = 0; i < count; ++i) {
            double t = static_cast<double>(i) / static_cast<double>(count);
            // The phase is summed in turns, sample by sample, so that a glide stays smooth while
            // the pitch changes. A steady 440 Hz adds 440 / 22050, about 0.02 of a turn, each
            // time.
            phase += (from + (to - from) * t) / kRate;
            double x = kTurn * phase;
            double value = 0;
            double shape = 1;
            switch (wave) {
            case Wave::soft:
                value = std::sin(x) + 0.2 * std::sin(2 * x);
                shape = (1 - t) * (1 - t * 0.4);
                break;
            // The upper partials are not whole multiples of the pitch, which gives the metallic
            // ring, and they fade before the base tone does.
            case Wave::bell:
                value = std::sin(x) + 0.4 * std::sin(2.76 * x) * (1 - t) +
                        0.2 * std::sin(5.4 * x) * (1 - t) * (1 - t);
                shape = std::exp(-4.5 * t);
                break;
            case Wave::pluck:
                value = std::sin(x) + 0.5 * std::sin(2 * x) * std::exp(-4 * t) +
                        0.25 * std::sin(3 * x) * std::exp(-7 * t);
                shape = std::exp(-3.6 * t);
                break;
            case Wave::reed:
                value = std::sin(x) + 0.45 * std::sin(3 * x) + 0.2 * std::sin(5 * x);
                shape = std::min(1.0, t * 12) * (1 - t);
                break;
            // Here from and to steer a smoothing filter: low moves towards each random value by
            // pitch / 8000, so 2000 takes a quarter of the step and 8000 or more lets the noise
            // through unsmoothed. m_noise runs on between tones, so that two bursts in one track
            // draw different values.
            case Wave::noise:
                // The pitch sets how dull the noise is.
                low += (chance(77, m_noise++) * 2 - 1 - low) * std::min(1.0, (from + (to - from) * t) / 8000);
                value = low * 2;
                shape = std::min(1.0, t * 10) * (1 - t);
                break;
            }
            // Ramps of 90 samples in, about 4 ms, and 200 out, about 9 ms, keep a tone from
            // clicking where it starts or is cut off, whatever its wave.
            double attack = std::min(1.0, static_cast<double>(i) / 90);
            double release = std::min(1.0, static_cast<double>(count - i) / 200);
            m_samples[(first + i) % m_samples.size()] += value * shape * attack * release * volume;
        }
    }

    std::string wav() const
    {
        // The floor of 0.1 keeps a silent track from dividing by zero. Loud mixes are brought down
        // to 0.85, so a peak of 1.7 gives a gain of 0.5; quiet ones are not raised.
        double peak = 0.1;
        for (double sample : m_samples) {
            peak = std::max(peak, std::abs(sample));
        }
        double gain = std::min(1.0, 0.85 / peak);
        std::string data;
        // Writes the lowest byte first, as WAV demands: 22050 is 0x5622 and goes out as 22 56.
        auto put = [&data](uint32_t value, int bytes) {
            for (int i = 0; i < bytes; ++i) {
                data += static_cast<char>(value >> 8 * i & 255);
            }
        };
        auto size = static_cast<uint32_t>(m_samples.size() * 2);
        data += "RIFF";
        // Counts the bytes after this field: 4 for WAVE, 24 for the format chunk, 8 for the head
        // of the data chunk, then the samples.
        put(36 + size, 4);
        data += "WAVEfmt ";
        put(16, 4);
        put(1, 2); // plain samples
        put(1, 2); // one channel
        put(kRate, 4);
        put(kRate * 2, 4);
        put(2, 2);
        put(16, 2);
        data += "data";
        put(size, 4);
        for (double sample : m_samples) {
            // The cast goes through int16_t because turning a negative double straight into an
            // unsigned type is undefined; this way -1 becomes 0xffff.
            put(static_cast<uint16_t>(static_cast<int16_t>(std::clamp(sample * gain, -1.0, 1.0) * 32000)), 2);
        }
        return data;
    }

private:
    std::vector<double> m_samples;
    uint32_t m_noise = 0;
};

// Half tones above the A of 440 Hz.
double pitch(int halfTones)
{
    // Twelve half tones double the pitch: 0 gives 440 Hz, 3 about 523 and -12 gives 220.
    return 440 * std::pow(2.0, halfTones / 12.0);
}

// A string of note letters for the melody over a row of chords, eight quavers a bar.
struct Tune
{
    double beat; // seconds of a quaver
    const char* melody;
    // Case has another meaning here than in the melody: upper case is a major chord, lower case a
    // minor one, and neither moves the octave.
    const char* chords; // one letter a bar
    Wave voice;
};

// C major in both; upper case is an octave higher, '-' holds, '.' rests.
const Tune kTown = {0.23,
                    "e-g-C-g-a---g---f-a-C-a-g-------e-g-C-D-E---C---D-C-a-b-C-------"
                    "C-b-a-g-a---e---f-e-d-f-e-------d-e-f-a-g---C---b-a-g-b-C-------"
                    "e-g-C-g-a---g---f-a-C-a-g-------E-D-C-a-g---e---f-d-e-g-c-------",
                    "CaFGCaFCaeFCFCGCCaFGCaFC", Wave::pluck};
const Tune kFair = {0.17,
                    "g-C-E-C-D-b-g---a-C-E-C-b-------g-C-E-G-F-E-D-C-D-b-g-b-C-------"
                    "E-E-F-G-E-C-----D-D-E-F-D-b-----C-D-E-C-a-C-b-a-g-a-b-D-C-------"
                    "g-C-E-C-D-b-g---a-C-E-C-b-------g-C-E-G-F-E-D-C-D-b-g-b-C-------",
                    "CGaeCFGCCaGGFFGCCGaeCFGC", Wave::bell};

int halfTone(char note)
{
    static const char names[] = "cdefgab";
    static const int steps[] = {-9, -7, -5, -4, -2, 0, 2};
    bool upper = note < 'a';
    // Takes the letters a to g in either case and no others, since strchr finds nothing for the
    // rest; play() skips '-' and '.' first. 'C' becomes 'c', step -9, and with the octave 3.
    const char* found = std::strchr(names, upper ? note + 32 : note);
    return steps[found - names] + (upper ? 12 : 0);
}

std::string play(const Tune& tune)
{
    // The track is exactly as long as the melody, and whatever rings past the end is folded into
    // the start. Chords are laid for full bars of eight characters, so a melody should fill its
    // last bar.
    std::string melody = tune.melody;
    size_t bars = melody.size() / 8;
    Track track(static_cast<double>(melody.size()) * tune.beat);
    for (size_t i = 0; i < melody.size(); ++i) {
        if (melody[i] == '-' || melody[i] == '.') {
            continue;
        }
        size_t held = 1;
        while (i + held < melody.size() && melody[i + held] == '-') {
            ++held;
        }
        // Notes ring half as long again as they are held, and at least half a second. The last
        // note of kTown, held for 8 quavers, lasts 2.76 s from 42.32 s on, so 0.92 s of it sounds
        // over the start of the loop.
        double length = std::max(0.5, static_cast<double>(held) * tune.beat * 1.5);
        track.tone(static_cast<double>(i) * tune.beat, length, pitch(halfTone(melody[i])),
                   pitch(halfTone(melody[i])), 0.34, tune.voice);
    }
    for (size_t bar = 0; bar < bars; ++bar) {
        char chord = tune.chords[bar % std::strlen(tune.chords)];
        bool minor = chord >= 'a';
        // An octave below the melody's letters: 'a' gives -12, 'C' gives -21. The bass then plays
        // the octave under that for half a bar and the fifth above this bass note for the other
        // half.
        int root = halfTone(static_cast<char>(minor ? chord : chord + 32)) - 12;
        double start = static_cast<double>(bar * 8) * tune.beat;
        track.tone(start, tune.beat * 4, pitch(root - 12), pitch(root - 12), 0.3);
        track.tone(start + tune.beat * 4, tune.beat * 4, pitch(root - 5), pitch(root - 5), 0.22);
        const int third = minor ? 3 : 4;
        for (int k = 0; k < 4; ++k) {
            // Root, third, fifth, third on the off-beat quavers 1, 3, 5 and 7. Each lasts 2.4
            // quavers and so overlaps the next; the short ticks below fall on the same quavers.
            const int broken[] = {root, root + third, root + 7, root + third};
            track.tone(start + tune.beat * (1 + 2 * k), tune.beat * 2.4, pitch(broken[k]), pitch(broken[k]),
                       0.13, Wave::pluck);
        }
        for (int k = 1; k < 8; k += 2) {
            track.tone(start + tune.beat * k, 0.05, 7000, 7000, 0.05, Wave::noise);
        }
    }
    return track.wav();
}

struct Note
{
    double start, seconds;
    double from, to; // Hz
    double volume;
    Wave wave;
};

struct Effect
{
    // Goes into the file path unchanged, including the space that ends "cleaning ".
    const char* name;
    std::vector<Note> notes;
};

const std::vector<Effect>& effects()
{
    using enum Wave;
    // Static, so it is built once and stays in place: addSounds() keeps references to its entries
    // in the functions it hands to the plan.
    static const std::vector<Effect> all = {
        {"decide1", {{0, .12, 880, 880, .5, pluck}, {.05, .22, 1320, 1320, .5, pluck}}},
        {"decide2",
         {{0, .1, 660, 660, .5, pluck}, {.05, .1, 880, 880, .5, pluck}, {.1, .26, 1320, 1320, .5, pluck}}},
        {"cancel", {{0, .12, 700, 620, .5, soft}, {.07, .18, 470, 400, .5, soft}}},
        {"pop", {{0, .11, 420, 1150, .6, soft}}},
        {"build2",
         {{0, .08, 900, 500, .6, noise},
          {0, .14, 240, 160, .7, soft},
          {.16, .08, 900, 500, .6, noise},
          {.16, .14, 280, 180, .7, soft},
          {.32, .5, 1047, 1047, .4, bell},
          {.4, .6, 1568, 1568, .35, bell}}},
        {"collec01t", {{0, .3, 1568, 1568, .4, bell}, {.06, .45, 2093, 2093, .4, bell}}},
        {"collec02t",
         {{0, .25, 1319, 1319, .4, bell}, {.06, .3, 1760, 1760, .4, bell}, {.12, .5, 2637, 2637, .35, bell}}},
        {"cleaning ",
         {{0, .16, 5000, 2600, .5, noise},
          {.18, .16, 5000, 2600, .5, noise},
          {.36, .2, 5200, 2600, .5, noise},
          {.5, .4, 2093, 2093, .3, bell}}},
        {"depo", {{0, .16, 300, 520, .6, soft}, {.1, .2, 1200, 400, .35, noise}}},
        {"drop", {{0, .25, 1300, 500, .5, soft}, {.2, .12, 500, 700, .4, soft}}},
        {"effect01",
         {{0, .5, 1047, 1047, .3, bell},
          {.08, .5, 1319, 1319, .3, bell},
          {.16, .5, 1568, 1568, .3, bell},
          {.24, .8, 2093, 2093, .3, bell}}},
        {"fanfare",
         {{0, .2, 523, 523, .4, reed},
          {.16, .2, 523, 523, .4, reed},
          {.32, .2, 523, 523, .4, reed},
          {.48, .5, 659, 659, .4, reed},
          {.48, .5, 784, 784, .3, reed},
          {.95, .2, 587, 587, .35, reed},
          {1.1, 1.1, 784, 784, .4, reed},
          {1.1, 1.1, 1047, 1047, .35, reed}}},
        {"gacha_1",
         {{0, .1, 1500, 700, .5, noise}, {0, .12, 330, 260, .5, soft}, {.12, .1, 1500, 700, .4, noise}}},
        {"gacha_2", {{0, .12, 520, 900, .5, pluck}, {.06, .2, 1040, 1040, .4, pluck}}},
        {"booing", {{0, .5, 196, 175, .5, reed}, {.42, .8, 165, 130, .5, reed}}},
        {"raid01",
         {{0, .3, 330, 330, .45, reed},
          {.26, .3, 311, 311, .45, reed},
          {.52, .3, 294, 294, .45, reed},
          {.78, .9, 277, 233, .5, reed},
          {0, .2, 110, 90, .5, soft},
          {.52, .2, 110, 90, .5, soft}}},
        {"rise", {{0, .5, 330, 1320, .45, soft}, {.4, .6, 1760, 1760, .3, bell}}},
        {"car", {{0, .22, 392, 392, .4, reed}, {.28, .4, 392, 392, .4, reed}, {0, .9, 500, 900, .3, noise}}},
        {"heli",
         {{0, .1, 700, 300, .6, noise},
          {.12, .1, 700, 300, .6, noise},
          {.24, .1, 700, 300, .6, noise},
          {.36, .1, 700, 300, .6, noise},
          {.48, .1, 700, 300, .6, noise},
          {.6, .1, 700, 300, .6, noise},
          {.72, .1, 700, 300, .5, noise},
          {.84, .1, 700, 300, .4, noise}}},
        {"plane", {{0, 1.6, 300, 900, .6, noise}, {0, 1.6, 130, 104, .4, reed}}},
    };
    return all;
}

// Six little voices: two or three syllables, each citizen's own pitch.
std::string voice(int n)
{
    // The last syllable ends at 0.48 s, so nothing wraps round. For n from 1 to 6 the base runs
    // from 342 to 652 Hz; 3 and 6 get two syllables, the others three. Odd voices rise on the
    // second and fall on the third, even ones the other way.
    Track track(0.55);
    double base = 280 + n * 62;
    track.tone(0, .13, base, base * 1.25, .5, Wave::reed);
    track.tone(.14, .13, base * 1.2, base * (n % 2 ? 1.5 : 1.05), .5, Wave::reed);
    if (n % 3) {
        track.tone(.28, .2, base * 1.35, base * (n % 2 ? 1.1 : 1.6), .5, Wave::reed);
    }
    return track.wav();
}

} // namespace

void addSounds(Plan& plan)
{
    plan.file("Sound/bgm_main.mp3", [] { return play(kTown); });
    plan.file("Sound/bgm_main_2.mp3", [] { return play(kFair); });
    for (const Effect& effect : effects()) {
        plan.file(std::string("Sound/se_") + effect.name + ".mp3", [&effect] {
            // The latest end need not belong to the last note: in raid01 the fourth ends at 1.68
            // s, the last at 0.72. The extra 0.05 s keeps the tail from wrapping on to the start.
            double end = 0;
            for (const Note& note : effect.notes) {
                end = std::max(end, note.start + note.seconds);
            }
            Track track(end + 0.05);
            for (const Note& note : effect.notes) {
                track.tone(note.start, note.seconds, note.from, note.to, note.volume, note.wave);
            }
            return track.wav();
        });
    }
    for (int i = 1; i <= 6; ++i) {
        // The number is captured by copy because i changes with every round of the loop.
        plan.file("Sound/se_chara_0" + std::to_string(i) + ".mp3", [i] { return voice(i); });
    }
}

} // namespace art
