#pragma once

#include "net/replies.h"

// Every reply handler, by file; reply_table.cpp says which request each belongs to.

// --- reply_account.cpp ---
void registerReply(GameReply& reply);
void loginReply(GameReply& reply);
void loginMigrationReply(GameReply& reply);
void changePassReply(GameReply& reply);
void userResumeReply(GameReply& reply);
void itemUseStaminaReply(GameReply& reply);
void recoverStamina(const std::string& since); // adds what has come back by now

// --- reply_player.cpp ---
void userGetReply(GameReply& reply);
