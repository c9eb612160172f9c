#pragma once

#include "records/dialog_kinds.h"
#include "records/purse.h"
#include "widgets/dialog_count.h"
#include "widgets/heights.h"
#include "widgets/layout_layer.h"

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <memory>
#include <string>
#include <vector>

namespace engine {
class EditBox;
class ListView;
} // namespace engine
class gameScene;
class ScrollBarView;
struct Build_Object;
struct DialogType;

// The modal dialog of the game: made by kind, told what it is about, built, then added to what is on show.
//     auto dialog = gameDialog::create(DIALOG_BUILD, title, name);
//     dialog->buildObjectID(id);
//     dialog->showOn(town, Z_QUESTION);
// dialogs/kinds.cpp lists what each kind is made of.
class gameDialog : public LayoutLayer
{
public:
    static engine::Ref<gameDialog> create(DialogKind kind, const std::string& title,
                                          const std::string& message, const std::string& extra = {});
    // The next one about the same object.
    engine::Ref<gameDialog> follow(DialogKind kind, const std::string& title,
                                   const std::string& message = {}) const;
    gameDialog(DialogKind kind, const std::string& title, const std::string& message,
               const std::string& extra);
    ~gameDialog() override;

    // --- what it is about; the meaning of some values depends on the kind ------------------------
    void buildObjectX(int x) { m_buildObjectX = x; }
    void buildObjectY(int y) { m_buildObjectY = y; }
    void buildObjectID(int id) { m_buildObjectID = id; }
    void sellPrice(int price) { m_sellPrice = price; }
    void sellCountMax(int count) { m_countMax = count; }
    void set_upgrade(int level) { m_upgrade = level; }
    void set_production(int slot) { m_production = slot; }
    void set_color(int color) { m_color = color; }
    void set_dir(int direction) { m_dir = direction; }
    void set_raidpanelopen(int board, int panel, int crystals);

    using Hook = std::function<bool(engine::Widget* sender)>;
    Hook m_okCallback, m_cancelCallback; // asked first; true = nothing more to do

    // --- life -------------------------------------------------------------------------------------
    void setDialog(); // builds it; from here on it counts as open
    // The way of every dialog to the screen: builds it, and adds it there or where that is covered. It lies
    // over what is open already. Nothing without a parent.
    void showOn(engine::Node* parent, int z);
    static engine::Node* inSight(engine::Node* parent); // a screen of its own may hide the town
    // That height, or the highest of what is open there: dialogs and windows that come later lie over it.
    static int heightOver(const engine::Node& parent, int z);
    void destroy(); // closes it from outside and takes it off the screen
    // Empties it and gives its count back. The empty layer stays: dialogs that follow may sit on it.
    void close();
    static void closeAll(const std::function<bool(const gameDialog&)>& which);
    bool isOpen() const { return m_root != nullptr; }

    void button_dialog_ok_Action(engine::Widget* sender = nullptr);
    bool takesCancel() const; // some lessons need an answer
    void button_dialog_cancel_Action(engine::Widget* sender = nullptr);
    void button_dialog_close_Action(engine::Widget* sender = nullptr);

    void onKeyReleased(int key);
    static int openDialogs() { return int(s_open.size()); } // that wait for an answer of the player
    static gameDialog* inFront() { return s_open.empty() ? nullptr : s_open.back(); }
    static bool covers(const engine::Node& page); // the last of them does, unless it lies in there

    // --- for the builders of the kinds ------------------------------------------------------------
    void load(const std::string& layout); // and wires OK and cancel; builders may give them other handlers
    using LayoutLayer::m_root;            // null once it is closed
    using LayoutLayer::part, LayoutLayer::setText, LayoutLayer::show, LayoutLayer::setButton;
    struct LocalText
    {
        const char *name, *key, *japanese;
    };
    void setTexts(std::initializer_list<LocalText> texts);
    // The handlers of single kinds are in dialogs/buttons.h.
    using KindHandler = void (*)(gameDialog&, engine::Widget*);
    engine::Button* setButton(std::string_view name, KindHandler handler, int tag = 0);
    void setUsable(std::string_view button, bool usable); // else it is dimmed and deaf
    // "Button_check" with its tick "Image_check": OK works only while it is ticked.
    void setCheckBox();
    void button_check_Action(engine::Widget* sender = nullptr);
    // "Button_left_arrow" and "Button_right_arrow" change m_count, from 1 to m_countMax and round again.
    void setCountArrows(std::function<void(gameDialog&)> countChanged);
    // The object's picture on the sprite "Build_object", fitted into a box of that width and height; a
    // height of 0 is the width.
    engine::Sprite* setObjectPicture(int object_id, int level, int color, float width = 144, int rate = 100,
                                     float height = 0);
    void setCoinIcon(const std::string& sprite); // in place of the layout's crystal
    void twinkle(int stars = 6);                 // the sprites "kira_0" and on
    void confetti();                             // over the layout
    // After closing: a notice of what went wrong.
    void showError(const char* key, const char* japanese, DialogKind kind = DIALOG_NOTICE);
    // In dialogs/deeds.cpp:
    bool affords(const Price& price); // else an error tells so; stamina apart
    bool pays(const Price& price);    // takes it, or tells what is missing
    // The building that the dialog acts on; null when none is selected. For display the first one serves.
    static Build_Object* selectedBuilding();
    static Build_Object* shownBuilding();

    // --- values -----------------------------------------------------------------------------------
    DialogKind m_type;
    std::string m_title, m_message, m_extra, m_extra2;
    int m_buildObjectX = 0, m_buildObjectY = 0;
    int m_buildObjectID = 0; // object id, or the kind's own code
    int m_sellPrice = 0;     // of one
    int m_count = 1, m_countMax = 0;
    int m_siteUnlockId = 0;
    int m_level = 1;
    int m_upgrade = 0;
    int m_production = 0; // slot 0 or 1; type 1 or 2 where the type is changed
    int m_color = 0;
    int m_dir = 0;
    int m_menuQueueError = 0;  // 1 = raised for a window's request: it can't be sent again
    std::vector<int> m_values; // ids of order and reward
    std::string m_linkUrl;     // opened by OK
    bool m_checked = false;    // ticked; of a site: workers are short
    int m_boardID = 0, m_panelIndex = 0;
    bool m_okBright = true; // OK as it was when tapped, for what happens after closing

    std::int64_t m_handler; // that opened it: it may tell as done what the server has yet to agree to

    // --- parts on show; null once it is closed ------------------------------------------------------
    gameScene* m_scene = nullptr; // null outside the town
    engine::ListView* m_listView = nullptr;
    ScrollBarView* m_scrollBar = nullptr;
    engine::Widget* m_checkImage = nullptr;
    engine::Button* m_okButton = nullptr;
    engine::Button *m_buttonLeft = nullptr, *m_buttonRight = nullptr;
    engine::EditBox *m_editBox1 = nullptr, *m_editBox2 = nullptr;
    // Places of the buttons of the building status, before they are arranged.
    float m_upgradeX = 0, m_colorX = 0, m_storageX = 0, m_sellX = 0, m_exchangeX = 0, m_speedupX = 0,
          m_repairX = 0;

private:
    void showTick();
    void finish(const DialogType& type);
    void forgetParts();
    void countOpen();
    void giveCountBack();

    DialogCount m_counted;
    static inline std::vector<gameDialog*> s_open; // the last one lies in front
};
