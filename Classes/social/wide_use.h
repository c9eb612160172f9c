#pragma once

#include "widgets/window.h"

#include <functional>
#include <string>

// The forms of the general popup.
enum WideUseType : int {
    WIDE_CONFIRM = 0, // OK and cancel: pop_end tells which
    WIDE_NOTICE = 1,  // OK only
    WIDE_PLAIN = 2,   // no buttons
    WIDE_RULES = 3,   // a long text in small letters
    WIDE_TERMS = 4,   // the same, to be agreed to: pop_end tells whether
    WIDE_COMMENT = 5, // OK and cancel, with a comment to write: pop_end_ex
    WIDE_COMMENT_NAMED = 6,
    WIDE_GIFT = 7,       // the picture of an item
    WIDE_EVENT_GIFT = 8, // the picture of an event's product
};

class ScrollBarView;

// The popup for questions, notices and long texts. It sends nothing itself.
class wideUsePopup : public gamePopup<bool>
{
public:
    wideUsePopup(WideUseType type, const std::string& title, const std::string& message,
                 bool useScroll = false, bool needCheck = false, int itemId = 0,
                 const std::string& giftMessage = {});
    static engine::Ref<wideUsePopup> create(const auto&... arguments)
    {
        return engine::make<wideUsePopup>(arguments...);
    }

    std::function<void(bool ok, std::string comment)> pop_end_ex; // in place of pop_end, with a comment

private:
    void setCheckBox();
    void setComment();
    void setPicture(int itemId, const std::string& giftMessage);
    void setMessage(const std::string& message, bool scrolled);
    void check_select(bool ticked);
    void button_ok(engine::Widget*);
    void button_cancel(engine::Widget*);
    void button_comment(engine::Widget*);
    void close_scene();

    WideUseType m_popupType;
    bool m_needCheck, m_checked = false;
    bool m_okPressed = false;
    engine::Button* m_okButton = nullptr;
    engine::Text* m_commentText = nullptr;
    std::string m_comment;
    ScrollBarView* m_scrollBar = nullptr;
};

std::string commentHint(); // for a comment of 30 characters

// A question and a notice over a window.
void askPlayer(engine::Node& over, const std::string& title, const std::string& question,
               std::function<void()> onOk);
void tellPlayer(engine::Node& over, const std::string& title, const std::string& message,
                std::function<void()> onRead = {});
