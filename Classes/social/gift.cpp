/*
 * Lets the player give a friend some fragments. A chosen row leads to a question with a comment
 * field, and a yes there to send, which notes the gift in m_sent and m_sentVolume before the
 * request. The player's own stock changes only when setServerEnd reports SERVER_END_SENT.
 */
#include "net/connection.h"
#include "records/actions.h"
#include "records/localized_string.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/text.h"
#include "social/friend_popups.h"
#include "social/wide_use.h"

namespace {

constexpr engine::Vec2 kListPlace{400, 243};
constexpr engine::Size kListSize{660, 281};
constexpr int kFragments = 0; // gift type

} // namespace

friendGiftPopup::friendGiftPopup(const StFriendData& other, int)
    : itemChoicePopup("friendGiftPopup.csd", false), m_friend(other)
{
    setText("Title_text", "ls00393", "ギフトを贈る");
    setHeading("Text_8", "ls00394", "現在の欠片所持数");
    addRows(kListPlace, kListSize, "res/friend/btn_gift.png");
    fadeIn();
}

void friendGiftPopup::rowChosen(int row)
{
    // Item and volume are copied, so the answer sends just what the question named.
    const TradeItem item = m_items[row];
    const int volume = m_chosen[row];
    const std::string question = formatText(localText("ls00398", "%sに\n"), m_friend.nickname) +
                                 formatText(localText("ls00399", "%sを\n"), item.name) +
                                 formatText(localText("ls00400", "%s個贈ります。\nよろしいですか？"), volume);
    auto popup = wideUsePopup::create(WIDE_COMMENT, localText("ls00401", "ギフト詳細"), question, false,
                                      false, item.id);
    popup->pop_end_ex = [this, item, volume](bool ok, const std::string& comment) {
        if (ok) {
            send(item, volume, comment);
        }
    };
    add(popup, 2);
}

void friendGiftPopup::send(const TradeItem& item, int volume, const std::string& comment)
{
    m_sent = item;
    m_sentVolume = volume;
    m_connection->reply_kind = REPLY_GIFT_POPUP;
    m_connection->item_gift(m_friend.disp_user_id, kFragments, comment, item.id, volume);
    awaitReply();
}

void friendGiftPopup::setServerEnd(ServerEnd kind)
{
    // A volume of 0 means that no gift is waiting for its answer.
    if (kind != SERVER_END_SENT || m_sentVolume == 0) {
        return;
    }
    m_result = true;
    game_cont->award_add(AWARD_GIFTS, 1);
    // The exchange clears the volume while it is used: after a gift of 3, the stock drops by 3 and
    // a second SERVER_END_SENT finds 0 and is ignored.
    searchItemVolumeSub(m_sent.id, std::exchange(m_sentVolume, 0));
    const std::string text =
        formatText(localText("ls00396", "%sさんへ\n%s"), m_friend.nickname, m_sent.name) +
        localText("ls00397", "を\n贈りました。");
    tellPlayer(*this, localText("ls00395", "ギフト確認"), text, [this] { close_scene(); });
}
