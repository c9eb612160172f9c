// The event window's pages without a list: items and building, help.
#include "engine/sprite.h"
#include "records/catalogue_lookups.h"
#include "records/event_records.h"
#include "records/localized_string.h"
#include "records/people_object.h"
#include "records/server_time.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "social/event_window.h"
#include "social/trade_items.h"
#include "town/event_factory.h"
#include "widgets/figures.h"
#include "widgets/pictures.h"

#include <algorithm>

namespace {

// Upper limits handed to the number formatting: up to 9999 for what the player holds, up to 999
// for what a step needs.
constexpr int kMostHeld = 9999, kMostNeeded = 999;

constexpr float kBuildingWidth = 129.6f, kBuildingRise = 10;
// The building is shown at its look 5, which the caption below it also tells: "building Lv5
// stage".
constexpr int kLastStepLook = 5;
constexpr engine::Color kInk{114, 90, 64, 255};

constexpr float kGuideScale = 0.3f, kPulseScale = 0.8f, kPulseSeconds = 0.5f;
constexpr engine::Vec2 kGuideOffset{12, 70}; // from the arrow to the next page
constexpr int kGuideZ = 4;

// How much of one product the step up to the given level takes in the current event. A row has to
// match in event, level and product together; without one the result is 0, which setItemnum then
// writes as the needed amount.
int needed(int product, int level)
{
    const auto row = std::ranges::find_if(mevent_object_grade, [&](const auto& grade) {
        return grade->event_id == mynetdata->event_id && grade->event_object_lv == level &&
               grade->event_production_id == product;
    });
    return row == mevent_object_grade.end() ? 0 : (*row)->event_production_volume;
}

} // namespace

// --- items and building ----------------------------------------------------------------------------

void gameEvent::setItemPanel()
{
    // Without a running event the object id is 0, and the lookups for picture, type and name are
    // still made with that id.
    const EVENT_DATA* event = runningEvent();
    const int object = event ? event->sp_object_id : 0;
    if (auto* building = partOf<engine::Sprite>(Items, "Build_object")) {
        std::string picture;
        searchImageName(picture, object, 0, kLastStepLook, 1);
        ziptoSpriteTex(building, picture, searchImageBuildType(object), object, 1);
        setThumbnailScale(building, object, kBuildingWidth, 0, 100);
        // The move is relative to the place in the layout, and addText adds a new caption, so this
        // method has to run once per window. A second call would lift the building another 10 and
        // put a second caption on it.
        building->setPosition(building->x(), building->y() + kBuildingRise);
        addText(*building, localText("ls02014", "※建築Lv5段階目"), {building->size().width / 2, -36},
                {.size = 36, .color = kInk, .area = {building->size().width, 40}});
    }
    panelText(Items, "Build_text", searchImageBuildName(object));
    panelText(Items, "event_time", localText("ls02008", "イベント終了まで"));
    panelText(Items, "item_title", localText("ls07016", "全てのアイテムを規定数集めて"));
    panelText(Items, "item_title_2", localText("ls07017", "建物をステップアップさせよう！"));
    // One label for each product slot. The part names count from 1, so slot 0 goes to
    // "item_title1" and slot 4 to "item_title5"; "item_title2" is thus another part than
    // "item_title_2" above.
    const std::pair<const char*, const char*> colours[] = {
        {"ls00111", "赤:"}, {"ls00112", "青:"}, {"ls00113", "黄:"}, {"ls00114", "緑:"}, {"ls00115", "紫:"}};
    for (int slot = 0; slot < std::ssize(colours); ++slot) {
        panelText(Items, ("item_title" + std::to_string(slot + 1)).c_str(),
                  localText(colours[slot].first, colours[slot].second));
    }
    // These two write what can change while the window is open. update repeats the first on the
    // items page, and set_layout the second whenever that page is turned to.
    showTimeLeft();
    setItemnum();
}

