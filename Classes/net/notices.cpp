/*
 * Puts a Notice on screen as a gameDialog under a given node, and builds the maintenance and
 * connection error notices, which pass their Japanese texts along with the keys.
 */
#include "net/notices.h"

#include "dialogs/game_dialog.h"
#include "shell/dialog_kinds.h"
#include "shell/localized_string.h"

void showNotice(engine::Node* parent, int z, const Notice& notice)
{
    if (!parent) {
        return;
    }
    auto dialog = gameDialog::create(notice.kind, notice.title, notice.message, notice.extra);
    // The origin and the code are handed over before setDialog is called; a code of 0 stands for
    // none.
    dialog->m_menuQueueError = notice.from_menu_queue;
    if (notice.code != 0) {
        dialog->buildObjectID(notice.code);
    }
    dialog->setDialog();
    parent->add(dialog, z);
}

Notice maintenanceNotice()
{
    return {.kind = DIALOG_MAINTENANCE,
            .title = gLocalizedString.localizedString("ls01119", "メンテナンス"),
            .message = gLocalizedString.localizedString("ls09999", "只今メンテナンス中です。")};
}

Notice connectionErrorNotice()
{
    return {.kind = DIALOG_CONNECT_ERROR,
            .title = gLocalizedString.localizedString("ls00458", "通信エラー"),
            .message = gLocalizedString.localizedString(
                "ls00457", "通信エラーが発生しました。電波の届かない場所にいる可能性があります。")};
}
