#pragma once

class gameScene;
struct PRESENT_LIST;

void askForPresents(gameScene& town); // the reply fills the present box
bool fitsStorage(const PRESENT_LIST& present);
