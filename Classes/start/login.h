#pragma once

#include "engine/sprite.h"
#include "scene/touch_gate.h"

#include <vector>

namespace engine {
struct HttpResponse;
}
class TSActivityIndicator;
struct People_Object;

// gameLogin::login_state
enum LoginState : int {
    LOGIN_IDLE = 0,     // waits for the player
    LOGIN_START = 1,    // may log in, or has to agree to the terms first
    LOGIN_SENT = 2,     // waits for the reply
    LOGIN_ACCEPTED = 3, // one frame more
    LOGIN_HAND_OVER = 7,
    LOGIN_LEFT = 8,
};

// The title screen: asks the configuration server where to go and whether the player may, registers or logs
// in, then hands over to the download or to the town.
class gameLogin : public engine::Layer
{
public:
    gameLogin();
    ~gameLogin() override;
    static engine::Ref<engine::Scene> createScene();
    static gameLogin* sharedLoginScene(); // null once it is gone

    int login_state = LOGIN_IDLE; // replies and dialogs move it

    void update(float seconds) override;

    // Whether the service has ended; tells the player then. Support is open for longer.
    bool isClosedServiceWithCreateDialog(bool support);
    // The installed packs are those of another language.
    static bool isNeedLanguageResouceDownload();

    int walkerCount() const;

private:
    enum Mode {
        Login,
        Transfer, // takes over an account from another phone
    };

    void init();
    void addBackground();
    void bindButtons();
    void setTitleArt();

    // --- steps of a frame ---
    void scrollBackground();
    void showBusy();
    void step();
    void startLogin();
    void showTerms();
    void askToBeginAnew();
    void handOver();

    // --- title buttons ---
    bool serves(bool support = false);
    bool isFree() const; // nothing is asked of a server, no dialog is open
    void button_login_Action(Mode mode);
    void button_news_Action();
    void button_support_Action();
    void button_TOS_Action();
    void button_homepage_Action();
    void button_clear_local_file_Action();
    void onKeyReleased(int key);

    // --- start_checks.cpp ---
    void login_check();
    void onHttpRequestCompleted(const engine::HttpResponse& response);

    // --- title_walkers.cpp ---
    void moveWalkers();
    void addWalker();
    void addLargeWalker();
    void makeChara(People_Object& walker);
    void enterStreet(People_Object& walker);
    void makeChara_temae(People_Object& walker);
    void button_chara_Action(int tag);
    void touchWalkers(engine::Vec2 point);

    engine::Node* m_layout = nullptr;
    TSActivityIndicator* m_indicator = nullptr;
    std::vector<engine::Sprite*> m_strips;
    DialogCount m_newsOpen;
    Mode m_mode = Login;
    bool m_configBusy = false;
    int m_frame = 0;
    int m_walkersWanted = 4;
    int m_walkerTag = 0;
};

void resetAccount(); // forgets the account on this device; the next start begins as a new player
