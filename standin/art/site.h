// One building lot: what is known of the object to draw, and the designs that can stand on it.
#pragma once

#include "iso.h"

namespace art {

struct Site
{
    const Iso& iso;
    double n;  // tiles a side
    int level; // 1 to 6
    bool rich; // the look from level 5 up
    int frame; // of a moving picture, 0 to 3
    uint32_t seed;
    Colour roof; // what the paint changes
    Colour wall;
    const char* sign;

    // A height that grows with the level.
    double up(double height) const { return height * (rich ? 1.28 : 1); }
};

using Design = void (*)(const Site&);

// homes.cpp
void cottage(const Site& s);
void hipHouse(const Site& s);
void twinGable(const Site& s);
void studio(const Site& s);
void flats(const Site& s);
void court(const Site& s);
void manor(const Site& s);
void tower(const Site& s);
void treehouse(const Site& s);
void starHouse(const Site& s);
void row(const Site& s);

// shops.cpp
void shop(const Site& s);
void kiosk(const Site& s);
void stalls(const Site& s);
void arcade(const Site& s);
void office(const Site& s);
void store(const Site& s);
void hotel(const Site& s);
void hall(const Site& s);
void school(const Site& s);
void fireStation(const Site& s);
void theatre(const Site& s);
void observatory(const Site& s);

// works.cpp
void factory(const Site& s);
void kiln(const Site& s);
void wheatFarm(const Site& s);
void dairyFarm(const Site& s);
void orchard(const Site& s);
void mill(const Site& s);
void windmill(const Site& s);
void waterWheel(const Site& s);
void solarGarden(const Site& s);
void steamPlant(const Site& s);
void flywheel(const Site& s);
void sunTower(const Site& s);

// grounds.cpp
void playground(const Site& s);
void pool(const Site& s);
void iceRink(const Site& s);
void ferrisWheel(const Site& s);
void flowerBed(const Site& s);
void oneTree(const Site& s);
void oneBench(const Site& s);
void oneLamp(const Site& s);
void hedge(const Site& s);
void secretGarden(const Site& s);
void fountain(const Site& s);
void statue(const Site& s);
void pond(const Site& s);
void firTree(const Site& s);
void snowman(const Site& s);
void sculpture(const Site& s);
void belfry(const Site& s);
void plainFlag(const Site& s);
void roseArch(const Site& s);
void sparkRod(const Site& s);

// landmarks.cpp
void cityHall(const Site& s);
void station(const Site& s);
void clearingSign(const Site& s);
void wasteland(const Site& s);
void wildPond(const Site& s);
void buildingSite(const Site& s);
void siteCrane(Canvas& c);
void bridge(const Site& s);
void balloonPort(const Site& s);
void harbourGate(const Site& s);
void fairTree(const Site& s);

} // namespace art
