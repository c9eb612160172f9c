#pragma once

#include "engine/node.h"

namespace ss {
class Player;
}

// The little walker that shows when the server takes a second or more to answer.
class TSActivityIndicator : public engine::Layer
{
public:
    // The veil is an invisible layer over the whole screen.
    static engine::Ref<TSActivityIndicator> create(bool veil, int mode = 0);

    void playTime();  // a wait begins, unless one is under way
    void clearTime(); // it is over
    void dispIndicator(float unused = 0);
    void close(); // for good; the empty layer stays with its parent

    void update(float seconds) override;

private:
    enum State {
        Idle = 0,
        Armed = 1,
        Waiting = 2,
        Immediate = 10,
    };

    void init(bool veil, int mode);
    void showPlayer(int alpha);

    ss::Player* m_player = nullptr; // a child, made when it is first shown
    std::uint32_t m_startMs = 0;
    int m_state = Idle;
    int m_alpha = 255;
    int m_mode = 0;
};
