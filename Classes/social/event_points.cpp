// The event window's page of points: five rewards, and how far the next one is.
#include "engine/sprite.h"
#include "records/event_records.h"
#include "records/goods.h"
#include "records/localized_string.h"
#include "records/session.h"
#include "records/text.h"
#include "social/event_window.h"
#include "widgets/pictures.h"

#include <algorithm>

namespace {

constexpr int kSteps = 5, kMostPoints = 9'999'999;
constexpr engine::Size kNameArea{126, 28}; // the bar of a tile
constexpr float kNameDrop = 23, kTimesY = 35, kPointsY = 17;
constexpr float kTileWidth = 130, kFirstTileX = 73, kTileY = 138;
constexpr float kObjectWidth = 76, kStampWidth = 110;
constexpr engine::Color kOrange{255, 99, 0, 255}, kRed{255, 77, 77, 255}, kGreen{0, 160, 160, 255},
    kPink{255, 54, 177, 255};

// The current event's reward for a step, or null when the tables have none. Callers have to deal
// with null: the tile then shows 0 points and gets no stamp.
const M_EVENT_EVENT_POINT_REWARD* rewardOf(int step)
{
    const auto row = std::ranges::find_if(mevent_reward, [step](const auto& reward) {
        return reward->event_id == mynetdata->event_id && reward->achieve_step == step;
    });
    return row == mevent_reward.end() ? nullptr : row->get();
}

// Builds one tile: icon, name, amount, points needed and, once reached, a stamp. The parts are
// placed by the background picture's own size, taken before the tile is scaled to its width.
engine::Ref<engine::Sprite> makeTile(const M_EVENT_EVENT_POINT_REWARD* row, const Goods& reward)
{
    auto tile = engine::make<engine::Sprite>("res/mainmenu/big_list_state.png");
    const engine::Size size = tile->size();
    const engine::Vec2 middle{size.width / 2, size.height / 2 + 3};
    // The lower bound of 1 keeps the division valid if the picture has no width.
    tile->setScale(kTileWidth / std::max(size.width, 1.0f));

    engine::Sprite& icon = addSprite(*tile, "res/award/icon_award_01.png", middle);
    showGoods(icon, reward);
    // A nonzero id means the reward is a building. It then gets a thumbnail scale of its own and
    // the words "the second one" in place of a count such as "×3".
    const int object = objectOf(reward);
    if (object != 0) {
        setThumbnailScale(&icon, object, kObjectWidth, 0, 100);
    }
    addText(*tile, nameOf(reward), {middle.x, size.height - kNameDrop}, {.size = 15, .area = kNameArea});
    addText(*tile,
            object != 0 ? localText("ls03090", "2つ目") // buildings are given once more
                        : localText("ls03094", "×") + formatNumber(reward.count),
            {size.width - 30, kTimesY}, {.size = 15, .color = kRed, .anchor = {1, 0.5f}});
    addText(*tile, formatNumber(row ? row->achieve_point : 0), {middle.x, kPointsY},
            {.size = 20, .color = kGreen});
    // Having exactly the needed points counts as reached. The test in setPointPanel is the exact
    // opposite, so a step is either stamped or still open.
    if (row && mynetdata->event_point >= row->achieve_point) {
        engine::Sprite& stamp = addSprite(*tile, "res/mission/icon_stamp.png", middle);
        stamp.setScale(kStampWidth / std::max(stamp.size().width, 1.0f));
    }
    return tile;
}

} // namespace

// Made once: the points are those of the window's opening.
void gameEvent::setPointPanel()
{
    // panelText gives null when the panel has no such label, and the color is then skipped.
    const auto write = [this](const char* name, const std::string& text, engine::Color color) {
        if (engine::Text* label = panelText(Points, name, text)) {
            label->setTextColor(color);
        }
    };
    write("event_details_text1",
          localText("ls03021", "イベント用工場の回収時に得られる「イベントポイント」を規定数ためることで、"),
          kOrange);
    write("event_details_text2", localText("ls03022", "以下の景品が入手できます。"), kOrange);
    panelText(Points, "event_point_text", localText("ls03023", "現在のイベントポイント："));
    panelText(Points, "event_point_num", formatNumber(mynetdata->event_point, kMostPoints));

    // These two stay when no step is open, because all are reached or the tables have no rewards:
    // the player is told to aim for a high rank instead.
    std::string missing = localText("ls03027", "ランキング上位入賞を");
    std::string next = localText("ls03028", "目指そう！");
    engine::Node* tiles = panel(Points);
    // Runs from step 5 down to 1, so that the last open step to write its text is the lowest. With
    // 300 points and steps at 100, 200, 500, 1000 and 2000, the missing points are set to 1700,
    // then 700, then 200, and 200 stays. This relies on the points rising with the steps.
    for (int step = kSteps; step > 0 && tiles; --step) {
        const M_EVENT_EVENT_POINT_REWARD* row = rewardOf(step);
        // A step without a row still gets a tile, with a reward of count 0, so the row of five has
        // no gap.
        const Goods reward = row ? goodsOf(*row) : Goods{.count = 0};
        const auto tile = makeTile(row, reward);
        // Step 5 stands at the first place, x 73, and step 1 four tile widths further on.
        tile->setPosition(kFirstTileX + float(kSteps - step) * tile->size().width, kTileY);
        tiles->add(tile);
        if (row && mynetdata->event_point < row->achieve_point) { // the lowest open step is the last one here
            missing = formatText(localText("ls03024", "あと%s"),
                                 formatNumber(row->achieve_point - mynetdata->event_point));
            next = formatText(localText("ls03026", "%s獲得！"), nameOf(reward));
        }
    }
    write("event_repoint_text1", missing, kPink);
    write("event_repoint_text2", next, kPink);
}
