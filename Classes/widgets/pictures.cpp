/*
 * Turns ids of objects, goods, products and rewards into picture paths, and puts pictures on
 * sprites at a fitting size. For objects, searchImageName builds the path from the image record,
 * ziptoSpriteTex loads it and sets the animation, and setObjectPicture joins the two. Looks can be
 * swapped for a while by changing the shared image record, which affects each path built from it
 * until it is put back.
 */
#include "widgets/pictures.h"

#include "engine/actions.h"
#include "engine/sprite.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/goods.h"
#include "records/items.h"
#include "records/list_records.h"
#include "records/master_data.h"
#include "records/player_records.h"
#include "records/session.h"

#include <algorithm>
#include <cstdio>

namespace {
constexpr int kSecondLookLevel = 5; // other buildings change their looks once

std::string buildingPicture(const BuildingImageData& object, int level, int color)
{
    const auto name = [&](const std::string& look, int number) {
        // The look "build_7" with number 5 and colour 2 becomes "build_7_5_2.png" in the object's
        // folder.
        return object.image_dir + look + "_" + std::to_string(number) + "_" + std::to_string(color) + ".png";
    };
    // The event object borrows another look up to level 5, with numbers that stop at 4, so levels
    // 4 and 5 look the same. From level 6 it has its own look with number 5.
    if (object.object_id == mynetdata->event_object) {
        return level < 6 ? name("build_20000", std::min(level, 4))
                         : name(object.image_name, kSecondLookLevel);
    }
    // The city hall has a picture for each level; the number is the level itself.
    if (object.subcategory == SUBCATEGORY_CITYHALL) {
        return name(object.image_name, level);
    }
    // Levels 1 to 4 use picture 1, and from 5 on it is picture 5.
    return name(object.image_name, level < kSecondLookLevel ? 1 : kSecondLookLevel);
}
} // namespace

void searchImageName(std::string& path, int object_id, int road_index, int level, int color)
{
    path.clear();
    if (const BuildingImageData* object = searchImageObjetPtr(object_id)) {
        if (object->build_type == BUILD_BUILDING) {
            path = buildingPicture(*object, level, color);
        } else {
            // Only roads get an ending here, index 3 giving "_03.png". For other kinds image_name
            // has to be the complete file name.
            path = object->image_dir + object->image_name;
            if (object->build_type == BUILD_ROAD) {
                char ending[24];
                std::snprintf(ending, sizeof ending, "_%02d.png", road_index);
                path += ending;
            }
        }
    }
    // An unknown object ends up here too, so callers always get a path that isn't empty.
    if (path.empty()) {
        path = kMissingPicture;
    }
}

void ziptoSpriteTex(engine::Sprite* sprite, const std::string& path, int, int object_id, int level)
{
    constexpr int kSubPattern = 3;
    if (!sprite) {
        return;
    }
    if (!sprite->setTexture(path)) {
        sprite->setTexture(kMissingPicture);
    }
    if (object_id != -1 && level != -1) {
        // The flag is used up by the first sprite that gets here with an object and a level, so
        // whoever sets it must draw the intended sprite next.
        const bool sub = std::exchange(mynetdata->sub_pattern_once, false);
        Build_Object::_setTextureAnime(sprite, sub ? kSubPattern : searchImageAnmPattern(object_id, level),
                                       0);
    }
}

void searchImageObjectIdToSpriteindex(int object_id, int look)
{
    if (BuildingImageData* object = searchImageObjetPtr(object_id)) {
        // Only the first swap saves the name. After "build_7" is shown as 9 and then as 12, the
        // saved name is still "build_7".
        if (object->saved_image_name.empty()) {
            object->saved_image_name = object->image_name;
        }
        object->image_name = "build_" + std::to_string(look);
    }
}

void searchImageObjectIdToSpriteindex_remove(int object_id, int)
{
    BuildingImageData* object = searchImageObjetPtr(object_id);
    if (object && !object->saved_image_name.empty()) {
        // Emptying the saved name marks the swap as undone: a second call changes nothing, and a
        // later swap saves afresh.
        object->image_name = std::exchange(object->saved_image_name, {});
    }
}

void drawRoadThumbnail(engine::Sprite* sprite, int object_id, float size)
{
    // The width is a divisor below, so a sprite without a picture has to be left out.
    if (!sprite || searchImageBuildCategoryType(object_id) != CATEGORY_ROAD || sprite->size().width <= 0) {
        return;
    }
    const float scale = size / sprite->size().width;
    sprite->setScale(scale);

    struct Piece
    {
        int road_index;
        float dx, dy;
    };
    // Piece 15 lies in the middle and one end piece towards each corner. The factors below put
    // them at 2% or 98% of the size across, and at 0 or 48% of it in height.
    for (const Piece& piece : {Piece{15, 0, 0}, {2, -1, -1}, {1, 1, -1}, {3, -1, 1}, {4, 1, 1}}) {
        auto road = engine::make<engine::Sprite>();
        std::string path;
        searchImageName(path, object_id, piece.road_index, 1, 1);
        ziptoSpriteTex(road.get(), path, 0, object_id, 1);
        // The pieces are children and shrink with the sprite, so their places are divided by its
        // scale. For a size of 64 on a sprite 128 wide the scale is 0.5, and the middle piece goes
        // to x = 64 × 0.5 / 0.5 = 64.
        road->setPosition(size * (0.5f + piece.dx * 0.48f) / scale,
                          size * (0.24f + piece.dy * 0.24f) / scale);
        sprite->add(road);
    }
}

