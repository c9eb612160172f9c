#include "scene/game_scene.h"

namespace {
gameScene* town = nullptr;
}

gameScene::gameScene()
{
    town = this;
}

gameScene::~gameScene()
{
    if (town == this) {
        town = nullptr;
    }
}

gameScene* gameScene::sharedGameScene()
{
    return town;
}
