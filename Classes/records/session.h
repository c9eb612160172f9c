#pragma once

#include "records/list_records.h"
#include "records/owned.h"
#include "records/panel_records.h"
#include "records/purse.h"
#include "records/scene_data.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace picojson {
class value;
}
class UserOrderMissionData;
class FriendOrderMissionData;

// States of the two request queues.
enum ConnectState : int {
    CONNECT_IDLE = 0,
    CONNECT_BUSY = 1,
    CONNECT_ERROR = 2,
    CONNECT_END = 4,
};

// visit_from: the window that began a visit.
enum VisitFrom : int {
    VISIT_FROM_FRIENDS = 0,
    VISIT_FROM_RANKINGS = 1,
    VISIT_FROM_EVENTS = 2,
    VISIT_FROM_BOARD = 3,
};

// Which town a loading brings; friend_visit_flag keeps it until the next one.
enum Loading : int {
    LOADING_OWN = 0,
    LOADING_VISIT = 1,
    LOADING_HOME = 2, // the own one again
};

// raid_view_kind: how the raid pages were entered.
enum RaidViewKind : int {
    RAID_VIEW_NONE = 0,
    RAID_VIEW_OWN = 1,
    RAID_VIEW_CALL = 2, // friends are called
    RAID_VIEW_FRIEND = 3,
};

// event_tap_state: what the answer to "event_count" opens.
enum EventTap : int {
    EVENT_TAP_NONE = 0,
    EVENT_TAP_FACTORY = 1,
    EVENT_TAP_BUILDING = 2,
    EVENT_TAP_CHARACTER = 3,
    EVENT_TAP_FRIEND_CHARACTER = 4,
    EVENT_TAP_WINDOW = 5,
};

// event_chara_state: the way of a character that was scouted.
enum EventCharaState : int {
    EVENT_CHARA_NONE = 0,
    EVENT_CHARA_WALKING = 1,
    EVENT_CHARA_FLYING = 2,
    EVENT_CHARA_ARRIVING = 3,
    EVENT_CHARA_UPGRADE = 4,   // the notice of the factory's rise may come
    EVENT_CHARA_MILESTONE = 5, // after that of a milestone
};

// popup_check: what the player is told of at the start, one after the other.
enum StartStep : int {
    START_WAITING = -1, // the tutorial comes first
    START_BONUS = 0,
    START_BONUS_OPEN = 1,
    START_NEWS = 2,
    START_NEWS_OPEN = 3,
    START_REQUESTS = 4,
    START_BANNER = 6,   // of an event
    START_MODE_MAX = 9, // all is told
};

// What a finger has collected since it came down. It leaves as one request when the finger lifts.
struct Stroke
{
    std::vector<picojson::value> records;
    Price price; // of all of them
};

inline constexpr int TUTORIAL_MAX = 20; // tutorial_num of a finished tutorial

inline constexpr const char* kOpenEnd = "2037-12-31 23:59:59"; // date of what never ends

// The session and the player, as the last replies left them. Made with each login scene.
class MyNetData
{
public:
    MyNetData();
    ~MyNetData();
    MyNetData(const MyNetData&) = delete;
    MyNetData& operator=(const MyNetData&) = delete;

    // Frees the panel boards and both order records.
    void clear();
    // The board in play, else the first; null when there is none.
    UserPanelData* getChallengingPanelData() const;
    void takeNewBoards();
    void countPanels(); // the board in play and its open panels, as user_panel_data tells
    // Takes over sound, language, addresses and the help seen from the settings.
    void readSettings();

    const int session = ++s_last_session; // tells the replies of this session from late ones

    // Session and versions
    std::string server_url;
    std::string server_url_res;
    int request_id = 0;                // from the last reply, goes into the next address
    int empty_replies = 0;             // since then
    std::string aes_key;               // Base64; empty = requests go out plain
    std::string aes_iv;                // Base64
    int res_version = 0;               // resource pack that the server asks for
    int mst_version = 0;               // newest seen in any reply
    int mst_version_login = 0;         // once mst_version differs from it, the game returns to the title
    int master_wait_count = 0;         // passes of loading step 7
    bool sale_on = false;              // crystals can be bought
    int charge_log_id = 0;             // of the store purchase under way
    std::string new_pass;              // transfer password waiting for the server to accept it
    bool login_bonus_received = false; // an account was just taken over: its first level rise is none
    std::string bgm_name;              // file of the music now playing; unused

