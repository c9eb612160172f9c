#pragma once

#include <string>
#include <vector>

namespace standin {

// The store on the phone. It keeps what was bought, also over restarts, until the game starts without
// asking for it.
class Store
{
public:
    enum Player { Pays, Cancels, PaysLater }; // what the player does there

    void open(const std::string& file); // empty = memory only
    void setPlayer(Player player);      // Pays: also for what was left open
    int payments() const { return m_payments; }

    void request(const std::string& product, int chargeLogId);
    void start(int chargeLogId); // the game's own state of it; -1 = it knows of none

private:
    struct Purchase
    {
        int chargeLogId = 0;
        std::string product;
        enum State { Open, Paid, Delivered } state = Open;
    };
    void pay();
    void deliver();
    void save() const;

    std::string m_file;
    Player m_player = Pays;
    int m_payments = 0;
    std::vector<Purchase> m_purchases;
};

} // namespace standin
