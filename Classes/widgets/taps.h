#pragma once

// Taps on the town, its menus and what shares their lock: who takes one shuts out the next for some frames.
bool takeTap();
bool takeTownTap();            // the same, but none during a show
void lockTaps(int frames = 5); // 0 lets the next one through

// One press of the back key closes one thing: what has that many dialogs open, itself counted.
bool takeBackKey(int key, int dialogs);

void countDownTapLocks(); // each frame

bool isSwiping(); // a finger is collecting
bool isDialogOpen();

// Counts as an open dialog from `open` on, once, until it is closed or gone.
class DialogCount
{
public:
    DialogCount() = default;
    DialogCount(const DialogCount&) = delete;
    DialogCount& operator=(const DialogCount&) = delete;
    ~DialogCount() { close(); }

    bool open();  // false: it was
    bool close(); // false: it was not open
    bool isOpen() const { return m_generation != 0; }
    static void forgetAll(); // whatever is open gives nothing back later

private:
    int m_generation = 0; // in which it was counted
};
