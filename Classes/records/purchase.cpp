/*
 * Carries a store purchase through the settings, so that each step can be picked up after a
 * restart. keepPack notes the chosen pack, keepCharge the charge number and the buying account,
 * keepReceipt what the store handed over, and purchaseAnswered removes what belongs to the charge
 * named in the reply. Two flags tell whether the main keys stand for a charge at the store or a
 * receipt in hand. Both share the one charge_log_id, so the number has to be read together with
 * them.
 */
#include "records/purchase.h"

#include "engine/settings.h"
#include "records/master_data.h"
#include "records/request_queues.h"
#include "records/text.h"

#include <picojson.h>

#include <algorithm>
#include <cstdint>

// One purchase has keys of its own. Payments may take days, so a second one can be under way: receipts that
// find the keys taken stand in a list beside them.

namespace {

constexpr int kAtStore = 2;   // "kakin_charge_log_flag"
constexpr int kReceiptIn = 1; // "kakin_flg"
constexpr const char* kOthers = "kakin_others";

std::string account()
{
    return engine::settings().getString("private_user_id");
}

// One key for each charge, so the buyers of several purchases can be on record side by side.
std::string buyerKey(int charge_log_id)
{
    return "kakin_buyer_" + std::to_string(charge_log_id);
}

std::vector<Receipt> otherReceipts()
{
    std::vector<Receipt> receipts;
    picojson::value list;
    picojson::parse(list, engine::settings().getString(kOthers));
    // A value that is no array yields no receipts.
    if (list.is<picojson::array>()) {
        for (const picojson::value& row : list.get<picojson::array>()) {
            receipts.push_back({columnText(row, "receipt_data"), columnText(row, "signature"),
                                columnInt(row, "charge_log_id")});
        }
    }
    return receipts;
}

void setOtherReceipts(const std::vector<Receipt>& receipts)
{
    picojson::array list;
    for (const Receipt& receipt : receipts) {
        // JSON numbers are doubles here; a double holds any int exactly, so the charge number
        // survives the round trip.
        list.emplace_back(
            picojson::object{{"receipt_data", picojson::value(receipt.signed_data)},
                             {"signature", picojson::value(receipt.signature)},
                             {"charge_log_id", picojson::value(double(receipt.charge_log_id))}});
    }
    engine::settings().setString(kOthers, list.empty() ? "" : picojson::value(list).serialize());
}

bool holdsReceipt()
{
    return engine::settings().getInt("kakin_flg") == kReceiptIn;
}

Receipt heldReceipt()
{
    const engine::Settings& settings = engine::settings();
    return {settings.getString("receipt_data"), settings.getString("signature"),
            settings.getInt("charge_log_id")};
}

void addOther(const Receipt& receipt)
{
    std::vector<Receipt> others = otherReceipts();
    // The signed data identifies a receipt: one that is delivered again is not listed twice.
    if (std::ranges::find(others, receipt.signed_data, &Receipt::signed_data) == others.end()) {
        others.push_back(receipt);
        setOtherReceipts(others);
    }
}

// Leaves charge_log_id and the at-store flag alone; the callers overwrite or reset those
// themselves.
void clearReceipt()
{
    engine::Settings& settings = engine::settings();
    settings.setInt("kakin_flg", 0);
    settings.setString("receipt_data", "");
    settings.setString("signature", "");
}

} // namespace

void keepPack(const picojson::value& pack)
{
    engine::Settings& settings = engine::settings();
    // Widened before adding, since the two volumes together could exceed an int.
    const std::int64_t crystals =
        std::int64_t{columnInt(pack, "cristal_volume")} + columnInt(pack, "cristal_bonus_volume");
    settings.setInt("Crystal_parts", toInt(double(crystals)));
    settings.setInt("Crystal_id", columnInt(pack, "cristal_id"));
    settings.setString("Crystal_store_product_code", columnText(pack, "store_product_code"));
    settings.setInt("Cristal_price", columnInt(pack, "cristal_price"));
    settings.flush();
}

