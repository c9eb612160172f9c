/*
 * Turns date texts into seconds and measures them against the current time. The calls with texts
 * go through now(), which works without a session; those with plain seconds read mynetdata
 * directly and need it set.
 */
#include "records/server_time.h"

#include "engine/platform.h"
#include "records/master_data.h"
#include "records/session.h"
#include "records/text.h"

#include <cstdio>

namespace {
std::int64_t now()
{
    return mynetdata && mynetdata->server_time > 0 ? mynetdata->server_time : engine::now();
}

int piece(const std::string& date, std::size_t at, std::size_t length)
{
    // substr throws when it starts past the end, so a date without a time reads its missing parts
    // as 0.
    return at < date.size() ? stoiEX(date.substr(at, length)) : 0;
}

double remaining(std::int64_t start, std::int64_t now, std::int64_t end)
{
    // Both bounds are exclusive: at the very second of the start or the end the result is -1.
    return start < now && now < end ? static_cast<double>(end - now) : -1;
}
} // namespace

int ServerTime::change_timestr(const std::string& date)
{
    std::tm fields{};
    // tm counts years from 1900 and months from 0, so "2016-03-01" gives 116 and 2.
    fields.tm_year = piece(date, 0, 4) - 1900;
    fields.tm_mon = piece(date, 5, 2) - 1;
    fields.tm_mday = piece(date, 8, 2);
    fields.tm_hour = piece(date, 11, 2);
    fields.tm_min = piece(date, 14, 2);
    fields.tm_sec = piece(date, 17, 2);
    return toInt(static_cast<double>(engine::timeFromLocal(fields)));
}

double ServerTime::check_difftime(const std::string& start, const std::string& end)
{
    return remaining(change_timestr(start), now(), change_timestr(end));
}

double ServerTime::check_difftime(int start, int end)
{
    // Before the server's time is known this uses the second noted at the previous frame, not a
    // fresh reading of the clock.
    const int now = mynetdata->server_time > 0 ? mynetdata->server_time : mynetdata->event_check_time;
    return remaining(start, now, end);
}

// With a start at 10:00 and 2 hours, 11:00 gives 3600 and 12:30 gives -1800. unlock may be null
// and is left untouched outside the period.
double ServerTime::check_unlocktime(const std::string& start, const std::string& end, int hours,
                                    std::tm* unlock)
{
    const std::int64_t from = change_timestr(start);
    if (remaining(from, now(), change_timestr(end)) < 0) {
        return -1;
    }
    const std::int64_t at = from + std::int64_t{hours} * 3600;
    if (unlock) {
        *unlock = engine::localTime(at);
    }
    // -1 is taken: it means outside the period.
    const std::int64_t left = at - now();
    return left == -1 ? 0 : static_cast<double>(left);
}

double ServerTime::sub_time(const std::string& date)
{
    return static_cast<double>(now() - change_timestr(date));
}

double ServerTime::sub_time(int seconds)
{
    const std::int64_t now =
        mynetdata->server_time > 0 ? mynetdata->server_time : mynetdata->event_check_time;
    return seconds < now ? static_cast<double>(now - seconds) : -1;
}

double ServerTime::sub_time2(const std::string& date)
{
    return -sub_time(date);
}

std::string ServerTime::add_time(int frames)
{
    const std::tm t = engine::localTime(now() + frames / kFramesPerSecond);
    char text[80];
    // The zero padding keeps each part at the offset where change_timestr reads it.
    std::snprintf(text, sizeof text, "%d-%02d-%02d %02d:%02d:%02d", t.tm_year + 1900, t.tm_mon + 1, t.tm_mday,
                  t.tm_hour, t.tm_min, t.tm_sec);
    return text;
}
