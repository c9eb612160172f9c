// The city hall: what it gives, its upgrade, another look.
#include "dialogs/buttons.h"
#include "dialogs/kinds.h"
#include "editor/edit.h"
#include "editor/upgrades.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/before.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "scene/notice.h"
#include "town/building_texts.h"
#include "town/effect_pool.h"
#include "town/objects.h"
#include "town/town_index.h"

#include <algorithm>

namespace {

constexpr int kMostPoints = 9999999;
constexpr float kPictureWidth = 180, kQuestionWidth = 144, kQuestionHeight = 115.2f;

std::string pointsText()
{
    return formatNumber(mynetdata->cityhall_point, kMostPoints);
}

std::string storageText(int cityhall_id, int grade)
{
    return formatNumber(searchImageCityhallStorage(cityhall_id, grade));
}

// Points and storage change places between the status and the choice of a look.
void showFigures(gameDialog& dialog, int object_id, int grade, int cityhall_id)
{
    const bool status = dialog.m_type == DIALOG_CITYHALL;
    const std::string points = pointsText(), storage = storageText(cityhall_id, grade);
    dialog.setText("Message_text_1", levelText(grade, object_id));
    dialog.setText("Message_text_1_Copy", sizeText(object_id));
    // In the status, Copy_0 holds the storage and Copy_1 the points; any other dialog type gets
    // them the other way round. showTitles() makes the same choice for the captions, so a change
    // here needs the same change there.
    dialog.setText("Message_text_1_Copy_0", status ? storage : points);
    dialog.setText("Message_text_1_Copy_1", status ? points : storage);
}

void showTitles(gameDialog& dialog)
{
    const bool status = dialog.m_type == DIALOG_CITYHALL;
    dialog.setTexts({{"Message_1", "ls00105", "建築レベル:"},
                     {"Message_1_Copy", "ls00107", "サイズ:"},
                     {status ? "Message_1_Copy_0" : "Message_1_Copy_1", "ls00118", "倉庫格納数+"},
                     {status ? "Message_1_Copy_1" : "Message_1_Copy_0", "ls00117", "貢献度"}});
}

// Shows the step from m_upgrade to the level after it. The storage grade comes separately because
// the callers stand on different sides of the upgrade: the question passes the hall's grade, the
// news passes grade - 1, as the hall has already risen by then.
void showLevels(gameDialog& dialog, int storageGrade)
{
    const int level = dialog.m_upgrade, hall = shown_town.cityHallInUse().cityhall_id;
    dialog.setText("Object_level_1", formatNumber(level));
    dialog.setText("Object_level_2", storageText(hall, storageGrade));
    dialog.setText("Object_level_a_1", formatNumber(level + 1));
    dialog.setText("Object_level_a_2", storageText(hall, storageGrade + 1));
    dialog.setText("Object_name_Copy", localText("ls02011", "倉庫格納数:"));
}

// The one that the player looks at while he chooses.
CityHall chosenHall()
{
    const auto& halls = shown_town.cityhall_data;
    const int index = shown_town.cityhall_index;
    // The index can equal the size of the list, see buildCityhallLook(), so both ends are checked.
    // An empty CityHall then stands for no choice.
    return index >= 0 && index < int(halls.size()) ? halls[std::size_t(index)] : CityHall{};
}

int roomIn(const CityHall& hall)
{
    return searchImageCityhallStorage(hall.cityhall_id, hall.cityhall_lv);
}

// Places in the storage, when the hall in use gives way to this one.
int roomGained(const CityHall& hall)
{
    const CityHall inUse = shown_town.cityHallInUse();
    // Negative when the chosen hall holds less: 300 places against 500 in use gives -200. Without
    // two known halls the difference counts as 0, so it changes no limit and no price.
    return hall.cityhall_id > 0 && inUse.cityhall_id > 0 ? roomIn(hall) - roomIn(inUse) : 0;
}

// The building already carries the chosen object id while the player browses. For the question the
// id in use is put back and the chosen one goes in as an argument; afterwards the chosen id
// returns, because the building goes on showing it.
bool wouldStarveTown(gameScene& town, Build_Object& hall, int lookInUse, int chosenLevel)
{
    const int look = std::exchange(hall.object_id, lookInUse);
    const bool starves = town.wouldStarve({&hall}, look, chosenLevel);
    hall.object_id = look;
    return starves;
}

} // namespace

