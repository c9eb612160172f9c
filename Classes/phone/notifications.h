#pragma once

// Tells the phone what to remind the player of while the game is in the background.
void scheduleNotifications();
