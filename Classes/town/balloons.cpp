/*
 * Puts a throbbing, tappable picture on a carrier node and tells by child names whether a carrier
 * has one.
 */
#include "town/balloons.h"

#include "engine/actions.h"
#include "records/scene_data.h"

namespace {
constexpr int kZ = 100;
constexpr float kStepSeconds = 0.2f, kRestSeconds = 2;
} // namespace

engine::Button* addBalloon(engine::Node& carrier, const std::string& picture, const BalloonStyle& style,
                           std::function<void()> tapped)
{
    std::vector<engine::Ref<engine::Action>> steps;
    for (const float scale : style.scales) {
        steps.push_back(engine::scaleTo(kStepSeconds, scale));
    }
    // The rest is part of the loop: eight scales, as in kCallBalloon, make a round of 8 × 0.2 + 2
    // = 3.6 seconds.
    steps.push_back(engine::delay(kRestSeconds));

    auto balloon = engine::make<engine::Button>(picture, picture);
    balloon->setAnchor(style.anchor.x, style.anchor.y);
    balloon->setPosition(style.place);
    balloon->setVisible(mydata->scene_mode == SCENE_PLAY);
    balloon->onClick([tapped = std::move(tapped)](engine::Widget&) { tapped(); });
    balloon->run(engine::repeatForever(engine::sequence(std::move(steps))));
    return carrier.add(balloon, kZ, "help");
}

bool hasBalloon(const engine::Node& carrier)
{
    // mayLeave in citizens.cpp keeps people in town by this; addBalloon itself gives the name
    // "help".
    return carrier.child("raid_scout") || carrier.child("raid_help") || carrier.child("help");
}
