/*
 * Two dialogs around a draw: one tells that crystals are too few and can open the shop on top of
 * itself, the other lists the chances of each rarity. For the latter readRates() collects the
 * standard rates and those of the gacha in gasha_id, and showRates() lays them out in one column
 * if they agree and in two if they don't.
 */
#include "shop/gacha_popups.h"

#include "phone/game_sound.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/session.h"
#include "shop/crystal_shop.h"

#include <algorithm>
#include <array>

namespace {

constexpr int kShopZ = 1;
constexpr int kStandardGacha = 1, kRarities = 4, kStars = 5;
constexpr engine::Vec2 kOneColumn{54, -25}; // how far a single column moves to the middle

// Percent, the most common rarity first.
using Rates = std::array<int, kRarities>;

struct GachaRates
{
    Rates standard{}, current{};
};

// Both sets start at zero, so a rarity without a row shows 0%. A standard row fills both sets and
// a row of the current gacha then overwrites its own, so rarities it doesn't list keep the
// standard rate; this relies on the standard rows coming first in the table.
GachaRates readRates()
{
    GachaRates rates;
    for (const picojson::value& row : masterRows("master_gasha_rarity_lottery")) {
        const int gacha = columnInt(row, "gasha_id");
        // Ids below 1 count as 1 and those above 4 are skipped, so that place stays within 0 to 3.
        const int rarity = std::max(columnInt(row, "gasha_rarity_id"), 1);
        if (rarity > kRarities) {
            continue;
        }
        const std::size_t place = std::size_t(rarity - 1);
        // The table holds hundredths of a percent and the fraction is cut off: 7050 becomes 70.
        const int percent = columnInt(row, "gasha_rarity_probability") / 100;
        if (gacha == kStandardGacha) {
            rates.standard[place] = rates.current[place] = percent;
        } else if (gacha == mynetdata->gasha_id) {
            rates.current[place] = percent;
        }
    }
    return rates;
}

} // namespace

gachaNotEnoughPopup::gachaNotEnoughPopup()
{
    load("gachaNotEnoughPopup.csd");
    setText("Title_text", "ls00026", "クリスタル不足エラー");
    setText("Text_4", "ls00036", "クリスタルが不足しています！");
    setText("Text_5", "ls02171", "ショップでクリスタルを\n購入しましょう！");
    const auto closes = [this](engine::Widget*) {
        end();
        playSound(SE_CANCEL);
    };
    setCloseButton("Button_dialog_close", closes);
    setButton("Button_crystal_cancel", closes);
    setButton("Button_crystal", &gachaNotEnoughPopup::button_crystal);
}

void gachaNotEnoughPopup::button_crystal(engine::Widget*)
{
    if (const engine::Ref<gameClystalShop> shop = gameClystalShop::create()) {
        add(shop, kShopZ, kShopZ);
        playSound(SE_DECIDE);
    }
}

gachaOfferPopup::gachaOfferPopup()
{
    load("gachaOfferPopup.csd");
    setText("Title_text", "ls00037", "提供割合");
    show("Button_close", false);
    setCloseButton("Button_ok", [this](engine::Widget*) {
        end();
        playSound(SE_CANCEL);
    });
    showRates();
}

void gachaOfferPopup::showRates()
{
    const auto [standard, current] = readRates();
    const bool special = standard != current;
    const auto place = [&](const std::string& name, bool visible = true) {
        if (engine::Node* node = m_root->child(name)) {
            node->setVisible(visible);
            // The shift adds to the present position, so showRates() may run only once for each
            // popup, as the constructor does.
            if (!special) {
                node->setPosition(node->position() + kOneColumn);
            }
        }
    };
    for (int row = 1; row <= kRarities; ++row) { // the rarest first
        // Row 1 takes index 3, the highest rarity, and row 4 index 0.
        const std::size_t rarity = std::size_t(kRarities - row);
        const std::string number = std::to_string(row);
        // Compared row by row: a rarity with an unchanged rate gets no arrow and no second figure
        // even in a special gacha.
        const bool changed = standard[rarity] != current[rarity];
        setText("parcent_" + number, std::to_string(standard[rarity]) + "%");
        setText("res_" + number, std::to_string(current[rarity]) + "%");
        setText("rare_" + number, "・" + localText("ls00039", "レア度"));
        place("parcent_" + number);
        place("res_" + number, changed);
        place("arrow_" + number, changed);
        place("rare_" + number);
        for (int star = 0; star < kStars; ++star) {
            place("star_" + number + "_" + std::to_string(star));
        }
    }

    std::string comment;
    for (const picojson::value& row : masterRows("master_gasha_id")) {
        if (special && columnInt(row, "gasha_id") == mynetdata->gasha_id) {
            const std::string& own = columnLocalText(row, "gasha_comment"); // not every table has one
            comment = own.empty() ? columnText(row, "gasha_comment") : own;
        }
    }
    setText("Text_7", comment);
    setText("Text_8", special ? localText("ls00038", "期間限定でレア出現率超UP！") : "");
}
