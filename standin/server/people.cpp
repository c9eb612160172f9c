// The other players: invented, each with a name, a face, words and a town of its own.
#include "standin/server/company.h"

#include <algorithm>
#include <array>

namespace standin {

namespace {

// The display id is this plus the place in kNames: the first player has 20000001, the sixth
// 20000006. A name put in the middle would move all after it to other ids, faces and towns, while
// the player's relations still hold the old ids.
constexpr int kFirstId = 20'000'001;

// In the order of their pictures, whom they suit. At most seven characters, as the game allows.
constexpr std::array kNames{
    // clang-format off
    "けんた", "こはる", "Theo", "そらまめ", "Maple", "みかづき", "ぽんすけ", "Juniper", "Kiwi",
    "アオイ", "Otter", "タイガ", "フジ子", "Violet", "やまびこ", "サツキ", "Finch", "レン", "Umber",
    "Clover", "モカ", "Grover", "りんご姫", "こむぎ", "Jonah", "なつみかん", "みどり", "Basil",
    "いちご大福", "Sage", "Robin", "ハルト", "Milo", "すみれ", "もみじ", "Quincy", "くまの助",
    "チョコ丸", "Nutmeg", "カエデ", "Birch", "たんぽぽ", "マロン", "Xander", "にわとり", "ゲンじい",
    "Heron", "かざぐるま", "Yarrow", "Fern", "ふうせん", "Elmer", "ひまわり", "わかば", "Ursula",
    "コタロウ", "シオン", "Poppy", "ユズ", "Teddy", "Aspen", "さくらもち", "Linden", "ヒナタ",
    "ちはる", "Wren", "ミナト", "らっきー", "Maisie", "ソラ", "Kestrel", "Iris", "大工の源",
    "Tulip", "あかね", "とまと", "Ember", "れんこん", "ナギサ", "Abby", "リク", "Piper", "まめ吉",
    "ぬりえ", "Rowan", "めだか", "ねこじた", "Laurel", "えんぴつ", "Willow", "Cedar", "おはぎ",
    "Daisy", "そよかぜ", "よもぎ", "Hazel", "てんとう虫", "町長さん", "Olive", "しろくま", "Noah",
    "Zinnia", "ほたる", "Ginger", "はなび", "ゆきだるま", "Pebble", "きなこ", "つばめ", "Ivy",
    "るりいろ", "Saffron", "むぎわら", "うみねこ", "Jasper", "せんべい", "へちま", "Dorian",
    "のんびり", "ろうそく",
    // clang-format on
};

// Follows the list of names, so a new name at its end makes a new player.
constexpr int kPlayers = kNames.size();

struct Words
{
    // introduce takes the size of the first list for both, so they need the same length. An entry
    // left out would be null, from which no string can be made.
    std::array<const char*, 12> about, invitation; // of a profile, which has room for 45 characters
};
constexpr Words kWords[] = {
    {{"花いっぱいの町です。", "工場の煙が自慢です。", "海の見える丘の町です。", "毎日ログインしています。",
      "夜景がきれいな町をめざしています。", "はじめたばかりです。", "のんびり町づくり中。",
      "公園だらけの町です。", "パン屋さんが三軒あります。", "道をまっすぐ引くのが好き。",
      "人口一万人が目標！", "商店街がにぎやかです。"},
     {"遊びに来てね！", "交換もお気軽に。", "フレンド募集中です。", "お手伝いします！", "Good!お返しします。",
      "よろしくお願いします。", "赤い欠片を集めています。", "紫の欠片、あります。", "掲示板もどうぞ。",
      "週末によくいます。", "ゆっくりしていってね。", "無言フレンドOKです。"}},
    {{"A little harbour town.", "Trees and more trees.", "I like straight streets.",
      "Home of the best bakery.", "A quiet town by a river.", "We have three fountains.",
      "Still finding my way.", "Factories, then flowers.", "My streets never sleep.", "One house a day.",
      "The market is open!", "Mind the cats, please."},
     {"Come and visit!", "Happy to trade.", "Looking for friends.", "I always help back.",
      "Got red fragments?", "Need purple? Ask me!", "Leave me a note!", "Here most evenings.",
      "Beginners welcome.", "A like for a like.", "Let's grow together.", "Have a look around."}},
};

// The comparison serves as index: 0 is the Japanese set, 1 the English one. Any language but "en"
// gets the Japanese words.
const Words& wordsOf(const Neighbour& other)
{
    return kWords[other.lang == "en"];
}

// One sentence for the lists, two for the card.
void introduce(Neighbour& other)
{
    const Words& words = wordsOf(other);
    const int count = static_cast<int>(words.about.size()), number = other.number;
    const std::string about = words.about[number % count];
    // Every twelve players the invitations move on by one against the sentences about the town:
    // number 2 gets 2 and 2, number 14 gets 2 and 3. So no pair comes twice before number 144.
    const std::string invitation = words.invitation[(number + number / count) % count];
    other.comment = number % 2 == 0 ? about : invitation;
    other.longComment = about + (other.lang == "en" ? " " : "") + invitation;
}

} // namespace

// Everything follows from the number and the master tables, without chance, so the same players
// come back at each start. Clearing the list also drops the towns that townOf has kept in them.
void World::makeNeighbours()
{
    neighbours.clear();
    const auto& halls = master.table("master_cityhall");
    for (int number = 0; number < kPlayers; ++number) {
        const char* name = kNames[number];
        Neighbour other;
        other.number = number;
        other.disp_user_id = std::to_string(kFirstId + number);
        other.nickname = name;
        // A first byte below 0x80 is ASCII and makes the player English; a Japanese name begins
        // with a higher byte. The cast is needed where char is signed.
        other.lang = static_cast<unsigned char>(name[0]) < 0x80 ? "en" : "jp";
        // Needs number and lang, so it comes after both.
        introduce(other);
        other.color = number % 3 == 1 ? "red" : "blue";
        // Gives 3 to 29. As 11 and 27 have no common factor, each level comes once in 27 players;
        // number 5 gets 3 + 55 % 27 = 4.
        other.city_lv = 3 + number * 11 % 27;
        other.population = master.find("master_city_lv", "city_lv", other.city_lv).number("population") + 37 +
                           number * 13 % 90;
        const int limit = master.find("master_max_friend", "city_lv", other.city_lv).number("max_friend_num");
        // Stays between 3 and the limit of the level: with a limit of 30, number 5 has 3 + 35 % 28
        // = 10. The max keeps the divisor from being zero.
        other.friend_count = 3 + number * 7 % std::max(limit - 2, 1);
        other.award_rate = other.city_lv * 3;
        other.gold = other.city_lv / 5;
        other.silver = other.city_lv / 3;
        other.bronze = other.city_lv / 2;
        other.hours_away = number * 7 % 60;
        other.asksForHelp = number % 8 == 1;
        other.friendsOnly = number % 7 == 6;
        // The halls are dealt in turn; the test for an empty table avoids a division by zero.
        other.hall.cityhall_id = halls.empty() ? 0 : halls[number % halls.size()].number("cityhall_id");
        other.hall.cityhall_lv = 1 + other.city_lv / 6;
        neighbours.push_back(std::move(other));
    }
}

// Plans the town at the first visit and keeps it in the neighbour, even though he is passed as
// const. Later calls find the maps there and skip the loop.
const std::vector<City>& World::townOf(const Neighbour& other) const
{
    const Row newLand = master.find("master_site_unlock_condition", "map_id", 1);
    // The second map needs both its row and the level; without the row there is one map.
    const int maps = newLand && other.city_lv >= newLand.number("city_lv") ? 2 : 1;
    // Each player has a block of 10,000 ids that runs on over his maps: number 5 starts at
    // 1050001.
    int id = (100 + other.number) * 10'000;
    for (int map = static_cast<int>(other.cities.size()); map < maps; ++map) {
        TownPlan plan;
        plan.mapId = map;
        plan.sites = {{map, 0, 0}};
        plan.hallObject =
            master.find("master_cityhall", "cityhall_id", other.hall.cityhall_id).number("object_id");
        plan.cityLevel = other.city_lv;
        plan.objects = 10 * other.city_lv + other.number % 7;
        plan.seed = static_cast<unsigned>(100 + other.number + map);
        City city{map};
        city.background_id =
            std::max(1, master.find("master_map", "map_id", map).number("default_background_id"));
        city.buildings = planTown(*this, plan);
        for (Building& building : city.buildings) {
            building.instance_id = ++id;
        }
        other.cities.push_back(std::move(city));
    }
    return other.cities;
}

} // namespace standin
