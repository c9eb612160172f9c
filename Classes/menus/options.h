#pragma once

#include "engine/edit_box.h"
#include "engine/scroll.h"
#include "records/dialog_kinds.h"
#include "records/list_records.h"
#include "widgets/window.h"

#include <string>
#include <vector>

// An entry of the help or of the tips.
struct OPTION_LIST
{
    int id = 0;
    std::string title;
    std::string text;
    bool open = false; // help: its text is shown
};

// The options, with the help, the tips and the players that are blocked.
class gameOption : public gameWindow, public LiveInstance<gameOption>
{
public:
    gameOption();
    static engine::Ref<gameOption> create() { return engine::make<gameOption>(); }
    static gameOption* sharedGameOption() { return liveInstance(); }

    void showOptions();                  // as they are
    void setOptionList();                // shows them, then saves them
    static void saveOption();            // also without the window
    void setNgListview(const StNgInfo&); // blocked players, one by one
    void setServerEnd(ServerEnd kind);
    void update(float seconds) override;

private:
    enum Page { Options, Help, Tips, Blocked };

    // --- options.cpp ---
    void showPage(Page page);
    void setRows();
    void refreshBar(engine::ScrollView* view);
    void ask(DialogKind kind, const char* titleKey, const char* title, const char* textKey = nullptr,
             const char* text = nullptr);
    void close();
    void button_close_Action(engine::Widget*);
    void button_option_Action(engine::Widget*);
    void button_account_Action(engine::Widget*);
    void button_sound_Action(engine::Widget*);
    void button_bbs_Action(engine::Widget*);
    void button_search_Action(engine::Widget*);
    void button_defmap_Action(engine::Widget*);
    void button_push_Action(engine::Widget*);
    void button_shot_Action(engine::Widget*);
    void button_hiki_Action(engine::Widget*);
    void button_title_Action(engine::Widget*);

    // --- blocked.cpp ---
    void button_ng_Action(engine::Widget*);
    void button_registNG_Action(engine::Widget*);
    void removeByNGList(engine::Widget* sender); // its tag is the row
    void loadNGList();
    void setNGList();
    void setCodeField();

    // --- help.cpp ---
    void button_help_Action(engine::Widget*);
    void button_tips_Action(engine::Widget*);
    void button_dialog_close_Action(engine::Widget*);
    void readEntries(const char* table, const char* id, const char* title, const char* text);
    void setHelpList(int tapped = -1); // an entry that has opened or closed
    void setTipsList();
    void setTipsWindow(int index);

    Page m_page = Options;
    engine::ScrollView *m_optionView, *m_helpView, *m_tipsView;
    engine::Node *m_codePanel, *m_listPanel, *m_bar;
    engine::Node* m_tip;                // the dialog with one of the tips
    engine::Weak<engine::Node> m_guide; // in it
    bool m_barIsNew = true;             // its list was built anew
    std::vector<OPTION_LIST> option_list;
    std::vector<StNgInfo> m_blocked;
    bool m_blockedKnown = false; // their list has come
    engine::Weak<engine::EditBox> m_codeField;
    std::string m_code; // as typed so far
};
