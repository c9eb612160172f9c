#pragma once

class gameScene;
struct PRESENT_LIST;

// The present box.
void askForPresents(gameScene& town); // the reply fills it
bool fitsStorage(const PRESENT_LIST& present);
