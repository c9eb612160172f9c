#pragma once

#include <string>
#include <vector>

namespace picojson {
class value;
}

// A purchase in the phone's store, kept in the settings from the choice of a pack until the server has
// credited the crystals: whatever ends the game in between, the next start goes on from there. It waits for
// the account that has bought them.

struct Receipt
{
    std::string signed_data, signature;
    int charge_log_id = 0;
};

void keepPack(const picojson::value& pack); // row of master_cristal; nothing is paid yet
bool keepCharge(int charge_log_id);         // before the store is asked; false = nothing can be written
bool isOwnCharge(int charge_log_id);        // else another account on this device has bought it
int chargeAtStore();                        // -1 = none
void keepReceipt(const Receipt& receipt);   // paid
std::vector<Receipt> keptReceipts();        // of this account; the server has not confirmed them
void accountLeaves();                       // this device; purchases without a known buyer are its own
void purchaseAnswered();                    // by the reply at hand: the crystals are credited, or it is void
