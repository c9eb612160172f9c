// Message boards: the player's own and those of the towns one visits.
#include "standin/server/api.h"
#include "standin/server/company.h"

#include <algorithm>

namespace standin {

namespace {

// The field names are the reply's column names, since STANDIN_FIELDS lists them for conversion; a
// new field has to be added there too.
struct PostRow
{
    int bbs_id = 0;
    std::string disp_user_id, user_name;
    int city_lv = 1;
    std::string profile_image;
    int friend_num = 0;
    std::string message;
    int population = 0, profile_avatar_id = 0;
    std::string write_datetime, profile_color, friend_status;
    int friend_only = 0;

    STANDIN_FIELDS(bbs_id, disp_user_id, user_name, city_lv, profile_image, friend_num, message, population,
                   profile_avatar_id, write_datetime, profile_color, friend_status, friend_only)
};

// Joins a stored post with its author's present details, so old posts show the author's current
// name and city level.
PostRow row(World& world, const Post& post)
{
    const Player& player = world.player;
    PostRow row;
    row.bbs_id = post.bbs_id;
    row.disp_user_id = post.disp_user_id;
    row.message = post.message;
    row.write_datetime = post.write_datetime;
    // An author who is not a neighbour is taken to be the player; friend_only and friend_status
    // then keep their defaults.
    if (const Neighbour* other = world.neighbour(post.disp_user_id)) {
        row.user_name = other->nickname;
        row.city_lv = other->city_lv;
        row.profile_image = "1";
        row.friend_num = other->friend_count;
        row.population = populationOf(world, *other);
        row.friend_only = other->friendsOnly;
        row.profile_color = other->color;
        row.friend_status = world.relation(other->disp_user_id).status;
    } else {
        row.user_name = player.nickname;
        row.city_lv = player.city_lv;
        row.profile_image = player.profile_image;
        row.friend_num = world.friendCount();
        row.population = player.population;
        row.profile_color = player.profile_color;
    }
    return row;
}

// All boards share player.posts, which write() extends at the end, so inserting each match at the
// front reverses the order of writing.
std::vector<PostRow> board(World& world, const std::string& owner)
{
    std::vector<PostRow> rows;
    for (const Post& post : world.player.posts) {
        if (post.board == owner) {
            rows.insert(rows.begin(), row(world, post)); // newest first
        }
    }
    return rows;
}

// The first visitor finds some posts on a board.
void greetVisitor(World& world, const std::string& owner)
{
    // The owner must be a known neighbour, as the pointer is used unchecked; visitBoard tests this
    // first. Number 4 gives 3 + 4 % 9 = 7 posts.
    const int number = world.neighbour(owner)->number, count = 3 + number % 9;
    // Counting down writes the oldest post first, as board() expects: with 7 posts they date from
    // 35 hours ago to 5 hours ago.
    for (int i = count; i > 0; --i) {
        const Neighbour& author = world.neighbours[(number + i * 13) % world.neighbours.size()];
        write(world, owner, author.disp_user_id, postOf(author, i), world.now() - i * 5 * 3600);
    }
}

// Posts made up for an empty board are stored with the player's own, so the next visit shows the
// same ones. An unknown owner gets an empty table.
void visitBoard(Call& call)
{
    std::string owner = call.text("target_disp_user_id");
    auto rows = board(call.world, owner);
    if (rows.empty() && call.world.neighbour(owner)) {
        greetVisitor(call.world, owner);
        rows = board(call.world, owner);
    }
    call.data["BbsData"] = toTable(rows);
}

// The reply is a list even for one post, and an id that matches nothing gives an empty list.
void onePost(Call& call)
{
    std::vector<PostRow> rows;
    for (const Post& post : call.player.posts) {
        if (post.bbs_id == call.number("bbs_id")) {
            rows.push_back(row(call.world, post));
        }
    }
    call.data["BbsData"] = toJson(rows);
}

constexpr Api kApis[] = {
    {"bbs_getlist", "",
     [](Call& call) { call.data["BbsData"] = toTable(board(call.world, call.player.disp_user_id)); }},
    {"bbs_getlistother", "target_disp_user_id", visitBoard},
    {"bbs_get", "bbs_id", onePost},
    {"bbs_write", "message",
     [](Call& call) {
         // The player is both board and author here, whereas bbs_rply puts the other town's id
         // first. answerPosts in company.cpp later picks the replier by that board.
         write(call.world, call.player.disp_user_id, call.player.disp_user_id, call.text("message"),
               call.world.now());
     }},
    {"bbs_rply", "target_disp_user_id message",
     [](Call& call) {
         write(call.world, call.text("target_disp_user_id"), call.player.disp_user_id, call.text("message"),
               call.world.now());
     }},
    {"bbs_del", "bbs_id",
     [](Call& call) {
         std::erase_if(call.player.posts,
                       [&](const Post& post) { return post.bbs_id == call.number("bbs_id"); });
     }},
};

} // namespace

// The span points into kApis, which lives as long as the program.
std::span<const Api> boardApis()
{
    return kApis;
}

} // namespace standin
