#pragma once

class gameScene;

void pollPurchase(gameScene& town); // each frame: what the store has made of the purchase under way
