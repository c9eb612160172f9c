/*
 * Builds the small HTML pages of the game's web view from the state of the world and a table of
 * fixed texts. webPage is the way in: it turns away paths outside its folders, leaves the gacha
 * page to gachaPage, and otherwise lets noticeOf choose by a word in the path. Each choice ends in
 * a Notice, a title and a text in one of two languages, which webPage sets into a common frame.
 * The world is only read here, so what a page says depends on the player, the master tables and
 * the clock.
 */
#include "standin/server/files.h"

#include "standin/server/gacha.h"
#include <algorithm>

// The pages that the game shows in its web view.
namespace standin {

namespace {

constexpr int kStationLevel = 3, kRaidLevel = 4; // city levels; from the second he isn't welcomed any more
// Two days in seconds, 172,800, since it is added to told_at and compared with now().
constexpr int64_t kNewsKept = 2 * 86400;

struct Page
{
    // Searched for anywhere in the lowercased path, so it has to be in lower case itself.
    const char* part; // of the path
    const char *title, *text, *titleEn, *textEn;
};
// The first entry whose part is found wins, so the order matters for a path that holds two of the
// words. The last entry is the fallback of pageOf and has to stay last.
constexpr Page kPages[] = {
    {"maintenance", "メンテナンス", "只今メンテナンス中です。しばらくお待ちください。", "Maintenance",
     "The town hall is closed for a moment. Please come back soon."},
    {"order", "オーダー報酬", "生産品を集めてオーダーを達成すると、報酬がプレゼントBOXへ届きます。",
     "Order rewards", "Fill an order and its reward goes to your Present Box."},
    {"raid", "レイド報酬",
     "時間内にレイドミッションを達成すると、カードをめくってプレゼントがもらえます。全部めくると、絵の建物が"
     "手に入ります。",
     "Raid rewards",
     "Complete a raid in time to turn over a card: each hides a present. "
     "Turn them all over and the building in the picture is yours."},
    {"update", "アップデート", "ストアから最新版をダウンロードしてください。", "Update",
     "Please download the newest version from the store."},
    {"invite", "友達招待", "友達を招待して、いっしょに町を育てよう。", "Invite friends",
     "Invite your friends and let your towns grow together."},
    {"report", "通報", "ご連絡ありがとうございます。", "Report", "Thank you for telling us."},
    {"support", "サポート", "お困りのことがあればお知らせください。", "Support",
     "Tell us what we can do for you."},
    {"", "お知らせ", "Brickhavenへようこそ！ 道をつなげて、住民を迎えよう。", "News",
     "Welcome to Brickhaven! Join up your roads and the first citizens will come."},
};

struct Notice
{
    // The text is the inside of a paragraph: it may hold breaks between paragraphs, but the
    // outermost tags come from webPage.
    std::string title, text;
};

// Sets a break before a line only if there is text already, so three lines get two breaks and a
// single line none.
std::string paragraphs(std::initializer_list<std::string> lines)
{
    std::string text;
    for (const std::string& line : lines) {
        text += (text.empty() ? "" : "</p>\n<p>") + line;
    }
    return text;
}

Notice welcome(const World& world, bool english)
{
    // Levels 1 and 2 both aim at 3, the station; level 3 aims at 4, the raids. The goal's
    // population comes from the row of that level.
    const int level = std::max(world.player.city_lv + 1, kStationLevel);
    const std::string people =
        std::to_string(world.master.find("master_city_lv", "city_lv", level).number("population"));
    const bool station = level == kStationLevel;
    return english ? Notice{"Welcome to Brickhaven!",
                            paragraphs(
                                {"1. Lay roads and build homes and shops along them.",
                                 "2. Tap the coins above your buildings.",
                                 "3. Talk to citizens with a speech bubble: they have something to ask.",
                                 "Your next goal: " + people + " people. " +
                                     (station ? "Then the railway comes, and you can build the town station!"
                                              : "Then some odd guests come to town, and the raids begin!"),
                                 "Later on, mix your buildings: homes, shops, factories, services "
                                 "and greenery each bring people up to a limit, which rises with your town's "
                                 "level."})}
                   : Notice{"Brickhavenへようこそ！",
                            paragraphs({"1. 道路をのばして、その両側に家やお店を建てよう。",
                                        "2. 建物の上にコインが出たら、タップして集めよう。",
                                        "3. ふきだしのある住民に話しかけて、お願いを聞こう。",
                                        "つぎの目標は人口" + people + "人。" +
                                            (station ? "鉄道がやってきて、駅を建てられるようになります！"
                                                     : "ふしぎなお客がやってきて、レイドが始まります！"),
                                        "町が大きくなったら、いろいろな建物を建てよう。家、お店、工場、公共、"
                                        "飾りごとに増やせる人口には上限があり、街レベルと共に上がります。"})};
}

// Works from the right, so that a comma put in doesn't shift the places still to come: 1234567
// becomes 1234,567 and then 1,234,567. Up to three digits stay as they are.
std::string withCommas(int number)
{
    std::string text = std::to_string(number);
    for (int at = int(text.size()) - 3; at > 0; at -= 3) {
        text.insert(size_t(at), ",");
    }
    return text;
}

Notice resultOf(const EventResult& result, bool english)
{
    const std::string rank = std::to_string(result.ranking), points = withCommas(result.event_point);
    return english ? Notice{"The " + result.event_name_en + " is over",
                            paragraphs({"You took part with " + points + " points. Your place: " + rank + ".",
                                        "Your prize is in the Present Box. Thank you for joining in!"})}
                   : Notice{result.event_name + "は終了しました",
                            paragraphs(
                                {"あなたの順位は" + rank + "位（" + points + "ポイント）でした。",
                                 "順位の報酬はプレゼントBOXに届いています。ご参加ありがとうございました！"})};
}

// Looks at the last result only, and gives null if there is none or its two days are over. The
// pointer leads into the player's own list, so it holds only until that list changes.
const EventResult* freshResult(const World& world)
{
    const auto& results = world.player.event_results;
    const bool fresh = !results.empty() && world.now() < results.back().told_at + kNewsKept;
    return fresh ? &results.back() : nullptr;
}

// Tries in turn the event that runs, the result of the last one, the next to come, and at last
// says that there is none.
Notice events(const World& world, bool english)
{
    if (const Row event = runningEvent(world)) {
        const std::string end = shortDate(event.text("event_end_at"));
        return english
                   ? Notice{event.text("event_name_en"),
                            paragraphs({event.text("event_detail_en"), "Until " + end})}
                   : Notice{event.text("event_name"), paragraphs({event.text("event_detail"), end + "まで"})};
    }
    if (const EventResult* result = freshResult(world)) {
        return resultOf(*result, english);
    }
    for (const Row& event : world.master.table("master_event")) {
        // The first row in table order that hasn't begun is taken, which is the nearest one only
        // if the table is sorted by start.
        if (const std::string start = event.text("event_start_at"); world.time(start) >= world.now()) {
            return english ? Notice{"Events", "The " + event.text("event_name_en") + " begins on " +
                                                  shortDate(start) + "."}
                           : Notice{"イベント",
                                    event.text("event_name") + "は" + shortDate(start) + "に始まります。"};
        }
    }
    return english ? Notice{"Events", "There is no event at the moment."}
                   : Notice{"イベント", "現在、開催中のイベントはありません。"};
}

// Read at each start: what the mayor should know today.
Notice important(const World& world, bool english)
{
    // A fresh result goes before all else, even before the welcome of a small town or an event
    // that already runs.
    if (const EventResult* result = freshResult(world)) {
        return resultOf(*result, english);
    }
    return world.player.city_lv < kRaidLevel ? welcome(world, english) : events(world, english);
}

Notice pageOf(const std::string& name, bool english)
{
    // The search ends one short of the table's end. If nothing fits, find_if returns that end,
    // which is the last entry, so there is always a page to read from.
    const Page& page = *std::find_if(std::begin(kPages), std::end(kPages) - 1, [&](const Page& page) {
        return name.find(page.part) != std::string::npos;
    });
    return english ? Notice{page.titleEn, page.textEn} : Notice{page.title, page.text};
}

// Between two events the game calls this page after the player's orders, or the raids, that go on: they come
// first, and what there is about the event stands below under its own title.
Notice eventPage(const World& world, bool english)
{
    const Notice notice = events(world, english);
    const Row orders = runningOrders(world);
    // Orders count only if the player's own record belongs to the event of orders that runs now;
    // one left from an earlier event doesn't.
    const bool ordered = orders && orders.number("order_mission_event_id") ==
                                       world.player.orders.active_order_mission_event_id;
    // Orders go before raids when both are on.
    const char* other = ordered ? "order" : runningRaids(world) ? "raid" : nullptr;
    if (runningEvent(world) || !other) {
        return notice;
    }
    const Notice first = pageOf(other, english);
    // A page has one title only, so that of the event becomes a paragraph between the two texts.
    return {first.title, paragraphs({first.text, notice.title, notice.text})};
}

// The more special word is tested first: a name with both "important" and "event" gets the
// important page, and one with "event" and "order" the event page.
Notice noticeOf(const World& world, const std::string& name, bool english)
{
    return name.find("important") != std::string::npos ? important(world, english)
           : name.find("event") != std::string::npos   ? eventPage(world, english)
                                                       : pageOf(name, english);
}

} // namespace

// Cuts the seconds off and changes the dashes: "2024-05-01 12:30:00" becomes "2024/05/01 12:30". A
// shorter text is kept whole.
std::string shortDate(const std::string& date)
{
    std::string text = date.substr(0, 16);
    std::replace(text.begin(), text.end(), '-', '/');
    return text;
}

std::string webPage(const World& world, const std::string& path, bool english)
{
    static constexpr const char* kFolders[] = {"webview/", "res/maintenance", "user/support"};
    // The folder is compared before the path is lowercased, so its case counts, while that of the
    // page's name doesn't. An empty answer means that the path is none of these pages.
    if (std::none_of(std::begin(kFolders), std::end(kFolders),
                     [&](const char* folder) { return path.starts_with(folder); })) {
        return {};
    }
    std::string name = path;
    // Taken as unsigned char because tolower is undefined for negative values, which bytes beyond
    // ASCII can have.
    std::transform(name.begin(), name.end(), name.begin(), [](unsigned char c) { return std::tolower(c); });
    if (name.find("gasha") != std::string::npos) {
        return gachaPage(world, english);
    }
    const Notice notice = noticeOf(world, name, english);
    // The paragraph opened here and closed after the text completes the breaks that paragraphs()
    // set. The foot shows today's date, the first ten characters of shortDate.
    return "<!DOCTYPE html>\n<html lang=\"" + std::string(english ? "en" : "ja") +
           "\">\n<head><meta charset=\"utf-8\"><title>" + notice.title + "</title></head>\n<body>\n<p>" +
           notice.text + "</p>\n<p>" + shortDate(world.date(world.now())).substr(0, 10) +
           "</p>\n</body>\n</html>\n";
}

} // namespace standin
