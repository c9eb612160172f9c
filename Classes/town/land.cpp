/*
 * Decides which sites of land can be begun, marks their key objects with a sign and takes a tap on
 * one through checks to a request. setAreaBuild sends the request and leaves the site's list
 * index, object id and site id in area_step, area_value and area_point of mynetdata, which have to
 * stay as they are until the result is told. runSiteEffect raises the dust and then calls
 * checkAreaBuild, which reads them back and either tells of the step or opens the site. area_check
 * lists the open land and master_site_mission holds the progress of each site; checkAreaBuildIn
 * brings looks and signs in line with both.
 */
#include "town/land.h"

#include "engine/actions.h"
#include "engine/settings.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/before.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/mission_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/shows.h"
#include "town/effect_pool.h"
#include "town/objects.h"
#include "widgets/pictures.h"

#include <algorithm>

namespace {

constexpr int kHelpZ = 100;
constexpr int kEffectFrames = 29;
// setAreaBuild turns this id away before it would explain any condition, so a tap on it brings up
// no dialog.
constexpr int kNeverWorkedOn = 10009;     // object ids
constexpr int kUnderConstruction = 10008; // look of those that end in 9
constexpr int kCraneZ = 1;
constexpr engine::Vec2 kCranePlace{190, 112};
constexpr engine::Vec2 kHelpPlace{80, 120}, kHelpOnFoundation{40, 110};

// The first site of each map needs only that its surroundings are open.
bool isFirstOfMap(const MASTER_MISSION& site)
{
    // For these two baseIsOpen is content with any open row of the base area and asks neither for
    // three sites nor for a step count.
    return site.site_unlock_id == 1 || site.site_unlock_id == 14;
}

// Compares the site's own ids, not those of its base. A site that opens land on another map gives
// false here even when it is open, so the callers also compare its status with SITE_OPEN.
bool isOpenHere(const MASTER_MISSION& site)
{
    return site.map_id == shown_town.map_id &&
           siteIsOpen(area_check, site.map_id, site.area_id, site.site_id);
}

// Finds the signs by the names that addHelpIcon gives them. Either may be missing, as a foundation
// gets no crane.
void removeHelpIcon(const Build_Object& object)
{
    for (const char* name : {"help", "crane"}) {
        if (engine::Node* sign = object.sprite->child(name)) {
            sign->removeFromParent();
        }
    }
}

// With the picture of another object; in the grid view that shows when the view ends.
void showLook(gameScene& town, const Build_Object& object, int look)
{
    const int id = object.object_id;
    // An object that is to look like itself has its entry removed instead of being mapped onto
    // itself.
    if (look == id) {
        searchImageObjectIdToSpriteindex_remove(id, look);
    } else {
        searchImageObjectIdToSpriteindex(id, look);
    }
    town.setAllFieldGrid(true, mydata->grid_visible, placeOf(&object));
}

// Key objects come in tens: the building ends in 0, its construction site in 7.
int finishedLook(int object_id)
{
    // 10123 gives 10120, while 10129 ends in 9 and stays 10129.
    return object_id % 10 == 9 ? object_id : object_id - object_id % 10;
}

// 10123 gives 10120 + 7 = 10127; 10129 gives kUnderConstruction, which is 10008.
int constructionLook(int object_id)
{
    return object_id % 10 == 9 ? kUnderConstruction : finishedLook(object_id) + 7;
}

// Null for an object without a site, which has a negative id, and for a site based on another map.
// The base map counts because the key object stands on the base land, even when the site opens
// land elsewhere.
MASTER_MISSION* siteHere(const Build_Object& object)
{
    MASTER_MISSION* site = object.site_mission_id >= 0 ? siteOf(object.site_mission_id) : nullptr;
    return site && site->base_map_id == shown_town.map_id ? site : nullptr;
}

void addHelpIcon(gameScene& town, Build_Object& object, const MASTER_MISSION& site)
{
    // Old signs go first, so checkAreaBuildIn can run again and again without stacking them.
    removeHelpIcon(object);
    // With a step_num of 3, counts up to 2 ask for help and 3 shows the picture for completion.
    const std::string picture = site.step_count < site.step_num ? "res/mission/iconbuildhelp.png"
                                                                : "res/mission/iconareabuild_comp.png";
    auto help = engine::make<engine::Button>();
    help->setPictures(picture, picture);
    help->setPosition(object.object_id == kFoundation ? kHelpOnFoundation : kHelpPlace);
    help->setVisible(!mydata->grid_visible);
    // The button keeps the tag and not the object, which may have left the town by the time of the
    // tap; setAreaBuild looks it up again. The town is held by reference and has to outlive the
    // button.
    help->onClick([&town, tag = object.node_tag](engine::Widget&) { town.setAreaBuild(tag); });
    help->run(iconPulse());
    object.sprite->add(help, kHelpZ, "help");
    if (object.object_id != kFoundation) {
        auto crane = engine::make<engine::Sprite>("res/mission/site_crane.png");
        crane->setPosition(kCranePlace);
        object.sprite->add(crane, kCraneZ, "crane");
    }
}

// Of two sites of one base the second waits for the first.
bool neighbourIsWorkedOn(const MASTER_MISSION& site)
{
    if (site.site_unlock_id == 1 || site.base_site_id == 3) {
        return false;
    }
    // Another site blocks this one while it has been begun, with a step_count of 0 or more, and is
    // not open yet. Sites with base_site_id 3 neither wait nor block: they are let through above
    // and left out by the upper limit of 2 here.
    return std::any_of(master_site_mission.begin(), master_site_mission.end(), [&](const auto& other) {
        return other->base_map_id == shown_town.map_id && other->base_map_id == site.base_map_id &&
               other->base_area_id == site.base_area_id && other->step_count >= 0 &&
               other->status < SITE_OPEN && other->site_unlock_id != site.site_unlock_id &&
               other->base_site_id >= 0 && other->base_site_id <= 2;
    });
}

void showSiteDialog(gameScene& town, DialogKind kind, const std::string& title, const std::string& message,
                    int object_id, int site_unlock_id)
{
    auto dialog = gameDialog::create(kind, title, message);
    dialog->buildObjectID(object_id);
    dialog->m_siteUnlockId = site_unlock_id;
    dialog->showOn(&town, Z_QUESTION);
}

void explainCondition(gameScene& town, const Build_Object& object, const MASTER_MISSION& site)
{
    // Without a row for that city level the population is told as 0.
    const picojson::value* level = findMasterRow("master_city_lv", "city_lv", site.mission_city_lv);
    const std::string population = formatNumber(level ? columnInt(*level, "population") : 0);
    const int key = keyObjectOf(site.site_unlock_id);
    const std::string name = searchImageBuildName(key); // whichever of its objects was tapped
    std::string text;
    // Key 10000 or 11000 gets the first text, 10100 the second, which also asks for the wasteland
    // to be cleared, and 10203 the third, which takes no name. Each stops right after the
    // population, because the text added below finishes the sentence.
    if (key == 10000 || key == 11000) {
        text =
            formatText(localText("ls06023", "%sを建設する事で建築可能なエリアが広がります。\n街の人口『%s"),
                       name, population);
    } else if (key % 100 == 0) {
        text = formatText(localText("ls06036", "%sを建設する事で建築可能なエリアが広がります。\n"
                                               "現在のエリア内全ての荒地を開拓し、\n街の人口『%s"),
                          name, population);
    } else {
        text =
            formatText(localText("ls06025", "敷地を開拓する事で建設可能なエリアが広がります。\n街の人口『%s"),
                       population);
    }
    showSiteDialog(town, DIALOG_SITE_CONDITION, name,
                   text + localText("ls06024", "人』以上で建設可能になります。"), object.object_id,
                   object.site_mission_id);
}

// Marks the site as open in the local records before anything is shown, since checkAreaBuildIn
// goes by the status set here. The site comes from area_step and the id from area_point;
// setAreaBuild sets both for the same site.
void openSite(gameScene& town, MASTER_MISSION& site)
{
    site.step_count = site.step_num;
    site.status = SITE_OPEN;
    area_check.push_back(std::make_shared<AREA_DATA>(AREA_DATA{site.map_id, site.area_id, site.site_id}));
    // Area 0 and site 0 of a map above 0 are the first land there, so the count of lands goes up
    // and the map is noted in the settings.
    if (site.map_id > 0 && site.area_id == 0 && site.site_id == 0) {
        town.land_count_change(1);
        engine::settings().setInt("new_land", site.map_id);
        engine::settings().flush();
    }
    const int worked = mynetdata->area_point;
    const picojson::value* row = findMasterRow("master_site_unlock_condition", "site_unlock_id", worked);
    // The points are a gain, so they enter the price with a minus: 50 in the table becomes -50.
    // Without a row it is 0.
    Price price{.cityhall_points = row ? -columnInt(*row, "cityhall_point") : 0};
    // Gathered before checkAreaBuildIn runs, which can take these very objects out of
    // build_objects.
    for (const auto& key : build_objects) {
        if (key->site_mission_id == worked) {
            price.changes.push_back(asItStands(*key));
        }
    }
    if (!price.changes.empty()) {
        showPoints(town, price.changes.front()->data, int(price.cityhall_points));
    }
    take(price);
    game_cont->unlock_site_complete(worked, price);
    town.checkAreaBuildIn();
    // The step count stays full from now on, so this flag alone keeps checkAreaBuild from opening
    // the site a second time.
    mydata->site_complete_pending = false;
    const int object_id = mynetdata->area_value;
    showSiteDialog(town, DIALOG_SITE_OPENED, searchImageBuildName(keyObjectOf(worked)), "", object_id,
                   worked);
}

} // namespace

