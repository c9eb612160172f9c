/*
 * Puts texts, pictures, badges and marks on the sprite of a list cell. The helpers make a child,
 * place it in the cell's coordinates and add it to the cell; a returned reference is good only
 * while that child exists. Names and badges are placed by the cell's size, so the cell must have
 * its size before they are added.
 */
#include "widgets/cells.h"

#include "records/catalogue_lookups.h"
#include "records/localized_string.h"
#include "records/scene_data.h"
#include "widgets/layout_helpers.h"
#include "widgets/pictures.h"

#include <tuple>

namespace {
constexpr engine::Size kNameBar{126, 28};
} // namespace

engine::Text& addCellText(engine::Sprite& cell, const std::string& text, int size, engine::Vec2 place,
                          engine::Color color)
{
    auto label = createLabel(text, size, std::string(engine::kGameFont));
    label->setTextColor(color);
    label->setAnchor(0.5f, 0.5f);
    label->setPosition(place);
    return *cell.add(label);
}

void addCellName(engine::Sprite& cell, const std::string& name)
{
    engine::Text& label =
        addCellText(cell, name, 14, {cell.size().width / 2, cell.size().height - 23}, engine::kWhite);
    label.setAlign(engine::Align::Center, engine::VAlign::Center);
    label.setArea(kNameBar);
}

engine::Sprite& addCellPicture(engine::Sprite& cell, const std::string& file, engine::Vec2 place)
{
    auto picture = engine::make<engine::Sprite>(file);
    picture->setPosition(place);
    return *cell.add(picture);
}

engine::Sprite& addCellObject(engine::Sprite& cell, int object_id, int grade, int color, engine::Vec2 place,
                              int roadIndex)
{
    std::string picture;
    searchImageName(picture, object_id, roadIndex, grade, color);
    auto sprite = engine::make<engine::Sprite>();
    // The sprite is made empty and gets its picture here, from the name that searchImageName() has
    // filled in.
    ziptoSpriteTex(sprite, picture, searchImageBuildType(object_id), object_id, 1);
    sprite->setPosition(place);
    return *cell.add(sprite);
}

void addCellBadges(engine::Sprite& cell, int color, int grade)
{
    constexpr int kSize = 11;
    const engine::Size size = cell.size();
    // In a cell 200 high the badges sit at 137 in the big list, 30 from the sides, and otherwise
    // at 188, 20 from the sides.
    const engine::Vec2 corner =
        mydata->list_big ? engine::Vec2{30, size.height * 0.75f - 13} : engine::Vec2{20, size.height - 12};
    for (const auto& [file, text, x] :
         {std::tuple("res/mainmenu/list_color_bg.png", (inEnglish() ? "Col." : "色") + std::to_string(color),
                     corner.x),
          {"res/mainmenu/list_level_bg.png", "Lv." + std::to_string(grade), size.width - corner.x}}) {
        engine::Sprite& badge = addCellPicture(cell, file, {x, corner.y});
        // The text is a child of the badge, so its place is the middle of the badge, not of the
        // cell.
        addCellText(badge, text, kSize, {badge.size().width / 2, badge.size().height / 2}, kCellText);
    }
}

void addSpecialMark(engine::Sprite& cell, int object_id, engine::Vec2 place)
{
    int kind = 0, character = 0;
    std::string raid;
    // The event goes first: an object that counts for both gets just this one mark. The values the
    // lookups write are not used.
    if (getEventSpBuild(object_id, &kind)) {
        addCellPicture(cell, "res/mainmenu/tk_event_mini_icon.png", place);
    } else if (getRaidSpBuild(object_id, &character, &raid)) {
        addCellPicture(cell, "res/mainmenu/tk_raid_mini_icon.png", place);
    }
}
