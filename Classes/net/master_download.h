#pragma once

struct GameReply;

// The list of master tables has come: what is out of date gets fetched.
void masterListReply(GameReply& reply);
