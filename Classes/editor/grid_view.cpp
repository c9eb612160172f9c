/*
 * Switches the sprites of placed buildings between their own picture and a brown, half transparent
 * frame of their footprint. gameScene::setAllFieldGrid works on one object, where its caller says
 * which way, or on all of build_objects, where mydata->grid_visible decides. Sites go through
 * showFrame first and showSiteFrame second, as the second only swaps the texture. Both ways end by
 * redrawing the roads.
 */
#include "engine/sprite.h"
#include "records/build_object.h"
#include "records/scene_data.h"
#include "scene/game_scene.h"
#include "town/objects.h"
#include "widgets/pictures.h"

// The grid view: buildings step back behind frames of their footprints.

namespace {

constexpr engine::Color kFrameColor{128, 64, 0}, kPlain{255, 255, 255};
constexpr int kFrameOpacity = 128;
constexpr const char* kFrames[] = {"res/road/road_frame_1x1.png", "res/road/road_frame_2x2.png",
                                   "res/road/road_frame_3x3.png", "res/road/road_frame_4x4.png"};
constexpr engine::Vec2 kHelpOnFrame{98, 80}, kHelpOnFoundation{40, 110}, kHelp{80, 120};

// Foundations, grounds and the like of the sites.
bool isSiteObject(const Build_Object& object)
{
    return object.object_id >= 10000 && object.object_id <= 19999;
}

void placeHelp(const Build_Object& object, engine::Vec2 place)
{
    if (object.sprite->children().empty()) {
        return;
    }
    if (engine::Node* help = object.sprite->child("help")) {
        help->setPosition(place);
    }
}

void showCrane(const Build_Object& object, bool shown)
{
    if (engine::Node* crane = object.sprite->child("crane")) {
        crane->setVisible(shown);
    }
}

void showFrame(Build_Object& object)
{
    showCrane(object, false);
    // Only the width counts. Widths 1 to 3 have their own frame, while any other, 0 included,
    // takes the largest: 2 gives kFrames[1], 6 gives kFrames[3].
    const int size = object.grid_w >= 1 && object.grid_w <= 3 ? object.grid_w : 4;
    object.sprite->setTexture(kFrames[size - 1]);
    object.sprite->setColor(kFrameColor);
    object.sprite->setOpacity(kFrameOpacity);
}

void showPicture(Build_Object& object)
{
    showCrane(object, true);
    std::string picture;
    searchImageName(picture, object.object_id, 0, object.grade, object.color);
    object.setTexture(picture);
    object.sprite->setColor(kPlain);
    object.sprite->setOpacity(255);
}

void showSiteFrame(Build_Object& object)
{
    // The last two digits tell the kind: 10002 gives 2 and gets the 2x2 frame, 10104 gives 4 and
    // gets the foundation's picture. Colour and opacity stay as showFrame left them.
    const int kind = object.object_id % 100;
    if (!isSiteObject(object)) {
        return;
    }
    if (kind == 2) {
        placeHelp(object, kHelpOnFrame);
        object.sprite->setTexture(kFrames[1]);
    } else if (kind >= 3 && kind <= 5) {
        object.sprite->setTexture("res/build/build_10008_1_1.png");
    }
}

bool isInHand(const Build_Object& object)
{
    // What is being moved keeps its picture, so that it stands out among the frames.
    return object.moved && mydata->scene_mode == SCENE_DESIGN_SELECTED;
}

} // namespace

void gameScene::setAllFieldGrid(bool one, bool on, int index)
{
    if (one) {
        Build_Object* object = objectAt(index);
        if (object && !on) {
            showPicture(*object);
        } else if (object && object->build_type != BUILD_ROAD && object->build_type != BUILD_OTHER) {
            showFrame(*object);
        }
    } else {
        // Here the parameters on and index play no part.
        for (const auto& placed : build_objects) {
            Build_Object& object = *placed;
            if (!mydata->grid_visible) {
                showPicture(object);
                placeHelp(object, object.object_id == kFoundation ? kHelpOnFoundation : kHelp);
            } else if (object.build_type == BUILD_ROAD) {
                object.sprite->setOpacity(255);
            } else if (object.build_type != BUILD_OTHER && !isInHand(object)) {
                showFrame(object);
                showSiteFrame(object);
            }
        }
    }
    setAllRoadGraphics();
}
