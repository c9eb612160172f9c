/*
 * Shows the present box and receives its contents. askForPresents empties the list and sends the
 * request, and set_presentBox draws what the reply has filled in. Receiving all sends one request
 * a call and keeps its progress in mydata, so it goes on across replies until no present is left
 * that fits. Those without room are skipped and mentioned in the closing dialog.
 */
#include "editor/presents.h"

#include "editor/list_window.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/goods.h"
#include "records/localized_string.h"
#include "records/player_records.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "scene/town_widgets.h"
#include "widgets/cells.h"
#include "widgets/pictures.h"

#include <algorithm>

namespace {

void fillCell(engine::Sprite& cell, const Goods& present)
{
    const engine::Size size = cell.size();
    const engine::Vec2 place{size.width / 2, size.height / 2 + 3};
    // Zero means that the present is no building; it then gets a plain picture at full rate
    // instead of one with the object's own offset and rate.
    const int object = objectOf(present);
    engine::Sprite& picture = object != 0 ? addCellObject(cell, object, 1, 1, place + searchOffset(object, 1))
                                          : addCellPicture(cell, pictureOf(present), place);
    fitPicture(picture, {100, 60}, object != 0 ? searchListRate(object, 1) : 100);
    addCellName(cell, nameOf(present));
    addCellText(cell, amountOf(present), 17, {size.width / 2, 17}, kCellText);
    if (present.type == "object") {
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
    // The scene is captured by reference, so it has to outlive the button.
    button->onClick([&town](engine::Widget& tapped) { town.button_all_receive_Action(&tapped); });
    button->setEnabled(!present_list.empty());
    button->setBright(!present_list.empty());
}

void endReceiving(gameScene& town)
{
    mydata->present_receive_all = false;
    gameDialog::create(DIALOG_PRESENTS_RECEIVED, localText("ls04001", "プレゼント受取確認"),
                       std::exchange(mydata->present_left_behind, false)
                           ? localText("ls04011", "倉庫に入りきらない\nプレゼントがあります。")
                           : localText("ls04002", "プレゼントを全て受け取りました。"))
        ->showOn(&town, Z_OUTCOME);
}

} // namespace

void askForPresents(gameScene& town)
{
    town.setIndicator(0);
    present_list.clear();
    // Cleared with each request, else an earlier refusal would show as the reason for an empty
    // box.
    mydata->presents_refused = false;
    game_cont->present_box(); // its reply shows them
}

bool fitsStorage(const PRESENT_LIST& present)
{
    const int volume = present.present_volume;
    if (present.present_type == "central_object") {
        return checkStorageEnable(0, 0, 0, volume);
    }
    if (present.present_type == "item") {
        // Up to 999 of an item fit: with 990 in store, 9 more are accepted and 10 are not. The sum
        // is made in 64 bits so that a large volume can't overflow.
        return std::int64_t{searchItemVolume(present.present_key)} + volume <= 999;
    }
    // Types other than objects take no room here and fit at once.
    return present.present_type != "object" || fitsStorage(present.present_key, volume);
}

void gameScene::button_present_Action(engine::Widget*)
{
    if (mydata->scene_mode == SCENE_PRESENTS) { // what was received is gone from the new list
        // While the indicator is up a request may still be running, so a second one isn't sent.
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
    // The player may have left the box before the reply came; nothing is drawn then.
    if (mydata->scene_mode != SCENE_PRESENTS) {
        return;
    }
    const int count = int(present_list.size());
    ListWindow list(*this, count);
    for (int place = list.first(); place < list.end(); ++place) {
        const Goods present = goodsOf(*present_list[std::size_t(place)]);
        // An unknown type leaves its row empty. The other cells keep the numbers of their places
        // in present_list.
        if (!amountOf(present).empty()) { // else a type that the game doesn't know
            fillCell(list.addCell(place, place), present);
        }
    }
    list.show();
    showNodes({widgets->Button_Big_Cancel}, false);
    if (mydata->presents_refused) {
        list.tellEmpty("ls03074", "取得に失敗しました。");
    } else {
        list.tellEmpty("ls01118", "プレゼントがありません。");
    }
    list.showNotice("Panel_noticePresent",
                    {{"Text_6_Copy_Copy_Copy", "ls05010", "※プレゼントボックスの保存期限は無期限です。"},
                     {"Text_6_Copy_Copy", "ls05011", "建物は倉庫の制限数を超えて受け取りできません。"}});
    showReceiveAll(*this, list);

    // With an empty list this is -1, which button_all_receive_Action takes as finished.
    mydata->present_receive_index = count - 1;
    if (count > 0) {
        // max keeps the noted id from falling when the front present has a lower one or the box
        // was emptied.
        mydata->last_present_id = std::max(mydata->last_present_id, present_list.front()->present_id);
    }
    present_count_change(0);
}

// One present a call, from the last to the first; the reply to each calls again.
void gameScene::button_all_receive_Action(engine::Widget*)
{
    // Only the first call of a round sets the start. Later ones, made after a reply, go on from
    // the stored index.
    if (!mydata->present_receive_all) {
        mydata->present_receive_all = true;
        mydata->present_left_behind = false;
        mydata->present_receive_index = int(present_list.size()) - 1;
    }
    int& index = mydata->present_receive_index;
    // The list may have become shorter since the last call, so the index is first brought back
    // into range. It is a reference, so each step is kept in mydata.
    for (index = std::min(index, int(present_list.size()) - 1); index >= 0; --index) {
        const PRESENT_LIST& present = *present_list[std::size_t(index)];
        if (fitsStorage(present)) {
            setIndicator(0);
            game_cont->present_unseal(0, present.present_id);
            // The index stays on the present just requested; the next call begins there, or at the
            // new end of the list.
            return;
        }
        mydata->present_left_behind = true;
    }
    endReceiving(*this);
}
