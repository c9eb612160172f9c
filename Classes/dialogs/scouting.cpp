// Characters of an event are scouted for its factory, which rises with them; so does the event's building.
#include "dialogs/kinds.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/event_records.h"
#include "records/items.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "scene/notice.h"
#include "town/effect_pool.h"
#include "town/event_factory.h"
#include "town/town_index.h"
#include "widgets/figures.h"

namespace {

// Asks whether to spend a scout ticket on an event character, sends the scouting, and reports when
// the factory or the event's building has risen. DIALOG_SCOUT means the player's own factory;
// otherwise the friend whose town is shown gets the character. buildScout prepares texts and
// figure, and scout checks event and tickets again before it takes anything. buildFactoryRisen and
// stepUpRead serve the later reports and read their values from the dialog's fields.
constexpr engine::Color kWarning{255, 92, 92};
constexpr float kFigureDrop = 36, kFactoryWidth = 180;
constexpr int kStars = 8;

// Who walks through the town: for the own factory, or for those of friends.
int characterOf(const gameDialog& dialog)
{
    // With no event running the first entry of event_data stands in, so the dialog can still show
    // somebody. Without any entry the answer is 0, for which showCharacter adds no figure.
    const EVENT_DATA* event = runningEvent();
    if (!event && !event_data.empty()) {
        event = event_data.front().get();
    }
    if (!event) {
        return 0;
    }
    return dialog.m_type == DIALOG_SCOUT ? event->event_character_id : event->event_friend_character_id;
}

void showCharacter(gameDialog& dialog, int character)
{
    const picojson::value* row = findMasterRow("master_citizen", "citizen_id", character);
    engine::Text* text = dialog.part<engine::Text>("Scout_count_text3");
    if (row && text) {
        text->setText(
            formatText(localText("ls03076", "%sが街に出現中！"), columnLocalText(*row, "citizen_name")));
    }
    engine::Node* place = dialog.part<engine::Node>("Sprite_Scout_Chara");
    if (!place || character == 0) {
        return;
    }
    // The placeholder only lends its position and is hidden. The walking figure stands 36 lower: a
    // place at 200, 300 puts it at 200, 264.
    place->setVisible(false);
    auto player = makeCitizen(character);
    player->setAnchor(0.5f, 0.5f);
    player->setPosition(place->position() - engine::Vec2{0, kFigureDrop});
    player->play("motion_dl/walk");
    dialog.m_root->add(player);
}

void warn(gameDialog& dialog, const char* name, const std::string& message)
{
    // setText may give null, and then there is nothing to colour. The text is also made visible,
    // so a warning shows even where the layout hides it.
    if (engine::Text* text = dialog.setText(name, message)) {
        text->setTextColor(kWarning);
        text->setVisible(true);
    }
}

void showQuestion(gameDialog& dialog, int tickets)
{
    const bool own = dialog.m_type == DIALOG_SCOUT;
    if (tickets < 1) {
        warn(dialog, "Message1_Center", localText("ls01027", "スカウトチケットが不足しています。"));
        dialog.setTexts({{"Message2_Center", "ls07023", "スカウトしていくとイベント用工場が"},
                         {"Message3_Center", "ls07024", "アップグレードします。"}});
        // Both pictures become the dimmed one, but the button isn't disabled here; scout refuses
        // by itself when no ticket is left.
        if (auto* ok = dialog.part<engine::Button>("Button_dialog_ok")) {
            ok->setPictures("res/login/ok_off.png", "res/login/ok_off.png");
        }
    } else {
        dialog.setTexts({{"Message1_Center", "ls01020", "スカウトチケットを１枚消費して"},
                         {"Message3_Center", "ls01044", "スカウトします。よろしいですか？"}});
        dialog.setText("Message2_Center", own ? localText("ls01025", "自分のイベント用工場へ")
                                              : localText("ls01026", "フレンドのイベント用工場へ"));
    }
    // The two lines about the player's own factory concern friends' characters only, so they are
    // hidden for an own scout.
    if (own) {
        dialog.show("Scout_count_text4", false);
        dialog.show("Scout_count_text5", false);
    } else {
        warn(dialog, "Scout_count_text4", localText("ls03079", "※このキャラクターは自分の"));
        warn(dialog, "Scout_count_text5", localText("ls03080", "イベント用工場にはスカウトできません。"));
    }
}

} // namespace

