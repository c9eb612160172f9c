#pragma once

#include "engine/scroll.h"
#include "widgets/window.h"

#include <string>

// The profile of the player, or of the one who is visited: a card, and for the own one a page to change it.
class gameProfile : public gameWindow, public LiveInstance<gameProfile>
{
public:
    gameProfile();
    static engine::Ref<gameProfile> create() { return engine::make<gameProfile>(); }
    static gameProfile* sharedGameProfile() { return liveInstance(); } // null while the window is closed

    void setAndroidEditImage(const std::string& base64); // the picture that the player picked
    void update(float) override;
    const char* whyDeaf() const override { return m_saving ? "it is being saved" : gameWindow::whyDeaf(); }

    // Of the texts on their way to the server: 0 idle, 1 to send, 2 sent, 99 refused.
    int profile_name_state = 0;
    int profile_comment_state = 0;
    void nicknameSaved(); // the server has taken them
    void commentSaved();
    void pictureSaved();
    void pictureRefused(); // the one before comes back
    // The server won't have that text: the old one comes back. False for other requests.
    static bool refused(const std::string& api);

private:
    enum View { Card, Edit, Nickname, Comment, InputError };

    // --- profile.cpp ---
    void setProfileView();
    void showPicture(engine::Node* panel);
    void showEvents();
    void showCard();
    void button_close_Action(engine::Widget*);

    // --- profile_edit.cpp ---
    void bindEditing();
    void setProfileEdit();
    void setProfileColor(bool editing, int color);
    void openInput(View view);
    void setProfileInput();
    void leaveInput(bool keepTyped);
    void showInputError();
    void showTooLong();
    void putFieldAway();
    void acceptInput();
    bool save();
    void followSaving();
    void checkProfileChange();
    void restoreTexts();
    void uploadPicture();
    void button_edit_Action(engine::Widget*);
    void button_picEdit_Action(engine::Widget*);
    void button_color_Action(int color);
    void button_ok_Action(engine::Widget*);
    void button_cancel_Action(engine::Widget*);

    engine::Node *m_card = nullptr, *m_edit = nullptr, *m_input = nullptr; // the three pages
    engine::ScrollView* m_scroll = nullptr;
    engine::Node* m_main = nullptr;                               // what scrolls
    engine::Weak<engine::Node> m_plates;                          // of finished events
    engine::Weak<engine::Node> m_field, m_tooLong;                // of the input
    engine::Text *m_nameText = nullptr, *m_commentText = nullptr; // as prepared

    View m_view = Card, m_inputBeforeError = Nickname;
    std::string m_nickname, m_comment; // as typed so far
    int m_color = 0;                   // chosen: 0 blue, 1 red
    bool m_saving = false;
    std::string m_picture; // picked, Base64; empty = none on its way
    int m_pictureFrames = 0;
};
