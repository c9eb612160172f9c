#pragma once

#include "net/notices.h"
#include "records/purse.h"

Notice shortageNotice(Short lack); // tells the player, where there is one with the way out of it
