/*
 * Reads parsed replies about a town into the shared records and puts its objects into the scene.
 * From `status`, readCities picks the city of the map on show; an entry of that form is what
 * placeBuildings and readCityHalls take as `city`. Some steps lean on earlier ones: the caps must
 * be read before addSatisfactionOfOtherMaps splits by them, readCityHalls must run before
 * placeCityHall, and open sites, steps and conditions must be there before markSites joins the
 * three. Rows of buildings are read under a guard, so a bad one costs itself and turns the result
 * to false while the rest still counts.
 */
#include "town/reply_town.h"

#include "engine/sprite.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/city_records.h"
#include "records/grid.h"
#include "records/master_data.h"
#include "records/mission_records.h"
#include "records/server_time.h"
#include "records/session.h"
#include "records/shop_records.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "scene/town_widgets.h"
#include "town/land.h"
#include "widgets/layout_helpers.h"
#include "widgets/profile_images.h"

#include <algorithm>
#include <stdexcept>

namespace {
// A city hall's record has a level and a direction but no cell, so placeCityHall puts it here
// whatever the map.
constexpr Cell kCityHallPlace{22, 12};

// Guards the index into the tables by map: a city without a map_id is read as -1 and fails here.
bool onMap(int map)
{
    return map >= 0 && map < kMaps;
}

// Rows stand in the order of their levels: the highest one reached remains.
void readCaps(SatisfactionTable& caps, const std::string& table, const std::string& id_column,
              const std::string& value_column)
{
    // Starting from zeros, a category without a row at or below the player's level ends with a cap
    // of 0 instead of keeping an old one.
    caps = {};
    for (const picojson::value& row : masterRows(table)) {
        const int map = columnInt(row, "map_id");
        const int id = columnInt(row, id_column);
        // Ids count from 1 and columns from 0. With rows for levels 3, 5 and 8 and a city of level
        // 6, row 3 is written, row 5 replaces it and row 8 is passed over.
        if (columnInt(row, "city_lv") <= mynetdata->city_lv && onMap(map) && id >= 1 &&
            id <= kSatisfactionIds) {
            caps[map][id - 1] = columnInt(row, value_column);
        }
    }
}

// What lies over the limit waits until a higher one has room for it.
void keepToLimit(int map, int subcategory)
{
    int& level = subcategory_level[map][subcategory];
    int& overflow = subcategory_level_overflow[map][subcategory];
    // Level and overflow are pooled and split anew, so nothing is lost and a second call changes
    // nothing. With a limit of 100, 90 and 30 become 100 and 20; once the limit is 150 they become
    // 120 and 0.
    const int whole = level + overflow;
    level = std::min(whole, subcategory_limit[map][subcategory]);
    overflow = whole - level;
}

void addSatisfaction(int map, const ReplyObject& building)
{
    const int object = building.number("object_id"), grade = readGrade(building);
    const int subcategory = searchImageBuildCategory(object);
    // Types above CATEGORY_ROAD don't count here. The other tests keep the two indices inside the
    // tables, since a map or subcategory out of range would write past them.
    if (searchImageBuildCategoryType(object) > CATEGORY_ROAD || !onMap(map) || subcategory < 0 ||
        subcategory >= kSatisfactionIds) {
        return;
    }
    // The points may go over the limit for a moment; keepToLimit moves the excess to the overflow
    // at once.
    subcategory_level[map][subcategory] += searchImageSatisfaction(object, grade);
    keepToLimit(map, subcategory);
}
} // namespace

int readGrade(const ReplyObject& building)
{
    // The lower bound comes last on purpose: an object whose highest grade is 0 still gets 1,
    // where std::clamp would be undefined with its bounds crossed. With a highest grade of 3, a 7
    // becomes 3.
    return std::max(std::min(building.number("grade"), searchImageUpgradeMax(building.number("object_id"))),
                    1);
}

int readColor(const ReplyObject& building)
{
    return std::clamp(building.number("color"), 1, kBuildingColors);
}

