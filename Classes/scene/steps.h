#pragma once

#include "engine/node.h"

class gameScene;

// What the files of the town's screen do for each other and for the floors above.

// --- while it is built ---
inline constexpr int kLoadAll = 999; // step of gameScene::gameinit: everything at once
void showLoadingProgress(gameScene& town);
void showLoadingTip(gameScene& town);
void addMenus(gameScene& town);
// All buttons of a panel: those beside it go up, those above it aside; in points of the design.
void moveButtons(const engine::Node* panel, float up, float aside);

// --- each frame ---
void showMode(gameScene& town); // what the scene mode shows
void animateBuildings();

// --- what is on show ---
void showButtons(gameScene& town); // those of the mode, or of a visit
void showVisitBar(gameScene& town);
void showOwnBar(gameScene& town);
void hideTools(gameScene& town);                 // those beside the object in hand
void showMark(engine::Node* button, bool shown); // "new"
void showPanelMarks(gameScene& town);
void markStorage(int tab);            // it opens there: 1 buildings, 2 items
void keepStorageMark(int tab);        // the same, for when it shows already or is about to
void refreshStorage(gameScene& town); // if it is open; other lists stay where they are scrolled to
void showCitizensAndBalloons(bool visible);
void hidePointTexts();
