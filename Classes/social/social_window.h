#pragma once

#include "records/list_records.h"
#include "social/friend_popups.h"
#include "social/report_deeds.h"
#include "widgets/pager.h"
#include "widgets/rows.h"
#include "widgets/window.h"

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

class MyNetData;

// What the friend window and the event window share: panels behind tabs, lists that come one request after
// the other, rows of players, and the reports with all that can be done about them. Each window tells where
// it differs.
class socialWindow : public gameWindow
{
public:
    // Lists from the server; setServerEnd tells when they are complete. Until then the ones before hold.
    void setFriendLists(const std::vector<StFriendData>& friends, const std::vector<StFriendData>& requests)
    {
        m_friends = friends;
        m_requests = requests;
    }
    void setNotificationList(const std::vector<StNotificationData>& reports);
    void setGiftList(const std::vector<StGiftData>& gifts) { m_gifts = gifts; }
    void setGiftToList(const std::vector<StGiftData>& gifts) { m_sentGifts = gifts; }
    void setTradeList(const std::vector<StTradeData>& trades) { m_trades = trades; }
    virtual void setServerEnd(ServerEnd kind);
    virtual void close_scene();
    void reportSettled(); // the one that was acted on

    void update(float seconds) override;

protected:
    // A button of a row. Its tag is the row's place in its list.
    using Handler = void (socialWindow::*)(engine::Widget*);
    struct RowButton
    {
        const char* picture = nullptr; // without ".png" or "_on.png"
        Handler tapped = nullptr;
    };
    static const RowButton kVisit, kCard;
    struct Looks;

    // What a report says and offers while this can be done about it.
    struct ReportLook
    {
        std::string_view code;
        Deed deed;
        const char *key, *japanese; // none: the sender's comment
        RowButton first, second;    // the first alone stands in the middle
    };
    // What is the same in both windows but for a value.
    struct Traits
    {
        int reportPanel;
        std::span<const ReportLook> reports; // beside those of all items
        bool event;                          // for what belongs to the event; else for the rest
        ReplyKind lists, deletion, tradeWithdrawal, gift;
        int popupTag;
        VisitFrom visitFrom;
        double MyNetData::*seenReport; // the newest one shown
        const char* seenReportKey;     // the same in the settings
    };
    explicit socialWindow(const Traits& traits);

    static constexpr int kHomePanel = 0, kPageRows = 20;

    // --- social_window.cpp: panels ---
    void addPanel(const char* name, const char* pageNumber = nullptr); // with one the panel has pages
    engine::Node* panel(int number) const { return m_panels[std::size_t(number)].node; }
    template <class T> T* partOf(int number, const char* name) const
    {
        return panel(number) ? panel(number)->find<T>(name) : nullptr;
    }
    Pager& pages() { return m_panels[std::size_t(m_panel)].pages; }
    engine::Text* panelText(int number, const char* name, const std::string& text) const;
    void showIn(int number, const char* name, bool shown) const;
    void setEmptyText(int number, const std::string& text); // of a panel without a row
    void showEmptyText(bool shown);
    void panelButton(int number, const char* name, std::function<void()> tapped);
    void setTab(const char* button, int number);
    void openAt(int number);    // the first panel; its lists are asked for when the window has faded in
    void showPanel(int number); // empty
    virtual void setTabColor(int number) = 0;
    virtual void set_layout(int number) = 0; // shows the panel and asks for its lists
    virtual void set_listview() = 0;         // shows the rows of the panel's page

    // --- social_window.cpp: requests ---
    connection& request(ReplyKind reply);
    void loadReports();
    virtual void loadFriends() = 0;
    void rowsReady();

    // --- player_rows.cpp ---
    struct PlayerLook
    {
        const char* help = nullptr; // balloon of a call for help
        float friendshipX = 0;      // of the friendship points; 0 = none
        RowButton first, second;
    };
    engine::ListView& beginRows();
    engine::Ref<engine::Node> emptyRow(const StFriendData& player);
    engine::Ref<engine::Node> playerRow(const StFriendData& player, const PlayerLook& look);
    void addRelation(engine::Node& row, const StFriendData& player);
    void addRowButton(engine::Node& row, const RowButton& look, float x, int tag);
    void showPlayers(const std::vector<StFriendData>& players, int mostPages,
                     const std::function<engine::Ref<engine::Node>(const StFriendData&)>& row);

