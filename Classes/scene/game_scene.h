#pragma once

#include "engine/node.h"
#include "engine/widget.h"
#include "records/build_object.h"
#include "records/event_records.h"
#include "records/purse.h"
#include "records/server_time.h"
#include "records/session.h"
#include "widgets/loading_background.h"

#include <cstddef>
#include <memory>
#include <string>
#include <vector>

namespace picojson {
class value;
}
class ScrollBarView;
struct TownWidgets;

// What stands on the field beside the town's objects, by tag.
enum FieldTag : int {
    TAG_BACKGROUND = 1, // to 4
    TAG_CITYHALL_BASE = 5,
    TAG_CITYHALL_FRAME = 6,
    TAG_TARGET_MARK = 7, // of the lesson in moving
    TAG_FLAG_START = 11,
    TAG_FLAG_END = 12,
    TAG_FLAG_START_ARROW = 13,
    TAG_FLAG_END_ARROW = 14,
    TAG_CELL_MARK = 15,
    TAG_EFFECT = 16,
    TAG_TILE = 20,
    TAG_CLOUD = 23,
    TAG_EVENT_BANNER = 24,
};
// And on the scene itself.
enum SceneTag : int {
    TAG_TUTORIAL_ARROW = 17,
    TAG_LOADING = 21,
    TAG_EVENT_START = 22,
};

inline constexpr float kFieldSize = 1576;

// The town. One class, a file for each of its features: its methods stand below the name of the file that
// they live in. (x, y) are points of the screen, (gx, gy) cells; handlers of buttons may be called without
// one. Town dates and the clock come from ServerTime.
class gameScene : public engine::Layer, public ServerTime
{
public:
    // --- scene/game_scene.cpp ---
    gameScene();
    ~gameScene() override;
    static engine::Ref<engine::Scene> createScene();
    static engine::Ref<gameScene> create();
    static gameScene* sharedGameScene(); // null while no town is open

    engine::ColorLayer* fieldLayer = nullptr; // ground, objects, citizens
    engine::Node* mainMenuLayout = nullptr;
    engine::Node* main_Build_UI = nullptr; // list window
    engine::Sprite* tutorialArrow = nullptr;
    ScrollBarView* scrollBar = nullptr; // of the list window; new with every list

    // The one window over the town.
    engine::Weak<engine::Node> childLayer;
    void openOver(const engine::Ref<engine::Node>& window, int z); // the menu waits until it is gone
    bool isChildLayer() const { return childLayer && childLayer->parent(); }
    void removeChildLayer();
    engine::Weak<engine::Node> screenOver; // the gacha: a scene of its own, which hides the town

    // --- game/loading.cpp ---
    void gameinit(int mode, int step); // 0 own town: one step; 1 visit, 2 way home: all of it, kLoadAll

    // --- game/teardown.cpp ---
    void clearGameData(bool full); // full: for the way back to the title

    // --- game/frame.cpp ---
    void update(float) override; // one frame of the town

    // --- game/touch.cpp ---
    void onTouchesBegan(const engine::Touches& touches);
    void onTouchesMoved(const engine::Touches& touches);
    void onTouchesEnded(const engine::Touches& touches);
    void onTouchesCancelled(const engine::Touches& touches);
    void view_update();
    int touchCount = 0;         // fingers down
    float pinch_distance = 0;   // between the fingers, after the last event
    bool list_took_tap = false; // so was an entry of the list window: the town behind it keeps still

    // --- game/main_menu.cpp ---
    bool menuOpen = false, socialOpen = false;
    void button_menu_Action(engine::Widget* = nullptr);
    void button_social_Action(engine::Widget* = nullptr);
    void button_change_build_Action(engine::Widget* = nullptr);
    void button_change_strage_Action(engine::Widget* = nullptr);
    void button_change_temp_Action(engine::Widget* = nullptr);
    void button_temp_mode_Action(engine::Widget* = nullptr);
    void button_ok_Action(engine::Widget* = nullptr);
    void button_switch_Action(engine::Widget* = nullptr);
    void button_grid_Action(engine::Widget* = nullptr);
    void button_stamina_Action(engine::Widget* = nullptr);
    void button_move(); // the panels slide
    void onKeyReleased(int key);
    void capture();
    void afterCaptured(bool ok, const std::string& path);