// Goes by shown_town.map_id, which must be set before. If no city has that map, the result is
// empty and background_id stays 0.
std::optional<ReplyObject> readCities(const ReplyObject& status)
{
    const picojson::array& cities = status.list("city_all");
    shown_town.background_by_map.clear();
    shown_town.background_id = 0;
    std::optional<ReplyObject> shown;
    for (const picojson::value& city : cities) {
        const int map = columnInt(city, "map_id", -1);
        // For a map that comes twice the first entry wins, here as in the test for `shown`, so the
        // returned city and its background belong together.
        shown_town.background_by_map.try_emplace(map, columnInt(city, "background_id"));
        if (map == shown_town.map_id && !shown) {
            shown = ReplyObject(city);
            shown_town.background_id = shown_town.background_by_map[map];
        }
    }
    return shown;
}

void readSatisfactionCaps()
{
    readCaps(category_limit, "master_city_lv_satisfaction_category", "satisfaction_category_id",
             "satisfaction_category_value");
    readCaps(subcategory_limit, "master_city_lv_satisfaction_subcategory", "satisfaction_subcategory_id",
             "satisfaction_subcategory_limit_value");
    // The limits have just changed, so levels counted under the old ones are split again; a higher
    // limit takes points back out of the overflow.
    for (int map = 0; map < kMaps; ++map) {
        for (int subcategory = 0; subcategory < kSatisfactionIds; ++subcategory) {
            keepToLimit(map, subcategory);
        }
    }
}

bool addSatisfactionOfOtherMaps(const ReplyObject& status)
{
    bool whole = true;
    // The rows below add to these tables, so without the reset a second reply would count its
    // buildings twice. The map on show is left out because countSatisfaction adds its objects
    // later on top of these numbers.
    subcategory_level = {};
    subcategory_level_overflow = {};
    for (const picojson::value& city : status.list("city_all")) {
        const int map = columnInt(city, "map_id", -1);
        if (map == shown_town.map_id) {
            continue;
        }
        // Two guards: the inner one gives up a single row, this one the rest of a city whose table
        // itself can't be read. The other cities go on in both cases.
        const bool read = guardedStep([&] {
            for (const ReplyObject& row : ReplyObject(city).table("bullding")) {
                // guardedStep stands left of the && so that it still runs after an earlier row has
                // failed.
                whole = guardedStep([&] { addSatisfaction(map, row); }) && whole;
            }
        });
        whole = whole && read;
    }
    return whole;
}

namespace {
int cellOf(const ReplyObject& row, const char* axis)
{
    const int cell = row.number(axis);
    // Throwing makes the guard in placeRow drop the row; an object outside the grid would break
    // code that trusts its cell.
    if (cell < kGridLow || cell > kGridHigh) {
        throw std::out_of_range("no cell of the town");
    }
    return cell;
}

// A row that can't be read leaves nothing behind.
bool placeRow(gameScene& town, const std::function<void()>& place)
{
    const std::size_t before = build_objects.size();
    const bool read = guardedStep(place);
    if (!read) {
        Log::e("a building of the town can't be read");
        // The step may fail after the object was added, for instance in the callback of
        // placeBuildings. A grown list shows that, and the newest entry is then the one to take
        // out.
        if (build_objects.size() > before) {
            town.takeObjectOut(*build_objects.back());
        }
    }
    return read;
}
} // namespace

bool placeBuildings(gameScene& town, const ReplyObject& city,
                    const std::function<void(Build_Object&, const ReplyObject&)>& placed)
{
    bool whole = true;
    for (const ReplyObject& row : city.table("bullding")) {
        // `placed` runs inside the guard too, so a building whose further data can't be read is
        // taken out again and doesn't stay half filled.
        const bool read = placeRow(town, [&] {
            placed(town.set_buildObject_init(row.number("instance_id"), row.number("object_id"),
                                             cellOf(row, "x"), cellOf(row, "y"), row.number("direction"),
                                             readGrade(row), readColor(row)),
                   row);
        });
        whole = whole && read;
    }
    // Parts of the city hall come with an id of their own that searchImageCastumID turns into an
    // object id. They are placed with grade and color 1, and `placed` isn't called for them.
    for (const ReplyObject& row : city.objects("central_object")) {
        const bool read = placeRow(town, [&] {
            town.set_buildObject_init(row.number("instance_id"), searchImageCastumID(row.number("object_id")),
                                      cellOf(row, "x"), cellOf(row, "y"), row.number("direction"), 1, 1);
        });
        whole = whole && read;
    }
    return whole;
}

