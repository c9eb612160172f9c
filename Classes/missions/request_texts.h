#pragma once

#include "engine/node.h"

struct MASTER_MISSION;

// Fills "Mission_normal" or "Mission_result" with a request: who asks, for what, and what there is for it.
void fillRequest(engine::Node& page, const MASTER_MISSION& mission, bool rewardDelivered);

// Who talks: a citizen, or the guide, in the place of "Sprite_chara".
void showFigure(engine::Node& page, int citizen_id);
void scaleToHeight(engine::Node& node, float height);