// What is there of the event's five products, and what the next step takes.
void gameEvent::setItemnum()
{
    // The level starts at 1 with nothing built, hence the minus one. At level 3 the text is "2 /
    // 5", the amounts are those for level 4, and the first two slots carry the clear mark, since 1
    // and 2 are below 3.
    const int level = ownTown().event_level;
    panelText(Items, "Build_lv", std::to_string(level - 1) + " / 5");
    int slot = 0;
    for (const TradeItem& item : tradeItems(true)) {
        const std::string number = std::to_string(++slot);
        // At the last level there is no next step to look up, so the held amount stands alone.
        panelText(Items, ("item_num" + number).c_str(),
                  level >= kLastEventLevel ? formatNumber(item.held, kMostHeld)
                                           : to_stringEX(item.held, kMostHeld) + "/" +
                                                 formatNumber(needed(item.id, level + 1), kMostNeeded));
        if (auto* picture = partOf<engine::Sprite>(Items, ("item" + number).c_str())) {
            // With id 0 no picture is loaded at all, and a picture that can't be set is hidden
            // too, so the slot doesn't keep the layout's own image.
            picture->setVisible(item.id != 0 && picture->setTexture(item.picture));
        }
        showIn(Items, ("event_item_clear" + number).c_str(), slot < level);
    }
}

// Called from setItemPanel and then by update while the items page is shown. The text is worked
// out anew each time instead of counting down a stored number, and it is empty when no event runs.
void gameEvent::showTimeLeft()
{
    const EVENT_DATA* event = runningEvent();
    panelText(Items, "event_time_num",
              event ? formatDatetimeText(
                          int(ServerTime::check_difftime(event->event_start_time, event->event_end_time)))
                    : "");
}

// --- how to play -----------------------------------------------------------------------------------

void gameEvent::setHelpPanel()
{
    // The arrows shrink to 0.8 in half a second and grow back in another half, so one beat takes a
    // second.
    for (const char* name : {"Button_left", "Button_right"}) {
        if (auto* arrow = partOf<engine::Button>(HowToPlay, name)) {
            arrow->run(engine::repeatForever(engine::sequence(
                {engine::scaleTo(kPulseSeconds, kPulseScale), engine::scaleTo(kPulseSeconds, 1)})));
        }
    }
    auto guide = makeCitizen(kGuide);
    guide->setScale(kGuideScale);
    guide->play(mynetdata->chara_motion);
    if (auto* arrow = partOf<engine::Button>(HowToPlay, "Button_right")) {
        // The arrow's position is relative to its panel, but the guide becomes a child of m_root.
        // The point goes through stage coordinates so that the offset starts from the same spot on
        // the screen.
        const engine::Vec2 place = m_root->fromStage(panel(HowToPlay)->toStage(arrow->position()));
        guide->setPosition(place + kGuideOffset);
    }
    // As a child of m_root the guide doesn't vanish with the help panel; setTabColor shows and
    // hides it. That method uses m_guide unchecked, so this has to run before the first tab is
    // opened.
    m_guide = m_root->add(guide, kGuideZ);
}

// Fills the help page from the manual's row for the current event. pages() counts from 0 and
// page_index from 1, so the first page looks for index 1. The number of pages is set first, from
// the rows of this event alone.
void gameEvent::setHelppage()
{
    const auto isOfEvent = [](const auto& row) { return row->event_id == mynetdata->event_id; };
    pages().count(int(std::ranges::count_if(mevent_manual, isOfEvent)));
    const auto row = std::ranges::find_if(mevent_manual, [&](const auto& page) {
        return isOfEvent(page) && page->page_index == pages().page() + 1;
    });
    // Without a matching row the former text and picture stay.
    if (row != mevent_manual.end()) {
        panelText(HowToPlay, "howtoplay_text", (*row)->detail_text);
        if (auto* picture = partOf<engine::Sprite>(HowToPlay, "howtoplay_img")) {
            picture->setTexture("res/event/" + (*row)->resource_name);
        }
    }
}
