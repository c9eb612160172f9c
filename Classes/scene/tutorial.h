#pragma once

class gameScene;

// The arrow shows the way into the menu, or in the open menu the button that the lesson needs.
void pointAtMenu(gameScene& town);
int arrowInMenu(int step); // its distance from the right edge; 0 no button is needed
