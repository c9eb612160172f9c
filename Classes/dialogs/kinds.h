/*
 * Declares the functions that fill a dialog's layout, carry out its buttons and put things back,
 * each working on the gameDialog passed to it. The functions share state through the dialog's
 * fields, such as m_values, m_buildObjectID, m_message and m_count, and the meaning of a field
 * changes from one kind to the next. So the fields have to be filled before a builder reads them,
 * and a deed may rely on what its builder left there. The int handed back by deeds such as
 * openLink or stampOrder picks a sound and doesn't tell success: paintBuilding returns SE_DECIDE
 * even when nothing was painted.
 */
#pragma once

#include "scene/dialog_type.h"
#include "scene/game_dialog.h"

// The builders and deeds of all kinds; kinds.cpp says which belong to whom.

// --- messages.cpp ---
void buildMessage(gameDialog& dialog); // question or notice: its text
// Reads m_menuQueueError as well as m_message, so that field has to be set before the dialog is
// built.
void buildConnectError(gameDialog& dialog);
void buildStorageLimit(gameDialog& dialog);
// Takes two texts: m_message for the question and m_extra for the red line.
void buildPanelQuestion(gameDialog& dialog);
void buildMaintenance(gameDialog& dialog);
// m_buildObjectID carries an error code here, not a building.
int noticeRead(gameDialog& dialog);
// Opens m_linkUrl as it stands, so the creator of the dialog has to fill it.
int openLink(gameDialog& dialog);
int openSupport(gameDialog& dialog);

// --- shortcut_notice.cpp: by the action that a request wants ---
bool setShortcutPicture(gameDialog& dialog, int action_id); // in place of OK; false when it leads nowhere
void buildShortcutNotice(gameDialog& dialog);
int shortcutTaken(gameDialog& dialog);

// --- talk.cpp, tutorial_cleared.cpp ---
void showGuide(gameDialog& dialog, float scale = 0.3f, float drop = 60); // below "Build_object"
void buildGuideTalk(gameDialog& dialog);
int guideTalkRead(gameDialog& dialog);
void buildCitizenTalk(gameDialog& dialog);
void buildShopHint(gameDialog& dialog);
int openShopAtHint(gameDialog& dialog);
void buildTutorialCleared(gameDialog& dialog);

// --- sites.cpp, site_actions.cpp ---
void buildNextSite(gameDialog& dialog);
void buildSiteStep(gameDialog& dialog);
void buildSiteGo(gameDialog& dialog);
void buildSiteOpened(gameDialog& dialog);
void buildSiteCrystals(gameDialog& dialog);
void buildSiteWork(gameDialog& dialog);
void buildSiteCondition(gameDialog& dialog);
void buildWorkerCall(gameDialog& dialog);
int askForStep(gameDialog& dialog);
int workOnSite(gameDialog& dialog);
int callWorker(gameDialog& dialog);
int changeMap(gameDialog& dialog);

int changeFriendship(gameDialog& dialog); // friendship.cpp

// --- celebrations.cpp ---
void buildCelebration(gameDialog& dialog);
void buildCelebrationWithPage(gameDialog& dialog); // a second button leads to a page
void buildOnSale(gameDialog& dialog);
int featureRead(gameDialog& dialog);
int tutorialCleared(gameDialog& dialog);
int milestoneRead(gameDialog& dialog);

// --- orders.cpp ---
void buildOrderCleared(gameDialog& dialog);
int stampOrder(gameDialog& dialog);
// Here the reward's id is in m_values[0], one place earlier than in the dialog before it.
void buildOrderReward(gameDialog& dialog);
// Goes back to the list while orders are left; after the last one it opens another dialog, whose
// deed is ordersCompleteSeen.
int orderRewardSeen(gameDialog& dialog);
int ordersCompleteSeen(gameDialog& dialog);
// m_values[0] names the order that the question was about, which may no longer be for sale when
// the button is pressed.
int clearOrderForCrystals(gameDialog& dialog);

// --- panels.cpp: the missions' panels ---
int openPanelForCrystals(gameDialog& dialog);
// m_buildObjectID holds the mission mode and m_buildObjectX the value for the raid's info.
int openRaidPage(gameDialog& dialog);

// --- raid_calls.cpp, ranking_rewards.cpp ---
void buildRaidCall(gameDialog& dialog); // a helper of the own raid, or help for a friend's
int enterRaid(gameDialog& dialog);
int callForRaid(gameDialog& dialog);
int helperNotNeeded(gameDialog& dialog);
void buildRankingRewards(gameDialog& dialog); // of the running event

// --- account.cpp ---
void buildAccount(gameDialog& dialog);
void buildTerms(gameDialog& dialog);
void buildPassword(gameDialog& dialog);
void buildPasswordDone(gameDialog& dialog);
void buildTransferLogin(gameDialog& dialog);
int agreeToTerms(gameDialog& dialog);
int passwordNoted(gameDialog& dialog);
int transferLogin(gameDialog& dialog);
int transferDone(gameDialog& dialog);

