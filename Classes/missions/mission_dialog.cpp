#include "missions/mission_dialog.h"

namespace {

constexpr float kShortcutStretch = 1.76f;

} // namespace

gameMissionDialog::gameMissionDialog(int mode) : RequestPage(mode, kShortcutStretch)
{
    setTitle("ls00240", "リクエスト詳細");
}
