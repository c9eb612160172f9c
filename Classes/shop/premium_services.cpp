// What crystals pay for: everything collected or stored at once, and a larger storage.
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/build_object.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "records/shop_records.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "scene/notice.h"
#include "shop/premium_menu.h"
#include "town/building_texts.h"
#include "widgets/layout_helpers.h"

#include <algorithm>

namespace {

// Both one-tap services test the wallet against this price. Storing also takes it here, while
// collecting only tests it and hands get_all_item the stamina price.
const Price kPrice{.crystals = 1};

Notice storeNotice(const char* key, const char* japanese)
{
    return {.kind = DIALOG_NOTICE,
            .title = localText("ls00283", "一括格納"),
            .message = localText(key, japanese)};
}

// Objects whose storage class lies outside 0 to 2 don't count, so a map that holds only those is
// treated like an empty one.
bool anythingBuilt()
{
    return std::ranges::any_of(build_objects, [](const auto& object) {
        const int place = storageClass(object->object_id);
        return place >= 0 && place <= 2;
    });
}

// Compares two counts of the same town. If the flagged count is 12 and the plain one 9, three more
// objects could go in, and the texts tell the player to collect coins first.
bool collectingHelps(gameScene& town)
{
    return town.storableObjects(true) > town.storableObjects();
}

// Brings its own leading line break, so callers can append the result as it is; an empty string
// leaves their text unchanged.
std::string collectingAdvice(gameScene& town)
{
    return collectingHelps(town) ? "\n" + localText("ls10217", "コインを回収すると、もっと格納できます。")
                                 : "";
}

// One object with room for its class is enough. Class 0 is limited by max_storage, which the
// extension raises, classes 1 and 2 by the fixed kMostStored. With class 0 full, a single class 1
// object below its limit still gives true. With nothing on the map the answer is false, so callers
// also ask anythingBuilt() to tell "full" from "empty".
bool storageHasRoom()
{
    int counts[4] = {};
    checkStorageCount(counts);
    return std::ranges::any_of(build_objects, [&](const auto& object) {
        const int place = storageClass(object->object_id);
        return place == 0 ? counts[0] < mynetdata->max_storage
                          : (place == 1 || place == 2) && counts[place] < kMostStored;
    });
}

// Each refusal returns its own notice before anything is taken, so the crystal is spent only once
// all four checks have passed. The caller just shows whatever comes back.
Notice storeEverything(gameScene& town)
{
    if (shortOf(kPrice) != Short::Nothing) {
        return shortageNotice(Short::Crystals);
    }
    if (!anythingBuilt()) {
        return storeNotice("ls01116", "格納できるものがありません。");
    }
    // Has to follow the check above: with no storable object this would be true as well, and an
    // empty map would be reported as a full storage.
    if (!storageHasRoom()) {
        return storeNotice("ls04007", "格納制限数を超えています。\n一括格納を行えません。");
    }
    // There is room, yet nothing can go in at the moment. If coins hold objects back the player is
    // told so, otherwise the answer is the same as for an empty map.
    if (town.storableObjects() == 0) {
        return collectingHelps(town) ? storeNotice("ls01014", "コインは回収した？")
                                     : storeNotice("ls01116", "格納できるものがありません。");
    }
    take(kPrice);
    town.dasign_storage_action_use_crystal(kPrice);
    Notice done = storeNotice("ls00285", "一括格納が完了しました。");
    done.message += collectingAdvice(town);
    // Asked again after storing, with the counts fetched anew, so that the limit is mentioned only
    // if storable classes are still on the map and have no room left.
    if (!storageHasRoom() && anythingBuilt()) {
        done.message += "\n" + localText("ls04014", "※倉庫に入る建物の数には限りがあります。") + "\n\n" +
                        localText("ls02011", "倉庫格納数:") + " " + formatNumber(mynetdata->max_storage) +
                        " / " + formatNumber(mynetdata->max_storage);
    }
    return done;
}

// So that the player knows it before he pays.
std::string howMuchIsStored(gameScene& town)
{
    // The second number is every object on the map, including classes that can't be stored, so the
    // first may stay below it even with plenty of room.
    const std::string text =
        formatText(localText("ls10216", "格納できる数: %s / %s"), formatNumber(town.storableObjects()),
                   formatNumber(int(build_objects.size())));
    return text + collectingAdvice(town);
}

// Looks for the row one above the current level: at storage_value 3 it is the row with storage_lv
// 4. Null means that the table has no further level. The row still belongs to storage_lv, so the
// pointer is only borrowed.
const STORAGE_LV* nextExtension()
{
    const auto next = std::ranges::find(storage_lv, mynetdata->storage_value + 1,
                                        [](const auto& extension) { return extension->storage_lv; });
    return next == storage_lv.end() ? nullptr : next->get();
}

} // namespace

