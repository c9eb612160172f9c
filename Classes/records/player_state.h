#pragma once

#include "records/people_object.h"

#include <string>

// Wallet, stamina, items, citizens and storage: the game's copy of what the server keeps.

int crystalAll();
bool crystalSub(int count); // free ones first; nothing changes when they don't suffice

int check_stamina_use(int action_id);
int staminaFor(int amount, int action_id); // the object's own, else the action's
bool UnlockCheck(int action_id);           // the city level allows the action

int searchItemVolume(int item_id); // held; -1 for an unknown item
void searchItemVolumeAdd(int item_id, int n);
void searchItemVolumeSub(int item_id, int n);
void searchItemNameStr(std::string& name, int item_id);
void searchItemDetailStr(std::string& detail, int item_id);

// Citizens of the town on show.
int searchPeopleId(int chara_id);              // how many there are
int searchPeopleTag(int chara_id, int& index); // node tag and place of the first; 0 when there is none
int searchPeopleTagtoi(int tag);               // place in people_objects, -1 when there is none
void setPeopleState(int tag, PeopleState state);
bool searchVisitMyPeopleId(int chara_id); // at home, during a visit

// A rebuild opens both products to all factories of its kind, or the upgrades to all buildings.
void setRebuilt(int object_id, int level, bool rebuilt);
int searchStrageObject_id(int object_id, int level, int color); // server's id of a stored one, else 0
inline constexpr int kMostStored = 999; // of decorations, of roads, of custom parts; max_storage of buildings
// Whether the storage takes these numbers on top of what it holds.
bool checkStorageEnable(int buildings, int decorations, int roads, int custom_parts);
bool fitsStorage(int object_id, int count); // more of one object
void checkStorageCount(int counts[4]);      // adds what it holds
int storageClass(int object_id);            // place in these counts; -1 = takes no room
// n = 0: how many of the object were built; else adds n.
int serchBuildcountAdd(int object_id, int n);