bool siteIsOpen(const SharedList<AREA_DATA>& open, int map, int area, int site)
{
    return std::ranges::any_of(open, [=](const auto& row) {
        return row->map_id == map && row->area_id == area && row->site_id == site;
    });
}

// Of an area with three sites all have to be open.
bool baseIsOpen(const SharedList<AREA_DATA>& open, const MASTER_MISSION& site, bool onlyStarted)
{
    const int map = site.base_map_id, area = site.base_area_id;
    const bool any = std::ranges::any_of(
        open, [=](const auto& row) { return row->map_id == map && row->area_id == area; });
    // Without any open row of the base area the answer is no for every site; for the first of a
    // map one row is enough.
    if (!any || isFirstOfMap(site)) {
        return any;
    }
    if (site.base_site_id == 3) {
        return siteIsOpen(open, map, area, 1) && siteIsOpen(open, map, area, 2) &&
               siteIsOpen(open, map, area, 3);
    }
    // The signs use the default and appear only on sites already begun. setAreaBuild passes false,
    // or a site could never be begun by a tap.
    return !onlyStarted || site.step_count >= 0;
}

MASTER_MISSION* siteOf(int site_unlock_id)
{
    // The pointer leads into master_site_mission, which keeps ownership; it must not be used once
    // the list is read anew.
    const auto found = std::find_if(master_site_mission.begin(), master_site_mission.end(),
                                    [&](const auto& site) { return site->site_unlock_id == site_unlock_id; });
    return found == master_site_mission.end() ? nullptr : found->get();
}

