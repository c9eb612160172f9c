#pragma once

#include "engine/web_view.h"
#include "widgets/window.h"

#include <string>

struct Goods;
struct PRESENT_LIST;

// News, events and important notices as pages of the server, and the operators' presents.
class gameNotification : public gameWindow, public LiveInstance<gameNotification>
{
public:
    gameNotification();
    static engine::Ref<gameNotification> create() { return engine::make<gameNotification>(); }
    static gameNotification* sharedGameNotification() { return liveInstance(); }

    void presentsArrived(int waiting); // present_list is new; so many are not received yet
    void setPresentView();
    void setPresentDialog(int index); // one step on with receiving that present
    int presentIndex() const { return m_present; }

    void update(float seconds) override;

private:
    enum Page { News, Event, Important, Presents, Confirming, Received };

    // --- news.cpp ---
    void button_notice_Action(engine::Widget*);
    void button_event_Action(engine::Widget*);
    void button_important_Action(engine::Widget*);
    void button_present_Action(engine::Widget*);
    void button_close_Action(engine::Widget*);
    void openPage(Page page);
    void markTab();
    void markSeen();
    void showWebPage(const std::string& address);
    void close();

    // --- news_presents.cpp ---
    engine::Ref<engine::Node> presentRow(int index, float width);
    void confirmPresent(const PRESENT_LIST& present);
    void tellReceived(const Goods& goods);
    void setDialogTexts(engine::Node& dialog, const std::string& message);
    void askForPresents();
    void receivePresent();
    void endReceipt();

    Page m_page = News;
    int m_present = 0;         // place in present_list of the one being received
    bool m_receiving = false;  // its request is on the way
    bool m_hideOnLoad = false; // the presents were chosen while a page was loading
    engine::Weak<engine::WebView> m_web;
    engine::Weak<engine::Node> m_list, m_empty;
    engine::Node *m_confirmation, *m_receipt;
};
