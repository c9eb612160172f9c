// The product that a factory makes, and crystals that shorten its work.
#include "dialogs/buttons.h"
#include "dialogs/kinds.h"
#include "editor/edit.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/before.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/event_records.h"
#include "records/localized_string.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "town/building_texts.h"
#include "town/event_factory.h"
#include "town/harvest.h"
#include "widgets/pictures.h"

#include <algorithm>

namespace {

constexpr int kTypes = 2;
// An hour in two units: 108000 frames are 3600 seconds at 30 frames each. The town's buildings
// count in frames, the event's request in seconds.
constexpr int kFramesPerHour = 108000, kSecondsPerHour = 3600;
constexpr int kFactoryCrystals = 4; // an hour; all four parts of the event's factory

std::string typeName(int type)
{
    return type == 2 ? localText("ls01016", "生産タイプB") : localText("ls01015", "生産タイプA");
}

// Names the layout's parts for one side of the comparison, so that showType can fill either side
// with the same code.
struct Column
{
    const char *type, *product, *yield, *time, *picture;
};
constexpr Column kNow{"Text_category_a_Copy", "Text_name_A", "Text_category_data_a",
                      "Text_category_data_a_time", "Build_object"};
constexpr Column kNext{"Text_category_a_Copy_Copy", "Text_name_B", "Text_category_data_b",
                       "Text_category_data_b_time", "Build_object_after"};

struct Product
{
    std::string name, picture;
};

// The parts of the event's factory make what the server has told, not what the catalogue says.
Product productOf(const Build_Object& building, int type)
{
    // The parts are numbered from 1, so an ordinary building with 0 gives -1 and takes its product
    // from the catalogue.
    const int part = building.event_factory_no - 1;
    if (part < 0 || part >= int(mynetdata->event_tables[0].size())) {
        const int id = searchImageBegi(building.object_id, building.grade, type - 1);
        return {searchProductName(id), "res/product/product_icon_" + std::to_string(id) + ".png"};
    }
    // The outer index is the type, the inner one the part: type 2 of part 3 reads
    // event_tables[1][2].
    const int id = mynetdata->event_tables[std::size_t(type - 1)][std::size_t(part)];
    const auto product = std::ranges::find_if(
        mevent_production, [id](const auto& row) { return stoiEX(row->event_production_id) == id; });
    // A product without a row gets an empty name, while its picture still follows from the id.
    return {product == mevent_production.end() ? "" : (*product)->event_production_name,
            "res/event/event_production_" + std::to_string(id) + ".png"};
}

void showType(gameDialog& dialog, const Column& column, const Build_Object& building, int type)
{
    // Types count from 1, the catalogue's slots from 0.
    const int id = building.object_id, level = building.grade, slot = type - 1;
    const Product product = productOf(building, type);
    dialog.setText(column.type, typeName(type));
    dialog.setText(column.product, product.name);
    dialog.setText(column.yield, formatNumber(searchImageCoinIn(id, level, slot)));
    dialog.setText(column.time, getStringTime(searchImageCreatetime(id, level, slot)));
    if (auto* picture = dialog.part<engine::Sprite>(column.picture)) {
        ziptoSpriteTex(picture, product.picture, -1);
    }
}

// Changes only the building in memory. The caller has to record the old state before and tell the
// server after.
void startOver(Build_Object& building, int type)
{
    building.production_type = type;
    building.dirt_frames = 0;
    clearIcon(building);
}

int crystalsFor(const gameDialog& dialog)
{
    // Three hours cost 3 crystals for one building and 3 * 4 = 12 for the event's factory.
    return dialog.m_count * (dialog.m_type == DIALOG_FACTORY_SPEEDUP ? kFactoryCrystals : 1);
}

void showSpeedupCost(gameDialog& dialog)
{
    // The cost is worked out now and copied into the lambda, so a later change of m_count doesn't
    // show until this runs again.
    dialog.setText("Message_0", [price = crystalsFor(dialog)] { return ofCrystals(price); });
}

} // namespace

void buildProductionQuestion(gameDialog& dialog)
{
    if (const Build_Object* building = gameDialog::selectedBuilding()) {
        // Any stored type other than 2 counts as 1, which keeps m_production within the two types
        // that the next lines rely on.
        dialog.set_production(building->production_type == 2 ? 2 : 1);
        showType(dialog, kNow, *building, dialog.m_production);
        // Gives the other type: 2 + 1 - 1 = 2 and 2 + 1 - 2 = 1.
        showType(dialog, kNext, *building, kTypes + 1 - dialog.m_production);
    }
    for (const char* title : {"Text_category_a", "Text_category_b"}) {
        dialog.setText(title, dialog.m_type == DIALOG_FACTORY_PRODUCTION ? localText("ls07084", "生産数:")
                                                                         : localText("ls00108", "収益:"));
    }
    dialog.setTexts({{"Text_category_a_time", "ls01005", "生産時間:"},
                     {"Text_category_a_Copy_time", "ls01005", "生産時間:"},
                     {"Text_30_Copy", "ls02108", "生産タイプを変更します。"},
                     {"Text_30_Copy_Copy", "ls02138", "よろしいですか？"},
                     {"Text_30", "ls02107", "変更を行うと、生産時間はリセットされます。"}});
}

