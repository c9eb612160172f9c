/*
 * Carries out the cleaning of a tapped building. cleanBuilding settles the price first, then
 * resets the dirt, starts effect and sound, and reports to the server in one of two ways: the
 * player's own building with its points, a friend's through cleanForFriend, which also gives
 * stamina back. endCleaning later clears the count of cleanings and ends the effect that goes with
 * it.
 */
#include "town/harvest.h"

#include "engine/platform.h"
#include "engine/sprite.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/before.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/effect_records.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "town/effect_pool.h"

#include <algorithm>

// Cleaning, at home and for a friend. What is clean earns more with its next collection.

namespace {

constexpr int kFriendsInterval = 2'592'000; // frames until a friend's building wants help again
constexpr int kLastBuildingSubcategory = 9;
constexpr int kHeartLife = 19;

// Another building of the friend that may want help next.
int nextToClean(const Build_Object& cleaned)
{
    // Ten draws for each object, so 300 in a town of 30. Chance may still miss, and then the
    // cleaned building itself is named; with no objects the loop doesn't run at all.
    for (std::size_t draws = 10 * build_objects.size(); draws > 0; --draws) {
        const Build_Object& object = *build_objects[std::size_t(engine::random31()) % build_objects.size()];
        const int subcategory = searchImageBuildCategory(object.object_id);
        if (subcategory >= 0 && subcategory <= kLastBuildingSubcategory && object.icon_state != ICON_DIRTY) {
            return object.instance_id;
        }
    }
    return cleaned.instance_id;
}

void cleanForFriend(Build_Object& object, const Tap& tap, Price price)
{
    const MyNetData& net = *mynetdata;
    // A price is what the player pays, so a gain is negative. With 47 of 50 stamina and a recovery
    // of 5, the clamp gives 3 and the price is -3; at or above the maximum it is 0.
    const Price thanks{
        .stamina = -std::clamp(net.max_stamina - net.stamina, 0, std::max(net.stamina_recovery_help, 0))};
    take(thanks);
    // The gain is already taken; adding it makes the price sent to the server cover both the cost
    // and the gain.
    price += thanks;
    startEffect(effect_Objects2, EFFECT_HEART, tap.fieldX, tap.fieldY, kHeartLife);
    if (effect_Object* text =
            startEffect(effect_Objects_stamina_recover, EFFECT_TEXT, tap.fieldX, tap.fieldY)) {
        setEffectTexts(*text, {"+" + formatNumber(mynetdata->stamina_recovery_help)}, {}, 1);
    }
    // Replaces the kDirtInterval that cleanBuilding has just set, so this function has to run
    // after it.
    object.dirt_interval = kFriendsInterval;
    game_cont->clean_help(shown_town.map_id, 0, object.clean_help_index, nextToClean(object),
                          gameScene::add_time(kFriendsInterval), shown_town.disp_user_id, "item", 0, 0,
                          price);
    playSound(SE_RISE);
}

} // namespace

bool cleanBuilding(gameScene& town, Build_Object& object, const Tap& tap)
{
    const bool visit = town.isVisit();
    // Built before the object is changed below, so asItStands gets the building as it was before
    // the cleaning.
    const Price price = visit ? Price{.stamina = check_stamina_use(ACTION_CLEAN_FRIEND),
                                      .awards = {{AWARD_HELPED, 1}},
                                      .actions = {{{ACTION_CLEAN_FRIEND, 0}, 1}}}
                              : Price{.cityhall_points = -cityhallPointsOf(ACTION_CLEAN),
                                      .stamina = check_stamina_use(ACTION_CLEAN),
                                      .awards = {{AWARD_CLEANED, 1}},
                                      .actions = doneTo(object.object_id, ACTION_CLEAN),
                                      .changes = {asItStands(object)}};
    // Without payment the building, its icon and the server are left alone.
    if (!town.pays(price)) {
        return false;
    }
    object.icon_sprite->setVisible(false);
    object.icon_state = ICON_NONE;
    object.dirt_frames = 0;
    object.clean_count = std::min(object.clean_count + 1, kMostCleanings);
    object.dirt_interval = kDirtInterval;
    startEffect(effect_Objects, EFFECT_CLEANED, tap.fieldX, tap.fieldY);
    playSound(SE_CLEANING);
    if (visit) {
        cleanForFriend(object, tap, price);
    } else {
        game_cont->clean(object.instance_id, price);
        showPoints(town, object, ACTION_CLEAN);
    }
    return true;
}

void endCleaning(Build_Object& object)
{
    const std::size_t effect = std::size_t(object.effect_index);
    // The index may be negative or beyond the pool, so both ends are checked. Once clean_count is
    // 0 a second call leaves the pool alone, even though effect_index keeps its value.
    if (object.clean_count > 0 && object.effect_index >= 0 && effect < effect_Objects.size()) {
        effect_Objects[effect]->life = 0;
    }
    object.clean_count = 0;
}
