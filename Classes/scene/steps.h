#pragma once

#include "engine/node.h"

class gameScene;
struct Build_Object;

// What the files of the town's scene do for each other.

// --- loading, in this order ---
void loadingFrame(gameScene& town);
void showLoadingProgress(gameScene& town);
void showLoadingTip(gameScene& town);
void addFieldDecorations(gameScene& town);
void addEffectPools(gameScene& town);
void addMapTiles(gameScene& town);
void placeKeyObjects(gameScene& town);
void addMenus(gameScene& town);
void bindOpeners(gameScene& town); // buttons that open a window

// --- a frame ---
void pollPurchase(gameScene& town);
void showMode(gameScene& town); // what the scene mode shows
void animateBuildings();
void checkLongPress(gameScene& town);
void showNotices(gameScene& town);

// --- what is on show ---
void showButtons(gameScene& town); // those of the mode, or of a visit
void showVisitBar(gameScene& town);
void showOwnBar(gameScene& town);
void showMark(engine::Node* button, bool shown); // "new"
void showPanelMarks(gameScene& town);
void showCitizensAndBalloons(bool visible);
void hidePointTexts();
void placeToolsAt(gameScene& town, const Build_Object& object);