int changeProduction(gameDialog& dialog)
{
    const bool factory = dialog.m_type == DIALOG_FACTORY_PRODUCTION;
    // Switches to the other type: 1 % 2 + 1 = 2 and 2 % 2 + 1 = 1. This matches the right-hand
    // side of the question.
    const int type = dialog.m_production % kTypes + 1;
    Build_Object* building = gameDialog::selectedBuilding();
    const std::string product = building ? productOf(*building, type).name : "";
    // The event can end while the question is open; nothing is changed or sent then.
    if (factory && eventIsOver()) {
        return SE_DECIDE;
    }
    if (factory) {
        if (eventItemsLeft()) { // ready under the question
            dialog.showError("ls03043",
                             "生産タイプを変更できません。\nイベントアイテムを全て回収して下さい。");
            return SE_DECIDE;
        }
        Price price;
        // All parts are recorded before the first one is changed. In a single loop, the price sent
        // with the first part would lack the state of the others.
        for (const Build_Object* part : eventFactories()) {
            price.changes.push_back(asItStands(*part));
        }
        for (Build_Object* part : eventFactories()) {
            startOver(*part, type);
            game_cont->event_factory_reset(std::to_string(mynetdata->event_id),
                                           std::to_string(part->event_factory_no), std::to_string(type),
                                           price);
        }
        // Asked for after the resets, so that the request for the factory's state follows them.
        game_cont->event_factory_info(mynetdata->event_id);
    } else if (building) {
        gameScene* town = gameScene::sharedGameScene();
        // What is ready has to be collected first, because startOver sets the progress back to
        // zero. If that fails, the type stays as it is.
        if (town && !collectAtOnce(*town, *building)) {
            return SE_DECIDE;
        }
        // Taken after collecting, which may itself change the building, and before startOver.
        const Price price{.changes = {asItStands(*building)}};
        startOver(*building, type);
        game_cont->production_exchange(0, building->instance_id, type, price);
    }
    const std::string message =
        typeName(type) + formatText(localText("ls01042", "\n\n[%s]\n\nに切り替えました。"), product);
    gameDialog::create(factory ? DIALOG_FACTORY_PRODUCTION_DONE : DIALOG_PRODUCTION_DONE,
                       localText("ls00154", "生産"), message)
        ->showOn(&dialog, Z_FRONT);
    // Only now may the selection go, since the building was reached through it.
    deselectBuildings(dialog);
    return SE_DECIDE;
}

void buildSpeedup(gameDialog& dialog)
{
    dialog.setTexts({{"Message_1", "ls03054", "クリスタルを消費して回収時間を短縮します。"},
                     {"Message_2", "ls03063", "よろしいですか？"}});
    // The arrows change the count, and the callback then writes the new cost.
    dialog.setCountArrows(showSpeedupCost);
    for (const char* arrow : {"Button_left_arrow", "Button_right_arrow"}) {
        if (auto* button = dialog.part<engine::Button>(arrow)) {
            button->onTouch({}); // stands still
        }
    }
    showSpeedupCost(dialog);
    // The left button does the work and the right one only cancels, so the usual OK action isn't
    // used here.
    dialog.setButton("Button_use_left", button_use_left_Action);
    dialog.setButton("Button_use_right", &gameDialog::button_dialog_cancel_Action);
}

void button_use_left_Action(gameDialog& dialog, engine::Widget*)
{
    // Two hours give 2 * 108000 = 216000 frames.
    const int cost = crystalsFor(dialog), frames = dialog.m_count * kFramesPerHour;
    const bool factory = dialog.m_type == DIALOG_FACTORY_SPEEDUP;
    dialog.close();
    if (factory && eventIsOver()) {
        return;
    }
    // The event's factory is shortened as a whole, whatever is selected; otherwise the selection
    // counts.
    const std::vector<Build_Object*> working = factory ? eventFactories() : selection();
    Price price{.crystals = cost,
                .stamina = check_stamina_use(factory ? ACTION_SPEED_UP_FACTORY : ACTION_SPEED_UP)};
    for (const Build_Object* building : working) {
        // Recorded before paying and before work_frames grows, so the price holds the old
        // progress.
        price.changes.push_back(asItStands(*building));
    }
    // What got ready under the question needs no crystals any more.
    if (std::ranges::all_of(working, [](const auto* building) { return isReady(*building); }) ||
        !dialog.pays(price)) {
        // It is enough that one building is still at work for the price to be due. An empty list
        // counts as all ready and ends here too.
        return;
    }
    for (Build_Object* building : working) {
        // Added only once pays() has agreed; the server hears of it in the requests below.
        building->work_frames += frames;
    }
    if (factory) {
        // This request wants seconds, so two hours are sent as 7200, while acceleration() below
        // gets the plain count of hours.
        game_cont->event_factory_savetime(mynetdata->event_id, dialog.m_count * kSecondsPerHour, price);
    } else {
        // front() needs at least one building, which the check above ensures by returning on an
        // empty list.
        const Build_Object& building = *working.front();
        game_cont->acceleration(building.instance_id,
                                searchImageBuildCategoryType(building.object_id) == CATEGORY_FACTORY,
                                dialog.m_count, price);
    }
    playSound(SE_DECIDE);
}
