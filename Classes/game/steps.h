#pragma once

class gameScene;
struct Town;

// What the files of this folder do for each other.
void loadingFrame(gameScene& town);  // in place of the town's, until it stands
void bindOpeners(gameScene& town);   // buttons that open a window
void showNotices(gameScene& town);   // announcements.cpp
void takeOffField(const Town& town); // its nodes leave the screen

// For windows that know by themselves whose town is shown.
inline constexpr const char* kOwn = "123456789";
