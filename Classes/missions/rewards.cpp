#include "missions/rewards.h"

#include "engine/sprite.h"
#include "missions/request_texts.h"
#include "records/catalogue_lookups.h"
#include "records/localized_string.h"
#include "records/player_state.h"
#include "records/text.h"
#include "widgets/pictures.h"

namespace {

// Money has a picture of its own.
struct Money
{
    const char *type, *picture, *key, *japanese;
    float height;
};
constexpr Money kMoney[] = {
    {"coin", "res/mainmenu/bldlist_coin.png", "ls00236", "コイン×", 60},
    {"cristal", "res/mainmenu/big_crystal.png", "ls08501", "クリスタル×", 80},
    {"citymedal", "res/premium/icon_recyclepoint.png", "ls08502", "リサイクルポイント×", 80},
};
constexpr float kThingHeight = 80;

} // namespace

void setObjectPicture(engine::Sprite& picture, int object_id, int level)
{
    std::string path;
    searchImageName(path, object_id, 0, level, 1);
    ziptoSpriteTex(&picture, path, searchImageBuildType(object_id), object_id, level);
}

std::string showReward(engine::Sprite& picture, const std::string& type, int id, int volume)
{
    for (const Money& money : kMoney) {
        if (type == money.type) {
            picture.setTexture(money.picture);
            scaleToHeight(picture, money.height);
            return localText(money.key, money.japanese) + formatNumber(volume);
        }
    }
    std::string name;
    if (type == "item") {
        std::string path;
        searchItemName(path, id);
        picture.setTexture(path);
        searchItemNameStr(name, id);
    } else if (type == "object" || type == "central_object") {
        setObjectPicture(picture, id, 1);
        name = searchImageBuildName(id);
    } else {
        return name;
    }
    scaleToHeight(picture, kThingHeight);
    return name;
}

std::string received(const std::string& what, const char* key, const char* japanese)
{
    const std::string ending = localText(key, japanese);
    const bool spaced = ending.starts_with(' ') || ending.starts_with("\u00A0");
    return what + (spaced ? "" : " ") + ending;
}
