/*
 * Fills the named children of a panel with a building's figures at one level, and adds a mark with
 * texts where the building counts more. The two entry points don't depend on each other. For the
 * mark the event is asked first and the raid only when the event says no, so a call shows one of
 * them at most.
 */
#include "town/building_panel.h"

#include "engine/sprite.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/localized_string.h"
#include "records/scene_data.h"
#include "records/text.h"
#include "widgets/figures.h"
#include "widgets/layout_helpers.h"
#include "widgets/pictures.h"

namespace {

constexpr int kLargeCharacter = 1; // of the raids, drawn larger than the others
constexpr float kLargeCharacterScale = 0.15f;

constexpr const char* kNotice = "Text_Event_Raid_Ex";
constexpr const char* kNoticeDetail = "Text_Event_Raid_Ex_Copy";

std::string orDash(int value)
{
    return value < 1 ? "-" : formatNumber(value);
}

// ---- buildings that count more during an event or a raid ----

void showBonus(engine::Node* panel, const char* picture, const std::string& text, const std::string& detail)
{
    if (auto* icon = panel->find<engine::Sprite>("Sprite_Event_Raid_Ex")) {
        icon->setTexture(picture);
        icon->setVisible(true);
    }
    for (const auto& [name, line] : {std::pair(kNotice, text), {kNoticeDetail, detail}}) {
        // An empty line leaves its child untouched, both text and visibility, so whatever the
        // panel held before stays.
        if (engine::Text* shown = line.empty() ? nullptr : setChildText(panel, name, line)) {
            shown->setVisible(true);
        }
    }
}

void showRaidCharacter(engine::Node* panel, int character)
{
    // The child serves only as a marker: its position is copied to the character, and a panel
    // without it gets none.
    const engine::Node* place = panel->child("Sprite_Event_Raid_Chara");
    if (!place) {
        return;
    }
    auto player = makeCitizen(character);
    player->setAnchor(0.5f, 0.5f);
    player->setPosition(place->position());
    if (character == kLargeCharacter) {
        player->setScale(kLargeCharacterScale);
    }
    player->play(character == kLargeCharacter ? "motion_dl/speak" : "motion_dl/walk");
    panel->add(player);
}

} // namespace

void showLevelFigures(engine::Node* panel, int id, int level)
{
    const bool plant = searchImageBuildCategoryType(id) == CATEGORY_PLANT;
    setChildText(panel, "Text_lv", "LEVEL " + formatNumber(level));
    // A plant shows the electricity it makes, other buildings what they use, in the same child.
    setChildText(panel, "Text_elec",
                 orDash(plant ? searchImageElcMake(id, level) : searchImageElcUse(id, level)));
    setChildText(panel, "Text_coin_in", orDash(searchImageCoinIn(id, level, 0)));
    const int frames = searchImageCreatetime(id, level, 0);
    setChildText(panel, "Text_time", frames < 1 ? "--:--:--" : getStringTime(frames));
}

void showBonusNotice(engine::Node* panel, int id)
{
    struct BonusText
    {
        const char *text, *detail;
    };
    constexpr BonusText kBonus[] = {{"ls01086", "ls01087"}, {"ls01088", "ls01089"}, {"ls01090", "ls01091"}};
    int character = 0;
    if (getEventSpBuild(id, &mydata->sp_bonus_type)) {
        const int kind = mydata->sp_bonus_type;
        // The kind counts from one: 2 picks kBonus[1], so ls01088 and ls01089. Outside 1 to 3 both
        // texts are empty and showBonus sets the icon alone.
        const bool told = kind >= 1 && kind <= int(std::size(kBonus));
        showBonus(panel, "res/mainmenu/tk_event_icon.png", told ? localText(kBonus[kind - 1].text, "") : "",
                  told ? localText(kBonus[kind - 1].detail, "") : "");
    } else if (getRaidSpBuild(id, &character, &mydata->sp_raid_name)) {
        showBonus(panel, "res/mainmenu/tk_raid_icon.png",
                  formatText(localText("ls01092", ""), mydata->sp_raid_name), localText("ls01093", ""));
        showRaidCharacter(panel, character);
    }
}
