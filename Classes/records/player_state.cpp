/*
 * Answers from and changes the player's records held in globals: mynetdata for crystals, city
 * level and storage limit, and the record lists for items, actions, people and stored objects.
 * Lookups through find give the first matching record or null, and the callers turn null into a
 * neutral answer. Crystal and item sums are formed in 64 bits and brought back by within. A
 * storage question runs from fitsStorage through checkStorageEnable to checkStorageCount, with
 * storageClass picking the counter for new and held objects alike.
 */
#include "records/player_state.h"

#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/localized_string.h"
#include "records/people_object.h"
#include "records/player_records.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"

#include <algorithm>
#include <limits>

namespace {
// Keeps amounts between 0 and the largest int, so taking 5 from a stock of 3 leaves 0 instead of a
// negative number.
int within(std::int64_t value)
{
    return static_cast<int>(std::clamp<std::int64_t>(value, 0, std::numeric_limits<int>::max()));
}

// The list keeps ownership: the pointer returned is good only while the record stays in its list.
template <class List, class Member, class Value> auto find(const List& list, Member member, Value value)
{
    const auto found = std::find_if(list.begin(), list.end(),
                                    [&](const auto& record) { return (*record).*member == value; });
    return found == list.end() ? nullptr : found->get();
}

} // namespace

int crystalAll()
{
    return within(std::int64_t{mynetdata->cristal} + mynetdata->free_cristal);
}

bool crystalSub(int count)
{
    // The clamp below also needs a count that is not negative.
    if (count <= 0) {
        return true;
    }
    // With 20 free and 50 paid crystals, a price of 30 takes 20 free and 10 paid. A negative free
    // balance counts as 0, so it cannot raise the paid share above the price.
    const int free = std::clamp(mynetdata->free_cristal, 0, count);
    const int paid = count - free;
    // Tested before either balance is touched, so a refusal leaves both as they were.
    if (paid > mynetdata->cristal) {
        return false;
    }
    mynetdata->free_cristal -= free;
    mynetdata->cristal -= paid;
    return true;
}

int check_stamina_use(int action_id)
{
    const ACTION_DATA* action = find(action_data, &ACTION_DATA::action_id, action_id);
    return action ? action->consume_stamina : 0;
}

int staminaFor(int amount, int action_id)
{
    return amount < 1 ? check_stamina_use(action_id) : amount;
}

bool UnlockCheck(int action_id)
{
    const ACTION_DATA* action = find(action_data, &ACTION_DATA::action_id, action_id);
    // An action without a row counts as unlocked.
    return !action || mynetdata->city_lv >= action->unlock_level;
}

int searchItemVolume(int item_id)
{
    const Item_Object* item = find(item_objects, &Item_Object::item_id, item_id);
    return item ? item->volume : -1;
}

void searchItemVolumeAdd(int item_id, int n)
{
    // An unknown item is ignored; no row is made for it.
    if (Item_Object* item = find(item_objects, &Item_Object::item_id, item_id)) {
        item->volume = within(std::int64_t{item->volume} + n);
    }
}

void searchItemVolumeSub(int item_id, int n)
{
    if (Item_Object* item = find(item_objects, &Item_Object::item_id, item_id)) {
        item->volume = within(std::int64_t{item->volume} - n);
    }
}

void searchItemNameStr(std::string& name, int item_id)
{
    const Item_Object* item = find(item_objects, &Item_Object::item_id, item_id);
    // An unknown id empties the text, so the caller's earlier name does not linger.
    name = !item ? "" : inEnglish() ? item->item_name_en : item->item_name;
}

void searchItemDetailStr(std::string& detail, int item_id)
{
    const Item_Object* item = find(item_objects, &Item_Object::item_id, item_id);
    detail = !item ? "" : inEnglish() ? item->item_detail_en : item->item_detail;
}

int searchPeopleId(int chara_id)
{
    return static_cast<int>(std::count_if(people_objects.begin(), people_objects.end(),
                                          [&](const auto& person) { return person->chara_id == chara_id; }));
}

int searchPeopleTag(int chara_id, int& index)
{
    for (std::size_t i = 0; i < people_objects.size(); ++i) {
        if (people_objects[i]->chara_id == chara_id) {
            index = static_cast<int>(i);
            return people_objects[i]->tag;
        }
    }
    // index keeps its old value here, so callers must look at the tag first.
    return 0;
}

