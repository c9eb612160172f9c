#pragma once

class gameDialog;
struct MASTER_MISSION;

// How far the site is that a dialog is about. Its steps are the workers called.
struct SiteStep
{
    explicit SiteStep(const gameDialog& dialog);
    bool complete() const { return started && done >= needed; }

    const MASTER_MISSION* site;
    bool visiting;
    bool started = false;
    int done = 0, needed = 0;
    int stamina = 0; // for the next step
};

// The same for the call of a worker met in town. In a friend's town he may work for the player's own site.
struct SiteCall
{
    explicit SiteCall(const gameDialog& dialog);

    int index = -1; // of the site in its list
    int done = 0, needed = 0, stamina = 0;
};