    const StFriendData* friendOf(const std::string& disp_user_id) const;           // null = no friend
    const StFriendData* get_frienddata(const std::string& disp_user_id) const;     // null = unknown
    virtual const std::vector<StFriendData>& players() const { return m_friends; } // on show
    virtual FriendDetailMode detailMode() const = 0;                               // of their cards
    virtual void detailClosed(const StFriendData&) {}
    StFriendData partnerOf(const engine::Widget* button) const; // empty when the row is gone
    void visit(const StFriendData& partner, int report = 0);
    void showDetail(const StFriendData& player, FriendDetailMode mode);
    void button_visit_list_action(engine::Widget* sender);
    void button_visit_list_action_del(engine::Widget* sender);
    void button_detail_list_action(engine::Widget* sender);
    void button_detail_list_action3(engine::Widget* sender);
    void button_detail_list_action4(engine::Widget* sender);

    // --- report_rows.cpp ---
    void showReports();
    int getNotificationCnt() const; // new ones
    virtual std::string giftName(int itemId) const = 0;
    const StGiftData* giftOf(const StNotificationData& report) const; // null = gone
    const StTradeData* tradeOf(const StNotificationData& report) const;

    // --- report_actions.cpp ---
    void setReportPanel();
    void button_cancel(engine::Widget* sender);
    void button_trade_cancel(engine::Widget* sender);
    void button_gift_cancel(engine::Widget* sender);
    void button_recieve_gift(engine::Widget* sender);
    void button_trade_action(engine::Widget* sender);
    void deleteReport(); // the one that was acted on, and would still be listed
    void button_gift(engine::Widget* sender);
    virtual void credit(int itemId, int volume) = 0;

    template <class Popup, class Closed> void open(const engine::Ref<Popup>& popup, Closed closed)
    {
        popup->pop_end = std::move(closed);
        add(popup, kPopupZ, m_traits.popupTag);
    }

    struct Announcement
    {
        std::string title, text;
    };
    void tell(const Announcement& notice, std::function<void()> closed = {});

    // The row that a button belongs to; null when the list has changed since.
    template <class Row> static const Row* rowOf(const std::vector<Row>& rows, const engine::Widget* button)
    {
        const int place = button->tag();
        return place >= 0 && place < std::ssize(rows) ? &rows[std::size_t(place)] : nullptr;
    }

    const Traits& m_traits;
    int m_panel = kHomePanel;
    RowList m_rows;
    ProfilePictures m_pictures;
    std::vector<StFriendData> m_friends, m_requests; // friends; who asks or is asked to become one
    std::vector<StNotificationData> m_reports;
    std::vector<StGiftData> m_gifts, m_sentGifts;
    std::vector<StTradeData> m_trades;
    bool m_refused = false; // a list: the tab on show takes its tap and asks again

private:
    static constexpr int kPopupZ = 2;

    struct Panel
    {
        engine::Node* node = nullptr;
        engine::Text* emptyText = nullptr;
        std::string whenEmpty;
        Pager pages;
    };
    struct Withdrawal;

    void button_close_Action();

    struct ToldReport
    {
        const StNotificationData& report;
        const ReportLook& look;
        StFriendData sender;
    };
    Deed whatCanBeDone(const StNotificationData& report) const;
    std::optional<StFriendData> senderOf(const StNotificationData& report) const; // none = a stranger
    bool belongsHere(const StNotificationData& report) const;
    const ReportLook* lookOf(std::string_view code, Deed deed) const; // null = not told here
    std::vector<ToldReport> toldReports() const;
    void dropSettledReports();
    std::string reportText(const ToldReport& told) const;
    engine::Ref<engine::Node> reportRow(const ToldReport& told);
    void addCheckBox(engine::Node& row, int tag);
    void showReportButtons(bool shown);
    void markAll(bool ticked);
    void button_check(engine::Widget* sender);
    void button_del();

    void ask(const Announcement& question, const Announcement& done, std::function<void()> send);
    void withdraw(engine::Widget* sender, const Withdrawal& texts, std::function<void()> send);
    void announce(std::function<void()> then);
    void showGift(const Announcement& news, std::function<void()> received);
    void showTrade(const StTradeData& trade, const StFriendData& partner);
    void creditWithdrawn();
    void creditGift();

    std::vector<Panel> m_panels;
    std::vector<engine::Weak<engine::Sprite>> m_checkMarks; // on show; tagged with the report's place
    bool m_allSelected = false;
    StNotificationData m_report; // being acted on; id 0 = none
    int m_visitReport = 0;       // that offers the visit under way; it goes when the other town is there
    Announcement m_done;         // what to tell when the server has answered
};
