#pragma once

#include "engine/http.h"
#include "engine/node.h"
#include "records/purse.h"
#include "records/reply_kinds.h"
#include "records/session.h"
#include "records/shop_records.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace picojson {
class value;
}
class ReplyObject;

// A master table as the server lists it.
struct MASTER_TABLE
{
    std::string table_name;
    int version = 0;
    std::int8_t split_count = 0; // parts that it is served in
};

// Where a copy of a building goes.
struct BuildLocation
{
    int x = 0, y = 0;
    int direction = 0;
};

// What the game asks of its server. A request of the town waits in the game queue until game_update sends
// it; one of a window joins the menu queue and leaves as soon as the line is free. The queues outlive every
// connection. A window makes its own, sets owner and reply_kind, and keeps it until it is closed itself.
class connection : public engine::Object
{
public:
    explicit connection(int mode = 0, engine::Node* owner = nullptr) : mode(mode), owner(owner) {}

    int mode;              // 1 the town's, else 0
    int failure_count = 0; // failed transfers in a row
    ReplyKind reply_kind = REPLY_FRIEND_WINDOW;
    CancelSource cancel_source = CANCEL_FRIEND_WINDOW;
    bool present_list_check = false; // the list of presents is only counted for the badge
    int recovery_type = 0;           // of the drink in use: its place in drinks(), -1 unknown
    engine::Weak<engine::Node> owner;
    engine::Weak<engine::Node> indicator;
    bool indicator_visible = false; // the town's own indicator; windows go by their requests

    // No further tap now: the indicator is up, or a request of this window is not answered yet.
    bool is_visible_indicator() const;

    // --- the queues ---
    void update();      // sender of the login scene, every frame
    void game_update(); // sender of the town, every frame
    void sub_game_update() {}
    void menu_update(); // sender of the menu queue; the builders call it
    static int get_picoobjSize();
    static int get_picomenuobjSize();
    static void json_clear();         // empties the game queue
    static void clearQueues();        // both, and both idle: new login scene, way back to the title
    static void freeQueues();         // after an error notice: what ended or failed is idle again
    static void dropRefusedRequest(); // the head that a notice has kept goes for good

    // --- master tables ---
    void get_master();
    void get_master_table(); // goes on with the next table or part
    void combMaster();
    int master_download_index = 0; // in master_tables
    int master_download_part = 0;  // parts of it that are stored
    std::vector<MASTER_TABLE> master_tables;

    // --- blocks that several replies carry; the whole reply is passed ---
    static void parseUserPanelData(const ReplyObject& reply);
    static void parseUserPanelOpenResult(const ReplyObject& reply);
    static void parseUserOrderMissionData(const ReplyObject& reply);
    static void parseFriendOrderMissionData(const ReplyObject& reply);

    // ================= game queue =================

    // --- account ---
    void get_request_data(); // ahead of every login, registration and takeover
    void _register(const std::string& name, const std::string& birthday, const std::string& text,
                   int avatar_id, const std::string& password);
    void login();
    void login_migration(const std::string& private_user_id, const std::string& password);
    void change_pass(const std::string& old_password, const std::string& new_password);
    void user_resume();
    void user_get();
    void stamina_recovery(const Price& price);
    void item_use_stamina(const std::string& recovery_type); // Drink::recovery
    void tutorial_prize(int progress);
    void notification_get_check();
    void notification_del(const std::vector<long>& notification_ids);

    // --- buildings, city hall, storage ---
    void strage_in(int user_object_id, const Price& price);
    void strage_out(int user_object_id, int map_id, int grade, int design_id, int direction, int x, int y,
                    bool energy, const Price& price);
    void storage_lvup(int storage_lv, const Price& price);
    void strage_allin(const std::vector<int>& user_object_ids, const Price& price);
    void user_build_upgrade(int user_object_id, int grade, const Price& price);
    void user_build_rebuild(int user_object_id, int grade, const Price& price);
    void user_build_repair(int user_object_id, const Price& price);
    void user_build_setclean(int user_object_id, const std::string& clean_at);
    void user_build_color(int user_object_id, int color, const Price& price);
    void user_build_sell(const std::vector<int>& user_object_ids, const Price& price);
    void user_build_rpoint(const std::vector<int>& user_object_ids, const Price& price);
    void cityhall_upgrade(int user_cityhall_id, int cityhall_lv, const Price& price);
    void cityhall_change(int user_cityhall_id, int map_id, const Price& price);
    void cityhall_direction(int user_cityhall_id, int direction, const Price& price);
    void central_storage_out(int map_id, int user_central_object_id, int x, int y, int direction,
                             const Price& price);
    void central_storage_in(int user_central_object_id, const Price& price);
    void bg_change(int log_id, int map_id, int background_id);
    void acceleration(int user_object_id, int action_type, int cristals, const Price& price);
    void satisfaction_update(int satisfaction, const std::string& main, const std::string& sub, int overflow);

