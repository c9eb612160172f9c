/*
 * Shows one prize with its figures, picture and any event or raid bonus. The constructor fills in
 * what does not depend on the level, then showLevel writes the rest and is run again by turnLevel
 * after each change of m_level. The arrows set by showLevel are what keeps the level in range, so
 * the two methods have to be changed together.
 */
#include "shop/gacha_detail.h"

#include "engine/sprite.h"
#include "phone/game_sound.h"
#include "records/catalogue_lookups.h"
#include "records/localized_string.h"
#include "records/people_object.h"
#include "records/text.h"
#include "widgets/figures.h"
#include "widgets/layout_helpers.h"
#include "widgets/pictures.h"

#include <algorithm>

namespace {

constexpr int kMostLevel = 5;
constexpr engine::Vec2 kPicturePlace{555, 250};
constexpr float kPictureWidths[] = {65, 120, 130}; // of one, two and more cells
constexpr float kPictureHeight = 160;

constexpr float kGuideScale = 0.15f;

struct SpecialText
{
    const char *first, *second;
};
// Indexed by the event kind less one; the first text goes to the label, the second to its copy
// line.
constexpr SpecialText kEventTexts[] = {
    {"ls01086", "ls01087"}, {"ls01088", "ls01089"}, {"ls01090", "ls01091"}};

// Zero and negative figures mean there is nothing to show and become a dash.
std::string numberOrDash(int number)
{
    return number > 0 ? formatNumber(number) : "-";
}

} // namespace

gachaHistoryDetailPopup::gachaHistoryDetailPopup(const StGachaInfo& prize) : m_object(prize.object_id)
{
    load("gachaHistoryDetailPopup.csd");
    setText("Title_text", searchImageBuildName(m_object));
    setCloseButton("Button_dialog_close", [this](engine::Widget*) {
        end();
        playSound(SE_CANCEL);
    });
    setButton("Button_left", [this](engine::Widget*) { turnLevel(-1); });
    setButton("Button_right", [this](engine::Widget*) { turnLevel(1); });

    setRowTitle("stamina_bg", "ls00029", "カテゴリ:");
    // The title is chosen once, from the output at level 1: an object that makes power there is
    // labelled as a producer, any other as a consumer.
    if (searchImageElcMake(m_object, 1) > 0) {
        setRowTitle("conele_bg", "ls00031", "発電量:");
    } else {
        setRowTitle("conele_bg", "ls00030", "消費電力:");
    }
    setRowTitle("size_bg", "ls00032", "サイズ:");
    setRowTitle("color_bg", "ls00033", "カラー:");
    setRowTitle("timeprofits_bg", "ls00034", "収益:");
    setRowTitle("profits_bg", "ls00103", "回収時間:");

    // The sprite has to exist before showLevel, which gives it its picture and scale.
    m_picture = m_root->add(engine::make<engine::Sprite>());
    m_picture->setPosition(kPicturePlace);
    showSpecial();
    showLevel();
}

void gachaHistoryDetailPopup::setRowTitle(const char* row, const char* key, const char* japanese)
{
    if (engine::Node* list = m_root->child("list_bg")) {
        setChildText(list->child(row), "Text_title", localText(key, japanese));
    }
}

void gachaHistoryDetailPopup::setRow(const char* row, const std::string& value)
{
    if (engine::Node* list = m_root->child("list_bg")) {
        setChildText(list->child(row), "Text_des", value);
    }
}

