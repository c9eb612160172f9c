// Presents that have arrived, and a storage that has grown.
#include "dialogs/kinds.h"
#include "phone/game_sound.h"
#include "scene/game_scene.h"

void buildPresentsReceived(gameDialog& dialog)
{
    dialog.setText("Message_text", dialog.m_message);
    dialog.setTexts({{"Message_text_small", "ls05011",
                      "※建物や装飾品は倉庫格納数の上限を\n超えている場合は受け取れません。"}});
}

int refreshPresents(gameDialog&)
{
    // The dialog can be closed without a town on screen. With one, the action of its present
    // button runs again to bring the presents up to date.
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->button_present_Action();
    }
    return SE_DECIDE;
}

void buildStorageExtended(gameDialog& dialog)
{
    // Both numbers were put into words by whoever opened the dialog; nothing is calculated here.
    dialog.setText("Text_before", dialog.m_message);
    dialog.setText("Text_after", dialog.m_extra);
    dialog.setTexts({{"Message_text", "ls07015", "倉庫拡張が完了しました。"},
                     {"Message_text_Copy", "ls07014", "格納数"}});
}
