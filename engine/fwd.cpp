#include "engine/fwd.h"
