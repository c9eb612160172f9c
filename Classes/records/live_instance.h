#pragma once

// For a window of which one is open at a time: its accessor answers null while there is none.
//     class gameBoard : public engine::Layer, public LiveInstance<gameBoard>
//     static gameBoard* sharedInstance() { return liveInstance(); }
template <class Window> class LiveInstance
{
protected:
    LiveInstance() { s_live = this; }
    ~LiveInstance() { endLive(); }
    // The window is closed, though it still stands.
    void endLive()
    {
        if (s_live == this) {
            s_live = nullptr;
        }
    }
    LiveInstance(const LiveInstance&) = delete;
    LiveInstance& operator=(const LiveInstance&) = delete;

    static Window* liveInstance() { return static_cast<Window*>(s_live); }

private:
    static inline LiveInstance* s_live = nullptr;
};
