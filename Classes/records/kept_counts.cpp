/*
 * Keeps counts in the settings under a key of kind, id and private_user_id, such as "award_12_"
 * and the user's id, so users don't share counts.
 */
#include "records/kept_counts.h"

#include "engine/settings.h"

#include <string>

namespace {
std::string keyOf(Counter counter, int id)
{
    return (counter == Counter::Award ? "award_" : "request_") + std::to_string(id) + "_" +
           engine::settings().getString("private_user_id");
}
} // namespace

void keepCount(Counter counter, int id, int times)
{
    engine::settings().setInt(keyOf(counter, id), times);
    engine::settings().keep(keyOf(counter, id));
}

int keptCount(Counter counter, int id)
{
    return engine::settings().getInt(keyOf(counter, id));
}
