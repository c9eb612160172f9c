#pragma once

#include "net/replies.h"

#include <string>

// What every reply carries beside its data.

void readKeys(const ReplyObject& reply);       // key, IV and id of the next request; crystals on sale
void readServerTime(const ReplyObject& reply); // sets the clock
void readEnvelope(const ReplyObject& reply);   // game queue: versions, clock, notices, stamina, panels
void readStamina(const ReplyObject& stamina);  // the block "user_stamina" of many replies
void recoverStamina(const std::string& since); // adds what has come back by now

// The server's text for an error code; empty when there is none.
std::string errorText(const std::string& api, int code);