bool keepCharge(int charge_log_id)
{
    // A receipt still in the main keys moves to the list before the new charge number overwrites
    // its own; without this it would be lost.
    if (holdsReceipt()) {
        addOther(heldReceipt());
        clearReceipt();
    }
    engine::Settings& settings = engine::settings();
    settings.setInt("kakin_charge_log_flag", kAtStore);
    settings.setInt("charge_log_id", charge_log_id);
    settings.setString(buyerKey(charge_log_id), account());
    return settings.flush();
}

bool isOwnCharge(int charge_log_id)
{
    const std::string buyer = engine::settings().getString(buyerKey(charge_log_id));
    // A charge with no buyer on record passes as that of whichever account is active.
    return buyer.empty() || buyer == account();
}

// Has to run while private_user_id still names the leaving account, because that is the name
// written to the charges without a buyer.
void accountLeaves()
{
    std::vector<Receipt> begun = otherReceipts();
    begun.push_back(heldReceipt()); // or what is still at the store
    for (const Receipt& one : begun) {
        // A charge number of 0 means that the main keys hold no purchase.
        if (one.charge_log_id != 0 && isOwnCharge(one.charge_log_id)) {
            engine::settings().setString(buyerKey(one.charge_log_id), account());
        }
    }
}

int chargeAtStore()
{
    const engine::Settings& settings = engine::settings();
    return settings.getInt("kakin_charge_log_flag") == kAtStore ? settings.getInt("charge_log_id") : -1;
}

void keepReceipt(const Receipt& receipt)
{
    engine::Settings& settings = engine::settings();
    const bool taken = holdsReceipt() || chargeAtStore() != -1;
    // While the keys stand for charge 12, a receipt for charge 9 goes to the list and one for 12
    // goes into the keys. Free keys take any receipt. The at-store flag is not touched here; it
    // stays until purchaseAnswered resets it.
    if (taken && settings.getInt("charge_log_id") != receipt.charge_log_id) {
        addOther(receipt);
    } else {
        settings.setInt("kakin_flg", kReceiptIn);
        settings.setString("receipt_data", receipt.signed_data);
        settings.setString("signature", receipt.signature);
        settings.setInt("charge_log_id", receipt.charge_log_id);
    }
    settings.flush();
}

std::vector<Receipt> keptReceipts()
{
    std::vector<Receipt> receipts = otherReceipts();
    if (holdsReceipt()) {
        receipts.push_back(heldReceipt());
    }
    // Receipts of other accounts are dropped from the result only; in the settings they stay for
    // their buyers.
    std::erase_if(receipts, [](const Receipt& one) { return !isOwnCharge(one.charge_log_id); });
    return receipts;
}

void purchaseAnswered()
{
    if (picoobj.empty() || !picoobj.front().members.contains("charge_log_id")) {
        return; // a purchase that had not begun: the receipts are of others
    }
    engine::Settings& settings = engine::settings();
    const int charge_log_id = stoiEX(picoobj.front().members.at("charge_log_id").to_str());
    // The reply may concern a listed receipt while the keys serve another charge, which must then
    // stay untouched.
    if (settings.getInt("charge_log_id") == charge_log_id) {
        clearReceipt();
        for (const char* key : {"charge_log_id", "kakin_charge_log_flag", "Cristal_price"}) {
            settings.setInt(key, 0);
        }
    }
    std::vector<Receipt> others = otherReceipts();
    // The list is written back only when something was taken out of it.
    if (std::erase_if(others, [&](const Receipt& one) { return one.charge_log_id == charge_log_id; }) > 0) {
        setOtherReceipts(others);
    }
    // The charge is closed, so its buyer no longer needs to be known.
    settings.remove(buyerKey(charge_log_id));
    settings.flush();
}
