/*
 * Turns the type and frame of an effect into the picture its sprite shows.
 * effect_Object::updateAnimetion() first asks animationOf() for a series of frames from kLooks; a
 * type without one is looked up in kStills and gets a single picture. It doesn't advance the
 * frame, which is up to the code that moves the effect. Dropped items work differently: their
 * picture is set once and engine actions do the moving.
 */
#include "engine/actions.h"
#include "engine/sprite.h"
#include "engine/text.h"
#include "records/build_object.h"
#include "records/effect_records.h"
#include "town/effect_pool.h"
#include "town/frame_series.h"
#include "widgets/pictures.h"

#include <array>
#include <deque>
#include <string>

// What each type of effect and drop looks like.

namespace {

// So large a last frame keeps the picture changing for as long as the effect runs.
constexpr int kEndless = 1 << 30;
// Leaves the sprite at the scale that other code gave it.
constexpr float kAsItIs = -1; // scale

struct Look
{
    int type;
    int last; // frame that still changes the picture
    const char* pictures;
    int count; // of the pictures
    int digits;
    float scale;
    engine::Vec2 anchor;
    bool additive;
    int life = 0; // where the type has its own
    // At a pace of 2, frames 6 and 7 both show picture 3.
    int pace = 1; // frames a picture
};
constexpr engine::Vec2 kMiddle{0.5f, 0.5f}, kFoot{0.5f, 0}, kLow{0.5f, 0.2f};

// animationOf() uses the type as an index, so each must be below kTypes and appear once; a second
// row for a type would replace the first.
constexpr Look kLooks[] = {
    {0, 14, "res/effect/coin_", 15, 1, 4, kMiddle, true},
    {1, 14, "res/effect/repair_", 15, 1, 3, kMiddle, true},
    {3, 13, "res/effect/get_ticket_", 14, 1, 3, kMiddle, false},
    {11, 14, "res/effect/qz_ef_01_put/qz_ef_01_put_", 15, 3, 1.5f, kFoot, true},
    {12, 14, "res/effect/qz_ef_02_back/qz_ef_02_back_", 15, 3, 1.5f, kFoot, true},
    {13, 19, "res/effect/qz_ef_03_sale/qz_ef_03_sale_", 20, 3, 1.5f, kFoot, true},
    {14, 19, "res/effect/qz_ef_04_point/qz_ef_04_point_", 20, 3, 1.5f, kFoot, true},
    {15, 14, "res/effect/qz_ef_05_upgrade/qz_ef_05_upgrade_", 15, 3, 1.5f, kFoot, true},
    {16, 14, "res/effect/qz_ef_06_color/qz_ef_06_color_", 15, 3, 1.5f, kFoot, false},
    {17, 30, "res/effect/qz_ef_07_fix/qz_ef_07_fix_", 10, 3, 1, kFoot, false, 30},
    {18, 24, "res/effect/qz_ef_08_coin/qz_ef_08_coin_", 25, 3, 2, kLow, false, 25},
    {19, 14, "res/effect/qz_ef_09_drop/qz_ef_09_drop_", 15, 3, 3, kFoot, true},
    {20, 14, "res/effect/qz_ef_10_item/qz_ef_10_item_", 15, 3, 3, kFoot, true},
    {21, 14, "res/effect/qz_ef_11_product/qz_ef_11_product_", 15, 3, 3, kFoot, true},
    {22, 14, "res/effect/qz_ef_12_clean/qz_ef_12_clean_", 15, 3, 3, kFoot, true},
    {23, 13, "res/effect/qz_ef_13_stamina/qz_ef_13_stamina_", 14, 3, 1, kMiddle, false},
    {24, 11, "res/effect/qz_ef_14_crystal/qz_ef_14_crystal_", 12, 3, 1, kMiddle, false},
    {25, 13, "res/effect/qz_ef_15_e_down/qz_ef_15_e_down_", 14, 3, 0.7f, kMiddle, false},
    {26, 13, "res/effect/qz_ef_15_e_up/qz_ef_15_e_up_", 14, 3, 0.7f, kMiddle, false},
    {27, 14, "res/effect/qz_ef_16_profit/qz_ef_16_profit_", 15, 3, 3, kFoot, true},
    {28, 21, "res/effect/qz_ef_08_coin_2/qz_ef_08_coin_2_", 22, 3, 2, kLow, false},
    {29, kEndless, "res/effect/qz_ef_08_coin_get/qz_ef_08_coin_get_", 30, 3, 0.8f, kMiddle, false},
    {31, 29, "res/effect/qz_ef_18_shine/qz_ef_18_shine_", 30, 3, kAsItIs, kFoot, false},
    {32, kEndless, "res/effect/qz_ef_17_st_up/qz_ef_17_st_up_", 30, 3, 1, kFoot, true, 0, 2},
    {33, 13, "res/effect/qz_ef_20_coin/qz_ef_08_coin_", 14, 3, 0.7f, kMiddle, false},
    {35, 19, "res/effect/qz_ef_22_heart/qz_ef_22_heart_", 20, 3, 2, kLow, false},
};
// Has to stay above the highest type in kLooks, or filling the table in animationOf() would write
// past its end.
constexpr int kTypes = 37;

// Types that show one picture; a number may follow its name.
struct Still
{
    int type;
    const char* picture;
    float scale;
    bool additive = false;
    int opacity = 255;
    float large = 0, small = 0; // scale of the texts, 0 as it is
};
// Type 34 hides its picture by a scale of 0, type 10 by an opacity of 0. Where large is 0 the
// texts are left alone.
constexpr Still kStills[] = {
    {2, "res/effect/coin_shine", kAsItIs, true},
    {4, "res/effect/coin_shine", kAsItIs, true},
    {5, "res/effect/coin_shine", kAsItIs, true},
    {6, "res/mission/icon_services", 0.5f},
    {10, "res/mainmenu/bldlist_coin", 0.8f, false, 0}, // only carries its texts
    {30, "res/event/event_production_", 1, false, 255, 1.2f, 1},
    {34, "res/effect/coin_1", 0, false, 255, 1, 1},
    {36, "res/product/product_icon_", 1},
};
constexpr float kProductWidth = 45;

// A null look means that the type has no series of frames.
struct Animation
{
    const Look* look = nullptr;
    FrameSeries* frames = nullptr;
};

const Animation& animationOf(int type)
{
    // A deque, because the table keeps pointers to its elements: adding at the end doesn't move
    // them, as it could in a vector. Both are built at the first call and then kept.
    static std::deque<FrameSeries> frames;
    static const std::array<Animation, kTypes> animations = [] {
        std::array<Animation, kTypes> all;
        for (const Look& look : kLooks) {
            all[std::size_t(look.type)] = {&look,
                                           &frames.emplace_back(look.pictures, look.count, look.digits)};
        }
        return all;
    }();
    static constexpr Animation none;
    // Types outside the table get the empty entry, so callers have to test look but not the type.
    return type >= 0 && type < kTypes ? animations[std::size_t(type)] : none;
}

void animate(effect_Object& effect, const Animation& animation)
{
    const Look& look = *animation.look;
    engine::Sprite& sprite = *effect.sprite;
    sprite.setAnchor(look.anchor.x, look.anchor.y);
    // After the last frame the sprite keeps its final picture, scale and blending; just the anchor
    // is still set.
    if (effect.frame > look.last) {
        return;
    }
    animation.frames->show(sprite, effect.frame / look.pace);
    if (look.scale != kAsItIs) {
        sprite.setScale(look.scale * float(effect.scale_factor));
    }
    sprite.setAdditive(look.additive);
    // A life in the table replaces the one the effect was started with. Where it is 0 the effect's
    // own stays.
    if (look.life > 0) {
        effect.life = look.life;
    }
}

void showStill(effect_Object& effect, const Still& still)
{
    engine::Sprite& sprite = *effect.sprite;
    std::string name = still.picture;
    // A trailing underscore asks for the number: image_id 7 turns res/product/product_icon_ into
    // res/product/product_icon_7.png.
    if (name.back() == '_') {
        name += std::to_string(effect.image_id);
    }
    sprite.setTexture(name + ".png");
    if (still.scale != kAsItIs) {
        sprite.setScale(still.scale);
    }
    // Overrides the scale from the table so that all products come out equally wide: a picture 90
    // wide gets 0.5. The test for the width avoids a division by zero.
    if (effect.type == EFFECT_PRODUCT_TEXT && sprite.size().width > 0) {
        sprite.setScale(kProductWidth / sprite.size().width);
    }
    sprite.setAdditive(still.additive);
    sprite.setOpacity(still.opacity);
    for (std::size_t i = 0; still.large > 0 && i < effect.labels.size(); ++i) {
        // The first two texts get the large scale, the others the small one.
        effect.labels[i]->setScale(i < 2 ? still.large : still.small);
    }
}

} // namespace

