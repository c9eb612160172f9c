#pragma once

#include "net/replies.h"

#include <functional>
#include <optional>
#include <string>

class gameScene;
struct Build_Object;

// What the replies about a town have in common, whether it is the player's own or a visited one. `status` is
// the block with all that the server knows of its owner.

// Of a building, placed or stored: the nearest that it can have.
int readGrade(const ReplyObject& building);
int readColor(const ReplyObject& building);

// The cities by map; returns the one of the map on show.
std::optional<ReplyObject> readCities(const ReplyObject& status);
void readSatisfactionCaps(); // of the player's city level
// What the buildings of the maps that aren't on show add to the satisfaction. False when one can't be read.
bool addSatisfactionOfOtherMaps(const ReplyObject& status);
// Buildings and parts of the city hall one by one: a row that can't be read is left out. False when there was
// one.
bool placeBuildings(gameScene& town, const ReplyObject& city,
                    const std::function<void(Build_Object&, const ReplyObject&)>& placed);
void readCityHalls(const ReplyObject& status, const ReplyObject& city);
void placeCityHall(gameScene& town);
void showOwner(gameScene& town, const ReplyObject& status); // his picture
void readFrameColor(const ReplyObject& status);
void readOpenSites(const ReplyObject& status);
void readSiteSteps(const ReplyObject& status, bool with_next_step);
void buildSiteConditions();
void markSites(); // in them: which are open, how far the others are

// Adds entries of the building shop to its recommended ones, each once.
void recommendObjects(const std::vector<int>& display_ids);
void readFactorySlot(std::size_t slot, const ReplyObject& factory); // of the running event
// A date that may be empty: then nothing changes.
void readDate(const std::string& date, int& seconds);
