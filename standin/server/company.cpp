/*
 * Plays the other players: they answer what the player has done and begin things of their own.
 * letPlayersAct drives this, first settling requests, trades, gifts and posts that have waited a
 * minute, then catching up on the quarter hours since the last call, and last putting the new
 * reports in order of time. Goods reach the player as gifts made by receive, and clearOld pays out
 * what is still due when gifts and trades run out. The state is kept in the player's gifts,
 * trades, posts, notifications and relations, tied together by external ids. meetPlayers and
 * meetFirstFriend set up the first acquaintances.
 */
#include "standin/server/company.h"

#include <algorithm>
#include <array>

namespace standin {

namespace {

constexpr int64_t kDay = 86400, kKept = 7 * kDay;
constexpr int64_t kAnswerAfter = 60;     // seconds
constexpr int64_t kBeginEvery = 15 * 60; // somebody begins something
constexpr int kMostAtOnce = 4;           // after a long absence
// kMostPosts holds for each board separately. kMostWaiting limits both unanswered friend requests
// to the player and trades in the state "offer".
constexpr size_t kMostPosts = 200, kMostWaiting = 5;
constexpr int kColours = 5;

// Each list has to be filled to its declared size: a missing text would be a null pointer, from
// which one() cannot make a string.
struct Words
{
    std::array<const char*, 16> posts;
    std::array<const char*, 6> answers, gifts, offers, deals, refusals;
};
constexpr Words kWords[] = {
    {{"すてきな町ですね！", "またあした、お花を見に遊びに来ますね。町づくりがんばって！！",
      "お花がとてもきれいなので、うちの町にも同じ花を植えました！", "道のならべ方、まねします！",
      "おそうじしておきました。", "こんばんは！", "市庁舎がりっぱですね。", "はじめまして、よろしくね。",
      "レイド、手伝ってください！", "今日もいい天気ですね。", "人口がふえましたね！",
      "噴水のある広場が好きです。", "交換ありがとうございました。",
      "赤い欠片があまっています。青い欠片とこうかんしてください！！", "工場はどこに建てましたか？",
      "Good!しておきました。"},
     {"書き込みありがとう！", "メッセージ、読みました！", "また遊びに行きますね。",
      "いつでも書いてくださいね。", "こちらの町にも来てくださいね。", "お返事、書きに来ました。"},
     {"これからもよろしくね！", "町づくりおうえんしています！使いきれないほどあるのでどうぞ。",
      "いつものお礼です。", "たくさんあるのでどうぞ。",
      "このあいだは町のおそうじを手伝ってくれて本当にありがとう！！", "きのうのお返しです。"},
     {"これと交換しませんか？", "ほかの色をさがしています。",
      "こちらの色はあまっているので、よかったらこうかんしてください", "交換、お願いします。",
      "どの色でもうれしいです。", "よかったら交換してね。"},
     {"これでどうですか？", "よろしくお願いします！", "ちょうど持っていました。", "喜んで！",
      "さがしていた色です。", "いつもありがとう！"},
     {"ごめんなさい、今は足りなくて。", "その色は集まりました。", "また今度お願いします。",
      "ほかの色ならよかったです。", "すみません、見送ります。", "次のきかいに！"}},
    {{"What a lovely town!", "I'll be back for your flowers!", "Your flowers are so pretty.",
      "Great streets!", "I swept up a little for you.", "Good evening!", "Nice town hall!",
      "Hello, nice to meet you.", "Could you help with my raid?", "Sunny day, isn't it?",
      "Your town has grown!", "I love the square.", "Thanks for the trade!", "Red for your blue, anybody? :)",
      "Where is your factory?", "I liked your town!"},
     {"Thanks for writing!", "I read your message.", "See you again soon!", "Write any time!",
      "Come and see my town.", "Just dropping by to reply."},
     {"Let's stay friends!", "Please build something great!!", "A little thank-you.", "I have plenty.",
      "Keep building!", "In return for yours."},
     {"Care to trade?", "I need other colours.", "I have more than I'll ever use", "A trade, please.",
      "Any colour is fine.", "If you like."},
     {"How about these?", "It's a deal!", "Just what I had.", "With pleasure!", "The colour I needed!",
      "Thanks as always!"},
     {"Sorry, I'm short myself.", "I have that colour.", "Maybe next time.", "Another colour, perhaps.",
      "Not today, sorry.", "Next time!"}},
};

const Words& wordsOf(const Neighbour& other)
{
    // The comparison serves as the index: "en" takes the second set, any other language the first.
    return kWords[other.lang == "en"];
}

template <size_t N> std::string one(const std::array<const char*, N>& lines, int choice)
{
    // Any number will do as a choice, as it wraps round: 20 among 6 lines gives index 2.
    return lines[static_cast<size_t>(choice) % N];
}

// Goes by the number, so a neighbour gives the same answer each time: 5, 11 and 17 refuse.
bool refusesFriends(const Neighbour& other)
{
    return other.number % 6 == 5;
}
bool refusesTrades(const Neighbour& other)
{
    // Numbers 3, 7 and 11 refuse, both as the one asked and as the one who made the offer.
    return other.number % 4 == 3;
}

// A gift, or what a trade brings or brings back.
void receive(World& world, const char* notice, const Neighbour& from, int type, int itemId, int volume,
             const std::string& comment, int64_t at)
{
    // The goods are not added to the player's stock here; they wait in the gift, at the latest
    // until clearOld finds it past its retention.
    Gift gift;
    gift.gift_id = world.newId();
    gift.gift_type = type;
    gift.gift_key = itemId;
    gift.gift_volume = volume;
    gift.gift_comment = comment;
    gift.from_disp_user_id = from.disp_user_id;
    gift.gift_date = world.date(at);
    gift.gift_retention = world.date(at + kKept);
    // Whatever comes from a trade is owed, and clearOld then credits it directly instead of
    // through world.present. The string_view makes this compare the text, not the pointers.
    gift.owed = notice != std::string_view("gift");
    world.player.gifts.push_back(gift);
    world.notify(notice, from.disp_user_id, gift.gift_id, type, at);
}

// One choice settles item, amount and text: 7 offers 1 + 7 % 3 = 3 - 1 = 2 pieces of item 1 + 7 %
// 5 = 3.
void offer(World& world, const Neighbour& from, int choice, int64_t at)
{
    Trade trade;
    trade.trade_id = world.newId();
    trade.send_item_id = 1 + choice % kColours;
    trade.send_volume = 1 + choice % 3;
    trade.send_message = one(wordsOf(from).offers, choice);
    trade.target_disp_user_id = from.disp_user_id;
    trade.send_retention_at = trade.exchange_retention_at = world.date(at + kKept);
    world.player.trades.push_back(trade);
    world.notify("trade_request", from.disp_user_id, trade.trade_id, kFragments, at);
}

// The post and its report carry the same time, which may lie in the past.
void writeTo(World& world, const Neighbour& author, const std::string& message, int64_t at)
{
    write(world, world.player.disp_user_id, author.disp_user_id, message, at);
    world.notify("bbs", author.disp_user_id, 0, 0, at);
}

void askForFriendship(World& world, const Neighbour& other, int64_t at)
{
    // "Receive" marks a request waiting for the player, as "Request" marks one waiting for the
    // neighbour.
    world.relation(other.disp_user_id).status = "Receive";
    world.notify("friend", other.disp_user_id, 0, 0, at);
}

// An empty status finds strangers. Blocked players are left out whatever their status. The
// pointers lead into world.neighbours and hold as long as that list does not change.
std::vector<const Neighbour*> playersWith(World& world, const std::string& status)
{
    std::vector<const Neighbour*> found;
    for (const Neighbour& other : world.neighbours) {
        const Relation& relation = world.relation(other.disp_user_id);
        if (relation.status == status && !relation.blocked) {
            found.push_back(&other);
        }
    }
    return found;
}

// --- answers ---

void answerRequests(World& world, int64_t longAgo)
{
    // The list is complete before the loop starts, so changing a status inside does not disturb
    // it.
    for (const Neighbour* other : playersWith(world, "Request")) {
        Relation& relation = world.relation(other->disp_user_id);
        // Room is checked again for each request, since an acceptance before it may have taken the
        // last place. Without room the request stays open for a later call.
        if (relation.asked_at > longAgo || !world.hasRoomForFriend()) {
            continue;
        }
        // A refusal sets the empty status, making the two strangers again, and sends no report.
        settleRequest(world, other->disp_user_id, refusesFriends(*other) ? "" : "Agree");
        if (relation.status == "Agree") {
            // Dated a minute after the request, not at the time of this call, so an answer after a
            // long absence shows when it would have come.
            world.notify("friend_accept", other->disp_user_id, 0, 0, relation.asked_at + kAnswerAfter);
        }
    }
}

// To an offer of the player: something in return, or no.
void answerOffer(World& world, const Neighbour& other, Trade& trade)
{
    const int id = trade.trade_id, type = trade.trade_type;
    const int64_t at = trade.answered_at + kAnswerAfter;
    // The offer no longer waits, so its report goes whichever way the answer falls.
    forget(world, "trade_offer", id);
    if (refusesTrades(other)) {
        trade.trade_status = "fail";
        trade.exchange_message = one(wordsOf(other).refusals, id);
        // What the player had put in comes back as an owed gift.
        receive(world, "trade_fail", other, type, trade.send_item_id, trade.send_volume,
                trade.exchange_message, at);
        return;
    }
    trade.trade_status = "confirm";
    // The next colour round, never the one offered: 2 brings 3, and 5 brings 5 % 5 + 1 = 1.
    trade.exchange_item_id = std::to_string(trade.send_item_id % kColours + 1);
    trade.exchange_volume = trade.send_volume;
    trade.exchange_message = one(wordsOf(other).deals, id);
    world.notify("trade_confirm", other.disp_user_id, id, type, at);
}

// To what the player gives for an offer: the deal is done, or everybody keeps his own.
void closeDeal(World& world, const Neighbour& other, Trade& trade)
{
    // Here the neighbour made the offer and the player has put in the exchange item. A done deal
    // hands over the neighbour's goods; a cancelled one returns the player's own.
    const bool done = !refusesTrades(other);
    trade.trade_status = done ? "done" : "cancel";
    const int item = done ? trade.send_item_id : std::atoi(trade.exchange_item_id.c_str());
    const int volume = done ? trade.send_volume : trade.exchange_volume;
    receive(world, done ? "gift_trade" : "trade_cancel", other, trade.trade_type, item, volume,
            one(done ? wordsOf(other).deals : wordsOf(other).refusals, trade.trade_id),
            trade.answered_at + kAnswerAfter);
}

void answerTrades(World& world, int64_t longAgo)
{
    // References into player.trades are held throughout, so nothing called from here may add or
    // remove trades.
    for (Trade& trade : world.player.trades) {
        const Neighbour* other = world.neighbour(trade.target_disp_user_id);
        if (!other || trade.answered_at > longAgo) {
            continue;
        }
        // These are the two states in which the neighbour has to move; in the others the trade is
        // finished or waits for the player.
        if (trade.sent && trade.trade_status == "offer") {
            answerOffer(world, *other, trade);
        } else if (!trade.sent && trade.trade_status == "confirm") {
            closeDeal(world, *other, trade);
        }
    }
}

// Until it is opened the player may take a gift back.
void openGifts(World& world, int64_t longAgo)
{
    for (Gift& gift : world.player.gifts) {
        // Once flg_unsealed is 1, clearOld removes the gift without giving anything back.
        if (gift.sent && gift.flg_unsealed == 0 && world.time(gift.gift_date) <= longAgo) {
            gift.flg_unsealed = 1;
            forget(world, "gift_send", gift.gift_id);
        }
    }
}

} // namespace

// Unclaimed goods are credited before their record goes. The predicates do this themselves, which
// works because std::erase_if calls them exactly once for each element.
void clearOld(World& world)
{
    Player& player = world.player;
    // The moment of expiry itself already counts as over.
    const auto isOver = [&](const std::string& until) { return world.time(until) <= world.now(); };
    // Matches by external_id alone, whatever the notice code, so all reports about the gift or
    // trade go with it.
    const auto dropReports = [&](int id) {
        std::erase_if(player.notifications,
                      [&](const Notification& report) { return report.external_id == id; });
    };
    std::erase_if(player.gifts, [&](const Gift& gift) {
        if (!isOver(gift.gift_retention)) {
            return false;
        }
        if (gift.owed && gift.flg_unsealed == 0) {
            // Opened gifts fall through both branches and yield nothing, so goods are not credited
            // twice.
            held(player, gift.gift_type, gift.gift_key) += gift.gift_volume;
        } else if (!gift.sent && gift.flg_unsealed == 0) {
            world.present("item", gift.gift_key, gift.gift_volume, kReasonGift);
        }
        dropReports(gift.gift_id);
        return true;
    });
    std::erase_if(player.trades, [&](const Trade& trade) {
        if (!isOver(trade.send_retention_at)) {
            return false;
        }
        // The player's own offer has not been concluded in either state, so the goods sent return.
        if (trade.sent && (trade.trade_status == "offer" || trade.trade_status == "confirm")) {
            held(player, trade.trade_type, trade.send_item_id) += trade.send_volume;
        } else if (trade.trade_status == "confirm") {
            // For a neighbour's offer it is the exchange item that the player has put in. An offer
            // the player never took up costs nothing and returns nothing.
            held(player, trade.trade_type, std::atoi(trade.exchange_item_id.c_str())) +=
                trade.exchange_volume;
        }
        dropReports(trade.trade_id);
        return true;
    });
}

namespace {

// A message of the player on a board is answered on his own.
void answerPosts(World& world, int64_t longAgo)
{
    // Finds the player's latest post on any board, unless somebody else has written on the
    // player's own board after it. The answer lands there too, so it keeps the same post from
    // being answered again, and several posts in a row get one answer.
    const std::string& own = world.player.disp_user_id;
    const Post* last = nullptr;
    for (const Post& post : world.player.posts) {
        if (post.disp_user_id == own) {
            last = &post;
        } else if (post.board == own) {
            last = nullptr; // somebody has written since
        }
    }
    const int64_t written = last ? world.time(last->write_datetime) : 0;
    if (!last || written > longAgo) {
        return;
    }
    // The owner of the board answers. For a post on the player's own board a friend is picked by
    // the post's id; without friends it stays unanswered.
    const Neighbour* asked = world.neighbour(last->board);
    const auto friends = playersWith(world, "Agree");
    if (!asked && !friends.empty()) {
        asked = friends[static_cast<size_t>(last->bbs_id) % friends.size()];
    }
    if (asked) {
        // writeTo adds to player.posts, which may move the post behind `last`, so nothing may be
        // read through that pointer afterwards.
        writeTo(world, *asked, one(wordsOf(*asked).answers, last->bbs_id), written + kAnswerAfter);
    }
}

// --- of their own accord ---

void beginSomething(World& world, int64_t now)
{
    const auto friends = playersWith(world, "Agree"), strangers = playersWith(world, "");
    // Drawn once and used for person, goods and text alike, so somebody() returns the same
    // neighbour each time it is called with the same list.
    const int choice = world.random(1000);
    // The list must not be empty, as its size is the divisor; each case checks this first.
    const auto somebody = [&](const auto& players) -> const Neighbour& {
        return *players[static_cast<size_t>(choice) % players.size()];
    };
    const auto& trades = world.player.trades;
    // Counts trades from both sides, so the player's own open offers also hold back new ones.
    const auto open = static_cast<size_t>(std::count_if(
        trades.begin(), trades.end(), [](const Trade& trade) { return trade.trade_status == "offer"; }));
    // A friend with an offer still open, in either direction, does not make another.
    const auto waits = [&](const Neighbour& other) {
        return std::any_of(trades.begin(), trades.end(), [&](const Trade& trade) {
            return trade.trade_status == "offer" && trade.target_disp_user_id == other.disp_user_id;
        });
    };
    switch (world.random(5)) {
    case 0:
        if (!strangers.empty() && playersWith(world, "Receive").size() < kMostWaiting) {
            askForFriendship(world, somebody(strangers), now);
        }
        break;
    case 1:
        if (!friends.empty()) {
            const Neighbour& from = somebody(friends);
            // Choice 14 gives 1 + 14 % 5 = 5 as the item and 1 + 14 % 3 = 3 as the amount.
            receive(world, "gift", from, kFragments, 1 + choice % kColours, 1 + choice % 3,
                    one(wordsOf(from).gifts, choice), now);
        }
        break;
    case 2:
        if (!friends.empty() && open < kMostWaiting && !waits(somebody(friends))) {
            offer(world, somebody(friends), choice, now);
        }
        break;
    default:
        if (!friends.empty()) {
            writeTo(world, somebody(friends), postOf(somebody(friends), choice), now);
        }
        break;
    }
}

// The lists go by the reports' numbers, so these have to go by the time.
void sortReportsAfter(Player& player, int id)
{
    auto& reports = player.notifications;
    // The search needs the reports in ascending order of number. Those up to `id` were there
    // before and keep number and place.
    const auto first = std::ranges::upper_bound(reports, id, {}, &Notification::noification_id);
    // The numbers are set aside before sorting and dealt out again in the new order. Reports 41,
    // 42, 43 from 10:30, 10:10, 10:20 end as 41 at 10:10, 42 at 10:20 and 43 at 10:30, so the list
    // is ascending again.
    std::vector<int> ids;
    std::transform(first, reports.end(), std::back_inserter(ids),
                   [](const Notification& report) { return report.noification_id; });
    std::stable_sort(first, reports.end(), [](const Notification& one, const Notification& other) {
        return one.notification_at < other.notification_at;
    });
    for (size_t i = 0; i < ids.size(); ++i) {
        first[static_cast<std::ptrdiff_t>(i)].noification_id = ids[i];
    }
}

} // namespace

void letPlayersAct(World& world)
{
    constexpr int kTutorialDone = 20;
    // Taken before anybody acts, so that the sorting at the end leaves older reports alone.
    const int known = world.player.last_id;
    const int64_t longAgo = world.now() - kAnswerAfter;
    answerRequests(world, longAgo);
    answerTrades(world, longAgo);
    openGifts(world, longAgo);
    answerPosts(world, longAgo);

    // A reference, so the progress made below is stored in the player.
    int64_t& at = world.player.company_at;
    // On the first call and during the tutorial the clock starts afresh, and no missed time builds
    // up.
    if (at == 0 || world.player.tutorial_progress < kTutorialDone) {
        at = world.now();
    }
    const int64_t periods = (world.now() - at) / kBeginEvery;
    // Moves on by whole periods, so the rest counts next time: after 40 minutes two periods pass
    // and 10 minutes remain. If the clock has gone back, `at` stays and the loop does not run.
    at += std::max<int64_t>(periods, 0) * kBeginEvery;
    // After ten hours 40 periods are due but the last four happen, at 45, 30, 15 and 0 minutes
    // before `at`, oldest first.
    for (int64_t ago = std::min<int64_t>(periods, kMostAtOnce); ago-- > 0;) {
        beginSomething(world, at - ago * kBeginEvery);
    }
    sortReportsAfter(world.player, known);
}

void meetPlayers(World& world, int friends)
{
    constexpr int kAsking = 3;
    for (int i = 0; i < friends + kAsking; ++i) {
        Relation& relation = world.relation(world.neighbours[i].disp_user_id);
        relation.status = i < friends ? "Agree" : "Receive";
        // Falls with the position: five friends get 50, 40, 30, 20 and 10, and those asking get 0.
        relation.friendship_point = 10 * std::max(friends - i, 0);
    }
    // One thing every few hours, the oldest first.
    const int64_t now = world.now();
    // Five friends make ten steps, from 30 hours ago to 3 hours ago. With no friends the loop is
    // skipped, which also keeps i % friends from dividing by zero.
    for (int i = 2 * friends; i > 0; --i) {
        const int64_t at = now - i * 3 * 3600;
        const Neighbour& other = world.neighbours[i % friends];
        const Neighbour& anybody = world.neighbours[i * 5 % world.neighbours.size()];
        writeTo(world, anybody, postOf(anybody, i), at);
        // Each step brings a post, and three steps in four add a gift, an offer or a cleaning
        // report as well.
        if (i % 4 == 1) {
            receive(world, "gift", other, kFragments, 1 + i % kColours, 1 + i % 3,
                    one(wordsOf(other).gifts, i), at);
        } else if (i % 4 == 2) {
            offer(world, other, i, at);
        } else if (i % 4 == 3) {
            world.notify("clean_help", other.disp_user_id, 0, 0, at);
        }
    }
    for (int i = friends; i < friends + kAsking; ++i) {
        world.notify("friend", world.neighbours[i].disp_user_id);
    }
}

// Takes the first neighbour in the list with that language; if there is none, nothing changes.
void meetFirstFriend(World& world, const std::string& lang)
{
    const auto first = std::find_if(world.neighbours.begin(), world.neighbours.end(),
                                    [&](const Neighbour& other) { return other.lang == lang; });
    if (first != world.neighbours.end()) {
        world.relation(first->disp_user_id).status = "Agree";
    }
}

int populationOf(const World& world, const Neighbour& other)
{
    constexpr int64_t kFounded = 1'475'247'600, kLongest = 500; // 2016-10-01, days
    // The clamp keeps a clock set before the founding from shrinking a town and stops growth after
    // 500 days. After 100 days number 7 has gained 100 * (1 + 7 % 5) = 300.
    const int64_t days = std::clamp<int64_t>((world.now() - kFounded) / kDay, 0, kLongest);
    return other.population + static_cast<int>(days) * (1 + other.number % 5);
}

int monthsPoints(const World& world, const Neighbour& other, int64_t at)
{
    // The first eight characters, "YYYY-MM-", lead to the start of the month, so points begin
    // again from 0 each month.
    const int64_t month = world.time(world.date(at).substr(0, 8) + "01 00:00:00");
    // Whole hours are multiplied before the division: 10 hours for number 2 give 10 * 3 / 4 = 7.
    return static_cast<int>((at - month) / 3600 * (1 + other.number % 5) / 4);
}

// Finds the stock of an item, adding an entry of 0 if there is none, so callers can add to it
// directly. The reference points into a vector: use it at once, as another call may add an entry
// and move it.
int& held(Player& player, int type, int itemId)
{
    if (type == kFragments) {
        for (Item& item : player.item) {
            if (item.item_id == itemId) {
                return item.volume;
            }
        }
        player.item.push_back({itemId, 0});
        return player.item.back().volume;
    }
    for (EventProduct& product : player.event.products) {
        if (product.id == itemId) {
            return product.volume;
        }
    }
    player.event.products.push_back({itemId, 0});
    return player.event.products.back().volume;
}

void write(World& world, const std::string& board, const std::string& author, const std::string& message,
           int64_t at)
{
    // `board` is read again after push_back, so it must not refer to a string inside player.posts.
    auto& posts = world.player.posts;
    posts.push_back({world.newId(), board, author, message, world.date(at)});
    const auto here = [&](const Post& post) { return post.board == board; };
    if (static_cast<size_t>(std::count_if(posts.begin(), posts.end(), here)) > kMostPosts) {
        // Posts are stored in the order written, so the first match is the board's oldest. One
        // removal is enough, as one post was added.
        posts.erase(std::find_if(posts.begin(), posts.end(), here));
    }
}

std::string postOf(const Neighbour& author, int choice)
{
    // Adding the number lets neighbours say different things for the same choice: 3 with number 20
    // gives text 23 % 16 = 7.
    return one(wordsOf(author).posts, choice + author.number);
}

// Serves for yes and no alike. The report of the request goes in both cases, as there is nothing
// left to answer.
void settleRequest(World& world, const std::string& dispUserId, const char* status)
{
    world.relation(dispUserId).status = status;
    std::erase_if(world.player.notifications, [&](const Notification& report) {
        return report.notice_code == "friend" && report.disp_user_id == dispUserId;
    });
}

// Both code and id must match, so other reports about the same trade or gift remain.
void forget(World& world, const std::string& notice, int externalId)
{
    std::erase_if(world.player.notifications, [&](const Notification& report) {
        return report.notice_code == notice && report.external_id == externalId;
    });
}

} // namespace standin
