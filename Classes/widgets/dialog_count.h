#pragma once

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
