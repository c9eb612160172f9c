#pragma once

#include "records/list_records.h"
#include "social/item_choice.h"
#include "widgets/rows.h"

#include <string>

struct FriendRequest;

// Who is shown, which decides what can be done with him.
enum FriendDetailMode : int {
    DETAIL_FRIEND = 0,
    DETAIL_FOUND = 1,    // by a search
    DETAIL_STRANGER = 2, // of a report
    DETAIL_EVENT_FRIEND = 3,
    DETAIL_ASKING = 4, // for friendship
};

// The card of another player. pop_end tells whether something about the friendship was sent.
class friendDetailPopup : public gamePopup<bool>, public LiveInstance<friendDetailPopup>
{
public:
    friendDetailPopup(const StFriendData& other, FriendDetailMode mode, int fromEvent);
    static engine::Ref<friendDetailPopup> create(const auto&... arguments)
    {
        return engine::make<friendDetailPopup>(arguments...);
    }
    static friendDetailPopup* sharedInstance() { return liveInstance(); }
    void setServerEnd(ServerEnd kind);
    const StFriendData& player() const { return m_friend; }

private:
    void showCard();
    void setButtons();
    void showButton(const char* name, bool shown);
    void showRequestButtons();
    void visit();
    void openGift();
    void openTrade();
    void askFor(const FriendRequest& request);
    void button_close(engine::Widget*);
    void close_scene() { finish(m_changed); }

    StFriendData m_friend;
    FriendDetailMode m_mode;
    int m_fromEvent;
    const FriendRequest* m_request = nullptr; // not answered yet
    bool m_changed = false;
    engine::Node* m_panel;
    ProfilePictures m_picture;
};

// Fragments for a friend. pop_end tells whether some were sent.
class friendGiftPopup : public itemChoicePopup, public LiveInstance<friendGiftPopup>
{
public:
    friendGiftPopup(const StFriendData& other, int unused);
    static engine::Ref<friendGiftPopup> create(const auto&... arguments)
    {
        return engine::make<friendGiftPopup>(arguments...);
    }
    static friendGiftPopup* sharedInstance() { return liveInstance(); }
    void setServerEnd(ServerEnd kind);

private:
    void rowChosen(int row) override;
    void send(const TradeItem& item, int volume, const std::string& comment);

    StFriendData m_friend;
    TradeItem m_sent; // not answered yet
    int m_sentVolume = 0;
};
