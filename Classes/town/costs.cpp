/*
 * Decides whether the player can pay for an action and opens a dialog or notice when he can't.
 * affords() asks shortOf() and reports what is missing, while pays() does the same and then takes
 * the price. Electricity isn't part of a Price here: wouldStarve() compares the town's balance
 * before and after a change, and hasPowerFor() turns its answer into a refusal with a dialog.
 * update_stamina() brings stamina forward and compares the values last shown in mynetdata with the
 * present ones, to decide which counters shine.
 */
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/player_state.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/notice.h"
#include "scene/town_widgets.h"
#include "town/effect_pool.h"
#include "town/objects.h"

#include <algorithm>
#include <cmath>

// What actions cost, and what tells the player that he can't pay.

namespace {

struct Shortage
{
    DialogKind kind;
    int z;
    const char *titleKey, *title, *messageKey, *message;
};
constexpr const char* kPowerFirst = "このままでは電力不足になってしまいます。\n先に建物を格納するか売却し、\n"
                                    "消費電力を抑える必要があります。";
constexpr Shortage kNoCoins{DIALOG_NOTICE, Z_QUESTION, "ls00052",
                            "コイン不足",  "ls00051",  "コイン不足で建物を建てることが出来ません。"};
constexpr Shortage kNoPower{
    DIALOG_NOTICE, Z_QUESTION, "ls00054",
    "電力不足",    "ls00053",  "電力不足で建物を建てることが出来ません。\n発電所を増設してください。"};
constexpr Shortage kNoPowerForPoints{DIALOG_NOTICE,        Z_QUESTION, "ls07003",
                                     "ポイント交換エラー", "ls07004",  kPowerFirst};
constexpr Shortage kNoPowerForSale{DIALOG_NOTICE, Z_QUESTION, "ls07005",
                                   "売却エラー",  "ls07006",  kPowerFirst};
constexpr Shortage kNoPowerForStoring{DIALOG_NOTICE, Z_QUESTION, "ls07007",
                                      "格納エラー",  "ls07008",  kPowerFirst};
// Shares the message key ls07008 with kNoPowerForStoring, so a change to that text shows in both
// dialogs; the title has its own key.
constexpr Shortage kNoPowerForHall{DIALOG_NOTICE, Z_QUESTION, "ls00172",
                                   "市庁舎変更",  "ls07008",  kPowerFirst};
constexpr Shortage kNoCrystals{DIALOG_CRYSTALS_SHORT,  Z_NEWS,    "ls00026",
                               "クリスタル不足エラー", "ls00036", "クリスタルが不足しています！"};
constexpr Shortage kCrystalQuestion{
    DIALOG_BUILD_CRYSTALS, Z_NEWS,    "ls01600",
    "クリスタル消費確認",  "ls01601", "クリスタルを消費して、選択中の\n建物を建設します。\nよろしいですか？"};

void tell(gameScene& town, const Shortage& shortage)
{
    gameDialog::create(shortage.kind, localText(shortage.titleKey, shortage.title),
                       localText(shortage.messageKey, shortage.message))
        ->showOn(&town, shortage.z);
}

// Where a label stands on the screen.
engine::Vec2 placeOf(const engine::Node& label)
{
    // A label's position is relative to its parent, so the parent has to convert it. Without a
    // parent it is taken as it is.
    return label.parent() ? label.parent()->toStage(label.position()) : label.position();
}

void shine(gameScene& town, int effect, const engine::Node* label, int dx, int dy)
{
    if (label) {
        const engine::Vec2 place = placeOf(*label);
        town.setEffectSingleShine(effect, int(place.x), int(place.y), dx, dy);
    }
}

// Gives at most one point a call, however long the wait was, and starts the next wait at the
// present time. With an interval of 300 and stamina_recovered_at at 1000, a server_time of 1700
// gives one point, and the next is due at 2000. An interval of 0 or less turns recovery off.
void recoverStamina()
{
    MyNetData& net = *mynetdata;
    if (net.recovery_stamina_second > 0 &&
        std::int64_t{net.server_time} - net.recovery_stamina_second >= net.stamina_recovered_at) {
        net.stamina_recovered_at = net.server_time;
        // Items may have filled it beyond its limit.
        net.stamina = std::max(std::min(net.stamina + 1, net.max_stamina), net.stamina);
    }
}

int warningOpacity()
{
    // Swings between 24 and 104, so the warning pulses without vanishing; a full swing takes about
    // 63 steps of frame_step.
    return int(std::cos(double(float(mydata->frame_step) / 10)) * 40 + 64);
}

struct Power
{
    std::int64_t made, used;
    int bonus; // percent of what is made

    // The bonus is a whole-number division and drops the fraction: 250 made with a bonus of 15
    // gives 250 + 37 = 287.
    std::int64_t supply() const { return made + made * bonus / 100; }
    std::int64_t left() const { return supply() - used; }
};

// Takes the lookup as a parameter so that production and use are summed over the same objects with
// their present grades.
std::int64_t sumOfTown(int (*power)(int object_id, int grade))
{
    std::int64_t sum = 0;
    for (const auto* objects : objectsOfTown()) {
        for (const auto& object : *objects) {
            sum += power(object->object_id, object->grade);
        }
    }
    return sum;
}

int powerBonusOf(const Build_Object& object)
{
    // type stays empty for anything that isn't a custom part, so such objects give no bonus.
    std::string type, detail;
    const int rate = isCustomPart(object) ? searchImageCastumRate(object.object_id, type, detail) : 0;
    return type == "energy" ? rate : 0;
}

} // namespace

