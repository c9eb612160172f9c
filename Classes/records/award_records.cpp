/*
 * Keeps award counts in the settings under the award and the private_user_id, so that players on
 * one device don't share them: award 3 of user "u1" is "award_3_u1".
 */
#include "records/award_records.h"

#include "engine/settings.h"

namespace {
std::string keyOf(int award_id)
{
    return "award_" + std::to_string(award_id) + "_" + engine::settings().getString("private_user_id");
}
} // namespace

void keepCount(int award_id, int times)
{
    engine::settings().setInt(keyOf(award_id), times);
    engine::settings().keep(keyOf(award_id));
}

int keptCount(int award_id)
{
    return engine::settings().getInt(keyOf(award_id));
}
