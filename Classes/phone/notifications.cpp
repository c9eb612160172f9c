/*
 * Schedules the phone's local reminders from the master table, or from built-in texts if reading
 * that table raises an error. Each kind has a helper that decides whether it applies and after how
 * many seconds it is due; remind then passes it to LocalNotification. The result depends on the
 * session, scene and event records at the moment of the call.
 */
#include "phone/notifications.h"

#include "engine/platform.h"
#include "phone/bridges.h"
#include "records/event_records.h"
#include "records/lessons.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/raid_records.h"
#include "records/scene_data.h"
#include "records/server_time.h"
#include "records/session.h"

#include <algorithm>
#include <cstdint>
#include <exception>
#include <limits>

namespace {

constexpr int kHourSeconds = 3600, kDaySeconds = 86400;
constexpr int kHoursAhead = 23;
constexpr int kRaidDelay = 60; // seconds, of the built-in text

// Numbers of the reminders in "master_local_communication"; each one's tag is one less.
enum Reminder {
    StaminaFull = 1,
    EventRunning = 2,
    RaidRunning = 3,
    Coins = 4,
};

void remind(const std::string& text, std::int64_t seconds, int reminder)
{
    // Caps the 64-bit delay before narrowing it to int. Tags start at 0, so StaminaFull gets tag 0
    // and Coins tag 3.
    LocalNotification::show(text, int(std::min<std::int64_t>(seconds, std::numeric_limits<int>::max())),
                            reminder - 1);
}

void remindOfStamina(const std::string& text)
{
    int missing = mynetdata->max_stamina - mynetdata->stamina;
    if (missing > 0 && mydata->scene_mode >= SCENE_PLAY) {
        // Time until full: 10 missing points at 180 seconds each give 1800 seconds. Widening first
        // keeps the product from overflowing an int.
        remind(text, std::int64_t{missing} * mynetdata->recovery_stamina_second, StaminaFull);
    }
}

// Seconds to the end while the device's clock, so many hours ahead, lies between the two dates, else -1.
double check_difftime(const std::string& start, const std::string& end, int hours)
{
    std::int64_t now = engine::now() + std::int64_t{hours} * kHourSeconds;
    std::int64_t from = ServerTime::change_timestr(start), to = ServerTime::change_timestr(end);
    // Both ends are exclusive, so a hit is above zero and -1 cannot be mistaken for one.
    return from < now && now < to ? double(to - now) : -1.0;
}

// At the first whole hour from now at which an event runs.
void remindOfEvent(const std::string& text)
{
    for (const auto& event : event_data) {
        for (int hours = 1; hours <= kHoursAhead; ++hours) {
            // An event that starts in five and a half hours is first met at hours = 6, giving a
            // delay of 21600 seconds. One hit leaves both loops, so at most one event reminder is
            // set.
            if (event->event_state <= EVENT_ASKED &&
                check_difftime(event->event_start_at, event->event_end_at, hours) >= 0) {
                remind(text, hours * kHourSeconds, EventRunning);
                return;
            }
        }
    }
}

void remindOfRaid(const std::string& text, int seconds)
{
    // The active raid must be in the table and be running; otherwise nothing is scheduled.
    if (std::any_of(master_raid.begin(), master_raid.end(), [](const auto& raid) {
            return raid->raid_id == mynetdata->active_raid_id && raid->raid_status == RAID_RUNNING;
        })) {
        remind(text, seconds, RaidRunning);
    }
}

bool inTown()
{
    return tutorialDone() && mydata->townHasSettled();
}

// Raises picojson's error at the first value of another type.
void remindFromTable()
{
    // The text column depends on the chosen language.
    const std::string detail = "text_detail" + LocalizedString::selectMasterString();
    for (picojson::value& entry : getMasterArray("master_local_communication")) {
        const picojson::value& row = entry;
        int reminder = toInt(row.get("text_id").get<double>());
        int seconds = toInt(row.get("text_time").get<double>());
        const std::string& start = row.get("text_start_at").get<std::string>();
        const std::string& end = row.get("text_end_at").get<std::string>();
        const std::string& text = row.get(detail).get<std::string>();
        // A delay of zero or less switches the row off, even for stamina and events, which work
        // out their own delay.
        if (seconds <= 0 || check_difftime(start, end, 0) < 0) {
            continue;
        }
        // Handled before the inTown() test, so this reminder can also come during the tutorial.
        if (reminder == StaminaFull) {
            remindOfStamina(text);
        } else if (!inTown()) {
            continue;
        } else if (reminder == EventRunning) {
            remindOfEvent(text);
        } else if (reminder == RaidRunning) {
            remindOfRaid(text, seconds);
        } else {
            // Coins and other numbers use the row's own delay.
            remind(text, seconds, reminder);
        }
    }
}

void remindWithoutTable()
{
    remindOfStamina(localText("ls01011", "スタミナが最大まで回復しました。"));
    if (!tutorialDone()) {
        return;
    }
    remindOfEvent(localText("ls01012", "イベント開催中！"));
    if (mydata->townHasSettled()) {
        remindOfRaid(localText("ls01013", "ミッション発生中！"), kRaidDelay);
    }
    // Needs the tutorial to be done but not a settled town, unlike the raid reminder above.
    remind(localText("ls01014", "コインは回収した？"), kDaySeconds, Coins);
}

} // namespace

void scheduleNotifications()
{
    // The pointer is tested first, as this may run before a session exists.
    if (!mynetdata || !mynetdata->flg_push) {
        return;
    }
    try {
        remindFromTable();
    } catch (const std::exception&) {
        // Rows before the faulty one have already been scheduled; the built-in reminders use the
        // same numbers and hence the same tags.
        remindWithoutTable();
    }
}
