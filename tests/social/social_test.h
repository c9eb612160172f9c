#pragma once

#include "records/list_records.h"
#include "tests/town_player.h"

// One of the two windows, in a town whose friends have sent a gift, a trade and a request.
class SocialTest : public TownPlayer
{
protected:
    using TownPlayer::TownPlayer;
    // Somebody who is "Agree" a friend, "Receive" asking, or "" neither.
    std::string somebody(const std::string& status)
    {
        const std::vector<standin::Relation> all = booked().relations;
        const auto found = std::ranges::find(all, status, &standin::Relation::status);
        return found == all.end() ? "" : found->disp_user_id;
    }
    StNotificationData report(const std::string& code, int external_id = 0, int place = 0,
                              const std::string& from = {})
    {
        StNotificationData report;
        report.notification_id = ++m_lastId;
        report.notice_code = code;
        report.notice_place = place;
        report.disp_user_id = from.empty() ? somebody("Agree") : from;
        report.external_id = external_id;
        return report;
    }
    // How many rows show this button; in rows of the game the buttons are called like their pictures.
    int rowsWith(const std::string& button)
    {
        int rows = 0;
        while (game.find(button + "[" + std::to_string(rows + 1) + "]")) {
            ++rows;
        }
        return rows;
    }

private:
    int m_lastId = 1'000'000;
};
