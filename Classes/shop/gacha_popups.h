#pragma once

#include "widgets/window.h"

// Too few crystals for a draw; the way to the shop.
class gachaNotEnoughPopup : public gamePopup<>
{
public:
    gachaNotEnoughPopup();

private:
    void button_crystal(engine::Widget*);
};

// How likely each rarity is, beside the standard gacha's rates where they differ.
class gachaOfferPopup : public gamePopup<>
{
public:
    gachaOfferPopup();

private:
    void showRates();
};
