// What has been delivered for an order slides down from the top of the screen, one product after the other.
#include "engine/actions.h"
#include "engine/sprite.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/order_records.h"
#include "records/scene_data.h"
#include "records/screen.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "scene/shows.h"
#include "widgets/layout_helpers.h"
#include "widgets/pictures.h"

#include <algorithm>

namespace {

// Both are scaled by g_windowHeightRate where they are used. The larger y lies higher, so the
// panel comes down 95 units to be seen and goes back up to hide.
constexpr float kHiddenY = 480, kShownY = 385;
constexpr float kSlideSeconds = 0.2f, kShownSeconds = 0.6f;
constexpr float kIconWidth = 30;
constexpr int kMostShown = 999;

// The first matching row wins, capped at 999. A pair without a row gives 0, which then caps the
// delivered volume of its queue entry at 0 as well.
int quantityOf(int order_mission_id, int production_id)
{
    for (const picojson::value& row : getMasterOrderMissionProduction()) {
        if (columnInt(row, "order_mission_id") == order_mission_id &&
            columnInt(row, "production_id") == production_id) {
            return std::min(columnInt(row, "production_quantity"), kMostShown);
        }
    }
    return 0;
}

void slideIn(engine::Node& panel)
{
    const float x = panel.x();
    panel.setVisible(true);
    // Hiding has to come last: the visible panel is what holds back the next entry. One entry
    // takes 0.2 + 0.6 + 0.2 = 1 second.
    panel.run(engine::sequence({engine::moveTo(kSlideSeconds, {x, kShownY * g_windowHeightRate}),
                                engine::delay(kShownSeconds),
                                engine::moveTo(kSlideSeconds, {x, kHiddenY * g_windowHeightRate}),
                                engine::call([&panel] { panel.setVisible(false); })}));
}

} // namespace

void gameScene::addOrderProgressViewQueue(int order_mission_id, int production_id, int volume)
{
    const int quantity = quantityOf(order_mission_id, production_id);
    // More than was ordered counts as just complete: a volume of 12 for a quantity of 10 is queued
    // as 10 of 10.
    order_progress.push_back({order_mission_id, production_id, std::min(volume, quantity), quantity});
}

// Keeps the queued entries of the given order and drops those of every other order.
void gameScene::removeOrderProgressViewQueue(int order_mission_id)
{
    std::erase_if(order_progress,
                  [=](const OrderProgress& entry) { return entry.order_mission_id != order_mission_id; });
}

// Starts at most one entry per call, and only while the scene is quiet and its mode lies between
// SCENE_PLAY and SCENE_DESIGN_SELECTED. Until then the entries wait in the order they were added.
void gameScene::update_order_progress_view()
{
    engine::Node* panel =
        !order_progress.empty() && mainMenuLayout ? mainMenuLayout->child("Panel_order_progress") : nullptr;
    if (!panel || panel->visible() || !isQuiet() || mydata->scene_mode < SCENE_PLAY ||
        mydata->scene_mode > SCENE_DESIGN_SELECTED) {
        return;
    }
    // Taken as a copy, because the erase on the next line would invalidate a reference to the
    // front.
    const OrderProgress entry = order_progress.front();
    order_progress.erase(order_progress.begin());
    setChildText(panel, "Text_progress_title", gLocalizedString.localizedString("ls08500", "オーダー"));
    setChildText(panel, "Text_progress_value",
                 std::to_string(entry.volume) + "/" + std::to_string(entry.quantity));
    if (auto* icon = panel->find<engine::Sprite>("Sprite_progress_icon")) {
        icon->setTexture(searchProductIconResName(entry.production_id));
        if (const float width = icon->size().width; width > 0) {
            icon->setScale(kIconWidth / width);
        }
    }
    slideIn(*panel);
}
