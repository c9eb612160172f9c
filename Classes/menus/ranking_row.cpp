/*
 * Builds one line of a ranking as a node, and the text for the player's own place. rankingRow
 * stacks panel, medal, picture, name, points, medal counts, friend mark and visit button at fixed
 * positions; the caller decides through the `visit` function whether the button does anything.
 * Nothing is kept here between calls, and ranks past kLastRankingPlace are shown without a number.
 */
#include "menus/ranking_row.h"

#include "engine/button.h"
#include "engine/sprite.h"
#include "records/localized_string.h"
#include "records/text.h"
#include "records/town.h"
#include "widgets/button_anm.h"
#include "widgets/pictures.h"

#include <algorithm>

namespace {

constexpr engine::Size kRowSize{650, 58}, kButtonSize{64, 42};
constexpr float kMiddle = 29, kPictureX = 79.5f, kPictureWidth = 46, kButtonX = 609;
constexpr engine::Color kInk{114, 90, 64, 255}, kNameInk{245, 255, 139, 255};

// The first three have medals of their own; the others share one, with their rank on it.
void addMedal(engine::Node& line, int rank, engine::Color ink)
{
    // Ranks 1 to 3 pick medal_1 to medal_3. Zero and negative ranks are raised to 0 and get the
    // shared medal with no text on it.
    if (rank < 4) {
        addSprite(line, "res/ranking/medal_" + std::to_string(std::max(rank, 0)) + ".png", {27, kMiddle});
        return;
    }
    const struct
    {
        int below;
        float size;
    } looks[] = {{10, 28}, {100, 26}, {1000, 17}, {kLastRankingPlace + 1, 11}};
    // The bounds rise, so the first one above the rank fits: 57 is not below 10 but is below 100,
    // giving size 26. Rank 5000 still gets 11; 5001 finds none and becomes a dash.
    const auto look = std::ranges::find_if(looks, [&](const auto& one) { return rank < one.below; });
    const bool ranked = look != std::end(looks);
    addSprite(line, "res/ranking/medal_0.png", {27, 25});
    addText(line, ranked ? formatNumber(rank) : "-", {27, 25},
            {.size = ranked ? look->size : looks[0].size, .color = ink, .area = {60, 60}});
}

void addVisitButton(engine::Node& line, int place, std::function<void()> visit)
{
    // An empty function means no visit: the button gets the off picture and no handlers. The
    // picture must be chosen before `visit` is moved into the click handler below.
    const char* look = visit ? "res/ranking/btn_access.png" : "res/friend/btn_visit_mini_off.png";
    auto button = engine::make<engine::Button>(look, look);
    button->setSize(kButtonSize);
    button->setAnchor(0.5f, 0.5f);
    button->setPosition(kButtonX, kMiddle);
    if (visit) {
        button->onClick([visit = std::move(visit)](engine::Widget&) { visit(); });
        button->onTouch(ButtonAnm::normal_anm);
    }
    line.add(button, 0, "visit" + std::to_string(place));
}

} // namespace

StFriendData ownerOf(const StRankingInfo& row)
{
    // Only the id, the name and the friend status are copied; the other fields keep their
    // defaults.
    StFriendData owner;
    owner.disp_user_id = row.disp_user_id;
    owner.nickname = row.user_name;
    owner.friend_request_status = row.friend_request_status;
    return owner;
}

std::string ownRankingPlace(int rank, int points)
{
    // The dash stays for a rank of 0 or less, which is also what the window passes while it waits.
    // Rank 5000 is still printed as a number, 5001 as out of the ranking.
    std::string place = "-";
    if (rank > kLastRankingPlace) {
        place = localText("ls00300", "ランク外");
    } else if (rank > 0) {
        place = formatNumber(rank);
    }
    return "Point:" + formatNumber(points) + "  RANKING:" + place;
}

engine::Ref<engine::Node> rankingRow(const StRankingInfo& row, engine::Color rankInk,
                                     ProfilePictures& pictures, std::function<void()> visit)
{
    auto line = engine::make<engine::Node>();
    line->setSize(kRowSize);
    addSprite(*line, row.profile_color == "red" ? "res/ranking/panel_pink.png" : "res/ranking/panel_blue.png",
              {376, kMiddle});
    addMedal(*line, row.rank, rankInk);
    pictures.add(*line, row.disp_user_id, row.profile_avatar_image, {kPictureX, kMiddle}, kPictureWidth);
    addSprite(*line, "res/ranking/image_waku.png", {kPictureX, kMiddle});

    // One look serves all the texts that follow; colour and area are changed on the way, so the
    // order of these calls matters.
    TextLook look{.color = kNameInk, .area = {287, 40}, .anchor = {0, 0.5f}, .align = engine::Align::Left};
    addText(*line, row.user_name, {120, 46}, look);
    look.color = kInk;
    addText(*line, formatNumber(row.ranking_point), {128, 15}, look);
    // The three counts land at 455, 505 and 555.
    float x = 455; // beside the medals of the panel
    for (const int count : {row.gold_count, row.silver_count, row.bronze_count}) {
        look.area = {24, 20};
        addText(*line, formatNumber(count), {x, 15}, look);
        x += 50;
    }
    const char* mark = friendMark(row.friend_request_status);
    // The mark is left out when the status has none, and on the player's own row.
    if (mark && row.disp_user_id != ownTown().disp_user_id) {
        addSprite(*line, mark, {562, 46}).setScale(0.65f);
    }
    addVisitButton(*line, row.list_index, std::move(visit));
    return line;
}
