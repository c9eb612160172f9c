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

void gameScene::game_loding_init() {}

void gameScene::setIndicator(int) {}

void gameScene::removeIndicator() {}

bool gameScene::isVisit() const
{
    return false;
}

void gameScene::checkAreaBuild() {}

void gameScene::removeBuildObjects() {}

void gameScene::setAllRoadGraphics() {}

void gameScene::checkbuild_docking_clear() {}

bool gameScene::build_Combine_check(int, int, int&, int&)
{
    return false;
}

void gameScene::check_build_cancel() {}

void gameScene::build_view_adjust(int, int) {}

int gameScene::setEffectSingle(int, int, int, int, int, int)
{
    return -1;
}

void gameScene::setCristalKakin(const std::string&, const std::string&, int) {}

void gameScene::setResult(bool) {}

void gameScene::setReceipt(bool) {}

void gameScene::setSignature(bool) {}
