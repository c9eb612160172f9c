/*
 * Puts animated figures on a page in place of up to two sprites that mark where they stand. The
 * public functions choose the figures, a walking character or a monster, and showFigure places
 * them. Each place has its own tag, so calling again for the same page replaces the old figure
 * instead of adding a second one.
 */
#include "missions/raid_figures.h"

#include "engine/animation.h"
#include "records/raid_records.h"
#include "widgets/figures.h"

namespace {

constexpr const char* kPlaces[] = {"Sprite_rare_chara", "Sprite_rare_chara_2"};
constexpr float kCharacterScale = 0.9f;
constexpr float kMonsterScale = 0.4f, kMonsterDrop = 65;

void showFigure(engine::Node& page, int place, const engine::Ref<ss::Player>& figure, float drop)
{
    // Place 0 uses tag 1 and place 1 tag 2. The old figure goes first, so a place that gets no new
    // one ends up empty.
    const int tag = place + 1;
    if (engine::Node* before = page.child(tag)) {
        before->removeFromParent();
    }
    engine::Node* sprite = page.child(kPlaces[place]);
    if (!sprite) {
        return;
    }
    // The sprite only lends its position and stays hidden, even when there is no figure to show.
    sprite->setVisible(false);
    if (figure) {
        figure->setAnchor(0.5f, 0.5f);
        figure->setPosition(sprite->position() - engine::Vec2{0, drop});
        page.add(figure, 0, tag);
    }
}

// An id of 0 or less gives an empty reference, which showFigure takes as nobody at that place.
engine::Ref<ss::Player> walker(int chara_id, bool grey = false)
{
    if (chara_id <= 0) {
        return {};
    }
    auto figure = makeCitizen(chara_id, grey);
    figure->play("motion_dl/walk");
    figure->setScale(kCharacterScale);
    return figure;
}

} // namespace

void showTroublemaker(engine::Node& page, const MASTER_RAID& raid)
{
    // A raid with a generator id is shown as that character, any other as the monster of its type.
    // Only the first place is touched.
    if (raid.raid_generator_id > 0) {
        showFigure(page, 0, walker(raid.raid_generator_id), kFigureDrop);
        return;
    }
    auto monster = makePlayer("res/mission/city_rm_" + std::to_string(raid.raid_type_id));
    monster->play("city_rm_def/city_rm_def_loop");
    monster->setScale(kMonsterScale);
    showFigure(page, 0, monster, kMonsterDrop);
}

// The character at place absent is drawn grey; a value other than 0 or 1 leaves both in colour.
void showSpecialCharacters(engine::Node& page, const MASTER_RAID& raid, float drop, int absent)
{
    for (int place = 0; place < 2; ++place) {
        const int id = raid.raid_character[std::size_t(place)].raid_character_id;
        showFigure(page, place, walker(id, place == absent), drop);
    }
}
