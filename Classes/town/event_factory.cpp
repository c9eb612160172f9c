/*
 * Handles the parts of the event factory: what they produce, collecting it, and when the factory
 * can rise a level. collectEventProduct settles the price first, then clears the part, shows the
 * effects and finally reports points, items and price in one call. The rest answers questions from
 * the event's rows and mynetdata: nextFactoryRise joins the next grade with its unlock time, and
 * scoutsText and unlockLines turn such results into text.
 */
#include "town/event_factory.h"

#include "engine/platform.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/before.h"
#include "records/effect_records.h"
#include "records/localized_string.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/server_time.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "town/effect_pool.h"
#include "town/harvest.h"

#include <algorithm>

namespace {

constexpr engine::Color kCyan{0, 255, 255};

// The event factory of this level may give an item on top.
const M_EVENT_FACTORY_GRADE* wonEventDrop()
{
    for (const auto& row : mevent_factory_grade) {
        if (row->event_id == mynetdata->event_id && row->object_lv == mynetdata->factory_level) {
            const bool won =
                engine::random31() % 10000 < row->drop_rate && searchItemVolume(row->drop_key) < kMostItems;
            return won ? row.get() : nullptr;
        }
    }
    return nullptr;
}

} // namespace

// The pointers do not own the objects and hold only as long as build_objects keeps them.
std::vector<Build_Object*> eventFactories()
{
    std::vector<Build_Object*> parts;
    for (const auto& object : build_objects) {
        if (object->event_factory_no > 0) {
            parts.push_back(object.get());
        }
    }
    return parts;
}

bool eventItemsLeft()
{
    return std::ranges::any_of(build_objects,
                               [](const auto& object) { return object->icon_state == ICON_EVENT_PRODUCT; });
}

// Factory numbers start at 1 and the lists at 0, so number 3 reads entry 2. Number 0, which is no
// factory, and numbers beyond the list give 0.
int eventProductOf(const Build_Object& factory)
{
    const int slot = factory.event_factory_no - 1;
    const auto& products = mynetdata->event_tables[factory.production_type == 1 ? 0 : 1];
    return slot >= 0 && slot < int(products.size()) ? products[std::size_t(slot)] : 0;
}

bool collectEventProduct(gameScene& town, Build_Object& object, const Tap& tap)
{
    // Points are earned, not paid, hence the minus. The price is built before clearIcon so that
    // asItStands gets the object unchanged.
    Price price{.cityhall_points = -cityhallPointsOf(ACTION_COLLECT_EVENT),
                .stamina = check_stamina_use(ACTION_COLLECT_EVENT),
                .changes = {asItStands(object)}};
    // Everything that changes the object comes after this, so a refused price leaves it ready to
    // collect.
    if (!town.pays(price)) {
        return false;
    }
    clearIcon(object);
    object.clean_count = 0;
    startEffect(effect_Objects, EFFECT_CLEANED, tap.fieldX, tap.fieldY);
    playSound(SE_DROP);

    const MyNetData& net = *mynetdata;
    const int slot = object.event_factory_no - 1;
    const int volume =
        slot >= 0 && slot < int(net.factory_info_b.size()) ? net.factory_info_b[std::size_t(slot)] : 0;
    int points = volume * net.event_point_collect;
    // Rates of 100 or less change nothing and show no extra effect.
    if (const int rate = eventRate("sp_event_point_rate"); rate > 100) {
        town.setEffectSingle(EFFECT_SOLD, object.grid_x, object.grid_y, 0, 0, object.grid_w);
        // Widened to 64 bits because the product may exceed an int before the division. The result
        // is rounded down: 25 points at 150 give 37.
        points = int(std::int64_t{points} * rate / 100);
    }
    // If the pool is used up just the text is missing; the points are reported below all the same.
    if (effect_Object* text =
            startEffect(effect_Objects_c, EFFECT_EVENT_PRODUCT, object.screen_x, object.screen_y)) {
        text->image_id = eventProductOf(object);
        text->updateAnimetion();
        setEffectTexts(*text, {"+" + std::to_string(volume)}, {"POINT+" + std::to_string(points), kCyan},
                       1.5f);
    }
    town.setEffectSingleShine(EFFECT_EVENT_FLIGHT, tap.x, tap.y, 0, 0);
    int item = 0, count = 0;
    if (const M_EVENT_FACTORY_GRADE* drop = wonEventDrop()) {
        item = drop->drop_key;
        count = drop->drop_volume;
        // What the drop adds to the price must be in before event_collect passes the price on.
        price +=
            addDrop(town, item, object.grid_x, object.grid_y, dropDepth(object.grid_x, object.grid_y), count);
    }
    game_cont->event_collect(net.event_id, object.event_factory_no, points, volume, item, count, price);
    showPoints(town, object, ACTION_COLLECT_EVENT);
    playSound(SE_COLLECT);
    return true;
}

// Looks at the id alone; state and times are not checked here, so callers who care about the end
// use eventIsOver.
const EVENT_DATA* runningEvent()
{
    const auto event = std::ranges::find_if(
        event_data, [](const auto& row) { return row->event_id == mynetdata->event_id; });
    return event == event_data.end() ? nullptr : event->get();
}

// No matching event counts as over too.
bool eventIsOver()
{
    const EVENT_DATA* event = runningEvent();
    return !event || gameScene::check_difftime(event->event_start_time, event->event_end_time) < 0;
}

// The row one level above the present one: at level 3 that with object_lv 4. Null when there is no
// higher grade.
const M_EVENT_FACTORY_GRADE* nextFactoryGrade()
{
    const auto grade = std::ranges::find_if(mevent_factory_grade, [](const auto& row) {
        return row->event_id == mynetdata->event_id && row->object_lv - 1 == mynetdata->factory_level;
    });
    return grade == mevent_factory_grade.end() ? nullptr : grade->get();
}

// The moment is filled in by check_unlocktime; without an event it is left as it was and the
// answer is false.
bool isFactoryLocked(int hours, std::tm& moment)
{
    const EVENT_DATA* event = runningEvent();
    return event &&
           ServerTime::check_unlocktime(event->event_start_at, event->event_end_at, hours, &moment) >= 0;
}

FactoryRise nextFactoryRise()
{
    const M_EVENT_FACTORY_GRADE* grade = nextFactoryGrade();
    // Without a next grade both the scouts and the hours are 0, so the lock then depends on the
    // event's times alone.
    FactoryRise rise{.scouts = grade ? grade->condition_count : 0};
    rise.locked = isFactoryLocked(grade ? grade->unlock_hour_count : 0, rise.moment);
    return rise;
}

// With 3 scouts of 5 this gives "3/5"; a rise that is not open shows dashes in place of numbers.
std::string scoutsText(const FactoryRise& rise)
{
    return rise.isOpen() ? std::to_string(mynetdata->scout_count) + "/" + std::to_string(rise.scouts)
                         : "--/--";
}

UnlockLines unlockLines(const std::tm& moment)
{
    char date[32] = "";
    // Takes 16 characters for a four-digit year, well within the buffer.
    std::strftime(date, sizeof date, "%Y/%m/%d %H:%M", &moment);
    const std::string first =
        formatText(localText("ls03091", "建物レベル%dへのアップグレードは"), mynetdata->factory_level + 1);
    const std::string from = localText("ls03092", "%sから"),
                      possible = localText("ls03093", "可能になります。");
    // The date stands at the end in English.
    return !inEnglish() ? UnlockLines{first, formatText(from, date), possible}
                        : UnlockLines{first, from, formatText(possible, date)};
}
