#pragma once

#include "records/owned.h"

#include <string>
#include <vector>

// What the player holds, and the tables that say what his actions cost and give.

struct Item_Object
{
    int item_id = 0;
    int item_type_id = 0;
    std::string item_name;
    std::string item_name_en;
    std::string item_detail;
    std::string item_detail_en;
    int volume = 0; // held
};

struct PRESENT_LIST
{
    int present_id = 0;
    std::string
        present_type;    // "object", "item", "coin", "crystal", "cristal", "citymedal", "cityhall_point", …
    int present_key = 0; // object or item id
    int present_volume = 0;
    std::string present_title;
    std::string present_title_en;
    std::string present_message;
    std::string present_message_en;
    std::string present_start_date; // year/month/day
    int flg_present_receive = 0;
    int reason_id = 0;
    int reason_param = 0;
};

// How many of an object the player has built.
struct MISSION_LV
{
    int user_id = 0;
    int object_id = 0;
    int build_count = 0;
};

struct ACTION_DATA
{
    int action_id = 0;
    int action_type = 0;
    std::string action_name;
    int consume_stamina = 0;
    int unlock_level = 0;
    int cityhall_point = 0;
};

struct M_REWARD
{
    int reward_id = 0;
    std::string type;
    int key = 0;
    int volume = 0;
};

struct MASTER_NG_WORD
{
    int id = 0;
    std::string word;
};

struct StMasterFriend
{
    int city_lv = 0;
    int max_friend_num = 0;
};

extern OwnedList<Item_Object> item_objects;
extern OwnedList<PRESENT_LIST> present_list;
extern std::vector<PRESENT_LIST> asked_presents; // to be received, in the order of their requests
extern OwnedList<MISSION_LV> build_counts;
extern std::vector<int> unlock_build_id;
extern std::vector<int> unlock_product_id;

extern OwnedList<ACTION_DATA> action_data;
extern OwnedList<M_REWARD> master_reward;
extern OwnedList<StMasterFriend> master_friend;
int friendLimit(int city_lv); // how many friends a player of that level may have
extern OwnedList<MASTER_NG_WORD> master_ng_word;
