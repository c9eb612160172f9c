/*
 * Gives the town scene an award update that does nothing, so calling it changes nothing.
 */
#include "scene/game_scene.h"
#include "shell/session.h"

void gameScene::update_award() {}