// ---- status ----

void buildCityhall(gameDialog& dialog)
{
    Build_Object* hall = gameDialog::shownBuilding();
    if (!hall) {
        return;
    }
    const int id = hall->object_id;
    dialog.buildObjectID(id);
    showTitles(dialog);
    showFigures(dialog, id, hall->grade, shown_town.cityHallInUse().cityhall_id);
    if (engine::Sprite* picture = dialog.setObjectPicture(id, hall->grade, hall->color, kPictureWidth)) {
        picture->setFlipX(hall->direction != 0);
    }
    turnObject(*hall, hall->direction);
    dialog.setButton("Button_upgrade", button_central_upgrade_Action);
    dialog.setButton("Button_kazari", button_central_kazari_Action);
    // Both buttons share a handler that tells them apart by this tag: 0 opens the choice of a
    // look, 1 turns the hall.
    dialog.setButton("Button_change", button_central_change_Action, 0);
    dialog.setButton("Button_rotate", button_central_change_Action, 1);
    dialog.setButton("Button_detail", button_central_detail_Action);
    dialog.setUsable("Button_upgrade", hall->grade < searchImageUpgradeMax(id));
    dialog.setUsable("Button_change", shown_town.cityhall_data.size() > 1);
}

void button_central_kazari_Action(gameDialog& dialog, engine::Widget*)
{
    dialog.close();
    deselectBuildings(dialog);
    if (dialog.m_scene) {
        dialog.m_scene->central_strage_action();
    }
}

void button_central_detail_Action(gameDialog& dialog, engine::Widget*)
{
    showNotice(&dialog, Z_FRONT,
               {.kind = DIALOG_NOTICE,
                .title = localText("ls03105", "貢献度について"),
                .message = localText("ls03106", "「掃除」「修理」「建設」「アップグレード」を\n"
                                                "行うと、貢献度がたまります。\n"
                                                "貢献度は市庁舎のアップグレードに必要です。")});
    playSound(SE_DECIDE);
}

// Tag 0, or no sender, closes this dialog and opens the choice of a look. Any other tag turns the
// selected hall while the dialog stays open; with nothing selected only the sound plays.
void button_central_change_Action(gameDialog& dialog, engine::Widget* sender)
{
    if (!sender || sender->tag() == 0) {
        dialog.close();
        dialog.follow(DIALOG_CITYHALL_LOOK, localText("ls00172", "市庁舎変更"))->showOn(&dialog, Z_FRONT);
    } else if (Build_Object* hall = gameDialog::selectedBuilding()) {
        // Taken before turnObject(), so that the price holds the hall with its old direction;
        // afterwards that state would be gone.
        const Price price{.changes = {asItStands(*hall)}};
        turnObject(*hall, hall->direction == 0 ? 1 : 0);
        if (auto* picture = dialog.part<engine::Sprite>("Build_object")) {
            picture->setFlipX(hall->direction != 0);
        }
        game_cont->cityhall_direction(shown_town.user_city_hall_id, hall->direction, price);
    }
    playSound(SE_DECIDE);
}

// ---- upgrade ----

void button_central_upgrade_Action(gameDialog& dialog, engine::Widget*)
{
    dialog.close();
    deselectBuildings(dialog);
    dialog.follow(DIALOG_CITYHALL_UPGRADE, localText("ls00152", "アップグレード"))->showOn(&dialog, Z_FRONT);
}

void buildCityhallUpgrade(gameDialog& dialog)
{
    for (const char* name : {"Selling_price", "Selling_point", "Image_check"}) {
        dialog.show(name, false);
    }
    dialog.setTexts({{"Object_name", "ls02167", "レベル:"},
                     {"Message_Copy_0", "ls02012", "次のレベルまで:"},
                     {"Message", "ls02010", "貢献度を消費して"},
                     {"Message_Copy", "ls02146", "アップグレードを行います。"},
                     {"Message_Copy_Copy_0", "ls00203", "よろしいですか？"}});
    if (const Build_Object* hall = cityHall()) {
        dialog.setObjectPicture(hall->object_id, hall->grade, hall->color, kQuestionWidth, 100,
                                kQuestionHeight);
        showLevels(dialog, hall->grade);
        const int needed = searchImageCityhallExp(shown_town.cityHallInUse().cityhall_id, dialog.m_upgrade);
        // Passed as a function, not as a finished string: each call reads the points afresh from
        // mynetdata, while the amount needed was copied when the dialog was built.
        dialog.setText("Message_Copy_0_Copy",
                       [needed] { return pointsText() + " / " + formatNumber(needed, kMostPoints); });
    }
}

