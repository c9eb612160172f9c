// The operators' presents, in the news window.
#include "engine/sprite.h"
#include "menus/news.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/dialog_kinds.h"
#include "records/goods.h"
#include "records/localized_string.h"
#include "records/player_records.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/text.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "widgets/cells.h"
#include "widgets/layout_helpers.h"
#include "widgets/pictures.h"
#include "widgets/rows.h"

namespace {

// Above the window's own parts at 0, below the dialogs at 200.
constexpr int kListZ = 100;
constexpr engine::Size kListSize{660, 270}, kRowSize{650, 72};
constexpr float kListDrop = 14, kRowGap = 14;
constexpr float kBelowDate = 25; // the middle of a row's free part
constexpr int kMostItems = 999;
constexpr engine::Color kRed{255, 92, 92, 255};

// Null for a type without a picture.
engine::Sprite* addPicture(engine::Sprite& holder, const PRESENT_LIST& present, engine::Vec2 place)
{
    // Objects are drawn by their key, everything else from a picture file. An empty file name
    // yields null, which callers test before they fit the picture.
    if (present.present_type == "object") {
        return &addCellObject(holder, present.present_key, 1, 1, place);
    }
    const std::string file = pictureOf(goodsOf(present));
    return file.empty() ? nullptr : &addCellPicture(holder, file, place);
}

engine::Text& addLabel(engine::Node& row, const std::string& text, float size, engine::Color color,
                       engine::Vec2 anchor, engine::Vec2 place)
{
    return addText(row, text, place, {.size = size, .color = color, .anchor = anchor});
}

// Objects and items are as high as the box, the signs of currencies as wide as told.
void fitConfirmed(engine::Sprite& picture, const std::string& type)
{
    // The 1000 leaves the other side practically free. Objects and items are thus fitted by their
    // height of 60, a coin or citymedal by a width of 50 and other types by 70.
    constexpr float kHeight = 60, kSmallWidth = 50, kLargeWidth = 70;
    if (type == "object" || type == "item") {
        fitPicture(picture, {1000, kHeight}, 100);
    } else {
        fitPicture(picture, {type == "coin" || type == "citymedal" ? kSmallWidth : kLargeWidth, 1000}, 100);
    }
}

} // namespace

void gameNotification::askForPresents()
{
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->setIndicator(0);
    }
    // The list is empty from here until the reply, so indexes taken earlier no longer hold;
    // setPresentDialog and receivePresent check theirs for that reason.
    present_list.clear();
    // Reset with each request, so that a refusal noted later belongs to this one.
    mydata->presents_refused = false;
    if (game_cont) {
        game_cont->admin_present_list();
    }
}

void gameNotification::presentsArrived(int waiting)
{
    if (auto* badge = part<engine::Node>("Sprite_count_pre")) {
        // The count is a new label each time; without this the numbers would pile up on the badge.
        badge->removeAllChildren();
        badge->setVisible(waiting > 0);
        engine::Text& count = addLabel(*badge, std::to_string(waiting), 14, engine::kWhite, {0.5f, 0.5f},
                                       {badge->size().width / 2, badge->size().height / 2});
        count.setName("present_count");
    }
    // Drawn anew only while the list is what the player sees. On another tab the new list waits
    // until the presents are chosen.
    if (m_page == Presents) {
        setPresentView();
    }
}

void gameNotification::setPresentView()
{
    // This runs again for each reply and each visit to the tab, so the earlier list or message has
    // to go first.
    for (const auto& old : {m_list, m_empty}) {
        if (old) {
            old->removeFromParent();
        }
    }
    const engine::Node* panel = part<engine::Node>("Message_panel");
    const engine::Vec2 middle = panel ? panel->position() : engine::Vec2{};
    auto list = engine::make<engine::ListView>();
    list->setAnchor(0.5f, 0.5f);
    list->setPosition(middle - engine::Vec2{0, kListDrop});
    list->setSize(kListSize);
    list->setItemMargin(kRowGap);
    // The size is made signed before 1 is taken off: an empty list starts at -1 and the loop
    // doesn't run. Three presents give rows 2, 1, 0, and each row keeps its place in present_list.
    for (int index = int(present_list.size()) - 1; index >= 0; --index) { // the newest first
        list->append(presentRow(index, list->size().width));
    }
    list->jumpToTop();
    m_list = m_root->add(list, kListZ, kListZ);
    // A list can be empty because the request was refused or because there is nothing in it, and
    // the player is told which.
    if (present_list.empty()) {
        const std::string text = mydata->presents_refused ? localText("ls03074", "取得に失敗しました。")
                                                          : localText("ls01118", "プレゼントがありません。");
        m_empty = &addLabel(*m_root, text, 28, kRed, {0.5f, 0.5f}, middle);
    }
    playSound(SE_POP);
}