// --- collecting ------------------------------------------------------------------------------------

void gamePremiumMenu::button_allHarvest_Action(engine::Widget*)
{
    if (!acceptService()) {
        return;
    }
    // The run button works only in this state, so it must be set before the panel can be tapped.
    m_state = Harvesting;
    setChildText(m_harvestPanel, "Title_text_Copy", localText("ls05231", "一括回収"));
    setChildText(m_harvestPanel, "Text_19",
                 localText("ls02232",
                           "現在表示中のマップの全ての建物からコインを回収し、アイテムドロップを行い"
                           "ます。アイテムドロップで入手したアイテムは、アイテム倉庫内に格納されます"
                           "。利用にはクリスタルが必要になります。"));
    show("Harvest_panel", true);
    playSound(SE_DECIDE);
}

// Closes the menu first and then tries to collect, so the notices hang on the town and not on this
// menu.
void gamePremiumMenu::button_allHarvest_run_Action(engine::Widget*)
{
    gameScene* town = gameScene::sharedGameScene();
    if (m_state != Harvesting || !town) {
        return;
    }
    // Leaving the state first makes a second tap on the same button end at the check above.
    m_state = Main;
    close();
    playSound(SE_DECIDE);
    // Stamina comes before crystals: if the town doesn't accept the stamina price, the handler
    // ends here without a notice of its own.
    const Price stamina{.stamina = check_stamina_use(ACTION_COLLECT_ALL)};
    if (!town->pays(stamina)) {
        return;
    }
    // Only a test, nothing is taken here. If get_all_item then returns false, the player reads
    // that there was nothing to collect.
    if (shortOf(kPrice) != Short::Nothing) {
        showNotice(town, Z_WINDOW, shortageNotice(Short::Crystals));
    } else if (!town->get_all_item(stamina)) {
        showNotice(town, Z_WINDOW,
                   {.kind = DIALOG_NOTICE,
                    .title = localText("ls00068", "エラー"),
                    .message = localText("ls00284", "回収するものがありませんでした。")});
    }
}

// --- storing ---------------------------------------------------------------------------------------

void gamePremiumMenu::button_allStorage_Action(engine::Widget*)
{
    // The dialog text counts what the town can store, so without a town no dialog is opened.
    gameScene* town = gameScene::sharedGameScene();
    if (!town || !acceptService()) {
        return;
    }
    m_state = Storing;
    setChildText(openDialog("Panel_all_storage", localText("ls00283", "一括格納"),
                            {"Button_dialog_storage", "Button_dialog_cancel"}),
                 "Text_10_Copy_Copy_Copy_Copy",
                 localText("ls02099",
                           "現在マップに表示中の建物を全て\n倉庫に格納します。\n"
                           "メンテナンス中（修理が必要な状態）の建物、\n"
                           "イベント島に配置されているイベント建物関連、\n"
                           "中心建造物関連は格納されません。\n利用にはクリスタルが必要になります。") +
                     "\n\n" + howMuchIsStored(*town));
    playSound(SE_DECIDE);
}

