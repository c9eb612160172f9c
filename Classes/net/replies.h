#pragma once

#include "records/reply_kinds.h"

#include <picojson.h>

#include <cstdint>
#include <exception>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

class connection;

// How a reply is read and handled. A member that is missing or of another type raises an error; nobody
// catches it but the queue that asked, which shows the connection error. What was applied before stays. A
// game request is then sent again, so read everything first where a second booking would hurt.

// An object of a reply, or a row of a table whose column names stand in its first row. Lives as long as
// the reply.
class ReplyObject
{
public:
    using Columns = std::unordered_map<std::string_view, std::size_t>;

    explicit ReplyObject(const picojson::value& object);
    ReplyObject(std::shared_ptr<const Columns> columns, const picojson::array& row);

    bool has(const char* name) const;                     // present and not null
    bool contains(const char* name) const;                // present, if only as null
    const picojson::value& value(const char* name) const; // null when missing

    int number(const char* name) const;              // truncated, kept within an int
    std::int64_t longNumber(const char* name) const; // for coins
    double real(const char* name) const;
    const std::string& text(const char* name) const;
    std::string text(const char* name, int longest) const; // by another player: so many characters of it
    ReplyObject object(const char* name) const;
    const picojson::array& list(const char* name) const;
    std::vector<int> numbers(const char* name) const;         // [1, 2]
    std::vector<int> numbersAmong(const char* name) const;    // without what is no number
    std::vector<ReplyObject> objects(const char* name) const; // [{…}, {…}]
    std::vector<ReplyObject> table(const char* name) const;   // [["id", "name"], [1, "A"], …]

    // For what may be absent or null; another type still raises.
    int number(const char* name, int otherwise) const { return has(name) ? number(name) : otherwise; }

private:
    const picojson::object* m_object = nullptr;
    std::shared_ptr<const Columns> m_columns;
    const picojson::array* m_row = nullptr;
};

// Runs a step whose failure must not end the whole reply. False = it broke off.
template <class Step> bool guardedStep(Step&& step)
{
    try {
        step();
        return true;
    } catch (const std::exception&) {
        return false;
    }
}

void rowLeftOut(const char* what); // is logged
// Each row for itself: one that can't be read is left out.
template <class Read> void readEach(const std::vector<ReplyObject>& rows, const char* what, Read&& read)
{
    for (const ReplyObject& row : rows) {
        if (!guardedStep([&] { read(row); })) {
            rowLeftOut(what);
        }
    }
}

// What can be read of a list; `read` gets the place that its result will have.
template <class Read> auto readRows(const std::vector<ReplyObject>& rows, const char* what, Read&& read)
{
    std::vector<decltype(read(rows.front(), 0))> all;
    readEach(rows, what, [&](const ReplyObject& row) { all.push_back(read(row, int(all.size()))); });
    return all;
}

// --- game queue: the envelope is read, the request leaves the queue when the handler returns ---

struct GameReply
{
    connection& from;
    std::string api;
    ReplyObject reply; // all of it
    ReplyObject data() const { return reply.object("data"); }
    int asked(const char* name) const; // a number of the request
    bool keepsRequest = false;         // the handler removes it itself later
};
using GameReplyHandler = void (*)(GameReply&);

GameReplyHandler gameReplyHandler(const std::string& api); // null = nothing beyond the envelope

// --- menu queue: the request has left the queue, new menu requests go out at once ---

struct MenuReply
{
    std::string api;
    ReplyObject reply;
    ReplyObject data() const { return reply.object("data"); }

    std::string disp_user_id; // of the player whom the request was about

    // Of the connection that sent.
    ReplyKind reply_kind = REPLY_FRIEND_WINDOW;
    CancelSource cancel_source = CANCEL_FRIEND_WINDOW;
    connection* from = nullptr; // null in `closed`
};
using MenuReplyHandler = void (*)(MenuReply&);

struct MenuReplyHandlers
{
    MenuReplyHandler apply = nullptr;
    // Instead of it when the window that asked is gone: books what the player has gained or lost and calls no
    // window. Null = nothing to book.
    MenuReplyHandler closed = nullptr;
};
MenuReplyHandlers menuReplyHandlers(const std::string& api);
