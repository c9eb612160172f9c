#pragma once

#include "net/replies.h"
#include "records/list_records.h"

// Rows that several lists of replies share.

int looseNumber(const ReplyObject& row, const char* name);            // as a number or as a text
std::string pictureVersion(const ReplyObject& row, const char* name); // of a player's picture

StNotificationData readNotification(const ReplyObject& row, int index);
// A friendship counts for the missions, each report of one only once.
void countFriendship(const StNotificationData& report);
void friendMade(); // one friend more, for the missions too

// What the lists leave out: the same player comes with more or less in each.
enum class FriendRow {
    Friend,      // of the friend window
    BoardFriend, // without his need for cleaning
    EventFriend,
    Request,
    Found, // by a search: no items
};
StFriendData readFriend(const ReplyObject& row, int index, FriendRow kind);
