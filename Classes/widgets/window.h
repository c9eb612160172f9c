#pragma once

#include "engine/widgets.h"
#include "records/live_instance.h"
#include "records/reply_kinds.h"
#include "records/session.h"
#include "widgets/taps.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

class connection;

// What the windows over the town share: a layout and its parts, buttons, requests, fades, the way out.
//     class gameAtlas : public gameWindow, public LiveInstance<gameAtlas>
//     gameAtlas() { load("atlasScene.csd"); setButton("Button_close", &gameAtlas::button_close_Action); }
class gameWindow : public engine::Layer
{
public:
    gameWindow();
    ~gameWindow() override;
    void update(float seconds) override; // until the reply awaited is there
    const char* whyDeaf() const override;

protected:
    engine::Node* m_root = nullptr;                 // the layout loaded first
    const std::unique_ptr<connection> m_connection; // for requests of the menu queue; net/connection.h

    // --- the layout; children that it lacks are skipped ---
    engine::Node* load(const std::string& layout);
    template <class T> T* part(std::string_view name) const
    {
        return m_root ? m_root->find<T>(name) : nullptr;
    }
    engine::Text* setText(const std::string& name, const std::string& text);
    engine::Text* setText(const std::string& name, const char* key, const char* japanese);
    void show(std::string_view name, bool visible) { showIn(m_root, name, visible); }
    static void showIn(engine::Node* parent, std::string_view name, bool visible);

    // --- buttons, with the usual press animation ---
    engine::Button* setButton(std::string_view name, std::function<void(engine::Widget*)> tapped);
    template <class Window>
    engine::Button* setButton(std::string_view name, void (Window::*tapped)(engine::Widget*))
    {
        auto* self = static_cast<Window*>(this);
        return setButton(name, [self, tapped](engine::Widget* sender) { (self->*tapped)(sender); });
    }
    // The same deeper in the layout, or in another one.
    static engine::Button* setButtonIn(engine::Node* parent, std::string_view name,
                                       std::function<void(engine::Widget*)> tapped);
    template <class Window> engine::Button* setButtonIn(engine::Node* parent, std::string_view name,
                                                        void (Window::*tapped)(engine::Widget*))
    {
        auto* self = static_cast<Window*>(this);
        return setButtonIn(parent, name, [self, tapped](engine::Widget* sender) { (self->*tapped)(sender); });
    }
    static void wire(engine::Button& button, std::function<void(engine::Widget*)> tapped);
    void listenBackKey(std::function<void()> closes);
    DialogCount m_asDialog; // opened by windows that count as one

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
