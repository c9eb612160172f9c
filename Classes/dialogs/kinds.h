#pragma once

#include "dialogs/game_dialog.h"
#include "shell/game_sound.h"

// What makes one kind of dialog differ from the next.
struct DialogType
{
    int kind;
    const char* layout = nullptr;         // null: the builder loads the one that fits
    void (*build)(gameDialog&) = nullptr; // fills the layout. Null: the game can't show this kind yet
    // After the dialog has closed. Returns the sound, or kNoSound when a follow-up has taken over.
    int (*ok)(gameDialog&) = nullptr;
    // Before it closes. Returns the sound.
    int (*cancel)(gameDialog&) = nullptr;
    // Such a dialog has a close button and obeys the back key; before it closes.
    void (*leave)(gameDialog&) = nullptr;
    int sound = SE_POP;
    bool okKeepsOpen = false;              // OK closes the dialog itself, if at all
    bool cancelAnytime = false;            // also in the steps of the tutorial that need an answer
    void (*giveUp)(gameDialog&) = nullptr; // cancel leaves the screen or the game; nothing else happens
};

const DialogType* dialogType(int kind); // null when there is no such kind

// --- messages.cpp ---
void buildMessage(gameDialog& dialog); // question or notice: its text
void buildConnectError(gameDialog& dialog);
void buildStorageLimit(gameDialog& dialog);
void buildShortcutNotice(gameDialog& dialog);
void buildPanelQuestion(gameDialog& dialog);
void buildMaintenance(gameDialog& dialog);
int noticeRead(gameDialog& dialog);
int openLink(gameDialog& dialog);
int openSupport(gameDialog& dialog);

// --- celebrations.cpp ---
void buildCelebration(gameDialog& dialog);
void buildCelebrationWithPage(gameDialog& dialog); // a second button leads to a page
void buildOnSale(gameDialog& dialog);
int saleNoticeRead(gameDialog& dialog);
int tutorialCleared(gameDialog& dialog);
int milestoneRead(gameDialog& dialog);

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
void deselectBuildings(gameDialog& dialog);