    // --- game/openers.cpp ---
    // Buttons that open a window.
    void button_premium_Action(engine::Widget* = nullptr);
    void button_gasha_Action(engine::Widget* = nullptr);
    void button_news_Action(engine::Widget* = nullptr);
    void button_mission_Action(engine::Widget* = nullptr);
    void button_order_mission_Action(engine::Widget* = nullptr);
    void openOrderHelp(); // for what a friend's building has made
    void button_option_Action(engine::Widget* = nullptr);
    void button_raid_mission_Action(engine::Widget* = nullptr);
    void button_message_Action(engine::Widget* = nullptr);
    void button_friend_Action(engine::Widget* = nullptr);
    void button_ranking_Action(engine::Widget* = nullptr);
    void button_event_Action(engine::Widget* = nullptr);
    void button_ScreenShot_Action(engine::Widget* = nullptr); // the awards
    void button_profile_Action(engine::Widget* = nullptr);
    void button_clystal_Action(engine::Widget* = nullptr);
    void button_clystal_Action_build(engine::Widget* = nullptr);

    // --- game/visit_buttons.cpp ---
    void button_visit_Action(engine::Widget* tapped);

    // --- scene/touch_gate.cpp ---
    // What can be touched now.
    unsigned blocks() const; // what stands in the way of a tap: some of Block
    bool isFreeOf(unsigned some) const { return (blocks() & some) == 0; }
    bool isTownAt(int x, int y) const; // no window, button or dialog lies there
    bool isUncovered() const; // no window is open, none waits for the server, no list stands over the town
    bool isCalm() const;      // nothing is told or shown: citizens may speak up
    bool takesMenuTap(unsigned despite = 0) const; // asked first by every button that opens a window
    void setIndicator(int veil);      // busy: nothing can be touched but dialogs until the answer is there
    void keepIndicator();             // each frame; takes it away in the end
    bool busy_elsewhere = false;      // with something else than a request: the store, the way out
    std::int64_t awaited_handler = 0; // the newest whose requests are awaited
    void showIndicator(int veil);
    void removeIndicator();
    void yieldToDialogs(); // after one has opened or closed
    engine::Weak<engine::Panel> busyShield;

    // --- scene/loading_screen.cpp ---
    void game_loding_init(); // the loading screen, by startLoading
    void removeLoadingScreen();
    LoadingScreen loadingScreen;

    // --- scene/badges.cpp ---
    // The "new" mark of a button, shown above 0.
    void present_count_change(int count);
    void news_count_change(int count);
    void friend_count_change(int count);
    void message_count_change(int count);
    void mission_count_change(int count);
    void mission_raid_count_change(int count);
    void event_count_change(int count);
    void storage_count_change(int count);
    void land_count_change(int count);
    bool get_event_count_change() const;

    // --- scene/shown_buttons.cpp ---
    bool isVisit() const;     // a friend's town is shown
    static bool isVisiting(); // the same from anywhere, also without a town
    void showRelation();      // the visit bar's buttons for the friendship with its owner

    // --- scene/mode_view.cpp ---
    bool overlay_synced = false; // the grid tiles match grid_visible

    // --- scene/town_widgets.cpp ---
    const std::unique_ptr<TownWidgets> widgets;
    void updateProfileImage();

    // --- scene/tutorial.cpp ---
    void tutorial_check(bool on); // the tutorial's next step; false does nothing
    void tutorial_message_show(const std::string& first, const std::string& second, const std::string& third);
    void tutorial_arraw(bool show, int x, int y, int z);
    void view_update_tutorial();
    int tutorial_arrow_x = 0, tutorial_arrow_y = 0; // where it was put last

