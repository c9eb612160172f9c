/*
 * Times the trade catalogue with 1,000 rows: opening it, turning its pages and going over to the
 * items. The records are padded before the menu is opened, and then each step is a click on a real
 * button with one frame after it. For the pages the slowest turn counts, not the median, as one
 * late page is what a player would notice.
 */
#include "bench.h"

#include "engine/button.h"
#include "engine/loop.h"
#include "records/master_data.h"
#include "records/shop_records.h"
#include "scene/game_scene.h"
#include "shop/premium_menu.h"
#include "standin/desktop/way_in.h"

// Turning the pages of the trade catalogue, pictures that were never shown included.

namespace {

constexpr int kRows = 1000, kPages = 20;
constexpr float kFrame = 1.0f / 30;
constexpr double kOpened = 33, kTurned = 20; // milliseconds; a phone takes longer

void fillCatalogue()
{
    // The count before any copy, so that only original rows are repeated. There must be at least
    // one.
    const std::size_t known = shopdata.size();
    for (const auto& row : shopdata) {
        // Done before the copying, so that the copies have this type too and all rows belong to
        // one list.
        row->shop_type = "citymedal";
    }
    for (std::size_t row = known; row < kRows; ++row) {
        shopdata.push_back(std::make_unique<ShopData>(*shopdata[row % known]));
    }
    picojson::array& items = getMasterArray("master_item_shop");
    for (std::size_t row = items.size(); row < kRows; ++row) {
        // Repeats the first seven items, which must exist. The row is copied into a value of its
        // own before the array grows.
        items.push_back(picojson::value(items[row % 7]));
    }
}

double click(standin::Driver& game, const char* name)
{
    // Found before the clock starts, so the search isn't counted. The button must be there, as it
    // is used at once.
    auto* button = game.find<engine::Button>(name);
    const double start = bench::workOfThisThread();
    button->click();
    engine::frame(kFrame, true);
    return bench::workOfThisThread() - start;
}

} // namespace

BENCH(catalogue)
{
    standin::Driver game({.drawnEach = 30, .date = "2016-11-01 12:00:00"});
    standin::enterTown(game);
    fillCatalogue();
    game.until([] {
        // Asked again on each try until the menu exists, since a request made too early may come
        // to nothing.
        gameScene::sharedGameScene()->button_premium_Action();
        return gamePremiumMenu::sharedGamePremiumMenu() != nullptr;
    });
    game.frames(10);
    bench::limit("catalogue of 1,000, opening it", click(game, "Button_trade"), kOpened);
    double slowest = 0;
    // Opening has shown the first page, so 19 turns make 20 pages.
    for (int page = 1; page < kPages; ++page) {
        slowest = std::max(slowest, click(game, "ItemTrade_panel/Button_right"));
    }
    bench::limit("catalogue of 1,000, turning a page", slowest, kTurned);
    bench::limit("catalogue of 1,000, the items", click(game, "Button_itemTicket"), kTurned);
}