void readCityHalls(const ReplyObject& status, const ReplyObject& city)
{
    shown_town.user_city_hall_id = city.number("user_cityhall_id");
    // The list is replaced, not extended. The halls come from `status`, while the id of the one in
    // use comes from the city.
    shown_town.cityhall_data.clear();
    for (const picojson::value& hall : status.list("cityhall")) {
        shown_town.cityhall_data.push_back({columnInt(hall, "user_city_hall_id"),
                                            columnInt(hall, "cityhall_id"), columnInt(hall, "cityhall_lv"),
                                            columnInt(hall, "cityhall_direction"),
                                            columnInt(hall, "map_id")});
    }
}

void placeCityHall(gameScene& town)
{
    // An id of 0 or less means no hall is placed. The object gets kIdClientMade as its instance
    // id, and the hall's level serves as its grade.
    if (shown_town.user_city_hall_id > 0) {
        const CityHall hall = shown_town.cityHallInUse();
        town.set_buildObject_init(kIdClientMade, searchImageCityHall(hall.cityhall_id), kCityHallPlace.x,
                                  kCityHallPlace.y, hall.cityhall_direction, hall.cityhall_lv, 1);
    }
}

// Without a picture in the reply the stored text becomes empty, so that of the owner shown before
// doesn't remain.
void showOwner(gameScene& town, const ReplyObject& status)
{
    TownWidgets& widgets = *town.widgets;
    // A "+" doesn't survive the way here.
    shown_town.profile_image =
        status.has("profile_image") ? Replace(status.text("profile_image"), "###plus###", "+") : "";
    if (widgets.profilePicture) {
        showFace(*widgets.profilePicture, engine::Ref(engine::textures().load("res/profile/face_0.png")));
    }
    town.updateProfileImage();
    if (widgets.profilePicture) {
        widgets.profilePicture->setAnchor(0.17f, 1.3f);
    }
}

void readFrameColor(const ReplyObject& status)
{
    const std::string& color = status.text("profile_color");
    // Red is stored as true and blue as false; another text, or an empty one, leaves the color as
    // it was.
    if (color == "blue" || color == "red") {
        shown_town.profile_color = color == "red";
    }
}

void readOpenSites(const ReplyObject& status)
{
    const std::vector<ReplyObject> sites = status.objects("city_site");
    // Without open sites one default AREA_DATA goes in, so area_check isn't empty afterwards.
    // Entries are appended here; what the list held before stays.
    if (sites.empty()) {
        area_check.push_back(std::make_shared<AREA_DATA>());
    }
    readEach(sites, "open sites", [](const ReplyObject& site) {
        area_check.push_back(std::make_shared<AREA_DATA>(
            AREA_DATA{site.number("map_id"), site.number("area_id"), site.number("site_id")}));
    });
}

void readSiteSteps(const ReplyObject& status, bool with_next_step)
{
    constexpr std::size_t kShortestDate = 18;
    // Cleared before the block is looked for, so a reply without steps leaves none behind from an
    // earlier one.
    site_unlock_check.clear();
    if (!status.has("site_unlock_step")) {
        return;
    }
    const std::vector<ReplyObject> steps =
        status.object("site_unlock_step").objects("CitySiteUnlockStepData");
    readEach(steps, "steps of sites", [&](const ReplyObject& step) {
        site_unlock_check.push_back(std::make_unique<SITE_UNLOCK>(
            SITE_UNLOCK{step.number("site_unlock_id"), step.number("step_count")}));
        // A text shorter than kShortestDate counts as no date and keeps the time as it is. If
        // several steps bring a date, the last one remains.
        if (with_next_step && step.text("next_step_at").size() >= kShortestDate) {
            readDate(step.text("next_step_at"), shown_town.site_next_step_at);
        }
    });
}

