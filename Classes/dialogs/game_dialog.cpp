/*
 * Makes a dialog and stores its kind and texts; the object id and the queue error keep their
 * defaults.
 */
#include "dialogs/game_dialog.h"

engine::Ref<gameDialog> gameDialog::create(int kind, const std::string& title, const std::string& message,
                                           const std::string& extra)
{
    auto dialog = engine::make<gameDialog>();
    dialog->m_type = kind;
    dialog->m_title = title;
    dialog->m_message = message;
    dialog->m_extra = extra;
    return dialog;
}

void gameDialog::setDialog() {}