    // Queues
    ConnectState game_state = CONNECT_IDLE; // of the game queue
    ConnectState menu_state = CONNECT_IDLE;
    bool head_sent = false; // the game queue's head may have arrived: nothing else leaves before its repeat

    // Clock and polling
    int server_time = 0;             // Unix seconds
    int server_time_clock = 0;       // device second in which server_time last moved
    int last_reply_time = 0;         // device second; the town falls idle 3,600 s after it
    bool periodic_check_due = false; // time to ask for notifications
    int event_check_time = 0;        // device second of the previous frame
    int news = 0;                    // newest version; news_version is the one read
    int news_version = 0;            // read by the player
    int issue = 0;                   // newest version; issue_version is the one read
    int issue_version = 0;           // read by the player
    double repo_id = 0;              // newest report seen, friend window
    double ev_repo_id = 0;           // newest report seen, event window
    double bbs_id = 0;               // newest board post seen
    int friend_accept = -1;          // last acceptance counted for the missions

    // Account and options
    int user_color_id = 0; // the player's row of master_user_color, not the frame
    int judge_flg = 0;     // 1 = no web invitation
    bool sound_use = true;
    int lang_type = 0; // 0 Japanese, 1 English
    bool flg_push = true;
    bool flg_bbs_write_friend_only = false; // own board takes posts from friends only
    bool flg_free_search = false;           // true = hidden from free search
    int default_map_id = 0;                 // 0 old world, 1 new land
    struct
    {
        bool push = true, friend_only = false, free_search = false;
        int default_map = 0;
    } agreed_options; // these four as the server has them

    // Money and stamina
    std::int64_t coin = 0;
    int coin_pending = 0;      // collected, still on the way to coin
    int coin_pending_step = 0; // frames that they have waited
    int cristal = 100;         // paid ones
    int free_cristal = 0;      // spent before the paid ones
    int cristal_shown = 0;     // total on the label
    int cristal_changed = 0;   // 1 = the next rise shines
    int citymedal = 0;         // recycle points
    int cityhall_point = 0;    // contribution points
    int stamina = 80;
    int stamina_shown = 0; // number on the label
    int max_stamina = 80;
    int recovery_stamina_second = 0; // per point; below 1 nothing recovers
    int stamina_recovered_at = 0;    // server time from which the next point counts
    int stamina_action = 0;          // ActionId of which some are done; scene/notice.h sets it
    int stamina_recovery_help = 0;   // shown after cleaning a friend's building

    // City
    int city_lv = 0;                 // always the player's own
    int last_levelup_time = 0;       // server time
    bool satisfaction_dirty = false; // a report is on its way to the server
    int satisfaction_total = 0;      // last computed; -1 makes the next one go out
    std::array<int, 13> category_satisfaction{};
    int bonus_drop = 0;    // percent
    int bonus_collect = 0; // percent
    int bonus_recover = 0; // percent
    int bonus_energy = 0;  // percent
    int max_storage = 0;   // buildings
    int storage_value = 0; // extension level

    // Sites (area expansion)
    int area_step = 0;  // index in master_site_mission of the chosen site
    int area_value = 0; // its key object
    int area_point = 0; // its site_unlock_id

    // Tutorial, notices, locks
    int tutorial_num = 0;            // LessonId; done from TUTORIAL_MAX on
    int tutorial_sub = 0;            // frame_step until which the people of a lesson's house are counted
    std::vector<int> lessons_untold; // ended, while the server has yet to answer what was done in them
    bool lesson_refused = false;     // that answer was a refusal: the lesson begins again
    StartStep popup_check = START_WAITING;
    int dialog_count = 0;             // open dialogs and popups
    int touch_count = 0;              // frames until a drag may move objects
    int shortcut_index = -1;          // page for the next window to open on; -1 none
    std::string chara_motion;         // of the guide on loading screens
    int help_talk_id = 999;           // citizens with a "help" balloon; 999 = not counted yet
    int celebration_pending = 0;      // above 0 nothing new breaks out
    bool mode_entry_done = false;     // balloons match the scene mode
    SceneMode last_mode = SCENE_NONE; // that the balloons match
    int gasha_id = 0;                 // gacha on show
    bool sub_pattern_once = false;    // the next building picture shows its third pattern