    // --- scene/record_texts.cpp ---
    void reloadMasterString(); // after a change of language

    // --- town/objects.cpp ---
    // Both return the new record, the last of its list.
    Build_Object& set_buildObject_init(int instance_id, int object_id, int gx, int gy, int direction,
                                       int grade, int color);
    Build_Object& set_strageObject_init(int instance_id, int object_id, int grade, int color, int direction);
    bool set_buildObject_grid_sub(int gx, int gy);  // a ghost of a road line
    void takeObjectOut(const Build_Object& object); // leaves the town with its sprites

    // --- town/roads.cpp ---
    void setAllRoadGraphics();
    // Income bonus in percent of an object at that cell, and its label.
    int text_road_build_up_set(int x, int y, int gx, int gy, int width, bool show, int object_id);

    // --- town/field.cpp ---
    void changeBG(int id);       // below 1 the map's own
    void setGridAreaSiteCheck(); // marks the tiles of open sites

    // --- town/land.cpp ---
    // Sites that open one after the other.
    void button_land_Action(engine::Widget* = nullptr);
    void checkAreaBuildIn();    // key objects and their help icons
    void setAreaBuild(int tag); // a step at the key object with that node tag
    void checkNextAreaSite();   // announces the next site
    void checkAreaBuild();      // after a step

    // --- town/sites.cpp ---
    bool AreaUnlockCheck();   // a site of the shown town can be worked on
    bool MyAreaUnlockCheck(); // of the own town, during a visit

    // --- town/costs.cpp ---
    int getBuildElcMake();
    int getBuildElcUse();
    bool affords(const Price& price); // else a dialog tells what is missing
    bool pays(const Price& price);    // the same, and takes it
    // Whether the town would lack power, or lack more of it, once these have gone and that one has come.
    bool wouldStarve(const std::vector<Build_Object*>& going, int object_id = 0, int grade = 0);
    // Whether there is enough for one more, or for one in place of others; else a dialog tells.
    bool hasPowerFor(int object_id, int grade, const std::vector<Build_Object*>& going = {});
    void showNotCoin();
    void showNotElc();
    void showNotElcPoint();
    void showNotElcSell();
    void showNotElcStrage();
    void showNotElcHall();
    void showNotCrystal();
    void showBuildCrystal();
    void update_stamina();

    // --- town/timers.cpp ---
    void check_building_data();

    // --- town/harvest.cpp ---
    bool select_itemObject(int x, int y); // a status icon; true when it did something
    bool _select_itemObject(int index, int x, int y, bool& handled);

    // --- town/collect_all.cpp ---
    bool get_all_item(Price price);
    void setAllHarvestResult();
    void endAllHarvest(); // without a result when it was refused

    // --- town/drops.cpp ---
    Price setDropitem(int index, int coins, int rate, std::vector<picojson::value>* batch);
    void auto_itemget(int index);
    void click_announce_icon(int citizen_id);

    // --- town/effects.cpp ---
    // These return the place in the pool that was taken, −1 for none.
    int setEffectSingle(int type, int gx, int gy, int dx, int dy, int size);
    int setEffectSingleShine(int type, int x, int y, int dx, int dy);
    int setEffectProduct(int x, int y, int product_id, int volume, int bonus, bool raised);
    int setEffectEventPoint(int x, int y, int points, bool highlight);
    void setEffect(int type, int x, int y, int dx, int dy, int target_x, int target_y, int amount, int rate);
    // Contribution points of an action; −2 or less means that many points themselves.
    void setEffectCentralPoint(int gx, int gy, int x, int y, int action_id);
    void SetVisibleEffectObject_C(bool unused, int type); // hides point texts; −1 all

    // --- town/effect_motion.cpp ---
    void moveEffect();

    // --- town/satisfaction.cpp ---
    void checkSatisfaction(int type, int value);