// The index must lie within present_list; the loop in setPresentView guarantees it.
engine::Ref<engine::Node> gameNotification::presentRow(int index, float width)
{
    const PRESENT_LIST& present = *present_list[std::size_t(index)];
    auto row = engine::make<engine::Node>();
    row->setSize(kRowSize);
    auto back = engine::make<engine::Sprite>("res/news/notice_left_subtitle_bg.png");
    back->setPosition(width / 2, kRowSize.height / 2);
    row->add(back, 0, index);
    const engine::Size size = back->size();

    addLabel(*back, present.present_start_date, 17, engine::kWhite, {0, 1}, {14, size.height});
    if (engine::Sprite* picture = addPicture(*back, present, {34, kBelowDate})) {
        fitPicture(*picture, {1000, 34}, 100);
    }
    addLabel(*back, inEnglish() ? present.present_title_en : present.present_title, 20, kCellText, {0, 0.5f},
             {62, kBelowDate});

    // A received present keeps its row, but with another picture on its button and the button
    // disabled.
    const bool received = present.flg_present_receive == 1;
    auto button = received ? engine::make<engine::Button>("res/news/notice_btn_receives_already.png",
                                                          "res/news/notice_btn_receives_already.png")
                           : engine::make<engine::Button>("res/news/notice_btn_receive.png",
                                                          "res/news/notice_btn_receive_on.png");
    button->setAnchor(1, 0.5f);
    button->setPosition(size.width - 10, kBelowDate);
    button->setEnabled(!received);
    // Keeps the index rather than the present, because the list can be emptied while the row still
    // exists. The test of m_page makes the row dead while a dialog is open.
    button->onClick([this, index](engine::Widget&) {
        if (m_page == Presents) {
            setPresentDialog(index);
            playSound(SE_POP);
        }
    });
    back->add(button, 0, "b" + std::to_string(index));
    return row;
}

// --- receiving: the player confirms, the server agrees, a receipt follows ----------------------------

void gameNotification::setPresentDialog(int index)
{
    if (index < 0 || index >= std::ssize(present_list)) {
        return;
    }
    const PRESENT_LIST& present = *present_list[std::size_t(index)];
    if (m_page == Presents) {
        m_present = index;
        m_page = Confirming;
        confirmPresent(present);
    } else if (m_page == Confirming) {
        m_present = 0;
        // Has to be cleared on success, or update would take the finished request for a refused
        // one and go back to the list.
        m_receiving = false;
        m_page = Received;
        const Goods goods = goodsOf(present);
        // Books the goods on this side at once, before the receipt appears.
        receive(goods);
        if (objectOf(goods) != 0) {
            connection().award_get(); // the whole player, and with him the building in his storage
        }
        tellReceived(goods);
    }
}

// Used for both dialogs, which differ only in their message; the dialog becomes visible once its
// texts are in place.
void gameNotification::setDialogTexts(engine::Node& dialog, const std::string& message)
{
    setChildText(&dialog, "Title_text", localText("ls05101", "受け取り確認"));
    setChildText(&dialog, "Message_text", message);
    dialog.setVisible(true);
}

void gameNotification::confirmPresent(const PRESENT_LIST& present)
{
    setDialogTexts(*m_confirmation, inEnglish() ? present.present_message_en : present.present_message);
    if (auto* panel = m_confirmation->find<engine::Sprite>("Sprite_panel")) {
        setChildText(panel, "xxchild_Text_name", nameOf(goodsOf(present)));
        setChildText(panel, "xxchild_Text_count",
                     localText("ls00072", "×") + formatNumber(present.present_volume));
    }
    if (auto* holder = m_confirmation->find<engine::Sprite>("Sprite_image")) {
        // The dialog is reused, so the picture of the present confirmed before has to be taken
        // out.
        holder->removeAllChildren();
        if (engine::Sprite* picture =
                addPicture(*holder, present, {holder->size().width / 2, holder->size().height / 2})) {
            fitConfirmed(*picture, present.present_type);
        }
    }
}

void gameNotification::tellReceived(const Goods& goods)
{
    m_confirmation->setVisible(false);
    // Objects get a text of their own, which tells the player that they have gone to the storage.
    setDialogTexts(*m_receipt, objectOf(goods) != 0
                                   ? localText("ls02104", "贈り物を受け取りました。\n"
                                                          "受け取った建物や装飾品は、倉庫へ格納されます。")
                                   : localText("ls04004", "プレゼントを受け取りました。"));
}

void gameNotification::receivePresent()
{
    // Hidden before the checks, so that each way out below leaves the player at the list without a
    // dialog over it.
    m_confirmation->setVisible(false);
    // The list may have been emptied since the present was chosen.
    if (m_present >= std::ssize(present_list)) {
        m_page = Presents;
        return;
    }
    const PRESENT_LIST& present = *present_list[std::size_t(m_present)];
    // Only items have a limit. The sum is made in 64 bits so that it can't overflow: 990 held and
    // 9 more make 999 and pass, while 10 more make 1000 and are refused.
    if (present.present_type == "item" &&
        std::int64_t(searchItemVolume(present.present_key)) + present.present_volume > kMostItems) {
        m_page = Presents;
        gameDialog::create(
            DIALOG_NOTICE, localText("ls04025", "アイテム入手エラー"),
            localText("ls04024", "アイテム所持制限数を超えています。\nアイテムを入手できません。"))
            ->showOn(this, Z_FRONT);
        return;
    }
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->setIndicator(0);
    }
    // Set in the same call that sends the request, so update doesn't see the one without the
    // other. m_page stays at Confirming, which setPresentDialog needs to take the next step.
    m_receiving = true;
    game_cont->admin_present_unseal(present.present_id);
    playSound(SE_CANCEL);
}

void gameNotification::endReceipt()
{
    // The page must be Presents before the reply comes, since presentsArrived draws the list only
    // then.
    m_page = Presents;
    m_receipt->setVisible(false);
    // Its buttons hold indexes into the list that askForPresents is about to clear.
    if (m_list) {
        m_list->removeFromParent();
    }
    askForPresents(); // the reply shows them again
    playSound(SE_CANCEL);
}
