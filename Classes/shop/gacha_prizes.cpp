/*
 * Helpers that the gacha screens share: the price of a draw in crystals, the card that shows a
 * prize, and the state of the buttons that draw. The price comes from the master table's row for
 * the current gasha_id, and showPayable() compares it with what the player owns. prizeCard()
 * stacks backgrounds, picture, name, stars and an optional mark on one button, to which the caller
 * attaches the tap.
 */
#include "shop/gacha_prizes.h"

#include "engine/sprite.h"
#include "records/catalogue_lookups.h"
#include "records/items.h"
#include "records/master_data.h"
#include "records/player_state.h"
#include "records/session.h"
#include "widgets/pictures.h"
#include "widgets/rows.h"

#include <algorithm>

namespace {

constexpr engine::Size kCard{184, 222};
constexpr engine::Vec2 kMiddle{kCard.width / 2, kCard.height / 2};
constexpr engine::Vec2 kName{92, 194}, kPicture{92, 112}, kFirstStar{92, 27}, kMark{32, 62};
constexpr engine::Size kPictureBox{150, 108}, kNameArea{164, 36};
constexpr float kNameFont = 22, kStarStep = 31;
constexpr int kMostStars = 5;
constexpr engine::Color kGrey{128, 128, 128, 255};

const char* cardPicture(int rarity)
{
    return rarity > kRarePrize    ? "res/gasya/gasya_icon_bg_red.png"
           : rarity == kRarePrize ? "res/gasya/gasya_icon_bg_blue.png"
                                  : "res/gasya/gasya_icon_bg.png";
}

void addPicture(engine::Node& card, int object_id)
{
    std::string file;
    searchImageName(file, object_id, 0, 1, 1);
    engine::Sprite* picture = &addSprite(card, "", kPicture);
    ziptoSpriteTex(picture, file, 0, object_id, 1);
    const engine::Size size = picture->size();
    // Only shrinks: a picture of 300 × 108 fits the box of 150 × 108 at 0.5, a smaller one stays
    // at 1. A list rate of 80 percent then turns 0.5 into 0.4.
    const float fit = std::min({1.0f, kPictureBox.width / size.width, kPictureBox.height / size.height});
    picture->setScale(fit * float(searchListRate(object_id, 1)) * 0.01f);
}

} // namespace

int gachaCrystals(int draws)
{
    double once = 0;
    for (const picojson::value& row : masterRows("master_gasha_id")) {
        if (columnInt(row, "gasha_id") == mynetdata->gasha_id) {
            once = columnInt(row, "gasha_cristals");
        }
    }
    // Every count but 1 is charged as eleven draws: at 30 crystals for one, 300. Without a row for
    // the current gacha the price is 0.
    return toInt(draws == 1 ? once : once * kElevenPrice);
}

engine::Ref<engine::Button> prizeCard(const StGachaInfo& prize)
{
    auto card = engine::make<engine::Button>();
    card->setSize(kCard);
    addSprite(*card, "res/gasya/gasya_icon_bg2.png", kMiddle);
    addSprite(*card, cardPicture(prize.rarity_id), kMiddle);
    addPicture(*card, prize.object_id);

    auto name =
        engine::make<engine::Text>(searchImageBuildName(prize.object_id), kNameFont, engine::kGameFont);
    name->setAnchor(0.5f, 0.5f);
    name->setPosition(kName);
    name->setAlign(engine::Align::Center, engine::VAlign::Center);
    name->setArea(kNameArea);
    card->add(name);

    // Rarity 3 gets four stars. They spread evenly around the middle, here at x 45.5, 76.5, 107.5
    // and 138.5.
    const int stars = std::clamp(prize.rarity_id + 1, 1, kMostStars);
    for (int i = 0; i < stars; ++i) {
        const float aside = (float(i) - float(stars - 1) / 2) * kStarStep;
        addSprite(*card, "res/gasya/gasya_icon_bg_star.png", kFirstStar + engine::Vec2{aside, 0});
    }

    int kind = 0, character = 0;
    std::string raid;
    // Both marks share one place, so the raid is asked about only if the event has none to show.
    if (getEventSpBuild(prize.object_id, &kind)) {
        addSprite(*card, "res/mainmenu/tk_event_mini_icon.png", kMark);
    } else if (getRaidSpBuild(prize.object_id, &character, &raid)) {
        addSprite(*card, "res/mainmenu/tk_raid_mini_icon.png", kMark);
    }
    return card;
}

void showPayable(engine::Button* button, GachaPayment payment, int draws)
{
    // A missing button is passed over, so callers can hand in the result of part() unchecked.
    if (button) {
        const bool enough = payment == GACHA_CRYSTALS
                                ? crystalAll() >= gachaCrystals(draws)
                                : searchItemVolume(ITEM_GACHA_TICKET) >= (draws == 1 ? 1 : kElevenPrice);
        button->setColor(enough ? engine::kWhite : kGrey);
        button->setTouchable(enough || payment == GACHA_CRYSTALS);
    }
}
