#include "editor/presents.h"

#include "editor/list_window.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/player_records.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "scene/notice.h"
#include "scene/touch_gate.h"
#include "scene/town_widgets.h"
#include "widgets/layout_helpers.h"
#include "widgets/pictures.h"

#include <algorithm>

// The present box.

namespace {

constexpr PresentLook kLooks[] = {
    {"object", nullptr, nullptr, nullptr, 999, true},
    {"central_object", nullptr, nullptr, nullptr, 999, true},
    {"item", nullptr, nullptr, nullptr, 999, true},
    {"coin", "res/mainmenu/bldlist_coin.png", "ls00337", "コイン", 99999999, false},
    {"citymedal", "res/premium/icon_recyclepoint.png", "ls00338", "リサイクルポイント", 99999999, false},
    {"cristal", "res/mainmenu/big_crystal.png", "ls00063", "クリスタル", 9999, true},
    {"crystal", "res/mainmenu/big_crystal.png", "ls00063", "クリスタル", 9999, true},
    {"cityhall_point", "res/mission/icon_services.png", "ls01137", "貢献度", 9999999, false},
};

void fillCell(engine::Sprite& cell, const PRESENT_LIST& present, const PresentLook& look)
{
    const std::string_view type = look.type;
    const engine::Size size = cell.size();
    const engine::Vec2 place{size.width / 2, size.height / 2 + 3};
    engine::Sprite* picture = nullptr;
    int rate = 100;
    if (type == "object" || type == "central_object") {
        const int id = type == "object" ? present.present_key : searchImageCastumID(present.present_key);
        picture = &addCellObject(cell, id, 1, 1, place + searchOffset(id, 1));
        rate = searchListRate(id, 1);
    } else if (type == "item") {
        std::string file;
        searchItemName(file, present.present_key);
        picture = &addCellPicture(cell, file, place);
    } else {
        picture = &addCellPicture(cell, look.picture, place);
    }
    fitPicture(*picture, {100, 60}, rate);
    addCellName(cell, presentName(present.present_type, present.present_key));
    addCellText(
        cell, (look.times ? localText("ls00072", "×") : "") + formatNumber(present.present_volume, look.most),
        17, {size.width / 2, 17}, kCellText);
    if (type == "object") {
        addCellBadges(cell, 1, 1);
    }
}

void showReceiveAll(gameScene& town, const ListWindow& list)
{
    engine::Node* panel = list.panel("Panel_storage");
    auto* button = panel ? panel->find<engine::Button>("Button_all_receive") : nullptr;
    if (!button) {
        return;
    }
    panel->setVisible(true);
    button->onClick([&town](engine::Widget& tapped) { town.button_all_receive_Action(&tapped); });
    button->setEnabled(!present_list.empty());
    button->setBright(!present_list.empty());
}

void endReceiving(gameScene& town)
{
    mydata->present_receive_all = false;
    town.removeIndicator();
    gameDialog::create(DIALOG_PRESENTS_RECEIVED, localText("ls04001", "プレゼント受取確認"),
                       std::exchange(mydata->present_left_behind, false)
                           ? localText("ls04011", "倉庫に入りきらない\nプレゼントがあります。")
                           : localText("ls04002", "プレゼントを全て受け取りました。"))
        ->showOn(&town, Z_OUTCOME);
}

} // namespace

const PresentLook* presentLook(const std::string& type)
{
    const auto look =
        std::ranges::find(kLooks, type, [](const PresentLook& one) { return std::string_view(one.type); });
    return look == std::end(kLooks) ? nullptr : look;
}

std::string presentName(const std::string& type, int key)
{
    std::string name;
    if (type == "object" || type == "central_object") {
        name = searchImageBuildName(type == "object" ? key : searchImageCastumID(key));
    } else if (type == "item") {
        searchItemNameStr(name, key);
    } else if (const PresentLook* look = presentLook(type)) {
        name = localText(look->key, look->japanese);
    }
    return name;
}

std::string presentNameAndCount(const std::string& type, int key, int count)
{
    const std::string name = presentName(type, key);
    return count > 1 ? nameAndCount(name, count) : name;
}

void askForPresents(gameScene& town)
{
    town.setIndicator(0);
    present_list.clear();
    game_cont->present_box(); // its reply shows them
}

bool fitsStorage(const PRESENT_LIST& present)
{
    const int volume = present.present_volume;
    if (present.present_type == "central_object") {
        return checkStorageEnable(0, 0, 0, volume);
    }
    if (present.present_type == "item") {
        return std::int64_t{searchItemVolume(present.present_key)} + volume <= 999;
    }
    return present.present_type != "object" || fitsStorage(present.present_key, volume);
}

void gameScene::button_present_Action(engine::Widget*)
{
    if (mydata->scene_mode == SCENE_PRESENTS) { // what was received is gone from the new list
        if (!game_cont->is_visible_indicator()) {
            askForPresents(*this);
        }
        return;
    }
    if (!takesMenuTap() || mydata->scene_mode != SCENE_PLAY) {
        return;
    }
    mydata->scene_mode = mydata->list_mode = SCENE_PRESENTS;
    mydata->list_big = true;
    ListWindow(*this, 0).show(); // empty until the reply comes
    showNodes({widgets->Button_Big_Cancel}, false);
    set_listSize(1);
    playSound(SE_DECIDE);
}

void gameScene::set_presentBox()
{
    if (mydata->scene_mode != SCENE_PRESENTS) {
        removeIndicator();
        return;
    }
    const int count = int(present_list.size());
    ListWindow list(*this, count);
    for (int place = list.first(); place < list.end(); ++place) {
        const PRESENT_LIST& present = *present_list[std::size_t(place)];
        if (const PresentLook* look = presentLook(present.present_type)) {
            fillCell(list.addCell(place, place), present, *look);
        }
    }
    list.show();
    showNodes({widgets->Button_Big_Cancel}, false);
    list.tellEmpty("ls01118", "プレゼントがありません。");
    list.showNotice("Panel_noticePresent",
                    {{"Text_6_Copy_Copy_Copy", "ls05010", "※プレゼントボックスの保存期限は無期限です。"},
                     {"Text_6_Copy_Copy", "ls05011", "建物は倉庫の制限数を超えて受け取りできません。"}});
    showReceiveAll(*this, list);
    removeIndicator();

    mydata->present_receive_index = count - 1;
    if (count > 0) {
        mydata->last_present_id = std::max(mydata->last_present_id, present_list.front()->present_id);
    }
    present_count_change(0);
}

// One present a call, from the last to the first; the reply to each calls again.
void gameScene::button_all_receive_Action(engine::Widget*)
{
    if (!mydata->present_receive_all) {
        mydata->present_receive_all = true;
        mydata->present_left_behind = false;
        mydata->present_receive_index = int(present_list.size()) - 1;
    }
    int& index = mydata->present_receive_index;
    for (index = std::min(index, int(present_list.size()) - 1); index >= 0; --index) {
        const PRESENT_LIST& present = *present_list[std::size_t(index)];
        if (fitsStorage(present)) {
            setIndicator(0);
            game_cont->present_unseal(0, present.present_id);
            return;
        }
        mydata->present_left_behind = true;
    }
    endReceiving(*this);
}