void showGoods(engine::Sprite& picture, const Goods& goods)
{
    // An object comes before a picture path; an id of 0 means that the goods are no object.
    if (const int object = objectOf(goods)) {
        setObjectPicture(picture, object);
    } else if (const std::string path = pictureOf(goods); !path.empty()) {
        picture.setTexture(path);
    }
}

void searchItemName(std::string& path, int item_id)
{
    path = itemOf(item_id).picture;
}

std::string searchProductIconResName(int production_id)
{
    const auto found = std::ranges::find(productionImagedata, production_id,
                                         [](const auto& product) { return product->production_id; });
    return found == productionImagedata.end()
               ? ""
               : "res/product/product_icon_" + std::to_string((*found)->icon_id) + ".png";
}

std::string searchRewardIconResName(int reward_id)
{
    const M_REWARD* reward = searchReward(reward_id);
    if (!reward) {
        return "empty";
    }
    std::string path = pictureOf(goodsOf(*reward));
    // For an object the path is built anew, as searchImageName clears what pictureOf gave. Such a
    // reward never ends as "not_found".
    if (const int object = objectOf(goodsOf(*reward))) {
        searchImageName(path, object, 0, 1, 1);
    }
    return path.empty() ? "not_found" : path;
}

void searchShopTypeIconName(std::string& path, const std::string& currency)
{
    if (const std::string picture = pictureOf({currency}); !picture.empty()) {
        path = picture;
    }
}

const char* friendMark(const std::string& friendship)
{
    return friendship == kIsFriend  ? "res/Bulletin_board/bulletin_icon_friend.png"
           : friendship == kIsAsked ? "res/Bulletin_board/bulletin_icon_share.png"
                                    : nullptr;
}

engine::Ref<engine::Action> iconPulse()
{
    // One beat takes a second and ends at scale 1, whatever the scale was before. A picture fitted
    // to another scale would lose it.
    return engine::repeatForever(engine::sequence({engine::scaleTo(0.5f, 0.8f), engine::scaleTo(0.5f, 1)}));
}

std::string searchWebSite(const std::string& name)
{
    static const std::string nameColumn = "definition_name", valueColumn = "definition_value";
    for (const picojson::value& row : masterRows("master_definition")) {
        // The first row with the name wins.
        if (columnText(row, nameColumn) == name) {
            return columnText(row, valueColumn);
        }
    }
    return {};
}

void fitPicture(engine::Sprite& picture, engine::Size box, int rate)
{
    const engine::Size size = picture.size();
    if (size.width > 0 && size.height > 0) {
        // The smaller ratio keeps the whole picture inside and its shape intact: 200 × 100 in a
        // box of 100 × 100 at a rate of 90 gives 0.5 × 0.9 = 0.45.
        picture.setScale(std::min(box.width / size.width, box.height / size.height) * float(rate) * 0.01f);
    }
}

void setThumbnailScale(engine::Node* picture, int object_id, float width, float height, int rate)
{
    // Larger footprints get more of the box.
    constexpr engine::Vec2 kShares[] = {{0.6f, 0.6f}, {0.8f, 0.8f}, {0.92f, 0.92f}, {1.1f, 1.08f}};
    if (!picture || picture->size().width <= 0 || picture->size().height <= 0) {
        return;
    }
    const engine::Size cells = searchImageGridSize(object_id);
    // The longer side of the footprint picks the share: 2 × 3 cells take the third, 0.92. Sizes
    // below 1 or above 4 use the first or last, and the last lets the picture exceed the box a
    // little.
    const engine::Vec2 share = kShares[std::clamp(int(std::max(cells.width, cells.height)), 1, 4) - 1];
    const engine::Vec2 box{width * share.x, (height == 0 ? width : height) * share.y};
    picture->setScale(std::min(box.x / picture->size().width, box.y / picture->size().height) * float(rate) *
                      0.01f);
}

void setObjectPicture(engine::Sprite& sprite, int object_id, int level, int color)
{
    std::string path;
    searchImageName(path, object_id, 0, level, color);
    ziptoSpriteTex(&sprite, path, searchImageBuildType(object_id), object_id, level);
}

void setObjectPicture(engine::Sprite& sprite, int object_id, int level, int color, engine::Size box, int rate)
{
    // The picture has to be set first, because the scale is worked out from its size.
    setObjectPicture(sprite, object_id, level, color);
    setThumbnailScale(&sprite, object_id, box.width, box.height, rate);
}
