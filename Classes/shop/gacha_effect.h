#pragma once

#include "records/list_records.h"
#include "widgets/window.h"

#include <vector>

namespace ss {
class Player;
}

// The machine turns, hands out its capsules, and one of them opens. A rare prize has a machine of its own.
class gachaEffectScene : public gamePopup<>
{
public:
    explicit gachaEffectScene(const std::vector<StGachaInfo>& prizes);
    void update(float seconds) override;

private:
    enum Stage { Intro, Capsules, Reveal };
    void play(Stage stage);
    void stageEnded();

    ss::Player* m_player;
    std::string m_set; // of clips
    Stage m_stage = Intro;
    bool m_many;
};
