#pragma once

// One press of the back key closes one thing, in play mode.
bool takeBackKey(int key);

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