// Nothing is taken until isbuild_central_upgrade() says that the upgrade is possible. Then the
// price is taken and the town changed here, without waiting for a reply, and the same price goes
// along with the request.
int upgradeCityhall(gameDialog& dialog)
{
    gameScene* town = gameScene::sharedGameScene();
    const Build_Object* hall = cityHall();
    if (!town || !hall) {
        return SE_DECIDE;
    }
    const int place = placeOf(hall);
    switch (town->isbuild_central_upgrade(place)) {
    case UPGRADE_POSSIBLE:
        break;
    case UPGRADE_UNPAID:
        dialog.showError("ls01024", "貢献度が不足しています。");
        return SE_DECIDE;
    default:
        dialog.showError("ls00153", "これ以上アップデート出来ません。");
        return SE_DECIDE;
    }
    const int hall_id = shown_town.cityHallInUse().cityhall_id;
    // All of it is read before build_central_upgrade(), while the hall still has its old grade.
    // Storage is written as a cost, so a gain is negative: 500 places now and 600 at the next
    // grade give -100.
    const Price price{.cityhall_points = searchImageCityhallExp(hall_id, hall->grade),
                      .storage = searchImageCityhallStorage(hall_id, hall->grade) -
                                 searchImageCityhallStorage(hall_id, hall->grade + 1),
                      .awards = {{AWARD_UPGRADED, 1}},
                      .changes = {asItStands(*hall)}};
    take(price);
    int id = 0, level = 0;
    town->build_central_upgrade(&id, &level, place);
    game_cont->cityhall_upgrade(id, level, price);
    dialog.follow(DIALOG_CITYHALL_UPGRADE_DONE, localText("ls00152", "アップグレード"))
        ->showOn(&dialog, Z_FRONT);
    return SE_DECIDE;
}

void buildCityhallNews(gameDialog& dialog)
{
    dialog.setTexts({{"Message", "ls03133", "市庁舎のレベルが上昇し、"},
                     {"Message_Copy", "ls03066", "倉庫格納数が拡張されました！"}});
    if (const Build_Object* hall = cityHall()) {
        dialog.setObjectPicture(hall->object_id, hall->grade, hall->color, kPictureWidth);
        showLevels(dialog, hall->grade - 1);
    }
}

int cityhallNewsRead(gameDialog&)
{
    gameScene* town = gameScene::sharedGameScene();
    if (const Build_Object* hall = cityHall(); town && hall) {
        town->setEffectSingle(EFFECT_UPGRADED, hall->grid_x, hall->grid_y, 0, 20, hall->grid_w);
    }
    return SE_DECIDE;
}

// ---- another look. While the player chooses, the building already has the object id of what is shown;
// m_buildObjectID is the one to go back to. ----

void buildCityhallLook(gameDialog& dialog)
{
    const auto& halls = shown_town.cityhall_data;
    // Browsing starts from the hall in use. If it isn't in the list, find() gives end() and the
    // index becomes the size of the list, which chosenHall() answers with an empty hall.
    shown_town.cityhall_index = int(
        std::ranges::find(halls, shown_town.user_city_hall_id, &CityHall::user_city_hall_id) - halls.begin());
    if (const Build_Object* hall = gameDialog::shownBuilding()) {
        showTitles(dialog);
        showFigures(dialog, hall->object_id, hall->grade, shown_town.cityHallInUse().cityhall_id);
        dialog.setObjectPicture(hall->object_id, hall->grade, hall->color, kPictureWidth);
    }
    dialog.setButton("Button_arraw_left", button_central_arraw_Action, 0);
    dialog.setButton("Button_arraw_right", button_central_arraw_Action, 1);
}

