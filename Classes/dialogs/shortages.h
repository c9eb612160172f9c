#pragma once

#include "records/purse.h"
#include "scene/notice.h"

Notice shortageNotice(Short lack); // tells the player, where there is one with the way out of it
