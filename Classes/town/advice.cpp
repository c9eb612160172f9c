/*
 * Gives citizens balloons while the town is calm, and picks what they talk about. offerAdvice()
 * takes one advice row that is due since the last level-up, lets the guide or an adviser offer it,
 * and then lets chance hand announcements to other walkers. Each balloon carries a callback that
 * passes the citizen's tag back to the scene. The interval of the last advice is kept in the
 * settings, so shorter ones do not follow it. tellTip() stands apart and shows a dialog at once.
 */
#include "town/advice.h"

#include "engine/platform.h"
#include "engine/settings.h"
#include "records/catalogue_lookups.h"
#include "records/city_records.h"
#include "records/dialog_kinds.h"
#include "records/master_data.h"
#include "records/people_object.h"
#include "records/player_state.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "town/balloons.h"
#include "town/satisfaction.h"

#include <algorithm>

namespace {

constexpr int kFirstAdviser = 2, kAdvisers = 11;
constexpr int kCategories = 10;
constexpr int kAnnouncers = 100;                          // per 10,000 walkers and count
constexpr const char* kLastAdvice = "citizen_advice_set"; // its interval; cleared with the next level

const BalloonStyle kAnnouncementStyle{{0.86f, 0.07f},
                                      {0.58f, 0.54f, 0.56f, 0.52f, 0.54f, 0.51f, 0.52f, 0.5f}};

bool isTimeForAdvice(const gameScene& town)
{
    const MyNetData& net = *mynetdata;
    // Whole division: with 12 people help_talk_id may be at most 2, with fewer than 5 at most 0.
    return mydata->townIsAwake() && net.city_lv > 1 && town.isCalm() &&
           net.help_talk_id <= int(people_objects.size()) / 5;
}

// The advice with the longest interval that is over.
const picojson::value* dueAdvice()
{
    const picojson::value* best = nullptr;
    int longest = 0;
    for (const picojson::value& row : masterRows("master_citizen_advice_setting")) {
        const int interval = columnInt(row, "interval_second");
        // Levels are inclusive at both ends, and the interval counts from the last level-up. It is
        // widened to 64 bits so that the sum cannot overflow an int. Of equal intervals the first
        // row wins.
        if (columnInt(row, "advice_start_level") <= mynetdata->city_lv &&
            mynetdata->city_lv <= columnInt(row, "advice_end_level") &&
            std::int64_t{interval} + mynetdata->last_levelup_time <= mynetdata->server_time &&
            interval > longest) {
            longest = interval;
            best = &row;
        }
    }
    // If rows of 600 and 3600 seconds are both due, the longer is taken; once it is remembered,
    // the shorter one no longer comes up.
    return best && engine::settings().getInt(kLastAdvice) < longest ? best : nullptr;
}

// Called only when a balloon is about to be added, so advice that found no speaker stays due.
void remember(const picojson::value& advice)
{
    engine::settings().setInt(kLastAdvice, columnInt(advice, "interval_second"));
    engine::settings().flush();
}

// Null also while somebody else's balloon is over him.
People_Object* freeCitizen(int chara_id)
{
    int index = 0;
    if (searchPeopleTag(chara_id, index) == 0) {
        return nullptr;
    }
    People_Object& citizen = *people_objects[std::size_t(index)];
    return citizen.node && !citizen.node->child("help") ? &citizen : nullptr;
}

struct Wish
{
    int subcategory = 0;
    bool found = false;
};

// What the town could use most: the largest gap below the caps that coins can fill.
Wish largestWish(const Satisfaction& satisfaction)
{
    const std::size_t map = std::size_t(std::clamp(shown_town.map_id, 0, kMaps - 1));
    // Gaps of 10 and 30 choose the second category. Categories with a cap of 0 are skipped, and if
    // none has a gap, category 0 stands.
    int category = 0, gap = 0;
    for (int i = 0; i < kCategories; ++i) {
        const int limit = category_limit[map][std::size_t(i)];
        const int missing = limit - satisfaction.category[map][std::size_t(i)];
        if (limit > 0 && missing > gap) {
            category = i;
            gap = missing;
        }
    }
    Wish wish;
    gap = 0;
    for (int i = 0; i < kSatisfactionIds; ++i) {
        const int missing =
            subcategory_limit[map][std::size_t(i)] - satisfaction.subcategory[map][std::size_t(i)];
        // Within that category, only what the town's level allows and coins can buy counts. With
        // no match the wish stays at subcategory 0 and found is false.
        if (missing > gap && searchImageBuildsubCategoryToCategory(i) == category &&
            searchImageBuildCategoryToBuildLV(i) <= mynetdata->city_lv &&
            searchImageBuildCategoryToShopType(i) == CURRENCY_COIN) {
            wish = {i, true};
            gap = missing;
        }
    }
    return wish;
}

bool hasWords(int chara_id, int subcategory)
{
    const auto& rows = masterRows("master_citizen_advice_instruction");
    // The table counts subcategories from 1, the code from 0: 5 in the row matches 4 here.
    return std::any_of(rows.begin(), rows.end(), [&](const picojson::value& row) {
        return columnInt(row, "citizen_id") == chara_id &&
               columnInt(row, "satisfaction_subcategory") - 1 == subcategory;
    });
}

void offerHint(gameScene& town, const picojson::value& advice)
{
    if (People_Object* guide = freeCitizen(kGuide)) {
        remember(advice);
        guide->talk_type = TALK_ADVICE;
        guide->talk_tag = guide->tag;
        // The callback keeps the tag rather than the pointer, so it does not rely on the citizen
        // living until the tap.
        addBalloon(*guide->node, "res/mission/icon_help_hint.png", kCallBalloon,
                   [&town, tag = guide->tag] { town.setCharaTalkEvent0(tag); });
    }
}

void offerWish(gameScene& town, const picojson::value& advice, const Satisfaction& satisfaction)
{
    int chara_id = kFirstAdviser + engine::random31() % kAdvisers;
    // An adviser who is not in the town is replaced by the guide.
    if (searchPeopleId(chara_id) == 0) {
        chara_id = kGuide;
    }
    People_Object* citizen = freeCitizen(chara_id);
    const Wish wish = citizen ? largestWish(satisfaction) : Wish{};
    // Nothing is remembered here, so a later call can draw another adviser for the same advice.
    if (!citizen || !hasWords(chara_id, wish.subcategory)) {
        return;
    }
    remember(advice);
    citizen->talk_type = TALK_CHAT;
    citizen->talk_tag = citizen->tag;
    citizen->talk_chara = chara_id;
    citizen->talk_subcategory = wish.subcategory;
    addBalloon(*citizen->node,
               wish.found ? "res/mission/icon_announce_2.png" : "res/mission/icon_announce.png", kCallBalloon,
               [&town, tag = citizen->tag, chara_id, subcategory = wish.subcategory] {
                   town.setCharaTalkEvent1(tag, chara_id, subcategory);
               });
}

bool hasMessage(int chara_id)
{
    for (const picojson::value& row : masterRows("master_citizen_message")) {
        if (columnInt(row, "citize_id") == chara_id && !columnLocalText(row, "citizen_message").empty()) {
            return true;
        }
    }
    return false;
}

void offerAnnouncements(gameScene& town)
{
    for (auto entry = people_objects.rbegin(); entry != people_objects.rend(); ++entry) {
        People_Object& citizen = **entry;
        // Each walker has a chance of 100 in 10,000 per call, rolled before the table is searched.
        // The node is checked before it is dereferenced for hasBalloon().
        if (citizen.kind != PEOPLE_WALKER || citizen.chara_id == kGuide ||
            engine::random31() % 10000 >= kAnnouncers || !hasMessage(citizen.chara_id) || !citizen.node ||
            hasBalloon(*citizen.node)) {
            continue;
        }
        citizen.talk_type = TALK_ANNOUNCEMENT;
        citizen.talk_value = citizen.id;
        citizen.talk_tag = citizen.tag;
        addBalloon(*citizen.node, "res/mission/icon_announce.png", kAnnouncementStyle,
                   [&town, tag = citizen.tag, id = citizen.id] { town.setCharaTalkEvent2(tag, id); });
    }
}

} // namespace

