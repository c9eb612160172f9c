#pragma once

// For a window that others ask for: its accessor answers the newest that is open, null while there is none.
//     class gameBoard : public engine::Layer, public LiveInstance<gameBoard>
//     static gameBoard* sharedInstance() { return liveInstance(); }
template <class Window> class LiveInstance
{
protected:
    LiveInstance() : m_below(s_newest) { s_newest = this; }
    ~LiveInstance() { endLive(); }
    // The window is closed, though it still stands.
    void endLive()
    {
        for (LiveInstance** open = &s_newest; *open; open = &(*open)->m_below) {
            if (*open == this) {
                *open = m_below;
                return;
            }
        }
    }
    LiveInstance(const LiveInstance&) = delete;
    LiveInstance& operator=(const LiveInstance&) = delete;

    static Window* liveInstance() { return static_cast<Window*>(s_newest); }

private:
    static inline LiveInstance* s_newest = nullptr;
    LiveInstance* m_below; // the one that was open before
};