    // --- town/citizens.cpp ---
    void moveCharacter();
    void clear_people();
    int getCharawalkspeed(int chara_id);

    // --- town/event_characters.cpp ---
    void eventcharaTap(int index);

    // --- town/flight.cpp ---
    int trail_countdown = 0; // frames to the next trail

    // --- town/events.cpp ---
    void update_event();
    void setEventFactoryLevel(int level);
    engine::Sprite* event_banner = nullptr;
    int event_banner_frame = 0;

    // --- editor/taps.cpp ---
    void select_designObject(int x, int y); // also a tap on a building in play mode
    void select_cityhall();

    // --- editor/list_window.cpp ---
    void set_listSize(int size); // 0 strip, 1 large, 2 the other one, above 2 as it is
    void refreshList();          // the page on show, as things stand now
    void button_list_left_Action(engine::Widget* = nullptr);
    void button_list_right_Action(engine::Widget* = nullptr);
    void button_arrow_left_Action(engine::Widget* = nullptr);
    void button_arrow_right_Action(engine::Widget* = nullptr);
    void button_build_cancel_Action(engine::Widget* = nullptr);
    bool checkPanelTouch(int x, int y); // on the list window

    // --- editor/build_window.cpp ---
    void button_build_Action(engine::Widget* = nullptr);
    void set_buildwindow();
    void select_buildConfirm(int x, int y, int row);

    // --- editor/storage_window.cpp ---
    void button_strage_Action(engine::Widget* = nullptr);
    void central_strage_action();
    void set_stragewindow();
    void select_storageConfirm(int x, int y, int row);
    void storage_sell(int code, int count, int price);
    void storage_point(int code, int count, int points);

    // --- editor/presents.cpp ---
    void button_present_Action(engine::Widget* = nullptr);
    void button_all_receive_Action(engine::Widget* = nullptr);
    void set_presentBox();

    // --- editor/placing.cpp ---
    void select_buildObject(int x, int y);
    void move_building_object(int x, int y, int px, int py);
    void setButtonPos_All(int ax, int ay);
    void build_view_adjust(int gx, int gy); // the cell moves into the middle

    // --- editor/road_line.cpp ---
    void move_flag(int x, int y, int px, int py, int flag);
    void set_flag_build_drag_object(int flag);

    // --- editor/place_stored.cpp ---
    void select_strageObject(int x, int y);
    void move_strageObject(int x, int y, int px, int py);

    // --- editor/saving.cpp ---
    void build_save(bool save); // false cancels
    int buildComp(const Price& price);
    void build_finish(const Price& each = {});
    void setModeGame();
    void check_build_cancel();

    // --- editor/design.cpp ---
    void button_design_Action(engine::Widget* = nullptr);
    void set_dasignwindow();
    void button_design_rotate_Action(engine::Widget* = nullptr);
    void button_design_delete_Action(engine::Widget* = nullptr);
    void button_design_end_Action(engine::Widget* = nullptr); // by tag: 0, 1 save, 2 combine, 3 rebuild

    // --- editor/selecting.cpp ---
    void setAllRoadSelected(int gx, int gy);
    void move_object(int x, int y, int px, int py);
    void button_design_add_Action(engine::Widget* = nullptr);

    // --- editor/parking.cpp ---
    void set_tmpstockwindow();
    void select_tmpstockObject(int x, int y, int row);
    void move_tmpstockObject(int x, int y, int px, int py);
    void select_tmpDragObject(int x, int y);
    void move_tmpObject(int x, int y, int px, int py);
    void tmp_drag_after(int x, int y);

    // --- editor/store_objects.cpp ---
    void button_design_strage_Action(engine::Widget* = nullptr);
    void check_storage_count(int* counts);
    void dasign_storage_action();
    int storableObjects(bool collected = false); // that the next one would take, now or after a harvest
    void dasign_storage_action_use_crystal(Price price); // the whole town