// --- session.cpp: connection, title, end ---
int retryRequest(gameDialog& dialog);
void giveUpRequest(gameDialog& dialog);
int retryDownload(gameDialog& dialog);
void giveUpDownload(gameDialog& dialog);
int takeScreenshot(gameDialog& dialog);
int toggleOption(gameDialog& dialog);
int keepOption(gameDialog& dialog);
int backToTitle(gameDialog& dialog);
int quitGame(gameDialog& dialog);
int maintenanceRead(gameDialog& dialog);
void quitForMaintenance(gameDialog& dialog);
int productionChanged(gameDialog& dialog);

// --- building.cpp, combining.cpp ---
void buildBuildQuestion(gameDialog& dialog);
int startBuilding(gameDialog& dialog);
void buildCrystalQuestion(gameDialog& dialog);
int buildForCrystals(gameDialog& dialog);
void buildCombineQuestion(gameDialog& dialog);
int combine(gameDialog& dialog);

// --- stored_objects.cpp, presents.cpp ---
void buildStoredObject(gameDialog& dialog);
void buildStoreQuestion(gameDialog& dialog);
int storeSelected(gameDialog& dialog);
void buildStorageSale(gameDialog& dialog); // for coins or points
int sellStored(gameDialog& dialog);
int exchangeStored(gameDialog& dialog);
void buildPresentsReceived(gameDialog& dialog);
int refreshPresents(gameDialog& dialog);
// m_message is shown as the capacity before and m_extra as the one after; both come as finished
// texts.
void buildStorageExtended(gameDialog& dialog);

// --- building_status.cpp, event_status.cpp ---
void buildBuildingStatus(gameDialog& dialog);
void buildFactoryStatus(gameDialog& dialog);
void buildStepUpStatus(gameDialog& dialog);

// --- scouting.cpp: characters of the event, and what rises with them ---
void buildScout(gameDialog& dialog);
int scout(gameDialog& dialog);
void buildFactoryRisen(gameDialog& dialog);
int stepUpRead(gameDialog& dialog);

// --- upgrades.cpp: question, deed, news ---
void buildUpgradeQuestion(gameDialog& dialog);
void buildRebuildQuestion(gameDialog& dialog);
void buildUpgradeNews(gameDialog& dialog);
int upgradeBuilding(gameDialog& dialog);
int rebuildBuilding(gameDialog& dialog);
int upgradeFactory(gameDialog& dialog);
int upgradeNewsRead(gameDialog& dialog);

// --- production.cpp, repair.cpp ---
void buildProductionQuestion(gameDialog& dialog);
int changeProduction(gameDialog& dialog);
// Connects its own buttons, so the deed is button_use_left_Action and isn't declared here.
void buildSpeedup(gameDialog& dialog);
void buildRepairQuestion(gameDialog& dialog);
int repairBuilding(gameDialog& dialog);

// --- selling.cpp, paint.cpp ---
void buildSaleQuestion(gameDialog& dialog); // of one building or of several
void buildExchangeQuestion(gameDialog& dialog);
int sellBuildings(gameDialog& dialog);
int exchangeBuildings(gameDialog& dialog);
// Takes the building's id in m_buildObjectID, its level in m_buildObjectX, its colour in
// m_buildObjectY and the colour first offered in m_sellPrice.
void buildPaint(gameDialog& dialog);
int paintBuilding(gameDialog& dialog);

// --- cityhall.cpp ---
void buildCityhall(gameDialog& dialog);
void buildCityhallLook(gameDialog& dialog);
void buildCityhallUpgrade(gameDialog& dialog);
void buildCityhallNews(gameDialog& dialog);
int upgradeCityhall(gameDialog& dialog);
int cityhallNewsRead(gameDialog& dialog);
int chooseCityhall(gameDialog& dialog);
int switchCityhall(gameDialog& dialog);
int keepCityhall(gameDialog& dialog);

// --- harvest_result.cpp ---
void buildHarvestResult(gameDialog& dialog);
int harvestResultRead(gameDialog& dialog);

// --- shortages.cpp ---
void buildStaminaShort(gameDialog& dialog);
int recoverForCrystals(gameDialog& dialog);
void buildStaminaError(gameDialog& dialog);
void buildStaminaRestored(gameDialog& dialog);
int backToDrinks(gameDialog& dialog);
void buildDrink(gameDialog& dialog);
int drink(gameDialog& dialog);
void buildCrystalsShort(gameDialog& dialog);

// --- undo.cpp: what closing without OK puts back in the town ---
int backToBuildList(gameDialog& dialog);
int backToStorageList(gameDialog& dialog);
int saveDesign(gameDialog& dialog);
int releaseEventCharacters(gameDialog& dialog);
int releaseRaidCharacters(gameDialog& dialog);
int releaseSiteWorkers(gameDialog& dialog);
int undoCityhallLook(gameDialog& dialog);
int resumeStorageList(gameDialog& dialog);
int openPanelPage(gameDialog& dialog);
int openOrderPage(gameDialog& dialog);
void leaveStoredObject(gameDialog& dialog);
// Also ends deeds that went through: paintBuilding and changeProduction call it last, because they
// find their building through the selection.
void deselectBuildings(gameDialog& dialog);