int keyObjectOf(int site_unlock_id)
{
    int key = 10000;
    for (const picojson::value& row : masterRows("master_key_object")) {
        if (columnInt(row, "site_unlock_id") == site_unlock_id) {
            key = columnInt(row, "object_id");
            // The first object whose id ends in 0, 1 or 2 wins: of 10105, 10101 and 10102 it is
            // 10101. If there is none, the last row of the site stays, and without rows it is
            // 10000.
            if (key % 10 < 3) {
                break;
            }
        }
    }
    return key;
}

bool isBuildingSite(int key_object_id)
{
    return key_object_id % 100 == 0;
}

bool takesWorkers(const Build_Object& object)
{
    return object.object_id % 100 < 3;
}

void gameScene::checkAreaBuildIn()
{
    // By index, because takeObjectOut shortens the list. Stepping back lets the object that moved
    // up have its turn; at 0 the unsigned index wraps and the loop's increment brings it back to
    // 0.
    for (std::size_t i = 0; i < build_objects.size(); ++i) {
        Build_Object& object = *build_objects[i];
        const MASTER_MISSION* site = siteHere(object);
        if (!site) {
            continue;
        }
        if (site->status == SITE_OPEN) {
            removeHelpIcon(object);
            // Only site 0 of an area has a building that stays and gets its finished look. Other
            // key objects vanish when their site opens.
            if (site->site_id != 0) {
                takeObjectOut(object); // cleared ground
                --i;
                continue;
            }
            showLook(*this, object, finishedLook(object.object_id));
        } else if (site->site_id == 0) {
            showLook(*this, object, constructionLook(object.object_id));
        }
    }
    if (isVisit()) {
        return;
    }
    // The signs come in a second pass, when no more objects are taken out. On a visit the looks
    // are all that is updated.
    for (const auto& object : build_objects) {
        const MASTER_MISSION* site = object->site_mission_id >= 0 ? siteOf(object->site_mission_id) : nullptr;
        if (site && site->status < SITE_OPEN && !isOpenHere(*site) &&
            site->base_map_id == shown_town.map_id && baseIsOpen(area_check, *site) &&
            mynetdata->city_lv >= site->mission_city_lv && takesWorkers(*object)) {
            addHelpIcon(*this, *object, *site);
        }
    }
}