int searchPeopleTagtoi(int tag)
{
    for (std::size_t i = 0; i < people_objects.size(); ++i) {
        if (people_objects[i]->tag == tag) {
            return static_cast<int>(i);
        }
    }
    return -1;
}

void setPeopleState(int tag, PeopleState state)
{
    // Runs through the whole list, because several people may share a tag.
    for (const auto& person : people_objects) {
        if (person->tag == tag) {
            person->state = state;
        }
    }
}

bool searchVisitMyPeopleId(int chara_id)
{
    return find(ownTown().people, &People_Object::chara_id, chara_id) != nullptr;
}

void setRebuilt(int object_id, int level, bool rebuilt)
{
    // Adding does not look for duplicates and removing takes out one entry, so an id added twice
    // needs two removals.
    const auto set = [rebuilt](std::vector<int>& unlocked, int id) {
        if (rebuilt) {
            unlocked.push_back(id);
        } else if (const auto found = std::ranges::find(unlocked, id); found != unlocked.end()) {
            unlocked.erase(found);
        }
    };
    // A factory is recorded by the two products of this level, anything else by its object id,
    // whatever the level.
    if (searchImageBuildCategoryType(object_id) == CATEGORY_FACTORY) {
        set(unlock_product_id, searchImageBegi(object_id, level, 0));
        set(unlock_product_id, searchImageBegi(object_id, level, 1));
    } else {
        set(unlock_build_id, object_id);
    }
}

int searchStrageObject_id(int object_id, int level, int color)
{
    for (const auto& object : strage_objects) {
        if (object->object_id == object_id && object->grade == level && object->color == color) {
            return object->instance_id;
        }
    }
    return 0;
}

int storageClass(int object_id)
{
    switch (searchImageBuildCategoryType(object_id)) {
    case CATEGORY_HOUSE:
    case CATEGORY_SHOP:
    case CATEGORY_FACTORY:
    case CATEGORY_PUBLIC:
    case CATEGORY_PLANT:
        return 0;
    case CATEGORY_DECORATION:
        return 1;
    case CATEGORY_ROAD:
        return 2;
    case CATEGORY_CUSTOM_PART:
        return 3;
    default:
        return -1;
    }
}

bool checkStorageEnable(int buildings, int decorations, int roads, int custom_parts)
{
    int counts[4] = {buildings, decorations, roads, custom_parts};
    // The counts go in as what is to be added and come back as totals: 2 more buildings on 48 held
    // make 50, which fits a max_storage of 50.
    checkStorageCount(counts);
    return counts[0] <= mynetdata->max_storage &&
           std::all_of(counts + 1, counts + 4, [](int count) { return count <= kMostStored; });
}

bool fitsStorage(int object_id, int count)
{
    int more[4] = {};
    const int place = storageClass(object_id);
    if (place >= 0) {
        more[place] = count;
    }
    // An object that takes no room fits even when the storage is full.
    return place < 0 || checkStorageEnable(more[0], more[1], more[2], more[3]);
}

// Adds to the numbers passed in without resetting them, so the caller must have set all four.
void checkStorageCount(int counts[4])
{
    for (const auto& object : strage_objects) {
        if (const int place = storageClass(object->object_id); place >= 0) {
            ++counts[place];
        }
    }
    // Objects still on their way into storage take room too; an id of 0 is skipped.
    for (const int object_id : mydata->pending_storage_objects) {
        if (const int place = object_id != 0 ? storageClass(object_id) : -1; place >= 0) {
            ++counts[place];
        }
    }
}

int serchBuildcountAdd(int object_id, int n)
{
    int count = 0;
    bool known = false;
    for (const auto& row : build_counts) {
        if (row->object_id == object_id) {
            known = true;
            row->build_count += n;
            count = row->build_count;
        }
    }
    // The first addition for an object creates its row; a mere question, with n = 0, does not.
    if (!known && n != 0) {
        build_counts.push_back(std::make_unique<MISSION_LV>(MISSION_LV{0, object_id, n}));
    }
    // The count is given only for a question; after an addition the result is 0.
    return n == 0 ? count : 0;
}

int friendLimit(int city_lv)
{
    const auto found =
        std::ranges::find_if(master_friend, [city_lv](const auto& row) { return row->city_lv == city_lv; });
    // The level must match a row exactly; a level without one allows no friends.
    return found == master_friend.end() ? 0 : (*found)->max_friend_num;
}
