#include "standin/activity/store.h"

#include "phone/bridges.h"

#include <fstream>

namespace standin {

void Store::open(const std::string& file)
{
    m_file = file;
    m_purchases.clear();
    std::ifstream in(file);
    int state = 0;
    for (Purchase one; in >> one.chargeLogId >> state >> one.product;) {
        one.state = Purchase::State(state);
        m_purchases.push_back(one);
    }
}

void Store::setPlayer(Player player)
{
    m_player = player;
    if (player == Pays) {
        pay();
        deliver();
    }
}

void Store::request(const std::string& product, int chargeLogId)
{
    if (m_player == Cancels) {
        return;
    }
    m_purchases.push_back({chargeLogId, product});
    if (m_player == Pays) {
        pay();
    }
    deliver();
}

void Store::start(int chargeLogId)
{
    std::erase_if(m_purchases, [&](const Purchase& one) {
        return one.state == Purchase::Delivered && one.chargeLogId != chargeLogId;
    });
    for (Purchase& one : m_purchases) {
        one.state = one.state == Purchase::Delivered ? Purchase::Paid : one.state;
    }
    deliver();
}

void Store::pay()
{
    for (Purchase& one : m_purchases) {
        if (one.state == Purchase::Open) {
            one.state = Purchase::Paid;
            ++m_payments;
        }
    }
}

void Store::deliver()
{
    for (Purchase& one : m_purchases) {
        if (one.state == Purchase::Paid) {
            one.state = Purchase::Delivered;
            setCristalKakinCpp("{\"productId\":\"" + one.product +
                                   "\",\"orderId\":" + std::to_string(one.chargeLogId) + "}",
                               "stand-in", one.chargeLogId);
        }
    }
    save();
}

void Store::save() const
{
    if (m_file.empty()) {
        return;
    }
    std::ofstream out(m_file);
    for (const Purchase& one : m_purchases) {
        out << one.chargeLogId << ' ' << one.state << ' ' << one.product << '\n';
    }
}

} // namespace standin