    // Events
    int event_id = 0;            // the one that runs; 0 none
    int now_event_id = -1;       // last one announced
    int last_ended_event_id = 0; // highest id among those that are over
    int event_object = -1;       // object id of the step-up building; -1 none
    int factory_object_id = -1;  // object id of the four factory parts
    int factory_level = 0;
    std::array<int, 4> factory_info_a{};              // factory id by slot
    std::array<int, 4> factory_info_b{};              // volume of one collection by slot
    std::array<int, 4> factory_production_type{};     // by slot: 1 first product, else second
    std::array<std::string, 4> factory_end_at{};      // by slot, date and time; empty = open end
    std::array<std::array<int, 4>, 6> event_tables{}; // product ids, volumes, times, two each; [row][slot]
    int scout_count = 0;
    int event_step_untold = -1; // of the step-up building, reached while the player was away; -1 none
    int event_point = 0;
    int scout_point = 0;
    int event_point_collect = 0; // points per product
    int scout_target_friend = 0; // last scout: 0 at home, 1 at a friend's
    int event_update_value = 0;  // steps that the factory rose by
    EventCharaState event_chara_state = EVENT_CHARA_NONE;
    EventTap event_tap_state = EVENT_TAP_NONE;
    int event_tap_value = 0; // object id for 1 and 2
    std::string event_chara_str1;
    std::string event_chara_str2;
    int event_help_kakunin = 0; // event whose help was read
    std::string message;        // ranking reward

    // Raids
    int active_raid_id = 0;         // master id of the own raid; 0 none
    std::string user_raid_id = "0"; // server's id of that run
    std::string raid_end;           // as received
    RaidViewKind raid_view_kind = RAID_VIEW_NONE;
    int raid_next_time = 0;                 // server time before which none breaks out
    int raid_start_level = 0;               // as received; unused
    int hit_raid_rarity = 0;                // flg_rare of the next outbreak
    int raid_failed_id = 0;                 // still to be reported
    int raid_id = 0;                        // cleared, still to be reported
    int raid_reward_flg = 0;                // 1 = report its reward
    int raid_cleared = 0;                   // as received; unused
    int raid_current_point = 0;             // of the raid on show
    int current_point_rare = 0;             // of the raid on show
    int raid_help_count = 0;                // help given to it
    int raid_help_point = 0;                // as received; unused
    int raid_board_0 = 0;                   // panel board in play
    int raid_board_1 = 0;                   // the one after it
    int raid_panel_index = 0;               // panels open on the board
    std::array<int, 16> raid_panel_flags{}; // 1 = open, at panel number - 1
    int raid_panel_cost = 0;                // crystals, while the player confirms
    OwnedList<UserPanelData> user_panel_data;
    std::vector<PanelOpenResultData> panel_open_results;

    // Missions and orders
    int mission_count = 0;        // requests cleared
    int mission_list_index = 0;   // requests there are
    bool mission_request = false; // one was cleared by tapping its citizen
    std::unique_ptr<UserOrderMissionData> user_order_mission;
    std::unique_ptr<FriendOrderMissionData> friend_order_mission;

    // Friends and visits
    Loading friend_visit_flag = LOADING_OWN;
    bool friend_get = false; // the town data has arrived
    VisitFrom visit_from = VISIT_FROM_FRIENDS;
    StFriendData visit_friend;     // the visited one
    bool visit_reply_flag = false; // the next town reply leaves map_id alone
    bool visit_list_flag = false;  // a site was open for work when the visit began; unused
    int poke_count = 10;           // "Good!" taps left on the day when they were counted
    int poke_counted_at = 0;       // server time

    // Collecting
    bool itemselectmove_select = false; // a finger is collecting or cleaning
    Stroke collect_list;                // coins
    Stroke production_collect_list;     // products

    // Design and combining
    bool design_switch_on = true; // taps add to the selection
    int combine_value = 0;        // recipe, index in master_combine_data
    int docking_value = 0;        // materials, index in combine_data
    bool combine_flag = false;    // free-spot search for a combined object
    int combine_timer = 0;        // frames until it appears
    int combine_a = 0;            // grid x
    int combine_b = 0;            // grid y
    int combine_c = 0;            // width in cells
    int combine_d = 0;            // object id
    int new_user_object_id = 0;   // server's id of it, 0 once used

private:
    static inline int s_last_session = 0;
};

extern MyNetData* mynetdata; // null before the login scene and on the way back to it

bool visitsFriend(); // the mayor of the visited town is one
