/*
 * Measures the gacha screens by their slowest frame: eleven cards turning up, a line-up of 1,000
 * rows opening, and its pages turning. The game is first led into the town and then to the gacha
 * scene; the line-up is enlarged before its popup is made. Times are the processor time of this
 * thread, so waiting doesn't count.
 */
#include "bench.h"

#include "engine/director.h"
#include "engine/loop.h"
#include "records/catalogue.h"
#include "records/master_data.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "shop/gacha_lineup.h"
#include "shop/gacha_main.h"
#include "shop/gacha_result.h"
#include "standin/desktop/way_in.h"

#include <algorithm>

namespace {

constexpr int kRows = 1000, kCardFrames = 700, kPageTurns = 40;
// kFrame is in seconds and kLimit in milliseconds; both stand for 30 frames a second.
constexpr double kFrame = 1.0 / 30, kLimit = 33;
constexpr int kRarest = 4;

// Every prize is another building, and all are announced.
std::vector<StGachaInfo> elevenPrizes()
{
    std::vector<StGachaInfo> prizes;
    for (const auto& object : buildingImageData) {
        // Each object is met once, so no prize repeats; with too few buildings the list is
        // shorter.
        if (object->build_type == BUILD_BUILDING && prizes.size() < kElevenDraws) {
            prizes.push_back({.object_id = object->object_id, .rarity_id = kRarest});
        }
    }
    return prizes;
}

void enlargeLineup()
{
    picojson::array& rows = getMasterArray("master_gasha_lottery");
    // Noted before the table grows, so that only original rows are copied, over and over: with 300
    // known, row 300 is made from row 0. The table needs at least one row.
    const std::size_t known = rows.size();
    for (int i = 0; int(rows.size()) < kRows; ++i) {
        picojson::value row = rows[std::size_t(i) % known];
        row.get<picojson::object>()["gasha_id"] = picojson::value(double(mynetdata->gasha_id));
        rows.push_back(row);
    }
}

template <class Work> double ownWork(Work work)
{
    const double start = bench::workOfThisThread();
    work();
    return bench::workOfThisThread() - start;
}

double slowestFrame(int frames)
{
    double slowest = 0;
    for (int i = 0; i < frames; ++i) {
        // The maximum is kept because an average would hide a single long frame.
        slowest = std::max(slowest, ownWork([] { engine::frame(kFrame); }));
    }
    return slowest;
}

} // namespace

BENCH(gacha)
{
    standin::Driver game({.drawnEach = 30});
    standin::enterTown(game);
    engine::director().push(gachaMain::createScene());
    game.frames(30);
    gachaMain& gacha = *gachaMain::sharedgachaMain();

    engine::Node* result = gacha.add(engine::make<gachaResultPopup>(elevenPrizes()));
    // 700 frames are a good 23 seconds of game time.
    bench::limit("gacha, slowest frame while eleven cards turn up", slowestFrame(kCardFrames), kLimit);
    // Taken away so that its work doesn't enter the next figures.
    result->removeFromParent();

    enlargeLineup();
    bench::limit("gacha, opening a line-up of 1,000", ownWork([&] {
                     gacha.add(engine::make<gachaResultHistoryPopup>());
                     engine::frame(kFrame);
                 }),
                 kLimit);
    double slowest = 0;
    for (int i = 0; i < kPageTurns; ++i) {
        // Looked up anew for each turn, so no pointer is kept across a page change. Touches are
        // given in stage coordinates, hence the conversion from the parent's.
        const engine::Node* arrow = game.find("Button_right");
        const engine::Vec2 place = arrow->parent()->toStage(arrow->position());
        for (const auto phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) {
            game.touch(phase, 0, place.x, place.y);
            // Press and release get a frame each, so 40 turns give 80 timed frames.
            slowest = std::max(slowest, slowestFrame(1));
        }
    }
    bench::limit("gacha, turning its page", slowest, kLimit);
}
