/*
 * Plays the draw as a chain of clips on one player, with sounds tied to frame numbers. Several
 * prizes run through Intro, Capsules and Reveal, a single one goes from Intro straight to Reveal.
 * update() watches for the end of a clip and stageEnded picks the next or ends the scene, which
 * the skip button can do at any time.
 */
#include "shop/gacha_effect.h"

#include "engine/director.h"
#include "phone/game_sound.h"
#include "records/scene_data.h"
#include "shop/gacha_prizes.h"
#include "widgets/figures.h"

#include <algorithm>

namespace {

constexpr engine::Size kStage{1480, 660};                              // of the clips
constexpr int kFirstTurn = 60, kTurn = 15, kCapsule = 5, kOpened = 33; // frames with a sound

} // namespace

gachaEffectScene::gachaEffectScene(const std::vector<StGachaInfo>& prizes) : m_many(prizes.size() > 1)
{
    load("gachaEffScene.csd");
    // One rare prize among them is enough for the other set of clips.
    const bool rare = std::any_of(prizes.begin(), prizes.end(),
                                  [](const StGachaInfo& prize) { return prize.rarity_id >= kRarePrize; });
    m_set = rare ? "gatya_01" : "gatya_00";

    auto player = makePlayer("res/gasya/" + m_set);
    player->setFrameSkipEnabled(false); // sounds go by frames
    player->setPosition(m_root->size().width / 2, m_root->size().height / 2);
    // Long phones are wider than the layout.
    const float width = engine::director().visibleSize().width / m_root->scale();
    // The larger factor covers the whole screen and lets the rest run over the edge. With a width
    // of 1400 and a height of 640 the factors are about 0.946 and 0.970, so 0.970 is used.
    player->setScale(std::max(width / kStage.width, m_root->size().height / kStage.height));
    m_player = m_root->add(player);
    if (auto* skip = part<engine::Button>("Button_skip")) {
        // The player is added after the layout and would otherwise be drawn over the button.
        skip->setZ(1);
        skip->onClick([this](engine::Widget&) { end(); });
    }
    play(Intro);
    scheduleUpdate();
}

void gachaEffectScene::play(Stage stage)
{
    const char* intro = mydata->gacha_use_type == GACHA_TICKETS ? "_00/anime_1" : "_00/anime_4";
    m_stage = stage;
    // m_set names both the file and the start of its clips, for example "gatya_01_00/anime_2".
    m_player->play(m_set + (stage == Intro ? intro : stage == Capsules ? "_00/anime_2" : "_00/anime_3"));
}

void gachaEffectScene::update(float)
{
    // A loop count above zero means the clip has run through once. Returning here keeps the sound
    // checks from running in the same update as a change of stage.
    if (m_player->getLoopCount() > 0) {
        stageEnded();
        return;
    }
    const int frame = m_player->getFrameNo();
    // Sounds at frames 60, 75, 90 and so on.
    if (m_stage == Intro && frame >= kFirstTurn && frame % kTurn == 0) {
        playSound(SE_GACHA);
    } else if (m_stage == Capsules && frame % kCapsule == 0) {
        playSound(SE_GACHA2);
    } else if (m_stage == Reveal && frame == kOpened) {
        playSound(SE_DROP);
    }
}

void gachaEffectScene::stageEnded()
{
    if (m_stage == Reveal) {
        end();
    } else if (m_stage == Intro && m_many) {
        play(Capsules);
    } else {
        // A single draw skips Capsules, so the sound of that stage is played once here.
        if (m_stage == Intro) {
            playSound(SE_GACHA2);
        }
        play(Reveal);
    }
}