void offerAdvice(gameScene& town, const Satisfaction& satisfaction)
{
    if (!isTimeForAdvice(town)) {
        return;
    }
    if (const picojson::value* advice = dueAdvice()) {
        if (columnInt(*advice, "advice_type") == 1) {
            offerHint(town, *advice);
        } else {
            offerWish(town, *advice, satisfaction);
        }
    }
    // Also reached when no advice is due. It comes last, so that a citizen who just got an advice
    // balloon is passed over.
    offerAnnouncements(town);
}

void tellTip(gameScene& town, int chara_id)
{
    const picojson::value* citizen = findMasterRow("master_citizen", "citizen_id", chara_id);
    std::vector<std::string> tips;
    for (const picojson::value& row : masterRows("master_citizen_message")) {
        if (columnInt(row, "citize_id") == chara_id && columnInt(row, "city_lv") <= mynetdata->city_lv) {
            tips.push_back(columnLocalText(row, "citizen_message"));
        }
    }
    // An unknown citizen gets the title "Tips". Without a fitting row the text is empty, which
    // also avoids a remainder by 0.
    auto dialog =
        gameDialog::create(DIALOG_CITIZEN_TALK, citizen ? columnLocalText(*citizen, "citizen_name") : "Tips",
                           tips.empty() ? "" : tips[std::size_t(engine::random31()) % tips.size()],
                           "chara_" + std::to_string(chara_id));
    dialog->buildObjectID(chara_id);
    dialog->showOn(&town, Z_FRONT);
}
