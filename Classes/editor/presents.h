#pragma once

#include <string>
#include <vector>

class gameScene;
struct PRESENT_LIST;

// How a type of present is shown.
struct PresentLook
{
    const char *type, *picture, *key, *japanese; // objects and items bring their own
    int most;
    bool times; // "×" before the number
};
const PresentLook* presentLook(const std::string& type); // null for an unknown one
std::string presentName(const std::string& type, int key);
std::string presentNameAndCount(const std::string& type, int key, int count); // "Coins ×250"

// Adds it to what the player has. Objects go to the storage under the server's ids; without these the
// storage learns of them with the next town data.
void creditPresent(const PRESENT_LIST& present, const std::vector<int>& user_objects = {});

void askForPresents(gameScene& town); // the reply fills the present box
bool fitsStorage(const PRESENT_LIST& present);
