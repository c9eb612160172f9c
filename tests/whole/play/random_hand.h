#pragma once

#include "engine/node.h"
#include "standin/desktop/driver.h"

#include <map>
#include <random>
#include <sstream>
#include <string>
#include <vector>

struct Build_Object;

// A number from the environment, for longer and other runs.
long setting(const char* name, long otherwise);

// The hand of a player without sense: what it reaches, what it rather takes,
// and what it has done.
class RandomHand
{
public:
    explicit RandomHand(long seed);

    int below(int end) { return int(m_random() % std::uint64_t(end)); }

    // One of the moves, by weight; together they weigh 100.
    template <class Player> struct Move
    {
        int weight;
        void (Player::*make)();
    };
    template <class Player, std::size_t n> void move(Player& player, const Move<Player> (&moves)[n])
    {
        int lot = below(100);
        for (const Move<Player>& each : moves) {
            if ((lot -= each.weight) < 0) {
                (player.*each.make)();
                return;
            }
        }
    }

    std::vector<engine::Node*> buttons();                            // that a finger reaches now
    engine::Node& choose(const std::vector<engine::Node*>& buttons); // rather one that was seldom chosen
    static engine::Vec2 middle(const engine::Node& node);
    static bool isOnScreen(engine::Vec2 point);
    engine::Vec2 anywhere() { return {float(60 + below(680)), float(60 + below(360))}; }
    static constexpr float kRoof = 10; // of a building, above its cell
    const Build_Object& oneOfAKind();  // a rare building as often as a road
    engine::Vec2 building();           // somewhere on the screen where one stands, if there is one

    // The moves as commands of the desktop program, and what the server was asked
    // for.
    template <class... Words> void note(const Words&... words)
    {
        std::ostringstream line;
        ((line << words << ' '), ...);
        noteLine(line.str());
    }
    std::string lastMoves(standin::Driver& game) const;

    // How much was done, and how often a button was in reach: of each kind of
    // dialog, each window and each mode of the town.
    void printPlaces() const;

private:
    void noteLine(std::string line);

    std::mt19937_64 m_random;
    std::vector<std::string> m_moves;
    std::map<std::string, int> m_chosen, m_places;
};