void buildSiteConditions()
{
    master_site_mission.clear();
    for (const picojson::value& row : masterRows("master_site_unlock_condition")) {
        auto site = std::make_shared<MASTER_MISSION>();
        // Both ids get the same value; markSites finds a site's steps by site_unlock_id. Status
        // and step count aren't in these rows and are filled in there.
        site->mission_id = site->site_unlock_id = columnInt(row, "site_unlock_id");
        site->mission_city_lv = columnInt(row, "city_lv");
        site->step_num = columnInt(row, "step_num");
        site->consume_stamina = columnInt(row, "consume_stamina");
        site->cooperate_stamina = columnInt(row, "cooperate_stamina");
        site->map_id = columnInt(row, "map_id");
        site->area_id = columnInt(row, "area_id");
        site->site_id = columnInt(row, "site_id");
        site->base_map_id = columnInt(row, "base_map_id");
        site->base_area_id = columnInt(row, "base_area_id");
        site->base_site_id = columnInt(row, "base_site_id");
        site->citizen_start_message = columnLocalText(row, "citizen_start_message");
        site->citizen_end_message = columnLocalText(row, "citizen_end_message");
        site->scout_character_rate = columnInt(row, "scout_character_rate");
        site->scout_rare_character_rate = columnInt(row, "scout_rare_character_rate");
        site->scout_character_friend_rate = columnInt(row, "scout_character_friend_rate");
        site->scout_character_my_rate_on_friend_city =
            columnInt(row, "scout_character_my_rate_on_friend_city");
        site->scout_character_my_rate_on_other_city = columnInt(row, "scout_character_my_rate_on_other_city");
        master_site_mission.push_back(std::move(site));
    }
}

void markSites()
{
    for (const auto& site : master_site_mission) {
        const auto steps =
            std::find_if(site_unlock_check.begin(), site_unlock_check.end(),
                         [&](const auto& done) { return done->site_unlock_id == site->site_unlock_id; });
        // Being open comes first: steps reported for an open site are ignored. A site that is
        // neither open nor begun keeps the values it was made with.
        if (siteIsOpen(area_check, site->map_id, site->area_id, site->site_id)) {
            site->status = SITE_OPEN;
        } else if (steps != site_unlock_check.end()) {
            site->step_count = (*steps)->step_count;
        }
    }
}

void recommendObjects(const std::vector<int>& display_ids)
{
    for (const int id : display_ids) {
        const auto shop = std::find_if(shopdata.begin(), shopdata.end(),
                                       [id](const auto& row) { return row->object_shop_display_id == id; });
        // Searched anew on each turn, so an id that stands twice in display_ids is entered once.
        // An id missing from shopdata is passed over.
        const bool listed = std::any_of(recommend_shop_list.begin(), recommend_shop_list.end(),
                                        [id](const auto& row) { return row->object_shop_display_id == id; });
        if (shop != shopdata.end() && !listed) {
            const ShopData& row = **shop;
            recommend_shop_list.push_back(std::make_unique<RecommendShopList>(
                id, row.object_id, row.sell_start_at, row.sell_end_at, row.object_purchaselimit));
        }
    }
}

void readFactorySlot(std::size_t slot, const ReplyObject& factory)
{
    constexpr std::array kTables{"product1_id",     "product2_id",   "product1_volume",
                                 "product2_volume", "product1_time", "product2_time"};
    MyNetData& net = *mynetdata;
    net.factory_info_a[slot] = factory.number("factory_id");
    net.factory_info_b[slot] = factory.number("event_production_volume");
    net.factory_production_type[slot] = factory.number("event_production_type");
    net.factory_end_at[slot] = factory.text("product_at");
    // The order of kTables is the order of event_tables: product1_volume of slot 1 lands in
    // event_tables[2][1]. Moving a name in the list would put its numbers under another meaning.
    for (std::size_t i = 0; i < kTables.size(); ++i) {
        net.event_tables[i][slot] = factory.number(kTables[i]);
    }
}

void readDate(const std::string& date, int& seconds)
{
    if (!date.empty()) {
        seconds = ServerTime::change_timestr(date);
    }
}
