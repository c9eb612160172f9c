/*
 * Fills in the texts that pages about orders share: a guide of fixed lines and the time an event
 * has left. Both go through setOrderLabel, which looks up a key together with a Japanese text and
 * writes the result into a named child of the page. The time is worked out once per call, so it
 * stands still until setOrderTime is called again.
 */
#include "missions/order_texts.h"

#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/server_time.h"
#include "records/text.h"
#include "widgets/layout_helpers.h"

void setOrderLabel(engine::Node& page, const char* name, const char* key, const char* japanese)
{
    setChildText(&page, name, localText(key, japanese));
}

void fillOrderGuide(engine::Node& page)
{
    setOrderLabel(page, "Text_topic", "ls08508", "生産ミッションの進め方");
    setOrderLabel(page, "Text_detail_line1", "ls08509", "「オーダーリスト」にある生産品を工場で");
    setOrderLabel(page, "Text_detail_line2", "ls08510", "生産して、指定された数を回収しよう！");
    setOrderLabel(page, "Text_detail_line3", "ls08511", "");
    setOrderLabel(page, "Text_detail_line3_5", "ls08512", "オーダーを達成するたびに、報酬を獲得！");
    setOrderLabel(page, "Text_detail_line4", "ls08513", "");
    setOrderLabel(page, "Text_example_topic", "ls08514", "生産品の例");
}

void setOrderTime(engine::Node& page, int event_id)
{
    const picojson::value* event =
        findMasterRow("master_order_mission_event", "order_mission_event_id", event_id);
    const std::string end = event ? columnText(*event, "end_at") : "";
    setOrderLabel(page, "Text_time_limit", "ls03070", "残り時間：");
    // Without a row for the event, or without an end date in it, 0 is formatted and sub_time2 is
    // never given an empty text.
    setChildText(&page, "Text_time_limit_date",
                 formatDatetimeText(end.empty() ? 0 : int(ServerTime::sub_time2(end))));
}
