// Goods: what factories make, what the season's factory makes, and who asks for them.

#include "people.h"

#include <algorithm>

namespace art {

namespace {

struct Good
{
    // The search is case-sensitive and matches any part of the name.
    const char* word; // part of the English name
    const char* sign;
    // Entries that name no tint are drawn with this one.
    Colour tint = 0xe8574f;
};

const Good kGoods[] = {
    {"Wheat", "wheat"},         {"Hay", "hay"},       {"Plank", "wood"},         {"Chair", "chair"},
    {"Brick", "brick"},         {"Pot", "pot"},       {"Milk", "milk"},          {"Cheese", "cheese"},
    {"Bottle", "drink", kBlue}, {"Lamp", "lamp"},     {"Cloth", "cloth", kBlue}, {"Ribbon", "ribbon", kPink},
    {"Apple", "apple"},         {"Jam", "honey"},     {"Blocks", "blocks"},      {"Music", "music"},
    {"Flour", "flour"},         {"Cookie", "cookie"}, {"Bread", "bread"},        {"Egg", "egg"},
    {"Fish", "fish"},           {"Cake", "cake"},     {"Toy", "bear"},           {"Flower", "flower", kPink},
};
const char* kOthers[] = {"order", "gift", "bag", "book", "tea", "veg", "juice", "rice"};

Good goodOf(const std::string& name, int id)
{
    // The first entry whose word occurs in the name wins, so the order of kGoods matters: "Milk
    // Bottle" gets the milk sign, because Milk stands before Bottle.
    for (const Good& good : kGoods) {
        if (name.find(good.word) != std::string::npos) {
            return good;
        }
    }
    // With no match the id picks the sign, so 10 gives 10 % 8 = 2, the bag, in the default tint.
    return {"", kOthers[id % 8]};
}

void ready(Canvas& c, const Good& good, const Colour& ring)
{
    c.outline(1.8);
    c.oval(29, 29, 26, 26, ring);
    c.poly({{23, 52}, {35, 52}, {29, 63}}, ring);
    // The tail's upper edge at y = 52 lies inside the circle, which reaches down to 55. Filling
    // the ring again covers that edge, so both shapes read as one bubble.
    c.ovalPath(29, 29, 25, 25);
    c.fill(ring);
    c.ovalPath(29, 29, 21.5, 21.5);
    c.fill(0xffffff);
    icon(c, good.sign, 29, 29, 35, good.tint);
}

} // namespace

void addItems(Plan& plan)
{
    for (const picojson::value& row : plan.table("master_production")) {
        int id = number(row, "production_id");
        Good good = goodOf(word(row, "production_name_en"), id);
        // The lambda holds its own copy of good, so it doesn't depend on this loop's variable.
        plan.picture("res/product/product_icon_" + std::to_string(id), 64, 64,
                     [good](Canvas& c) { icon(c, good.sign, 32, 32, 60, good.tint); });
        plan.picture("res/product/status_plantget_a_" + std::to_string(id), 58, 64,
                     [good](Canvas& c) { ready(c, good, kGreen); });
    }
    const char* ornaments[] = {"ball", "bell", "wreath", "star", "candle"};
    // Ids are counted, not read from the rows, and run to at least 5 even when the table is empty.
    // Signs and colours repeat after five: id 6 gives (6 - 1) % 5 = 0, the ball again.
    for (int id = 1; id <= std::max<int>(5, static_cast<int>(plan.table("master_event_production").size()));
         ++id) {
        Good good{"", ornaments[(id - 1) % 5], kPieces[(id - 1) % 5]};
        plan.picture("res/event/event_production_" + std::to_string(id), 64, 64,
                     [good](Canvas& c) { icon(c, good.sign, 32, 32, 60, good.tint); });
        plan.picture("res/event/status_event_production_" + std::to_string(id), 58, 64,
                     [good](Canvas& c) { ready(c, good, kPink); });
    }
    for (const picojson::value& row : plan.table("master_citizen")) {
        int id = number(row, "citizen_id");
        plan.picture("res/mission/mission_icon" + std::to_string(id), 58, 58, [id](Canvas& c) {
            c.outline(2);
            c.oval(29, 29, 27, 27, 0xd9eefa);
            c.ovalPath(29, 29, 26, 26);
            // The clip keeps the portrait inside the disc. It must be lifted afterwards, or later
            // drawing on this context would be cut as well.
            cairo_clip(c.cairo());
            portrait(c, id, 29, 31, 52);
            cairo_reset_clip(c.cairo());
        });
    }
}

} // namespace art