void gamePremiumMenu::button_storeAll_Action(engine::Widget*)
{
    gameScene* town = gameScene::sharedGameScene();
    // Confirms only what button_allStorage_Action has asked. The state is reset before the work
    // starts, so a repeated tap can't pay twice.
    if (m_state == Storing && town) {
        m_state = Main;
        close();
        showNotice(town, Z_WINDOW, storeEverything(*town));
        playSound(SE_DECIDE);
    }
}

// --- a larger storage ------------------------------------------------------------------------------

void gamePremiumMenu::button_extStorage_Action(engine::Widget*)
{
    if (!acceptService()) {
        return;
    }
    playSound(SE_DECIDE);
    const std::string title = localText("ls04026", "倉庫拡張");
    // Tested before the state changes: at the highest level the player gets a notice and the menu
    // stays as it was.
    if (!nextExtension()) {
        showNotice(
            this, Z_FRONT,
            {.kind = DIALOG_NOTICE,
             .title = title,
             .message = localText("ls04027", "建物全般タブの倉庫枠拡張は、\nすでに上限に達しています。")});
        return;
    }
    m_state = Extending;
    for (const auto& [name, text] :
         {std::pair<const char*, std::string>{"Title_text", title},
          {"Text_19_Copy", localText("ls07013", "クリスタルを消費して、建物全般タブの\n倉庫枠を拡張します。\n"
                                                "よろしいですか？")},
          {"Text_19_Copy_Copy", localText("ls07014", "格納数")}}) {
        setChildText(m_extensionPanel, name, text);
    }
    // After a refusal the one before is next again.
    const auto next = [] {
        // Returns a copy, or an empty row when there is no next level, so the texts below never
        // read through a null pointer. The row is looked up on each call because the level can
        // change while the panel exists.
        const STORAGE_LV* extension = nextExtension();
        return extension ? *extension : STORAGE_LV{};
    };
    followText(m_extensionPanel, "Text_before", [] { return formatNumber(mynetdata->max_storage); });
    // Added in 64 bits so that the sum can't overflow an int. With a storage of 50 and an
    // extension of 10 it reads 60.
    followText(m_extensionPanel, "Text_after", [next] {
        return formatNumber(std::int64_t{mynetdata->max_storage} + next().add_storage_volume);
    });
    followText(m_extensionPanel, "Text_crystal", [next] { return ofCrystals(next().consume_cristal); });
    show("Storage_extension", true);
}

void gamePremiumMenu::button_extend_Action(engine::Widget*)
{
    // One null check covers both cases: the panel isn't being asked about, or there is no further
    // level.
    const STORAGE_LV* next = m_state == Extending ? nextExtension() : nullptr;
    if (!next) {
        return;
    }
    m_state = Main;
    show("Storage_extension", false);
    playSound(SE_DECIDE);
    // The added room is a negative cost, so a single take() charges the crystals and grants the
    // room. An extension by 10 for 5 crystals becomes crystals 5, storage -10.
    const Price price{.crystals = next->consume_cristal, .storage = -next->add_storage_volume};
    if (shortOf(price) != Short::Nothing) {
        showNotice(this, Z_FRONT, shortageNotice(Short::Crystals));
        return;
    }
    // Must be read before take(), since the final notice shows the old size beside the new one.
    const int before = mynetdata->max_storage;
    take(price);
    // The level moves on at once, without waiting for the answer, so nextExtension() already looks
    // one row further. The request carries the same price that was taken.
    mynetdata->storage_value = next->storage_lv;
    game_cont->storage_lvup(next->storage_lv, price);
    showNotice(this, Z_FRONT,
               {.kind = DIALOG_STORAGE_EXTENDED,
                .title = localText("ls04026", "倉庫拡張"),
                .message = formatNumber(before),
                .extra = formatNumber(mynetdata->max_storage)});
}