// Rewrites all rows, also those that are the same at each level. The row names come from the
// layout and do not describe the content: "stamina_bg" holds the category and "profits_bg" the
// collection time.
void gachaHistoryDetailPopup::showLevel()
{
    const int made = searchImageElcMake(m_object, m_level),
              frames = searchImageCreatetime(m_object, m_level, 0);
    const engine::Size cells = searchImageGridSize(m_object);
    setRow("stamina_bg", searchImageBuildCategoryName(m_object));
    // Production wins over consumption; an object with neither gets a dash.
    setRow("conele_bg", numberOrDash(made > 0 ? made : searchImageElcUse(m_object, m_level)));
    setRow("size_bg",
           std::to_string(int(cells.width)) + localText("ls03094", "×") + std::to_string(int(cells.height)));
    setRow("color_bg", "1");
    setRow("timeprofits_bg", numberOrDash(searchImageCoinIn(m_object, m_level, 0)));
    setRow("profits_bg", frames > 0 ? getStringTime(frames) : "--:--:--");
    setText("Text_level", "LEVEL " + std::to_string(m_level));

    std::string file;
    searchImageName(file, m_object, 0, m_level, 1);
    ziptoSpriteTex(m_picture, file, 0, m_object, m_level);
    // Wider objects get more room: 1 cell gives 65, 2 give 120, and 3 or more give 130. The clamp
    // keeps the index inside the table for any width.
    const float width = kPictureWidths[std::clamp(int(cells.width), 1, 3) - 1];
    // The smaller factor makes the picture fit both limits without distortion. A 240 by 200
    // picture of a two-cell object gets min(0.5, 0.8) = 0.5. The size is read after the texture
    // call because each level may bring another picture.
    m_picture->setScale(std::min(width / m_picture->size().width, kPictureHeight / m_picture->size().height));

    // Left disappears at level 1 and right at the highest level. Decorations never get the right
    // arrow, so they stay at level 1.
    for (const auto& [name, shown] : {std::pair{"Button_left", m_level > 1},
                                      {"Button_right", !isDecor(m_object) && m_level < kMostLevel}}) {
        if (auto* arrow = part<engine::Button>(name)) {
            arrow->setVisible(shown);
            arrow->setEnabled(shown);
        }
    }
}

// Does not check the range: the arrows that call it are hidden and disabled at the ends by
// showLevel.
void gachaHistoryDetailPopup::turnLevel(int by)
{
    m_level += by;
    showLevel();
    playSound(SE_DECIDE);
}

// Objects that count more during an event or a raid say so, the latter with the one who is after them.
void gachaHistoryDetailPopup::showSpecial()
{
    int kind = 0, character = 0;
    std::string raid;
    auto* mark = part<engine::Sprite>("Sprite_Event_Raid_Ex");
    if (getEventSpBuild(m_object, &kind)) {
        // Kinds start at 1, so kind 2 takes the second pair, "ls01088" and "ls01089".
        if (kind >= 1 && kind <= int(std::size(kEventTexts))) {
            setText("Text_Event_Raid_Ex", localText(kEventTexts[kind - 1].first, ""));
            setText("Text_Event_Raid_Ex_Copy", localText(kEventTexts[kind - 1].second, ""));
        }
    } else if (getRaidSpBuild(m_object, &character, &raid)) {
        setText("Text_Event_Raid_Ex", formatText(localText("ls01092", ""), raid));
        setText("Text_Event_Raid_Ex_Copy", localText("ls01093", ""));
        if (mark) {
            mark->setTexture("res/mainmenu/tk_raid_icon.png");
        }
        addCharacter(character);
    } else {
        return;
    }
    for (const char* name : {"Sprite_Event_Raid_Ex", "Text_Event_Raid_Ex", "Text_Event_Raid_Ex_Copy"}) {
        show(name, true);
    }
}

// The layout's node serves just as a marker for the position; without it no figure is added.
void gachaHistoryDetailPopup::addCharacter(int character)
{
    const engine::Node* place = m_root->child("Sprite_Event_Raid_Chara");
    if (!place) {
        return;
    }
    auto player = makeCitizen(character);
    player->setPosition(place->position());
    // The guide is scaled down and speaks, while other characters keep their size and walk.
    if (character == kGuide) {
        player->setScale(kGuideScale);
    }
    player->play(character == kGuide ? "motion_dl/speak" : "motion_dl/walk");
    m_root->add(player);
}
