/*
 * Composes the plain notices and shows them, leaving out one that is already open. The functions
 * that return a Notice only fill in its kind, localized texts and sometimes a code; nothing
 * appears until showNotice turns it into a gameDialog. SomeDone stands apart from this: it holds
 * mynetdata->stamina_action for as long as it lives.
 */
#include "scene/notice.h"

#include "records/actions.h"
#include "records/localized_string.h"
#include "records/purse.h"
#include "records/session.h"
#include "scene/game_dialog.h"

#include <algorithm>

namespace {

// Every field has to agree, so two errors that differ only in their code are both shown. A field
// added to Notice belongs in this comparison too, or notices that differ only there count as the
// same.
bool isOpen(const Notice& notice, const engine::Node& parent)
{
    return std::ranges::any_of(parent.children(), [&](const auto& child) {
        // Null for children of other kinds, which are then passed over.
        const auto* dialog = dynamic_cast<const gameDialog*>(child.get());
        return dialog && dialog->isOpen() && dialog->m_type == notice.kind &&
               dialog->m_title == notice.title && dialog->m_message == notice.message &&
               dialog->m_extra == notice.extra && dialog->m_buildObjectID == notice.code &&
               dialog->m_menuQueueError == int(notice.from_menu_queue);
    });
}

} // namespace

void showNotice(engine::Node* parent, int z, const Notice& notice)
{
    // The node may be exchanged here, so this comes before the search for an open dialog: the
    // search has to look where the new one will be added.
    parent = gameDialog::inSight(parent);
    if (!parent || isOpen(notice, *parent)) {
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

Notice noRoomNotice()
{
    // Keeps the kind of the connection error and replaces only the texts.
    Notice notice = connectionErrorNotice();
    notice.title = localText("ls01960", "容量不足エラー");
    notice.message =
        localText("ls01961", "ストレージ容量が一杯です。\n他のアプリやデータを削除してください。");
    return notice;
}

Notice shortageNotice(Short lack)
{
    const std::string error = localText("ls00068", "エラー");
    switch (lack) {
    case Short::Nothing:
        // An empty notice, not meant to be shown; callers should check for a shortage first.
        return {};
    case Short::Coins:
        return {DIALOG_NOTICE, error, localText("ls01083", "コインが足りません。")};
    case Short::Crystals:
        return {DIALOG_CRYSTALS_SHORT, error, localText("ls00149", "クリスタルが足りません。")};
    case Short::RecyclePoints:
        return {DIALOG_NOTICE, error, localText("ls02097", "リサイクルポイントが\n足りません。")};
    case Short::CityhallPoints:
        return {DIALOG_NOTICE, error, localText("ls01024", "貢献度が不足しています。")};
    case Short::Items:
        return {DIALOG_NOTICE, localText("ls03044", "スカウトチケット不足"),
                localText("ls03045", "スカウトチケットが不足しています。\n"
                                     "スカウトチケットは建物からドロップします。\n"
                                     "また、メニューのプレミアムからポイント交換で\n"
                                     "入手する事ができます。")};
    case Short::Stamina:
        return {DIALOG_STAMINA_SHORT, localText("ls00055", "スタミナ不足エラー"), ""};
    }
    // Reached only by a value outside the cases above.
    return {};
}

Notice noFriendsNotice()
{
    return {.kind = DIALOG_SHORTCUT,
            .title = localText("ls01076", "協力要請"),
            .message = localText("ls01077", "協力要請をするには、フレンドが最低でも１人必要です。"),
            .code = ACTION_FRIENDSHIP};
}

Notice workersNotice()
{
    return {.kind = DIALOG_NOTICE,
            .title = localText("ls06034", "招集実行エラー"),
            .message = localText("ls06035", "既に必要な作業員が招集されています。")};
}

SomeDone::SomeDone(bool some, int action)
{
    mynetdata->stamina_action = some ? action : 0;
}

SomeDone::~SomeDone()
{
    // Goes back to 0, not to the earlier value, so two of these must not overlap: the end of the
    // inner one would also clear the action of the outer one.
    mynetdata->stamina_action = 0;
}
