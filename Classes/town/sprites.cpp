/*
 * Chooses what is drawn for an object: the part of its sheet, the icon for its state and one of
 * three sparkles. The sparkle calls advance effect_frame, which picks the picture, while the
 * sprite's own opacity carries the fade from one call to the next. The sparkles flag ties this
 * together: a visible sparkle or a coin or dirt icon sets it, hiding drops it once the opacity is
 * faint, and updateEffect uses it to leave quiet objects alone.
 */
#include "engine/sprite.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "town/frame_series.h"
#include "widgets/pictures.h"

#include <algorithm>
#include <cstdio>

// How an object looks: its picture and animation, the status icon above it and its sparkle.

namespace {

// Each picture stays for two steps of effect_frame: 6 and 7 both give picture 3.
constexpr int kSparkleSteps = 2; // calls a picture
// The fade never gets down to 0, so a limit above its resting value has to tell when it is over.
constexpr int kFaintest = 4;     // opacity that still shows
constexpr engine::Vec2 kOrderIconPlace{748, 932};

FrameSeries& cleanSparkle()
{
    static FrameSeries frames("res/effect/qz_ef_17_st_up/qz_ef_17_st_up_", 30);
    return frames;
}

FrameSeries& eventSparkle()
{
    static FrameSeries frames("res/effect/qz_ef_19_st_up/qz_ef_19_st_up_", 40);
    return frames;
}

FrameSeries& workSparkle()
{
    static FrameSeries frames("res/effect/qz_ef_21_st_up/qz_ef_21_st_up_", 40);
    return frames;
}

// A clean building fades its sparkle in, the others out.
int nextOpacity(const Build_Object& object)
{
    const int opacity = object.effect_sprite->opacity();
    // Covers a third of the remaining way per call. Upwards from 0 it gives 85, 141, 179 and rests
    // at 253; downwards from 255 it gives 170, 114, 76 and rests at 2, since a third of 2 is 0 in
    // whole numbers.
    return object.clean_count > 0 ? opacity + (255 - opacity) / 3 : opacity - opacity / 3;
}

void showSparkle(Build_Object& object, FrameSeries& frames, float tiles, int opacity)
{
    engine::Sprite& sprite = *object.effect_sprite;
    frames.show(sprite, object.effect_frame / kSparkleSteps);
    // With tiles at 3, an object three cells wide gets scale 1 and one six cells wide gets 2.
    sprite.setScale(float(object.grid_w) / tiles);
    sprite.setOpacity(opacity);
    sprite.setVisible(true);
    object.sparkles = true;
}

void hideSparkle(Build_Object& object)
{
    object.effect_sprite->setVisible(false);
    // The fade goes on while the sprite is hidden, so a sparkle shown later takes up at the
    // opacity reached by then.
    object.effect_sprite->setOpacity(nextOpacity(object));
    object.sparkles = object.effect_sprite->opacity() > kFaintest;
}

void updateWorkSparkle(Build_Object& object, bool visible)
{
    if (!object.effect_sprite) {
        return;
    }
    if (visible) {
        showSparkle(object, workSparkle(), 3.0f, 255);
    } else {
        hideSparkle(object);
    }
    ++object.effect_frame;
}

// Null without one. The path is good until the next call.
const char* iconPicture(int state, int number)
{
    static char path[64];
    switch (state) {
    case ICON_COIN:
        return "res/mainmenu/status_money_a.png";
    case ICON_DIRTY:
        return "res/mainmenu/status_clean_a.png";
    case ICON_BROKEN:
        return "res/mainmenu/status_repair_a.png";
    case ICON_PRODUCT:
        std::snprintf(path, sizeof path, "res/product/status_plantget_a_%d.png", number);
        return path;
    case ICON_EVENT_PRODUCT:
        std::snprintf(path, sizeof path, "res/event/status_event_production_%d.png", number);
        return path;
    case ICON_ORDER:
        return "res/mission/icon_raid_2.png";
    }
    return nullptr;
}

} // namespace

std::string Build_Object::to_stringEX_(int value)
{
    return std::to_string(value);
}

void Build_Object::setTexture(const std::string& name)
{
    if (!sprite->setTexture(name)) {
        sprite->setTexture(kMissingPicture);
    }
    // The part shown depends on the size of the new texture, so it is cut again, starting at frame
    // 0.
    initTextureAnime();
}

void Build_Object::initTextureAnime()
{
    anim_pattern = searchImageAnmPattern(object_id, grade);
    setTextureAnime(0);
}

void Build_Object::setTextureAnime(int frame)
{
    if (anim_pattern > 0) {
        _setTextureAnime(sprite, anim_pattern, frame);
    }
}

// An animated picture is a sheet of two by two.
void Build_Object::_setTextureAnime(engine::Sprite* sprite, int pattern, int frame)
{
    if (!sprite || !sprite->texture()) {
        return;
    }
    const engine::Size size = sprite->texture()->size();
    engine::Rect shown{0, 0, size.width, size.height};
    if (pattern > 0) {
        // Pattern 1 runs through two frames, 2 through three, 3 and above through all four. In a
        // sheet of 200 by 100, frame 7 with pattern 3 is number 3, the quarter at (100, 50).
        const int number = frame % (std::min(pattern, 3) + 1);
        const float width = float(int(size.width / 2)), height = float(int(size.height / 2));
        shown = {width * float(number % 2), height * float(number / 2 % 2), width, height};
    }
    if (sprite->rect() != shown) {
        sprite->setRect(shown);
    }
}

void Build_Object::setTexture_coinIcon(IconState state, bool show)
{
    setPosition(grid_x, grid_y);
    // Leaving here keeps the old icon_state as well, so without an icon sprite no new state is
    // taken on.
    if (!icon_sprite) {
        return;
    }
    const char* picture = iconPicture(state, product_icon);
    // A state without a picture leaves the old texture in place, and the beating stops.
    if (picture) {
        icon_sprite->setTexture(picture);
    }
    icon_sprite->setBeating(picture != nullptr);
    if (state == ICON_ORDER) {
        icon_sprite->setPosition(float(screen_x) + kOrderIconPlace.x, float(screen_y) + kOrderIconPlace.y);
    } else if (state == ICON_COIN || state == ICON_DIRTY) {
        effect_sprite->setVisible(true);
        sparkles = true;
    }
    icon_sprite->setOpacity(255);
    icon_sprite->setVisible(show);
    // Stored whatever show says, so a hidden icon still counts as the object's state.
    icon_state = state;
}

void Build_Object::updateEffect(bool visible, bool highlight)
{
    // Most of a town doesn't sparkle: that is told without a look at the sprite.
    if ((!sparkles && clean_count == 0 && !highlight) || !effect_sprite) {
        ++effect_frame;
        return;
    }
    const int opacity = nextOpacity(*this);
    // The highlight wins over the clean sparkle and sets full opacity, so an object with no
    // clean_count fades out from 255 once it ends.
    if (visible && highlight) {
        showSparkle(*this, eventSparkle(), 3.0f, 255);
    } else if (visible && opacity > kFaintest) {
        showSparkle(*this, cleanSparkle(), 3.2f, opacity);
    } else {
        hideSparkle(*this);
    }
    ++effect_frame;
}

void Build_Object::updateCombineEffect(bool visible)
{
    updateWorkSparkle(*this, visible);
}

void Build_Object::updateFactoryEffect(bool visible)
{
    updateWorkSparkle(*this, visible);
}