effect_Object::effect_Object(int type, int x, int y)
    : x(x), y(y), type(type), sprite(engine::make<engine::Sprite>())
{
    // One size for each label, so it needs as many entries as there are labels. Sprite and texts
    // stay hidden until the effect is started.
    constexpr float sizes[] = {38, 38, 22, 22};
    sprite->setVisible(false);
    for (std::size_t i = 0; i < labels.size(); ++i) {
        labels[i] = engine::make<engine::Text>("", sizes[i], engine::kGameFont);
        labels[i]->setVisible(false);
    }
}

// One frame of the effect's picture.
void effect_Object::updateAnimetion()
{
    // Undoes any turn, so code that spins the sprite must set the rotation after this call.
    sprite->setRotation(0);
    if (const Animation& animation = animationOf(type); animation.look) {
        animate(*this, animation);
        return;
    }
    sprite->setAnchor(0.5f, 0.5f);
    // A still picture is set up in frames 0 and 1; later calls leave scale and opacity to whoever
    // moves the effect.
    if (frame > 1) {
        return;
    }
    for (const Still& still : kStills) {
        if (still.type == type) {
            showStill(*this, still);
        }
    }
}

// Turns the cell into field coordinates of the slanted grid: cell (5, 3) gives an x of one
// kTileWidth and a y of four kTileHeight. x and y are kept without kFieldOffset, which is added
// when the sprite is placed.
item_effect_Object::item_effect_Object(int type, int gx, int gy, int tag)
    : tag(tag), x((gx - gy) * kTileWidth / 2), y((gx + gy) * kTileHeight / 2), type(type),
      sprite(engine::make<engine::Sprite>())
{
    sprite->setPosition(engine::Vec2{float(x), float(y)} + kFieldOffset);
    updateAnimetion();
}

// Jumps out of its building and then waits, throbbing.
void item_effect_Object::updateAnimetion()
{
    std::string picture;
    searchItemName(picture, type);
    sprite->setTexture(picture);
    sprite->setPosition(engine::Vec2{float(x), float(y + 32)} + kFieldOffset);
    sprite->setScale(0);
    // Without this a second call would pile a new jump on the running one. Each call starts the
    // jump again, so this method, unlike the one of effect_Object, mustn't be called every frame.
    sprite->stopActions();
    sprite->run(engine::sequence({engine::parallel({engine::jumpBy(1, {0, 0}, 80, 1), engine::scaleTo(1, 1),
                                                    engine::rotateBy(1, 360)}),
                                  iconPulse()}));
}

cloud_Object::cloud_Object() = default;
