#pragma once

#include "records/build_object.h"
#include "records/scene_data.h"

#include <functional>
#include <memory>
#include <vector>

class gameScene;

// What is being edited: selected buildings, something in hand that is to be placed, or a building that a
// finger parks. Every edit ends here, whoever ends it, so that game and server agree on where everything
// stands.

void beginEdit(SceneMode mode); // from the mode of now, to which it leads back
// What isn't saved goes back to where it was. Without a mode the edit ends where it began.
void endEdit(gameScene& town, SceneMode next);
void endEdit(gameScene& town);
// After a sale or the like: what couldn't go stays marked in design mode.
void endEditOfRest(gameScene& town);
// These buildings will stand otherwise, or no more: tools, card and questions that work on them go.
void endEditOf(gameScene& town, const std::function<bool(const Build_Object&)>& isChanged);

// ---- the selection: what the tools, or the buttons of a building's card, work on ----

std::vector<Build_Object*> selection();
Build_Object* selectedObject(); // the first of them, null without any
void selectOnly(Build_Object& object);
void deselectAll();

// The object beside which the tools stand: of a selection the one that was tapped last.
Build_Object* objectInHand();
