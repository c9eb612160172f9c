// Message boards: the player's own and those of the towns one visits.
#include "standin/server/api.h"

#include <algorithm>

namespace standin {

namespace {

constexpr size_t kMostPosts = 100;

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

PostRow row(World& world, const Post& post)
{
    const Player& player = world.player;
    PostRow row;
    row.bbs_id = post.bbs_id;
    row.disp_user_id = post.disp_user_id;
    row.message = post.message;
    row.write_datetime = post.write_datetime;
    if (const Neighbour* other = world.neighbour(post.disp_user_id)) {
        row.user_name = other->nickname;
        row.city_lv = other->city_lv;
        row.profile_image = "1";
        row.friend_num = other->friend_count;
        row.population = other->population;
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

void write(World& world, const std::string& board, const std::string& author, const std::string& message)
{
    auto& posts = world.player.posts;
    posts.push_back({world.newId(), board, author, message, world.date(world.now())});
    if (posts.size() > kMostPosts) {
        posts.erase(posts.begin());
    }
}

void visitBoard(Call& call)
{
    std::string owner = call.text("target_disp_user_id");
    auto rows = board(call.world, owner);
    if (rows.empty() && call.world.neighbour(owner)) {
        write(call.world, owner, owner, "遊びに来てくれてありがとう！");
        rows = board(call.world, owner);
    }
    call.data["BbsData"] = toTable(rows);
}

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
         write(call.world, call.player.disp_user_id, call.player.disp_user_id, call.text("message"));
     }},
    {"bbs_rply", "target_disp_user_id message",
     [](Call& call) {
         write(call.world, call.text("target_disp_user_id"), call.player.disp_user_id, call.text("message"));
     }},
    {"bbs_del", "bbs_id",
     [](Call& call) {
         std::erase_if(call.player.posts,
                       [&](const Post& post) { return post.bbs_id == call.number("bbs_id"); });
     }},
};

} // namespace

std::span<const Api> boardApis()
{
    return kApis;
}

void greetOnBoard(World& world)
{
    for (const Relation& relation : world.player.relations) {
        if (relation.status == "Agree") {
            write(world, world.player.disp_user_id, relation.disp_user_id, "すてきな町ですね！また来ます。");
            world.notify("bbs", relation.disp_user_id);
            return;
        }
    }
}

} // namespace standin
