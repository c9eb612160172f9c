#pragma once

#include <string>

class gameScene;
struct Build_Object;

// The guide leads a new player through the lessons of records/lessons.h.

Build_Object* lessonHouse(); // the one that is to be moved: the newest; null when there is none
bool isHouseNear();          // it stands on the place that the lesson wants, or beside it, which will do
bool mayBuild();             // in this lesson, at this moment

// Repeats what the guide said last, as far as the server knows, and goes on from there.
void resumeLessons(gameScene& town);

// Some lessons end only when the server has their deed. Told by the queue for each request that left it.
void deedAnswered(const std::string& api);
void deedRefused(const std::string& api); // the lesson begins again
