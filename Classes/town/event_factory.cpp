#include "town/event_factory.h"

#include "records/event_records.h"
#include "records/localized_string.h"
#include "records/server_time.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "scene/notice.h"

#include <algorithm>

std::vector<Build_Object*> eventFactories()
{
    std::vector<Build_Object*> parts;
    for (const auto& object : build_objects) {
        if (object->event_factory_no > 0) {
            parts.push_back(object.get());
        }
    }
    return parts;
}

bool eventItemsLeft()
{
    return std::ranges::any_of(build_objects,
                               [](const auto& object) { return object->icon_state == ICON_EVENT_PRODUCT; });
}

const EVENT_DATA* runningEvent()
{
    const auto event = std::ranges::find_if(
        event_data, [](const auto& row) { return row->event_id == mynetdata->event_id; });
    return event == event_data.end() ? nullptr : event->get();
}

bool eventIsOver()
{
    const EVENT_DATA* event = runningEvent();
    return !event || gameScene::check_difftime(event->event_start_time, event->event_end_time) < 0;
}

const M_EVENT_FACTORY_GRADE* nextFactoryGrade()
{
    const auto grade = std::ranges::find_if(mevent_factory_grade, [](const auto& row) {
        return row->event_id == mynetdata->event_id && row->object_lv - 1 == mynetdata->factory_level;
    });
    return grade == mevent_factory_grade.end() ? nullptr : grade->get();
}

bool isFactoryLocked(int hours, std::tm& moment)
{
    const EVENT_DATA* event = runningEvent();
    return event &&
           ServerTime::check_unlocktime(event->event_start_at, event->event_end_at, hours, &moment) >= 0;
}

FactoryRise nextFactoryRise()
{
    const M_EVENT_FACTORY_GRADE* grade = nextFactoryGrade();
    FactoryRise rise{.scouts = grade ? grade->condition_count : 0};
    rise.locked = isFactoryLocked(grade ? grade->unlock_hour_count : 0, rise.moment);
    return rise;
}

std::string scoutsText(const FactoryRise& rise)
{
    return rise.isOpen() ? std::to_string(mynetdata->scout_count) + "/" + std::to_string(rise.scouts)
                         : "--/--";
}

UnlockLines unlockLines(const std::tm& moment)
{
    char date[32] = "";
    std::strftime(date, sizeof date, "%Y/%m/%d %H:%M", &moment);
    const std::string first =
        formatText(localText("ls03091", "建物レベル%dへのアップグレードは"), mynetdata->factory_level + 1);
    const std::string from = localText("ls03092", "%sから"),
                      possible = localText("ls03093", "可能になります。");
    // The date stands at the end in English.
    return !inEnglish() ? UnlockLines{first, formatText(from, date), possible}
                        : UnlockLines{first, from, formatText(possible, date)};
}
