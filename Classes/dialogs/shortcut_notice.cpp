// A notice with a button that leads to the place where a request can be done.
#include "dialogs/kinds.h"
#include "phone/game_sound.h"
#include "scene/shortcuts.h"

// Puts a picture button in place of a notice's OK button when the action has a shortcut picture;
// without one, OK stays. Either press ends in the same OK handling, and shortcutTaken then reads
// the action id from m_buildObjectID, which holds no building here.
bool setShortcutPicture(gameDialog& dialog, int action_id)
{
    auto* button = dialog.setButton("Button_dialog_shortcut", [&dialog](engine::Widget* sender) {
        dialog.button_dialog_ok_Action(sender);
    });
    const std::string picture = shortcutPicture(action_id);
    if (button) {
        button->setVisible(!picture.empty());
    }
    if (!button || picture.empty()) {
        return false;
    }
    button->setPictures(picture + ".png", picture + "_on.png");
    dialog.show("Button_dialog_ok", false);
    return true;
}

void buildShortcutNotice(gameDialog& dialog)
{
    buildMessage(dialog);
    setShortcutPicture(dialog, dialog.m_buildObjectID);
}

int shortcutTaken(gameDialog& dialog)
{
    followShortcut(dialog.m_buildObjectID);
    return SE_DECIDE;
}
