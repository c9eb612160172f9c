#pragma once

// connection::reply_kind: who waits for the reply of a menu request.
enum ReplyKind : int {
    REPLY_FRIEND_WINDOW = 0, // also options and popups
    REPLY_FRIEND_DETAIL = 1,
    REPLY_GIFT_POPUP = 2, // also the friend window taking an unopened gift
    REPLY_GIFT_OPENED = 3,
    REPLY_GIFT_RETURNED = 4,
    REPLY_EVENT_GIFT_RETURNED = 5,
    REPLY_GIFT_WITHDRAW = 6,
    REPLY_TRADE_OFFER = 7,
    REPLY_TRADE_WITHDRAW = 8,
    REPLY_TRADE_CONFIRM = 9,
    REPLY_TRADE_REFUSE = 10,
    REPLY_TRADE_CANCEL = 11,
    REPLY_TRADE_DONE = 12,
    REPLY_REPORT_DELETE = 13,
    REPLY_BOARD = 14,
    REPLY_BOARD_DETAIL = 15,
    REPLY_RANKING = 16,
    REPLY_AWARD = 17,
    REPLY_GACHA = 18,
    REPLY_EVENT_WINDOW = 19,
    REPLY_EVENT_TRADE_OFFER = 20,
    REPLY_EVENT_TRADE_WITHDRAW = 21,
    REPLY_EVENT_TRADE_CONFIRM = 22,
    REPLY_EVENT_TRADE_REFUSE = 23,
    REPLY_EVENT_TRADE_CANCEL = 24,
    REPLY_EVENT_TRADE_DONE = 25,
    REPLY_EVENT_REPORT_DELETE = 26,
};

// connection::cancel_source: who withdrew a friend request.
enum CancelSource : int {
    CANCEL_FRIEND_WINDOW = 0,
    CANCEL_FRIEND_DETAIL = 1,
};

// What a window's setServerEnd is told.
enum ServerEnd : int {
    SERVER_END_PLAIN = 0,
    SERVER_END_LIST = 1,
    SERVER_END_RELOAD = 2,
    SERVER_END_DELETED = 3,
    SERVER_END_SENT = 4,
    SERVER_END_ANSWERED = 5,
    SERVER_END_GIFT = 6,
    SERVER_END_GIFT_RETURNED = 7,
    SERVER_END_REPORTS = 8,
    SERVER_END_GIFTS = 9,
    SERVER_END_REPORT_DELETED = 11,
    SERVER_END_TRADES = 12,
    SERVER_END_EVENT_RANKING = 13,
    SERVER_END_RANKING_REWARD = 14,
    SERVER_END_RANKING = 15,
};