void gameScene::setAreaBuild(int tag)
{
    const auto found = std::find_if(build_objects.begin(), build_objects.end(),
                                    [&](const auto& object) { return object->node_tag == tag; });
    if (build_objects.empty()) {
        return;
    }
    // An unknown tag falls back on the first object, which is why the empty list is ruled out
    // before.
    Build_Object& object = found == build_objects.end() ? *build_objects.front() : **found;
    const bool visit = isVisit();
    const MASTER_MISSION* site = siteOf(object.site_mission_id);
    if (!site || site->status >= SITE_OPEN) {
        return;
    }
    if ((visit && !shown_town.unlock_called) || isOpenHere(*site) || object.object_id == kNeverWorkedOn) {
        object.moved = object.moved && visit;
        return;
    }
    // On a visit the city level is not compared, as mynetdata holds the player's own and not the
    // host's.
    if (!(visit || mynetdata->city_lv >= site->mission_city_lv) || site->base_map_id != shown_town.map_id ||
        !baseIsOpen(area_check, *site, false)) {
        explainCondition(*this, object, *site);
        object.moved = object.moved && visit;
        return;
    }
    if (neighbourIsWorkedOn(*site)) {
        gameDialog::create(DIALOG_NOTICE, localText("ls00068", "エラー"),
                           localText("ls01085", "すでに開拓中の敷地があります。"))
            ->showOn(this, Z_QUESTION);
        return;
    }
    setIndicator(0);
    game_cont->unlock_site_step_count(object.site_mission_id, visit ? shown_town.disp_user_id : "");
    // Kept as a position because checkAreaBuild and runSiteEffect look the site up by index. The
    // order of master_site_mission must not change until they have run.
    const auto place = std::find_if(master_site_mission.begin(), master_site_mission.end(),
                                    [&](const auto& other) { return other.get() == site; });
    mynetdata->area_step = int(place - master_site_mission.begin());
    mynetdata->area_value = object.object_id;
    mynetdata->area_point = object.site_mission_id;
}