    // --- placing ---
    // A guard below 0 queues nothing. In front: the sender folds several requests into one.
    void user_build_object(int map_id, int guard, int unused, int design_id, int direction,
                           const std::vector<BuildLocation>& locations, bool energy, int shop_type,
                           int shop_display_id, const Price& price, bool in_front = false);
    void user_build_design2(int map_id, const std::vector<const Build_Object*>& objects, bool no_award);
    // With a shop's display id when one of the materials is bought for it.
    void user_build_combine(int recipe, int x, int y, const std::vector<int>& materials,
                            std::optional<int> shop_display_id, const Price& price);

    // --- harvest ---
    // These two only add to the stroke of the finger; `send_collected` ends it.
    void collect(int user_object_id, int coin, const std::string& drop_type, int reward_item_id,
                 int reward_item_volume, const std::string& clean_at, const std::string& repair_at,
                 const std::string& collection_at, int repair);
    void production_collect(int user_object_id, int coin, const std::string& drop_type, int drop_item_id,
                            int drop_item_volume, const std::string& clean_at, const std::string& repair_at,
                            const std::string& production_at, int production_type, int production_id,
                            int production_quantity, int friend_coop_production_quantity);
    void send_collected();
    void all_collectArray(std::vector<picojson::value>* records, int user_object_id, int coin,
                          const std::string& drop_type, int reward_item_id, int reward_item_volume,
                          const std::string& clean_at, const std::string& repair_at,
                          const std::string& collection_at, int repair);
    void all_productcollectArray(std::vector<picojson::value>* records, int user_object_id, int coin,
                                 const std::string& drop_type, int reward_item_id, int reward_item_volume,
                                 const std::string& clean_at, const std::string& repair_at,
                                 const std::string& harvest_at, int production_type, int production_id,
                                 int production_quantity, int friend_coop_production_quantity);
    void all_collect(const std::vector<picojson::value>* records, const Price& price);
    void clean(int user_object_id, const Price& price);
    void clean_help(int map_id, int log_id, int clean_help_index, int next_clean_user_object_id,
                    const std::string& next_clean_at, const std::string& disp_user_id,
                    const std::string& drop_type, int reward_item_id, int reward_item_volume,
                    const Price& price);
    void drop_item(const std::string& item_type, int item_id, int item_volume, const Price& price);
    void production_exchange(int log_id, int user_object_id, int production_type, const Price& price);

    // --- events and sites ---
    void event_init();
    void event_count();
    void event_character(int event_id, const std::string& disp_user_id, const Price& price);
    void event_result(const std::string& disp_user_id);
    void event_factory_info(int event_id);
    void event_factory_upgrade(const std::string& event_id, const Price& price);
    void event_factory_reset(const std::string& event_id, const std::string& factory_id,
                             const std::string& product_type, const Price& price);
    void event_factory_savetime(int event_id, int savetime, const Price& price);
    void event_collect(int event_id, int factory_id, int event_point, int product_volume, int item_id,
                       int item_volume, const Price& price);
    void unlock_site_step(int site_unlock_id);
    void unlock_site_step_crystal(int site_unlock_id, const Price& price);
    void unlock_site_step_friend(int site_unlock_id, const std::string& disp_user_id);
    void unlock_site_step_count(int site_unlock_id, const std::string& disp_user_id);
    void unlock_site_step_call(int site_unlock_id);
    void unlock_site_complete(int site_unlock_id, const Price& price);

