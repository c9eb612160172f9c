#pragma once

#include "missions/window_base.h"
#include "phone/game_sound.h"
#include "records/dialog_kinds.h"
#include "records/mission_modes.h"

#include <span>

struct MASTER_MISSION;
struct MASTER_RAID;
class MissionPages;

// One page of a mission window: what it shows of its layout, and what its buttons do. The rest is hidden.
struct MissionPage
{
    MissionMode mode;
    const char* layout;
    const char* panel; // part of the layout
    const char *titleKey = nullptr, *title = nullptr;
    void (*fill)(MissionPages&) = nullptr;
    // Buttons without an action are hidden. These return the sound.
    int (*ok)(MissionPages&) = nullptr;
    int (*decide)(MissionPages&) = nullptr;
    bool cancel = false;
    bool cross = true; // can be left without an answer
    int sound = kNoSound;
};

// A page of the layout with tabs, and the button that shows it.
struct MissionTab
{
    int tab; // RaidWindow::Tab
    const char *button, *panel;
    void (*show)(MissionPages&);
};

// What differs between the two mission windows.
struct MissionLook
{
    const char* layout; // the one with tabs
    std::span<const MissionTab> tabs;
    const char* card; // of the panel boards: its name before the number
    int cards;
    int rareFrom = 1; // flg_rare from which a raid is called rare
};

// Makes a table's entry of an operation of the window.
template <class Window, auto operation> auto step(MissionPages& window)
{
    return (static_cast<Window&>(window).*operation)();
}

inline constexpr const char* kSceneLayout = "missionScene.csd";
inline constexpr const char* kDialogLayout = "missionDialog.csd";

// Base of both mission windows: pages of requests and raids, one at a time.
class MissionPages : public MissionWindow
{
public:
    void setMissionScene(MissionMode mode); // shows that page
    void setMissionDetail(int index);       // place in master_mission
    void setMissionRaidInfo(int index);     // place in master_raid
    void resultRefused();                   // a raid that was shown as cleared isn't over

    void button_ok_Action(engine::Widget* sender = nullptr);      // "Button_decide"
    void button_request_Action(engine::Widget* sender = nullptr); // "Button_ok"
    void button_cancel_Action(engine::Widget* sender = nullptr);
    void button_shortcut_Action(engine::Widget* sender = nullptr); // to where the request can be done
    void button_raid_help_Action(engine::Widget* sender = nullptr);

protected:
    explicit MissionPages(const MissionLook& look);

    virtual const MissionPage* pageOf(MissionMode mode) const;
    static const MissionPage* pageIn(std::span<const MissionPage> pages, MissionMode mode); // null: not there
    virtual void showRunningRaid(const MASTER_RAID&) {}                    // on the list of raids
    virtual void showHelpers(engine::Node& page, const MASTER_RAID& raid); // to call, and who have come
    virtual void resultShown() { close(); }                                // the stamped page has faded away
    virtual void followShortcutButton();
    bool obeysBackKey() const override { return m_mode <= MISSION_REQUEST_DETAIL; }

    bool hasFriends();
    engine::Node* showLayout(const char* name); // loads it when it is needed first; m_root from then on
    int leave();                                // closes
    void endCelebration();
    void celebrate();                               // confetti, and the stars of the page
    void stamp(engine::Sprite& stamp, float scale); // then the page fades away

    const MissionLook& m_look;
    MissionMode m_mode = MISSION_NONE;
    int m_raidIndex = -1;
    enum { RAID_CLEARED = 1, RAID_FAILED = 2 };
    int m_raidOutcome = 0;

private:
    static const MissionPage kPages[];

    // --- request_pages.cpp ---
    void popIn();
    void placeButtons(const MASTER_MISSION& mission);
    void showClearedRequest();
    int backToList();
    int stampRequest();

    // --- raid_pages.cpp ---
    void showOwnRaid();
    void showFriendRaid();
    void showCalledFriends();
    void showRaidResult();
    void fillNotice(engine::Node& page, const MASTER_RAID& raid);
    void placeCallButton(const MASTER_RAID& raid);
    int callFriends();
    int enterRaid();
    int helpFriend();
    int stampRaid();
    void settleRaid(bool cleared);
    bool affordsRaid(int& stamina);
    void ask(DialogKind kind, const std::string& title, const std::string& message);

    int m_missionId = -1;
    engine::Weak<engine::Node> m_confetti;
};
