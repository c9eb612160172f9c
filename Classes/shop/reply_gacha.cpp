/*
 * Books the server's answer to a draw: it reads the prizes, puts those with an object of their own
 * into the town's storage, charges the wallet and counts the draw for awards and missions. Both
 * handlers share this booking through bookDraw(). They differ only in what follows: gachaReply()
 * hands the prizes to the open popup, gachaClosed() drops them.
 */
#include "net/connection.h"
#include "net/reply_handlers.h"

#include "records/actions.h"
#include "records/items.h"
#include "records/list_records.h"
#include "records/master_data.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "scene/steps.h"
#include "shop/gacha_confirm.h"

// A draw of the gacha.

namespace {
constexpr int kByTicket = 2;   // MyData::gacha_use_type
constexpr int kManyDraws = 10; // paid for a draw of eleven

struct Prize
{
    StGachaInfo info;
    int user_object_id; // 0 = nothing for the storage
};

// Several prizes cost ten draws however many came: eleven at 5 crystals each take 50. By ticket
// that is ten tickets flat, and the gasha_ticket column counts only for a single draw.
void pay(int prizes, int use_type)
{
    int crystals = 0, tickets = 0;
    for (const picojson::value& row : masterRows("master_gasha_id")) {
        if (columnInt(row, "gasha_id") == mynetdata->gasha_id) {
            crystals = columnInt(row, "gasha_cristals");
            tickets = columnInt(row, "gasha_ticket");
        }
    }
    const bool many = prizes > 1;
    if (use_type == kByTicket) {
        searchItemVolumeSub(ITEM_GACHA_TICKET, many ? kManyDraws : tickets);
    } else {
        // Multiplied as double so that a large price can't overflow before toInt() turns it back.
        crystalSub(toInt(double(crystals) * (many ? kManyDraws : 1)));
    }
}

// What the player has got and paid; returns the prizes.
std::vector<StGachaInfo> bookDraw(const ReplyObject& data)
{
    const int use_type = stoiEX(data.text("use_type"));
    std::vector<Prize> prizes;
    for (const ReplyObject& row : data.objects("gasha_result")) {
        prizes.push_back({{.object_id = row.number("object_id"),
                           .rarity_id = row.number("gasha_rarity_id"),
                           .position = static_cast<int>(prizes.size())},
                          row.number("user_object_id")});
    }
    mydata->gacha_use_type = use_type;
    std::vector<StGachaInfo> shown;
    gameScene* town = gameScene::sharedGameScene();
    // An empty answer or a missing town charges nothing and returns no prizes; only the use type
    // has been noted by then.
    if (prizes.empty() || !town) {
        return shown;
    }
    bool stored = false; // else they wait in the present box
    for (const Prize& prize : prizes) {
        shown.push_back(prize.info);
        if (prize.user_object_id > 0) {
            town->set_strageObject_init(prize.user_object_id, prize.info.object_id, 1, 1, 0);
            stored = true;
        }
    }
    const int count = static_cast<int>(prizes.size());
    pay(count, use_type);
    if (game_cont) {
        game_cont->award_add(AWARD_DRAWN, count);
    }
    town->checkMissionAction(ACTION_DRAW, 0, count);
    // A single stored prize is enough to mark the storage. The present count changes only if none
    // was stored.
    if (stored) {
        markStorage(1);
    } else {
        town->present_count_change(1);
    }
    return shown;
}

} // namespace

void gachaReply(MenuReply& reply)
{
    std::vector<StGachaInfo> prizes = bookDraw(reply.data());
    if (gachaConfPopup* popup = gachaConfPopup::sharedInstance()) {
        popup->setServerEnd(std::move(prizes));
    }
}

void gachaClosed(MenuReply& reply)
{
    bookDraw(reply.data());
}