    // --- raids, missions, orders, awards ---
    void raid_call();
    void raid_help(const std::string& disp_user_id, const std::string& point, const std::string& rarity);
    void raid(const std::string& point, const std::string& rarity);
    void raid_start(int raid_id, int map_id);
    void raid_count(const std::string& disp_user_id);
    void raid_end();
    void raid_panel_open(const std::string& board_id, const std::string& panel_index,
                         const std::string& user_raid_id);
    void mission_progress(int mission_id, int progress_value, int clear);
    void order_mission_get();
    void order_mission_clear(const std::string& order_mission_id);
    void order_mission_force_clear(const std::string& order_mission_id, const Price& price);
    void order_mission_call(const std::string& order_mission_id);
    void friend_order_mission_coop(const std::string& disp_user_id, const std::string& order_mission_id,
                                   const std::string& production_id);
    void award_add(int award_id, int times);  // AwardId; counts on
    void award_best(int award_id, int value); // tells the server of a new best only

    // --- friends, presents, shop, profile, options ---
    void friend_good(int log_id, const std::string& disp_user_id);
    void friend_get(const std::string& disp_user_id);
    void game_friend_offer(const std::string& disp_user_id);
    void game_friend_cancel(const std::string& disp_user_id);
    void game_friend_refuse(const std::string& disp_user_id);
    void game_friend_del(const std::string& disp_user_id);
    void game_friend_reply(const std::string& disp_user_id);
    void present_box();
    void present_unseal(int log_id, int present_num_id);
    void admin_present_list();
    void admin_present_list_check(); // only counts them, for the badge
    void admin_present_unseal(int present_num_id);
    void exchange_item(int item_shop_display_id, int item_volume, const Price& price);
    void exchange_object(int object_shop_display_id, int object_volume, const Price& price);
    void exchange_cristal(int exchange_num);
    void cristal_prebuy(int cristal_id);
    void cristal_buy(const std::string& signed_data, const std::string& signature, int charge_log_id);
    void profile_name(const std::string& name);
    void profile_comment(const std::string& comment);
    void profile_image(const std::string& image, int avatar_id);
    void profile_color(const std::string& color);
    void user_option(bool bgm, bool se, const std::string& lang, int bbs_friend, int free_search, int push,
                     int default_map);

    // ================= menu queue =================

    // --- friends ---
    void friend_offer(const std::string& id);
    void friend_reply(const std::string& id);
    void friend_list();
    void friend_visit(const std::string& id); // the town gives way to the loading screen at once
    void friend_del(const std::string& id);
    void friend_refuse(const std::string& id);
    void friend_cancel(const std::string& id);
    void friend_detail(const std::string& id);
    void friend_search_id(const std::string& id);
    void friend_search_condition(int level, const std::string& lang, const std::string& level_text);
    void friend_search_name(const std::string& name);
    void get_nglist();
    void nglist_set(const std::string& id);
    void nglist_del(const std::string& id);

    // --- message board ---
    void bbs_getlist();
    void bbs_getlistother(const std::string& id);
    void bbs_get(long bbs_id);
    void bbs_write(const std::string& message);
    void bbs_del(long bbs_id);
    void bbs_rply(const std::string& id, const std::string& message);

    // --- reports, gifts, trades ---
    void notification_get();
    void notification_delete(const std::vector<long>& notification_ids);
    void mng_notification(const std::string& id, const std::string& type, int external_id);
    void gift_unseal(int user_gift_num);
    void gift_stop(int user_gift_num);
    void gift_list();
    void trade_list();
    void item_gift(const std::string& id, int gift_type, const std::string& comment, int item_id, int volume);
    void item_exchange(const std::string& id, int gift_type, const std::string& message, int item_id,
                       int volume);
    void item_exchange_reply(int trade_id, const std::string& status, int item_id, int volume,
                             const std::string& message);

    // --- rankings, events, awards, gacha ---
    void ranking_list(int page);
    void good_ranking(int page);
    void friend_ranking(int page);
    void event_ranking(int event_id, int page);
    void event_friend_list(int event_id);
    void event_get_ranking_reward(int event_id);
    void award_get();
    void exec_gasha(int gasha_id, int count, int use_type);

private:
    void sendGameHead();
    void sendAnswered(engine::HttpRequest request,
                      std::function<void(connection&, const engine::HttpResponse&)> answered);
    void onJsonRequestCompleted(const engine::HttpResponse& response);
    void applyReply(const engine::HttpResponse& response);
    void transferFailed();
    void connectionError();

    void master_table_download_done(const engine::HttpResponse& response);
    std::string m_partsOf;    // table and version that the stored parts belong to
    int m_failedParts = 0;    // in a row
    bool m_lacksRoom = false; // for the last one
};
