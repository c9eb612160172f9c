#pragma once

#include "records/live_instance.h"
#include "records/reply_kinds.h"
#include "records/session.h"
#include "widgets/dialog_count.h"
#include "widgets/layout_layer.h"

#include <functional>
#include <memory>
#include <string_view>
#include <utility>

class connection;

// What the windows over the town share beside their layout: requests, fades, the way out.
//     class gameAtlas : public gameWindow, public LiveInstance<gameAtlas>
//     gameAtlas()
//     {
//         load("atlasScene.csd");
//         setCloseButton("Button_close", &gameAtlas::button_close_Action);
//     }
class gameWindow : public LayoutLayer
{
public:
    gameWindow();
    ~gameWindow() override;
    void update(float seconds) override; // until the reply awaited is there
    const char* whyDeaf() const override;

protected:
    const std::unique_ptr<connection> m_connection; // for requests of the menu queue; net/connection.h
    // The button that closes the window; the back key does the same.
    void setCloseButton(std::string_view name, std::function<void(engine::Widget*)> closes);
    template <class Self> void setCloseButton(std::string_view name, void (Self::*closes)(engine::Widget*))
    {
        setCloseButton(name, std::bind_front(closes, static_cast<Self*>(this)));
    }
    void listenBackKey(std::function<void()> closes); // where the key has a way of its own
    static bool takeBackKey(int key);                 // one press closes one thing
    DialogCount m_asDialog;                           // opened by windows that count as one

    // --- requests ---
    static bool requestWaiting(); // anybody's, in the menu queue
    void awaitReply();            // after a request: frees the menu queue when its reply is there
    // Off to another player's town; the reply closes the window named by `from`. False without a player.
    bool visitTown(const StFriendData& owner, VisitFrom from);

    // --- coming and going ---
    void fadeIn();
    void fadeOut(std::function<void()> then); // only the first call counts

private:
    bool m_fadingOut = false;
};

// A window that tells its owner what came of it. Whoever creates it sets pop_end right away.
template <class... Result> class gamePopup : public gameWindow
{
public:
    std::function<void(Result...)> pop_end;

protected:
    // Fades away, then tells its owner and is gone.
    void finish(Result... result)
    {
        fadeOut([this, result...] { end(result...); });
    }
    // The same at once.
    void end(Result... result)
    {
        if (auto told = std::exchange(pop_end, nullptr)) {
            told(result...);
        }
        removeFromParent();
    }
};
