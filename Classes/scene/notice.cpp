#include "scene/notice.h"

#include "records/localized_string.h"
#include "scene/game_dialog.h"

void showNotice(engine::Node* parent, int z, const Notice& notice)
{
    if (!parent) {
        return;
    }
    auto dialog = gameDialog::create(notice.kind, notice.title, notice.message, notice.extra);
    dialog->m_menuQueueError = notice.from_menu_queue;
    if (notice.code != 0) {
        dialog->buildObjectID(notice.code);
    }
    dialog->showOn(parent, z);
}

Notice maintenanceNotice()
{
    return {.kind = DIALOG_MAINTENANCE,
            .title = localText("ls01119", "メンテナンス"),
            .message = localText("ls09999", "只今メンテナンス中です。")};
}

Notice connectionErrorNotice()
{
    return {.kind = DIALOG_CONNECT_ERROR,
            .title = localText("ls00458", "通信エラー"),
            .message =
                localText("ls00457", "通信エラーが発生しました。電波の届かない場所にいる可能性があります。")};
}
