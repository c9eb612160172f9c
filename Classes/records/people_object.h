#pragma once

#include "engine/object.h"
#include "records/owned.h"

// Who walks in the town and behind the title.

namespace engine {
class Node;
}
namespace ss {
class Player;
}

enum PeopleKind : int {
    PEOPLE_WALKER = 0, // guide, raid, event and site characters too
    PEOPLE_CITIZEN = 1,
    PEOPLE_VISITOR = 2,
};

enum PeopleState : int {
    PEOPLE_CHOOSE = 0, // looks for the next tile
    PEOPLE_PAUSE = 1,
    PEOPLE_WALK = 2,
    PEOPLE_REACT = 4,
    PEOPLE_RAID_TAPPED = 7,
    PEOPLE_RAID_DIALOG = 8,
    PEOPLE_RAID_FLY = 9, // to the city hall
    PEOPLE_EVENT_TAPPED = 10,
    PEOPLE_EVENT_REPLY = 11,
    PEOPLE_EVENT_FLY = 12, // to the event building
    PEOPLE_WORKER_TAPPED = 13,
    PEOPLE_WORKER_DIALOG = 14,
    PEOPLE_WORKER_FLY = 15, // to the site
    PEOPLE_HELPER_TAPPED = 16,
    PEOPLE_HELPER_DIALOG = 17,
    PEOPLE_HELPER_SENT = 18,
};

enum TalkType : int {
    TALK_NONE = -1,
    TALK_ADVICE = 0,
    TALK_CHAT = 1,
    TALK_ANNOUNCEMENT = 2,
    TALK_MISSION = 3,
    TALK_WORKER = 4,
    TALK_FRIEND_WORKER = 5,
};

inline constexpr int kGuide = 1; // character id

struct People_Object
{
    People_Object(int x, int y, PeopleKind kind, int charaId);
    ~People_Object();
    People_Object(const People_Object&) = delete;
    People_Object& operator=(const People_Object&) = delete;

    void setSprAnimation(int unused, int direction);
    void walkOn();         // whatever he was about
    void standWhereItIs(); // its node, by screen_x and screen_y
    static std::string to_stringEX_(int value);

    static int idCnt;

    int id;
    int tag = 100; // of its node
    int chara_id;
    int anim_counter = 0; // frames in the present behaviour
    int stay_frames = 90; // may leave at 0
    int fade_in = 0, fade_out = 0;
    int direction = 0;
    int step_progress = 0; // above 35 = the next tile is reached
    int speed = 1;         // 0: 4 pixels a frame, 1: 2, n: 1 every n - 1 frames
    int sub_step = 0;
    int move_frames = 0;
    PeopleState state = PEOPLE_CHOOSE;
    PeopleKind kind;
    int button_tag = 0;     // on the title screen
    int screen_x, screen_y; // field position without kFieldOffset
    int grid_x, grid_y;
    double velocity_x = 0, velocity_y = 0; // in flight
    double carry_x = 0, carry_y = 0;
    TalkType talk_type = TALK_NONE;
    int talk_mission_index = 0; // the mission_id
    int talk_tag = 0;
    int talk_clear = 0;
    int talk_value = 0;
    int talk_chara = 0;
    int talk_subcategory = 0;
    engine::Ref<ss::Player> player;
    engine::Ref<engine::Node> node; // carries the player and the balloons
};

extern SharedList<People_Object>& people_objects;
extern SharedList<People_Object> people_objects_login;       // behind the title
extern SharedList<People_Object> people_objects_login_temae; // in front of it
