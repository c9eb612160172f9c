/*
 * Hands out effects from pools of objects that already exist; nothing is created or destroyed
 * here. An effect counts as free while its sprite is invisible, so showing the sprite claims it
 * and hideEffect gives it back. Each start goes through take, which resets the common fields, and
 * the caller then adds its own position, life and picture.
 */
#include "town/effect_pool.h"

#include "engine/platform.h"
#include "engine/sprite.h"
#include "engine/text.h"
#include "records/build_object.h"
#include "records/effect_records.h"

#include <algorithm>

namespace {

constexpr int kZ = 10000;
constexpr int kTrailLife = 20;

// Flight mode, picture id, labels and sprite scale are not reset and keep what the last use left,
// so a caller that depends on them must set them.
effect_Object* take(OwnedList<effect_Object>& pool, int type, int x, int y)
{
    const auto free =
        std::find_if(pool.begin(), pool.end(), [](const auto& effect) { return !effect->sprite->visible(); });
    if (free == pool.end()) {
        return nullptr;
    }
    effect_Object& effect = **free;
    effect.type = type;
    effect.x = x;
    effect.y = y;
    effect.frame = 1;
    effect.life = kEffectLife;
    effect.delay = 0;
    effect.scale_factor = 1;
    effect.carried_amount = 0;
    effect.sprite->setVisible(true);
    effect.sprite->setOpacity(255);
    return &effect;
}

} // namespace

effect_Object* startEffect(OwnedList<effect_Object>& pool, int type, int x, int y, int life,
                           engine::Vec2 shift, int size)
{
    effect_Object* effect = take(pool, type, x, y);
    if (effect) {
        effect->life = life;
        effect->scale_factor = size;
        // The shift moves the sprite alone; x and y keep the unshifted point, which startText
        // compares to find overlaps.
        effect->sprite->setPosition(engine::Vec2{float(x), float(y)} + kFieldOffset + shift);
        effect->updateAnimetion();
        effect->sprite->setZ(kZ);
    }
    return effect;
}

// Works in screen coordinates, so kFieldOffset is not added.
effect_Object* startFlight(int type, int flight_mode, engine::Vec2 from)
{
    effect_Object* effect = take(effect_Objects_s, type, int(from.x), int(from.y));
    if (effect) {
        effect->flight_mode = flight_mode;
        effect->sprite->setPosition(from);
        effect->updateAnimetion();
    }
    return effect;
}

effect_Object* startTrail(const effect_Object& flying, int opacity)
{
    effect_Object* effect = startFlight(EFFECT_TRAIL, FLIGHT_NONE, {float(flying.x), float(flying.y)});
    if (effect) {
        effect->life = kTrailLife;
        effect->sprite->setOpacity(opacity);
        // The random part runs from 0 to 999, so the scale lies between 0.75 and just under 1.25;
        // 500 gives exactly 1.
        effect->sprite->setScale(0.75f + float(engine::random31() % 1000) * 0.5f / 1000);
    }
    return effect;
}

// The null of a failed start matches no entry and so gives -1, which lets callers pass a start's
// result on unchecked.
int placeInPool(const OwnedList<effect_Object>& pool, const effect_Object* effect)
{
    const auto found =
        std::find_if(pool.begin(), pool.end(), [&](const auto& entry) { return entry.get() == effect; });
    return found == pool.end() ? -1 : int(found - pool.begin());
}

void setEffectTexts(effect_Object& effect, const EffectText& large, const EffectText& small, float scale)
{
    for (std::size_t i = 0; i < effect.labels.size(); ++i) {
        // Labels 0 and 1 show the large text, later ones the small; in each pair the even one is
        // the black backing.
        const EffectText& text = i < 2 ? large : small;
        engine::Text& label = *effect.labels[i];
        label.setVisible(!text.text.empty());
        label.setText(text.text);
        label.setTextColor(i % 2 == 0 ? engine::kBlack : text.color);
        label.setScale(scale);
    }
}

void hideEffect(effect_Object& effect)
{
    effect.sprite->setVisible(false);
    for (const auto& label : effect.labels) {
        label->setVisible(false);
    }
}
