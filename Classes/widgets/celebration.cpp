/*
 * Supplies the effects of festive windows: hidden sparkles, pulsing stars, confetti and a falling
 * stamp. twinkle() and addConfetti() start at once, whereas stampFall() only prepares the stamp
 * and returns an action that the caller has to run.
 */
#include "widgets/celebration.h"

#include "engine/actions.h"
#include "engine/director.h"
#include "engine/platform.h"
#include "phone/game_sound.h"
#include "widgets/figures.h"

namespace {
constexpr float kTwinkleScale = 0.3f;
constexpr float kFallSeconds = 0.5f, kRebound = 0.05f, kReboundSeconds = 0.05f;
constexpr int kFallOpacity = 128;
} // namespace

void hideSparkles(const engine::Node* layout)
{
    if (!layout) {
        return;
    }
    for (const auto& child : layout->children()) {
        if (child->name().starts_with("kira_")) {
            child->setVisible(false);
        }
    }
}

void twinkle(engine::Node& star)
{
    // Each time is 0.5 to 0.9 seconds in steps of 0.1, drawn per star, so that neighbours seldom
    // pulse together.
    const auto seconds = [] { return 0.5f + 0.1f * float(engine::random31() % 5); };
    const float fall = seconds(), rise = seconds();
    star.run(engine::repeatForever(
        engine::sequence({engine::scaleTo(fall, kTwinkleScale), engine::scaleTo(rise, 1.0f)})));
}

engine::Node* addConfetti(engine::Node& layer, int zOrder)
{
    auto player = makePlayer("res/common/KAMIFUBUKI");
    const engine::Size visible = engine::director().visibleSize();
    player->setPosition(visible.width / 2, visible.height / 2);
    player->play("KAMIFUBUKI/anm01");
    return layer.add(player, zOrder);
}

engine::Ref<engine::Action> stampFall(engine::Sprite& stamp, float from, float to, float rate)
{
    // This and the next two lines take effect at the call, before the action runs.
    stamp.setVisible(true);
    stamp.setScale(from);
    stamp.setOpacity(kFallOpacity);
    // Fading and shrinking share the first half second, so the sound comes as the stamp lands. It
    // then rebounds, for `to` 1 up to 1.05 and back, within 0.1 seconds.
    return engine::sequence({engine::parallel({engine::fadeTo(kFallSeconds, 255),
                                               engine::easeIn(engine::scaleTo(kFallSeconds, to), rate)}),
                             engine::call([] { playSound(SE_GACHA2); }),
                             engine::scaleTo(kReboundSeconds, to + kRebound),
                             engine::scaleTo(kReboundSeconds, to)});
}
