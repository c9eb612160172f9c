#pragma once

#include "phone/game_sound.h"
#include "records/dialog_kinds.h"

#include <span>

class gameDialog;

// What makes one kind of dialog differ from the next.
struct DialogType
{
    DialogKind kind;
    const char* layout = nullptr;         // null: the builder loads the one that fits
    void (*build)(gameDialog&) = nullptr; // fills the layout
    // After the dialog has closed. Returns the sound, or kNoSound when a follow-up has taken over.
    int (*ok)(gameDialog&) = nullptr;
    // Before it closes. Returns the sound.
    int (*cancel)(gameDialog&) = nullptr;
    // Such a dialog has a close button and obeys the back key; before it closes.
    void (*leave)(gameDialog&) = nullptr;
    int sound = SE_POP;
    bool okKeepsOpen = false;              // OK closes the dialog itself, if at all
    bool cancelAnytime = false;            // also in the steps of the tutorial that need an answer
    void (*giveUp)(gameDialog&) = nullptr; // cancel leaves the screen or the game; nothing else happens
};

// In dialogs/kinds.cpp:
const DialogType& dialogType(DialogKind kind); // an empty one when there is no such kind
std::span<const DialogType> dialogTypes();     // all kinds