int gameScene::getBuildElcMake()
{
    return int(Power{sumOfTown(searchImageElcMake), 0, mynetdata->bonus_energy}.supply());
}

int gameScene::getBuildElcUse()
{
    return int(sumOfTown(searchImageElcUse));
}

// Tells whether power runs short when the objects in going leave and one of object_id and grade
// comes. It changes nothing and opens no dialog, so it can be asked at any time.
bool gameScene::wouldStarve(const std::vector<Build_Object*>& going, int object_id, int grade)
{
    Power more{searchImageElcMake(object_id, grade), searchImageElcUse(object_id, grade), 0};
    for (const Build_Object* object : going) {
        more.made -= searchImageElcMake(object->object_id, object->grade);
        more.used -= searchImageElcUse(object->object_id, object->grade);
        more.bonus -= powerBonusOf(*object);
    }
    // Nothing gets worse here, so the two walks over the whole town can be spared.
    if (more.made >= 0 && more.used <= 0 && more.bonus >= 0) {
        return false;
    }
    const Power now{sumOfTown(searchImageElcMake), sumOfTown(searchImageElcUse), mynetdata->bonus_energy};
    // The bonus applies to the output of the whole town, so losing a part that makes nothing
    // itself can still cause a shortage: at 1000 made, going from a bonus of 10 to 0 lowers the
    // supply from 1100 to 1000.
    const Power then{now.made + more.made, now.used + more.used, now.bonus + more.bonus};
    // A town already short may still change as long as it doesn't get worse. With 30 left now,
    // ending at 0 passes and at -1 fails; with -20 left now, -15 passes and -25 fails.
    return then.left() < std::min<std::int64_t>(now.left(), 0);
}

bool gameScene::hasPowerFor(int object_id, int grade, const std::vector<Build_Object*>& going)
{
    if (!wouldStarve(going, object_id, grade)) {
        return true;
    }
    showNotElc();
    return false;
}

// Takes nothing, so it can be asked before the action is certain. When it returns false the player
// has been told, except for stamina while a dialog is open.
bool gameScene::affords(const Price& price)
{
    const Short lack = shortOf(price);
    switch (lack) {
    case Short::Nothing:
        return true;
    case Short::Coins:
        showNotCoin();
        return false;
    case Short::Crystals:
        showNotCrystal();
        return false;
    case Short::Stamina:
        // An open dialog keeps this notice from appearing over it; the action is refused all the
        // same.
        if (!isDialogOpen()) {
            showNotice(this, Z_TALK, shortageNotice(Short::Stamina));
        }
        return false;
    default:
        showNotice(this, Z_QUESTION, shortageNotice(lack));
        return false;
    }
}

bool gameScene::pays(const Price& price)
{
    if (!affords(price)) {
        return false;
    }
    // Reached only when the whole price can be paid, so a refusal leaves the player's stock
    // untouched.
    take(price);
    return true;
}

void gameScene::showNotCoin()
{
    tell(*this, kNoCoins);
}

void gameScene::showNotElc()
{
    tell(*this, kNoPower);
}

void gameScene::showNotElcPoint()
{
    tell(*this, kNoPowerForPoints);
}

void gameScene::showNotElcSell()
{
    tell(*this, kNoPowerForSale);
}

void gameScene::showNotElcStrage()
{
    tell(*this, kNoPowerForStoring);
}

void gameScene::showNotElcHall()
{
    tell(*this, kNoPowerForHall);
}

void gameScene::showNotCrystal()
{
    tell(*this, kNoCrystals);
}

void gameScene::showBuildCrystal()
{
    tell(*this, kCrystalQuestion);
}

void gameScene::update_stamina()
{
    MyNetData& net = *mynetdata;
    // On a visit the warning is hidden and the rest is skipped, so neither recovery nor the shown
    // values move on.
    if (isVisit()) {
        if (widgets->electricityWarning) {
            widgets->electricityWarning->setOpacity(0);
        }
        return;
    }
    recoverStamina();
    if (net.stamina_shown < net.stamina) {
        shine(*this, EFFECT_STAMINA_SHINE, widgets->Text_Stamina, 22, 10);
    }
    // Also follows stamina downwards, so that the next point gained after spending counts as a
    // rise and shines.
    net.stamina_shown = net.stamina; // check_building_data writes the labels

    if (widgets->electricityWarning) {
        // The warning starts at three quarters of the supply, divided first: a supply of 103 gives
        // 25 * 3 = 75, so a use of 75 already warns. A supply below 4 gives 0, and the warning
        // shows even with no use.
        const bool enough = shown_town.energy_use < shown_town.energy_supply / 4 * 3;
        widgets->electricityWarning->setOpacity(enough ? 0 : warningOpacity());
    }
    const int crystals = crystalAll();
    if (mydata->scene_mode == SCENE_PLAY && net.cristal_shown < crystals) {
        // While cristal_changed is 0 a rise just updates the number; it sets the mark, and later
        // rises shine as well.
        if (net.cristal_changed) {
            shine(*this, EFFECT_CRYSTAL_SHINE, widgets->Text_Clystal, 40, 15);
        }
        net.cristal_changed = 1;
        net.cristal_shown = crystals;
        if (widgets->Text_Clystal) {
            widgets->Text_Clystal->setText(getFormatedCrystalSmallStr());
        }
    }
}
