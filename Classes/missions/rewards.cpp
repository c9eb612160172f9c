/*
 * Puts a reward's picture on a sprite and gives the text that goes with it, then helps to join
 * such a text with an ending like "received".
 */
#include "missions/rewards.h"

#include "engine/sprite.h"
#include "missions/request_texts.h"
#include "records/goods.h"
#include "records/localized_string.h"
#include "records/text.h"
#include "widgets/pictures.h"

#include <algorithm>
#include <iterator>

namespace {

struct Amount
{
    const char *type, *key, *japanese;
};
constexpr Amount kAmounts[] = {{"coin", "ls00236", "コイン×"},
                               {"cristal", "ls08501", "クリスタル×"},
                               {"citymedal", "ls08502", "リサイクルポイント×"}};
constexpr float kHeight = 80, kCoinHeight = 60;

} // namespace

std::string showReward(engine::Sprite& picture, const Goods& reward)
{
    showGoods(picture, reward);
    scaleToHeight(picture, reward.type == "coin" ? kCoinHeight : kHeight);
    // Types in the table get their label and the count, so 500 coins read "コイン×500". Everything
    // else is given by name, without a count.
    const auto* amount = std::ranges::find(kAmounts, reward.type, &Amount::type);
    return amount == std::end(kAmounts)
               ? nameOf(reward)
               : localText(amount->key, amount->japanese) + formatNumber(reward.count);
}

std::string received(const std::string& what, const char* key, const char* japanese)
{
    const std::string ending = localText(key, japanese);
    // Some translations bring their own leading space, plain or non-breaking. Then none is added,
    // so there aren't two.
    const bool spaced = ending.starts_with(' ') || ending.starts_with("\u00A0");
    return what + (spaced ? "" : " ") + ending;
}
