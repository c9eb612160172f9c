/*
 * Gives many of gameScene's methods empty bodies, so that calls to them can be linked but change
 * no state; the ones that return a value give a fixed false.
 */
#include "scene/game_scene.h"
void gameScene::gameinit(int, int) {}
void gameScene::game_loding_init() {}
void gameScene::clearGameData(bool) {}
void gameScene::changeBG(int) {}
void gameScene::reloadMasterString() {}
void gameScene::update(float) {}
void gameScene::update_event() {}
void gameScene::setEventFactoryLevel(int) {}
void gameScene::setCristalKakin(const std::string&, const std::string&, int) {}
void gameScene::setResult(bool) {}
void gameScene::setReceipt(bool) {}
void gameScene::setSignature(bool) {}
// These four take a touch from start to end and keep nothing of it, so no drag or tap is carried
// from one call to the next.
void gameScene::onTouchesBegan(const engine::Touches&) {}
void gameScene::onTouchesMoved(const engine::Touches&) {}
void gameScene::onTouchesEnded(const engine::Touches&) {}
void gameScene::onTouchesCancelled(const engine::Touches&) {}
// Calls nothing, so view_update_tutorial is not reached by way of this method.
void gameScene::view_update() {}
void gameScene::button_menu_Action(engine::Widget*) {}
void gameScene::button_social_Action(engine::Widget*) {}
void gameScene::button_change_build_Action(engine::Widget*) {}
void gameScene::button_change_strage_Action(engine::Widget*) {}
void gameScene::button_change_temp_Action(engine::Widget*) {}
void gameScene::button_temp_mode_Action(engine::Widget*) {}
void gameScene::button_ok_Action(engine::Widget*) {}
void gameScene::button_switch_Action(engine::Widget*) {}
void gameScene::button_grid_Action(engine::Widget*) {}
void gameScene::button_stamina_Action(engine::Widget*) {}
void gameScene::button_ScreenShot_Action(engine::Widget*) {}
void gameScene::button_move() {}
void gameScene::onKeyReleased(int) {}
void gameScene::capture() {}
void gameScene::afterCaptured(bool, const std::string&) {}
// tutorial_check calls this with 1 at the end of the farewell lesson; the number is ignored here,
// so no count changes.
void gameScene::present_count_change(int) {}
void gameScene::news_count_change(int) {}
void gameScene::friend_count_change(int) {}
void gameScene::message_count_change(int) {}
void gameScene::mission_count_change(int) {}
void gameScene::mission_raid_count_change(int) {}
void gameScene::event_count_change(int) {}
void gameScene::storage_count_change(int) {}
void gameScene::land_count_change(int) {}

bool gameScene::get_event_count_change() const
{
    // The answer doesn't depend on any event data, so a caller takes the same branch each time.
    return false;
}

void gameScene::setIndicator(int) {}
void gameScene::removeIndicator() {}
void gameScene::removeReservationChildLayer() {}
void gameScene::removeChildLayer() {}

bool gameScene::isVisit() const
{
    return false;
}
void gameScene::updateProfileImage() {}
void gameScene::setGridAreaSiteCheck() {}