    // --- editor/selling.cpp ---
    void button_design_sell_Action(engine::Widget* = nullptr);
    void button_design_coin_Action(engine::Widget* = nullptr);
    void build_sell();
    void build_sell_point();
    void button_design_color_Action(engine::Widget* = nullptr);
    void button_design_color1_Action(engine::Widget* = nullptr);
    void button_design_color2_Action(engine::Widget* = nullptr);
    void button_design_color3_Action(engine::Widget* = nullptr);
    void button_design_color4_Action(engine::Widget* = nullptr);
    void changeBuildColor(int color, const Price& price = {});

    // --- editor/upgrades.cpp ---
    int isbuild_upgrade();
    bool build_upgrade(int* id, int* grade, bool peek);
    bool build_upgrade_ex(int* id, int* grade);
    int isbuild_central_upgrade(int index);
    void build_central_upgrade(int* id, int* grade, int index);

    // --- editor/combining.cpp ---
    bool check_combine_all(int index);
    void checkbuild_docking_clear();
    void checkbuild_factory_rebuild_clear();
    bool check_production_combine_search(int index);
    bool check_combine(Price& price);
    bool build_Combine_check(int object_id, int width, int& x, int& y);

    // --- editor/background.cpp ---
    void changeBgAction(int background_id = 0); // 0 the next one

    // --- editor/grid_view.cpp ---
    void setAllFieldGrid(bool one, bool on, int index); // pictures or grid frames

    // --- editor/edit.cpp ---
    void removeBuildObjects(); // puts moved objects back

    // --- missions/citizen_talk.cpp ---
    bool select_peopleObject(int x, int y);
    void set_Chara_Balloon(int index, int chara_id, int type, const std::string& image);
    void setCharaTalkEvent0(int tag);
    void setCharaTalkEvent1(int tag, int chara_id, int subcategory);
    void setCharaTalkEvent2(int tag, int value);
    void setCharaTalkEvent3(int tag, int mission_id, int clear);
    void setCharaTalkEvent4(int tag);
    void setCharaTalkEvent5(int tag);

    // --- missions/request_handout.cpp ---
    void setNormalMission(int index, bool openWindow);
    void setClearMission(int index);
    void setOneMissionTenma(int mission_id);
    void setFriendRaid();

    // --- missions/request_progress.cpp ---
    void checkMissionAction(int action_id, int key, int count);
    void checkSendMissionAction(bool force);
    bool checkFreeMissionList();
    bool checkMissionStartCondition(int index);

    // --- missions/request_checks.cpp ---
    void update_mission();

    // --- missions/menu_buttons.cpp ---
    void update_mission_button();

    // --- missions/raid_lottery.cpp ---
    void checkRaidStart();
    static bool isRareRaid(int raid_id);

    // --- missions/order_start.cpp ---
    void checkOrderStart();
    void update_order();

    // --- missions/order_progress.cpp ---
    void addOrderProgressViewQueue(int order_mission_id, int production_id, int volume);
    void removeOrderProgressViewQueue(int order_mission_id); // all but this one's
    void update_order_progress_view();
    struct OrderProgress
    {
        int order_mission_id, production_id;
        int volume, quantity; // delivered of how many
    };
    std::vector<OrderProgress> order_progress; // deliveries still to be shown

    // --- menus/award_step.cpp ---
    void update_award();

    // --- shop/purchase_outcome.cpp ---
    // A purchase that the store has completed, and what became of the one under way.
    void setCristalKakin(const std::string& signedData, const std::string& signature, int chargeLogId);
    static void setResult(bool done);
    static void setReceipt(bool there);
    static void setSignature(bool there);
    static inline bool storeResult = false, storeReceipt = false, storeSignature = false;
    bool purchase_poll_armed = false;
    int purchase_poll_frames = 0;

private:
    // --- scene/game_scene.cpp ---
    void init();
    void endLive(); // nobody finds it any more
};