void buildScout(gameDialog& dialog)
{
    // A count below zero is treated as 0, so the question warns and the price reads 1/0.
    const int tickets = std::max(searchItemVolume(ITEM_SCOUT_TICKET), 0);
    showCharacter(dialog, characterOf(dialog));
    showQuestion(dialog, tickets);
    dialog.setText("Selling_price", "1/" + formatNumber(tickets));
    dialog.setTexts({{"Scout_count_text1", "ls07019", "スカウト数:"},
                     {"Scout_count_text1_Copy", "ls03081", "獲得ポイント:"}});
    dialog.setText("Scout_count_text2", scoutsText(nextFactoryRise()));
    dialog.setText("Scout_count_text2_Copy", formatNumber(mynetdata->scout_point));
    dialog.show("Button_dialog_ok2", false);
    // The function holds the dialog by reference and must not run after the dialog is gone.
    dialog.setButton("button_scout", [&dialog](engine::Widget*) {
        showNotice(&dialog, Z_FRONT,
                   {.kind = DIALOG_NOTICE,
                    .title = localText("ls03140", "スカウトとはなんですか？"),
                    .message = localText("ls03141", "")});
    });
}

int scout(gameDialog& dialog)
{
    gameScene* town = gameScene::sharedGameScene();
    if (!town) {
        return SE_DECIDE;
    }
    // The end of the event is tested before the price, so a late answer costs no ticket and only
    // releases the characters.
    if (eventIsOver()) {
        return releaseEventCharacters(dialog);
    }
    const Price price{.items = {{ITEM_SCOUT_TICKET, 1}}};
    // The characters are released on this way out too, before the notice opens over the town.
    if (shortOf(price) != Short::Nothing) {
        releaseEventCharacters(dialog);
        showNotice(town, Z_QUESTION, shortageNotice(Short::Items));
        return SE_DECIDE;
    }
    // Taken only after shortOf found nothing missing. The same price goes along with the request,
    // so what was taken and what is reported cannot differ.
    take(price);
    game_cont->event_character(mynetdata->event_id,
                               dialog.m_type == DIALOG_SCOUT ? "" : shown_town.disp_user_id, price);
    town->setIndicator(0);
    return SE_DECIDE;
}

void buildFactoryRisen(gameDialog& dialog)
{
    // m_upgrade holds the level before the rise: with 3, the left side shows level 3 and the right
    // side level 4. The slot is the same for both, so the two production numbers can be compared.
    const int id = dialog.m_buildObjectID, level = dialog.m_upgrade, slot = dialog.m_production;
    dialog.setObjectPicture(id, 1, 1, kFactoryWidth);
    dialog.setTexts({{"Text_category_a", "ls03103", "レベル:"},
                     {"Text_category_b", "ls03103", "レベル:"},
                     {"Text_category_a_Copy", "ls03104", "生産数:"},
                     {"Text_category_b_Copy", "ls03104", "生産数:"},
                     {"Text_30_Copy", "ls00148", "レベルアップしました！！"}});
    dialog.setText("Text_category_data_a", formatNumber(level));
    dialog.setText("Text_category_data_a_Copy", formatNumber(searchImageCoinIn(id, level, slot)));
    dialog.setText("Text_category_data_b", formatNumber(level + 1));
    dialog.setText("Text_category_data_b_Copy", formatNumber(searchImageCoinIn(id, level + 1, slot)));
    // scout_target_friend at 0 means the own factory has risen; any other value names a friend's.
    dialog.setText("Text_30", mynetdata->scout_target_friend == 0
                                  ? localText("ls00147", "イベント用工場が")
                                  : localText("ls03082", "フレンドのイベント用工場が"));
    dialog.twinkle(kStars);
    dialog.confetti();
}

// The event's building has grown a step; the last one ends with a prize.
int stepUpRead(gameDialog& dialog)
{
    gameScene* town = gameScene::sharedGameScene();
    const Build_Object* building = townIndex().withObjectId(dialog.m_buildObjectID);
    if (!town || !building) {
        return SE_DECIDE;
    }
    town->setEffectSingle(EFFECT_UPGRADED, building->grid_x, building->grid_y, 0, 20, building->grid_w);
    // The grade is read from the building in the town, not from the dialog, so it must already be
    // the new one when this report is closed.
    if (building->grade >= kLastEventLevel) {
        const EVENT_DATA* event = runningEvent();
        // The event may have ended meanwhile; the message then appears without the prize's name.
        const std::string prize = event ? searchImageBuildName(event->clear_reward_object_id) : "";
        showNotice(&dialog, Z_FRONT,
                   {.kind = DIALOG_EVENT_CLEARED,
                    .title = localText("ls03007", "イベントクリア！"),
                    .message = localText("ls03008", "おめでとうございます！\n\n") +
                               formatText(localText("ls03010", "%s\nを貰いました！"), prize)});
        game_cont->notification_get_check();
    }
    return SE_DECIDE;
}