// Previews the next hall on the real building, whose object id changes at once. Nothing is paid or
// sent here; chooseCityhall() decides what becomes of the choice.
void button_central_arraw_Action(gameDialog& dialog, engine::Widget* sender)
{
    const int count = int(shown_town.cityhall_data.size());
    Build_Object* hall = gameDialog::selectedBuilding();
    if (!hall || count == 0) {
        return;
    }
    int& index = shown_town.cityhall_index;
    index += sender && sender->tag() == 0 ? -1 : 1;
    // The choice goes round: with 3 halls, right from 2 gives 3 and so 0, left from 0 gives -1 and
    // so 2.
    index = index < 0 ? count - 1 : index >= count ? 0 : index;
    const CityHall chosen = chosenHall();
    // Without an object id above 0 the building keeps the look it had. The town index is told
    // because the id of a standing building has changed.
    if (const int look = searchImageCityHall(chosen.cityhall_id); look > 0) {
        hall->object_id = look;
        townIndex().changed();
    }
    // The level comes from the chosen hall: hall->grade still belongs to the one in use until
    // switchCityhall() sets it.
    dialog.setObjectPicture(hall->object_id, chosen.cityhall_lv, 1, kPictureWidth);
    showFigures(dialog, hall->object_id, chosen.cityhall_lv, chosen.cityhall_id);
    playSound(SE_DECIDE);
}

// Decides whether the switch may be offered. A hall that leaves too little room or would starve
// the town is refused; the switch itself is left to switchCityhall().
int chooseCityhall(gameDialog& dialog)
{
    const CityHall chosen = chosenHall();
    if (chosen.user_city_hall_id == shown_town.user_city_hall_id) {
        return SE_DECIDE;
    }
    int stored[4] = {};
    checkStorageCount(stored);
    // With 1000 places and a hall that gives 200 fewer, 800 are left: 800 stored things pass, 801
    // are refused. Only the first of the four counts matters here.
    if (stored[0] > mynetdata->max_storage + roomGained(chosen)) {
        auto full =
            gameDialog::create(DIALOG_STORAGE_LIMIT, localText("ls07010", "倉庫上限枠エラー"),
                               localText("ls07011", "倉庫の上限枠が減少するため、\n切替を行えません。\n"
                                                    "倉庫を整理してから、\nもう一度行ってください。"));
        full->buildObjectID(dialog.m_buildObjectID);
        full->showOn(&dialog, Z_FRONT);
        return SE_DECIDE;
    }
    gameScene* town = gameScene::sharedGameScene();
    Build_Object* hall = gameDialog::selectedBuilding();
    if (town && hall && wouldStarveTown(*town, *hall, dialog.m_buildObjectID, chosen.cityhall_lv)) {
        town->showNotElcHall();
        return keepCityhall(dialog);
    }
    auto question =
        gameDialog::create(DIALOG_CITYHALL_SWITCH, localText("ls00172", "市庁舎変更"),
                           chosen.map_id == 0 ? localText("ls01041", "元の世界の市庁舎と切り替えますか？")
                                              : localText("ls01040", "新天地の市庁舎と切り替えますか？"));
    question->buildObjectID(dialog.m_buildObjectID);
    question->showOn(&dialog, Z_FRONT);
    return SE_DECIDE;
}

int keepCityhall(gameDialog& dialog)
{
    undoCityhallLook(dialog);
    return SE_DECIDE;
}

// Makes the previewed hall the one in use. The price is completed first: roomGained() compares
// with the hall still in use, and asItStands() has to record the old grade. So user_city_hall_id
// and hall->grade are set only after that.
int switchCityhall(gameDialog& dialog)
{
    Build_Object* hall = selectedObject();
    gameScene* town = gameScene::sharedGameScene();
    const CityHall chosen = chosenHall();
    if (!town || !hall || chosen.cityhall_id == 0) {
        return keepCityhall(dialog);
    }
    // Puts the old object id back for as long as asItStands() reads the hall; otherwise the
    // previewed look would be recorded as the earlier state.
    const int look = std::exchange(hall->object_id, dialog.m_buildObjectID);
    Price price{.storage = -roomGained(chosen), .changes = {asItStands(*hall)}};
    // Two halls can share a look; then no change of look is counted.
    if (look != dialog.m_buildObjectID) {
        price.actions = {{{ACTION_CITYHALL_LOOK, 0}, 1}};
    }
    hall->object_id = look;
    take(price);
    shown_town.user_city_hall_id = chosen.user_city_hall_id;
    game_cont->cityhall_change(chosen.user_city_hall_id, shown_town.map_id, price);
    hall->grade = chosen.cityhall_lv;
    refreshPicture(*town, *hall);
    return SE_DECIDE;
}