MASTER_MISSION* nextSite(const gameScene& town)
{
    // The first match in list order is taken. The base site itself has to be open, which is
    // stricter than baseIsOpen, where another site of the area may do.
    const auto site = std::ranges::find_if(master_site_mission, [&](const auto& site) {
        return site->base_map_id == shown_town.map_id &&
               siteIsOpen(area_check, site->base_map_id, site->base_area_id, site->base_site_id) &&
               (!town.isVisit() || shown_town.unlock_called) && !isOpenHere(*site) &&
               mynetdata->city_lv >= site->mission_city_lv && site->status < SITE_OPEN;
    });
    return site == master_site_mission.end() ? nullptr : site->get();
}

void gameScene::checkNextAreaSite()
{
    if (MASTER_MISSION* site = nextSite(*this)) {
        const int key = keyObjectOf(site->site_unlock_id);
        showSiteDialog(*this, DIALOG_SITE_NEXT,
                       formatText(localText("ls01900", "%sを完成させよう！"), searchImageBuildName(key)),
                       site->citizen_start_message, key, site->site_unlock_id);
        site->status = SITE_ANNOUNCED;
    }
}

void gameScene::checkAreaBuild()
{
    const int index = mynetdata->area_step;
    if (index < 0 || index >= std::ssize(master_site_mission)) {
        return;
    }
    MASTER_MISSION& site = *master_site_mission[std::size_t(index)];
    // With a step_num of 3, a count of 3 opens the site if completion is pending, 0 tells that
    // work has begun, and 1 or 2 do nothing here.
    if (site.step_count >= site.step_num && mydata->site_complete_pending) {
        openSite(*this, site);
        return;
    }
    if (site.step_count <= 0) {
        const int object_id = mynetdata->area_value;
        showSiteDialog(*this, DIALOG_SITE_STEP, searchImageBuildName(keyObjectOf(mynetdata->area_point)), "",
                       object_id, mynetdata->area_point);
        checkAreaBuildIn();
    }
}

// Dust rises over the key objects, then the result is told.
void runSiteEffect(gameScene& town)
{
    const int index = mynetdata->area_step;
    // The dust starts on count 1 only, so it is not repeated on later frames.
    if (mydata->mission_counter == 1 && index >= 0 && index < std::ssize(master_site_mission)) {
        const int site = master_site_mission[std::size_t(index)]->site_unlock_id;
        bool started = false;
        for (const auto& object : build_objects) {
            const int digit = object->object_id % 10;
            // Last digits 0, 1, 2, 6 and 7 get dust. An object ending in 2 is the last to get it,
            // as the loop stops there.
            if (object->site_mission_id != site || (digit >= 3 && digit <= 5) || digit > 7) {
                continue;
            }
            town.setEffectSingle(EFFECT_REPAIRED, object->grid_x, object->grid_y, 0, 20, 1);
            started = true;
            if (digit == 2) {
                break;
            }
        }
        if (started) {
            playSound(SE_BUILD2);
        }
    }
    // Stands outside the check of the index, so the show ends at count 30 even if there was no
    // site to raise dust over.
    if (mydata->mission_counter > kEffectFrames) {
        endShow();
        town.checkAreaBuild();
    }
}

void askForOtherMap(gameScene& town)
{
    gameDialog::create(DIALOG_MAP_CHANGE, localText("ls01002", "新天地"),
                       shown_town.map_id == 0 ? localText("ls01003", "新天地へ移動しますか？")
                                              : localText("ls01004", "元の世界へ移動しますか？"))
        ->showOn(&town, Z_QUESTION);
}

void gameScene::button_land_Action(engine::Widget*)
{
    if (!takesMenuTap()) {
        return;
    }
    // One open row on a map above 0 is enough, such as the one openSite adds for the first new
    // land.
    if (std::any_of(area_check.begin(), area_check.end(),
                    [](const auto& open) { return open->map_id > 0; })) {
        askForOtherMap(*this);
    } else {
        gameDialog::create(DIALOG_NOTICE, localText("ls01002", "新天地"),
                           localText("ls01010", "新天地へ移動する条件を\n満たしていません。"))
            ->showOn(this, Z_QUESTION);
    }
    playSound(SE_DECIDE);
}
