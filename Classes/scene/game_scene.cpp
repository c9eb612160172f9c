#include "scene/game_scene.h"

gameScene* gameScene::sharedGameScene()
{
    return nullptr;
}

void gameScene::setIndicator(int) {}

void gameScene::setCristalKakin(const std::string&, const std::string&, int) {}

void gameScene::setResult(bool) {}

void gameScene::setReceipt(bool) {}

void gameScene::setSignature(bool) {}
