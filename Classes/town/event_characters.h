#pragma once

#include <cstddef>

class gameScene;
struct EVENT_DATA;
struct People_Object;

// The running event sends somebody into the streets who can be scouted: one at home, another at friends'.

void offerEventCharacter(gameScene& town);
// One frame of one who was tapped. True when he is gone.
bool runEventCharacter(gameScene& town, std::size_t index);
// False when that character has nothing to do with the event, or nothing can begin now.
bool tapEventCharacter(People_Object& person);
void endEventCharacters(gameScene& town, const EVENT_DATA& event); // they leave with it
void letEventCharacterGo(); // nobody scouts him now: he walks on and can be asked again
