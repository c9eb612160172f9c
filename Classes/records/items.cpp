/*
 * Describes items by their id. kItems has those with a picture, use and storage place of their
 * own, and itemOf makes up an entry for any other id, so a look-up always yields an Item. The
 * storage knows items by object ids; itemOf and itemStoredAs translate between the two, and
 * storageItems joins the table with the rows of master_item.
 */
#include "records/items.h"

#include "records/localized_string.h"
#include "records/master_data.h"

#include <algorithm>
#include <iterator>

namespace {

constexpr Item kItems[] = {
    {ITEM_CRYSTAL, "res/mainmenu/big_crystal.png", ItemUse::Piece},
    {ITEM_RED_PIECE, "res/mainmenu/cristal_peace_red.png", ItemUse::Piece},
    {ITEM_BLUE_PIECE, "res/mainmenu/cristal_peace_blue.png", ItemUse::Piece},
    {ITEM_GREEN_PIECE, "res/mainmenu/cristal_peace_green.png", ItemUse::Piece},
    {ITEM_YELLOW_PIECE, "res/mainmenu/cristal_peace_yellow.png", ItemUse::Piece},
    {ITEM_PURPLE_PIECE, "res/mainmenu/cristal_peace_purple.png", ItemUse::Piece},
    {ITEM_GREY_PIECE, "res/mainmenu/cristal_peace_gray.png", ItemUse::Piece},
    {ITEM_GACHA_TICKET, "res/mainmenu/status_ticket01_a.png", ItemUse::Draw, 5004, "ls00074",
     "ガシャチケット"},
    {ITEM_SCOUT_TICKET, "res/mainmenu/status_ticket02_a.png", ItemUse::Scout, 5005, "ls00058",
     "スカウトチケットA"},
    {ITEM_SCOUT_TICKET_B, "res/mainmenu/status_ticket02_a.png", ItemUse::Scout, 5008, "ls01022",
     "スカウトチケットB"},
    {ITEM_DRINK, "res/mainmenu/status_stamina_a.png", ItemUse::Drink, 5006, "ls00060", "スタミナ回復薬"},
    {ITEM_HALF_DRINK, "res/mainmenu/status_stamina_b.png", ItemUse::Drink, 5007, "ls01019", "ハーフ回復薬"},
};
constexpr Drink kDrinks[] = {
    {ITEM_DRINK, DIALOG_STAMINA_FULL, "FULL", "ls01030", "スタミナを最大まで回復"},
    {ITEM_HALF_DRINK, DIALOG_STAMINA_HALF, "HALF", "ls01033", "スタミナを50％分回復"},
};
// This compares only the counts; that the ids in both tables match is not checked.
static_assert(std::ranges::count(kItems, ItemUse::Drink, &Item::use) == std::ssize(kDrinks));
constexpr const char* kNoPicture = "res/friend/icon_gift.png"; // for what is no item
constexpr int kColors = 5;                                     // of the pieces, which unknown items share
constexpr int kUnknownItems = 900'000;                         // object ids from here

const char* pictureOfUnknown(int id)
{
    // Remainders 1 to 4 are ids of pieces already, and 0 becomes the fifth: id 7 gets the blue
    // piece, 200 the purple one. All five have rows in kItems, so itemOf doesn't come back here.
    const int color = id % kColors;
    return id < 0 ? kNoPicture : itemOf(color == 0 ? ITEM_PURPLE_PIECE : color).picture;
}

} // namespace

Item itemOf(int id)
{
    const auto row = std::ranges::find(kItems, id, &Item::id);
    return row != std::end(kItems)
               ? *row
               : Item{.id = id, .picture = pictureOfUnknown(id), .stored_as = kUnknownItems + id};
}

Item itemStoredAs(int object_id)
{
    const auto row = std::ranges::find(kItems, object_id, &Item::stored_as);
    // Undoes the sum in itemOf: id 200 is stored as 900200 and found again as 200. An object id
    // below 900000 without a row gives a negative item id, and so kNoPicture.
    return row != std::end(kItems) ? *row : itemOf(object_id - kUnknownItems);
}

std::vector<Item> storageItems()
{
    std::vector<Item> items;
    // Pieces have 0 here and drop out.
    std::ranges::copy_if(kItems, std::back_inserter(items),
                         [](const Item& item) { return item.stored_as != 0; });
    for (const picojson::value& row : masterRows("master_item")) {
        const int id = columnInt(row, "item_id");
        // Without this test known items would be listed twice, and pieces in master_item would
        // slip in.
        if (std::ranges::find(kItems, id, &Item::id) == std::end(kItems)) {
            items.push_back(itemOf(id));
        }
    }
    return items;
}

std::string nameOf(const Item& item)
{
    if (item.name_key) {
        return localText(item.name_key, item.name);
    }
    const picojson::value* row = findMasterRow("master_item", "item_id", item.id);
    return row ? columnLocalText(*row, "item_name") : "";
}

std::span<const Drink> drinks()
{
    return kDrinks;
}
