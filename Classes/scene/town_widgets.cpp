/*
 * Loads the main menu and the building lists, finds their widgets by name and stores them in
 * TownWidgets, where the other code of the scene picks them up. Tables say which button gets which
 * handler, press animation and tag, and bindButtons goes through them. addMenus sets the order:
 * the layouts first, then the main menu's buttons, then the texts, some of which hang below a
 * button found before. A widget that the layout lacks becomes null, so code that uses one directly
 * has to test it. updateProfileImage stands apart and fetches the picture of the town on show.
 */
#include "scene/town_widgets.h"
#include "records/lessons.h"
#include "records/localized_string.h"
#include "records/screen.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "scene/steps.h"
#include "widgets/button_anm.h"
#include "widgets/heights.h"
#include "widgets/layout_helpers.h"
#include "widgets/profile_images.h"

// Loads the town's two layouts and ties their widgets to the scene.

namespace {

using Handler = void (gameScene::*)(engine::Widget*);
using Press = void (*)(engine::Widget&, engine::TouchPhase);

// One button of a layout and what it does. Without a handler no click is bound here, though the
// press animation still is; a null press leaves that out. A tag tells buttons with a common
// handler apart, such as 0, 1 and 2 for the three that lead to button_design_end_Action. kNoTag
// leaves the tag untouched.
struct ButtonRow
{
    engine::Button* TownWidgets::*member;
    const char* name;
    Handler handler = nullptr;
    Press press = ButtonAnm::normal_anm;
    int tag = engine::kNoTag;
};

// The member bears the name that the layout gives the child.
#define WIDGET(NAME) &TownWidgets::NAME, #NAME

// What opens a window stands in game/openers.cpp.
constexpr ButtonRow kScreenButtons[] = {
    {WIDGET(Button_Menu), &gameScene::button_menu_Action, nullptr},
    {WIDGET(Button_Social), &gameScene::button_social_Action},
    {WIDGET(Button_Profile), nullptr, ButtonAnm::simple_up},
    {WIDGET(Button_Profile_dummy), &gameScene::button_profile_Action, ButtonAnm::simple_up},
    {WIDGET(Button_Mission)},
    {WIDGET(Button_Event)},
    {WIDGET(Button_Raid)},
    {WIDGET(Button_Order)},
    {WIDGET(Button_grid), &gameScene::button_grid_Action},
    {WIDGET(Button_ScreenShot)},
    {WIDGET(Button_clystal)},
    {WIDGET(Button_stamina), &gameScene::button_stamina_Action, nullptr},
    {WIDGET(Button_Ok), &gameScene::button_ok_Action},
    {WIDGET(Button_temp_mode), &gameScene::button_temp_mode_Action},
    {WIDGET(Button_design_end), &gameScene::button_design_end_Action, ButtonAnm::normal_anm, 0},
    {WIDGET(Button_design_end_2), &gameScene::button_design_end_Action, ButtonAnm::normal_anm, 1},
    {WIDGET(Button_design_combine), &gameScene::button_design_end_Action, ButtonAnm::normal_anm, 2},
    {WIDGET(Button_design_rotate), &gameScene::button_design_rotate_Action},
    {WIDGET(Button_design_delete), &gameScene::button_design_delete_Action},
    {WIDGET(Button_design_delete_2), &gameScene::button_design_delete_Action},
    {WIDGET(Button_design_add), &gameScene::button_design_add_Action},
    {WIDGET(Button_design_sell), &gameScene::button_design_sell_Action},
    {WIDGET(Button_design_coin), &gameScene::button_design_coin_Action},
    {WIDGET(Button_design_strage), &gameScene::button_design_strage_Action},
    {WIDGET(Button_design_color), &gameScene::button_design_color_Action},
    {WIDGET(Button_design_color1), &gameScene::button_design_color1_Action},
    {WIDGET(Button_design_color2), &gameScene::button_design_color2_Action},
    {WIDGET(Button_design_color3), &gameScene::button_design_color3_Action},
    {WIDGET(Button_design_color4), &gameScene::button_design_color4_Action},
    {WIDGET(Button_Fri_return), &gameScene::button_visit_Action, nullptr, 0},
    {WIDGET(Button_Fri_land), &gameScene::button_visit_Action, nullptr, 1},
    {WIDGET(Button_Fri_message), &gameScene::button_visit_Action, nullptr, 2},
    {WIDGET(Button_Fri_refuse), &gameScene::button_visit_Action, nullptr, 3},
    {WIDGET(Button_Fri_share), &gameScene::button_visit_Action, nullptr, 4},
    {WIDGET(Button_Fri_ranking), &gameScene::button_visit_Action, nullptr, 5},
    {WIDGET(Button_Fri_friend), &gameScene::button_visit_Action, nullptr, 6},
    {WIDGET(Button_Fri_good), &gameScene::button_visit_Action, nullptr, 7},
    {WIDGET(Button_Fri_question), &gameScene::button_visit_Action, nullptr, 8},
    {WIDGET(Button_Fri_gift), &gameScene::button_visit_Action, nullptr, 9},
    {WIDGET(Button_Fri_accept), &gameScene::button_visit_Action, nullptr, 10},
    {WIDGET(Button_Fri_denial), &gameScene::button_visit_Action, nullptr, 11},
};

// Looked for below Button_Menu, not in the whole layout, so that button has to be bound first.
constexpr ButtonRow kMenuButtons[] = {
    {WIDGET(Button_Strage), &gameScene::button_strage_Action},
    {WIDGET(Button_Build), &gameScene::button_build_Action},
    {WIDGET(Button_Design), &gameScene::button_design_Action},
    {WIDGET(Button_Land), &gameScene::button_land_Action},
    {WIDGET(Button_Option)},
    {WIDGET(Button_Premium)},
    {WIDGET(Button_Gasha)},
    {WIDGET(Button_News)},
    {WIDGET(Button_Present), &gameScene::button_present_Action},
};

constexpr ButtonRow kSocialButtons[] = {
    {WIDGET(Button_Friend)},
    {WIDGET(Button_Ranking)},
    {WIDGET(Button_Message)},
};

// Buttons with Big in their name share the handler of their plain namesakes, so a change of one
// handler acts on both.
constexpr ButtonRow kBuildButtons[] = {
    {WIDGET(Button_Save)},
    {WIDGET(Button_Cancel), &gameScene::button_build_cancel_Action},
    {WIDGET(Button_Big_Cancel), &gameScene::button_build_cancel_Action},
    {WIDGET(Button_Debug)},
    {WIDGET(Button_build_close), &gameScene::button_ok_Action},
    {WIDGET(Button_change_build), &gameScene::button_change_build_Action},
    {WIDGET(Button_Big_change_build), &gameScene::button_change_build_Action},
    {WIDGET(Button_change_strage), &gameScene::button_change_strage_Action},
    {WIDGET(Button_Big_change_strage), &gameScene::button_change_strage_Action},
    {WIDGET(Button_Switch), &gameScene::button_switch_Action},
    {WIDGET(Button_change_temp), &gameScene::button_change_temp_Action},
    {WIDGET(Button_Big_change_temp), &gameScene::button_change_temp_Action},
};

constexpr ButtonRow kStripButtons[] = {
    {WIDGET(Button_left_arrow), &gameScene::button_arrow_left_Action},
    {WIDGET(Button_right_arrow), &gameScene::button_arrow_right_Action},
};

// Fills in the members of a table's buttons and hooks up those that were found. A missing button
// is stored as null; a missing holder ends the call with the members as they were. The size of the
// table is taken from its type, so a new row needs no count to be changed.
template <std::size_t N> void bindButtons(gameScene& town, engine::Node* holder, const ButtonRow (&rows)[N])
{
    if (!holder) {
        return;
    }
    for (const ButtonRow& row : rows) {
        engine::Button* button = holder->find<engine::Button>(row.name);
        (*town.widgets).*row.member = button;
        if (!button) {
            continue;
        }
        if (row.handler) {
            // The scene is captured by reference, so it has to outlive its buttons; the handler is
            // copied.
            button->onClick(
                [&town, handler = row.handler](engine::Widget& tapped) { (town.*handler)(&tapped); });
        }
        if (row.press) {
            button->onTouch(row.press);
        }
        if (row.tag != engine::kNoTag) {
            button->setTag(row.tag);
        }
    }
}

// Stores a widget without wiring it. Unlike bindButtons it writes null when the holder itself is
// missing.
template <class T> void bind(gameScene& town, engine::Node* holder, T* TownWidgets::*member, const char* name)
{
    (*town.widgets).*member = holder ? holder->find<T>(name) : nullptr;
}

void setText(engine::Text* text, const std::string& value)
{
    if (text) {
        text->setText(value);
    }
}

// On phones longer than 20:9 the menu, which keeps its size, leaves no room for the grid's button above it.
constexpr engine::Vec2 kGridBesideMenu{692, -66}; // from the left and the upper edge
constexpr float kLeastSlide = 0.8f;               // of the height that panels slide by

bool isLongPhone()
{
    constexpr float kLong = 0.745f;
    // A rate of 0.74 counts as long, 0.75 does not.
    return g_windowHeightRate < kLong;
}

// What a node of this height gains on a screen taller than the design.
float growth(const engine::Node& node)
{
    // A node 40 high gains 10 at a rate of 1.25; on a screen shorter than the design the result is
    // negative.
    return node.size().height * (g_windowHeightRate - 1);
}

void bindMainMenu(gameScene& town)
{
    TownWidgets& widgets = *town.widgets;
    bindButtons(town, town.mainMenuLayout, kScreenButtons);
    // The two panels hang below buttons that the call above has just stored, so this order must
    // stay. If one of them was not found, its holder is null and its table is skipped.
    bindButtons(town, widgets.Button_Menu, kMenuButtons);
    bindButtons(town, widgets.Button_Social, kSocialButtons);
    for (engine::Node* hidden :
         {town.mainMenuLayout->child("Button_scale1"), town.mainMenuLayout->child("Button_scale2"),
          town.mainMenuLayout->child("Button_scale3"), town.mainMenuLayout->child("Button_scale4")}) {
        showNodes({hidden}, false);
    }
    showNodes({widgets.Button_design_combine}, false);
    showOwnBar(town);
    if (widgets.Button_Option) {
        widgets.optionButtonHome = widgets.Button_Option->position();
    }
    if (widgets.Button_Event) {
        widgets.eventButtonHome = widgets.Button_Event->position();
    }
    if (widgets.Button_ScreenShot) {
        widgets.screenShotButtonHomeY = widgets.Button_ScreenShot->y();
    }
    if (widgets.Button_grid && isLongPhone()) {
        // The offset is negative and counts down from the upper edge: in a layout 640 high the
        // button stands at 574.
        widgets.Button_grid->setPosition(kGridBesideMenu.x,
                                         town.mainMenuLayout->size().height + kGridBesideMenu.y);
    }
    if (widgets.Button_clystal) { // its right end, with the plus
        widgets.Button_clystal->setSize({60, widgets.Button_clystal->size().height});
        moveNodes({widgets.Button_clystal}, 60, 0);
    }
}

void bindTexts(gameScene& town)
{
    TownWidgets& widgets = *town.widgets;
    // These three are looked for below the profile button, so bindMainMenu must have stored it
    // before.
    bind(town, widgets.Button_Profile, WIDGET(xxchild_Text_userLevel));
    bind(town, widgets.Button_Profile, WIDGET(xxchild_Text_userName));
    bind(town, widgets.Button_Profile, WIDGET(xxchild_Text_userMessage));
    setText(widgets.xxchild_Text_userLevel, shown_town.nickname);
    setText(widgets.xxchild_Text_userName, "0");
    setText(widgets.xxchild_Text_userMessage, "");

    bind(town, town.mainMenuLayout, WIDGET(Text_Coin));
    bind(town, town.mainMenuLayout, WIDGET(Text_Electricity));
    bind(town, town.mainMenuLayout, WIDGET(Text_Clystal));
    bind(town, town.mainMenuLayout, WIDGET(Text_Stamina));
    bind(town, town.mainMenuLayout, WIDGET(Text_Stamina_time));
    for (engine::Text* text : {widgets.Text_Coin, widgets.Text_Electricity, widgets.Text_Clystal,
                               widgets.Text_Stamina, widgets.Text_Stamina_time}) {
        if (text) {
            text->setText("0");
            // Raised by half of what the text's height gains: 5 for a text 40 high at a rate of
            // 1.25.
            moveNodes({text}, 0, growth(*text) / 2);
        }
    }

    bind(town, town.mainMenuLayout, WIDGET(visit_maeesage));
    bind(town, town.mainMenuLayout, WIDGET(visit_message_panel));
    setText(widgets.visit_maeesage, "");
    // showOwnBar ran before these two were bound, so they have to be hidden here.
    showNodes({widgets.visit_maeesage}, false);
    showNodes({widgets.visit_message_panel}, false);

    bind(town, town.mainMenuLayout, WIDGET(parking_hint));
    bind(town, town.mainMenuLayout, WIDGET(text_road_build_up));
    setText(widgets.text_road_build_up, localText("ls01043", "収益") + "+50%");
    if (widgets.text_road_build_up) {
        widgets.text_road_build_up->setOutline({83, 53, 47, 255}, 2);
    }
    showNodes({widgets.text_road_build_up}, false);

    bind(town, town.mainMenuLayout, WIDGET(mainmenu_alpha13));
    bind(town, town.mainMenuLayout, WIDGET(mainmenu_alpha13_Copy));
    bind(town, town.mainMenuLayout, WIDGET(mainmenu_alpha13_Copy_Copy));
    bind(town, town.mainMenuLayout, WIDGET(mainmenu_alpha13_Copy_Copy_0));
    if (widgets.mainmenu_alpha13_Copy) {
        widgets.mainmenu_alpha13_Copy->setTexture("res/mainmenu/status_icon.png");
    }
    // These two pictures are hidden here; mainmenu_alpha13_Copy and mainmenu_alpha13_Copy_Copy are
    // switched by showStatusBar together with the amounts.
    showNodes({widgets.mainmenu_alpha13}, false);
    showNodes({widgets.mainmenu_alpha13_Copy_Copy_0}, false);
    bind(town, town.mainMenuLayout, WIDGET(btn_plus));
    // The member's name differs from the layout's here and in the next line, so WIDGET cannot be
    // used.
    bind(town, town.mainMenuLayout, &TownWidgets::electricityWarning, "status_elc_red");
    bind(town, town.mainMenuLayout, &TownWidgets::profilePicture, "face_pic");
}

void bindBuildLayout(gameScene& town)
{
    bindButtons(town, town.main_Build_UI, kBuildButtons);
    // The arrows sit in the strip that carries kStripTag; without such a child bindButtons does
    // nothing.
    bindButtons(town, town.main_Build_UI->child(kStripTag), kStripButtons);
    showNodes({town.widgets->Button_Switch}, false);
    engine::Node* large = town.main_Build_UI->child("Panel_big");
    if (!large) {
        return;
    }
    showNodes({large->child("Panel_storage_count")}, false);
}

} // namespace

// Slides only the buttons directly below the panel; its other children stay where they are. Each
// button is sorted by where it stands at the time of the call.
void moveButtons(const engine::Node* panel, float up, float aside)
{
    if (!panel) {
        return;
    }
    // A fixed 0.8 replaces the height rate on a long phone: -100 becomes -80 there, and -125 on a
    // screen with a rate of 1.25.
    up *= isLongPhone() ? kLeastSlide : g_windowHeightRate;
    aside *= g_windowWidhRate;
    for (const auto& child : panel->children()) {
        if (dynamic_cast<engine::Button*>(child.get())) {
            // With a panel 100 high, a button at 150 moves only by aside and one at 60 only by up;
            // one at exactly 100 still counts as beside it.
            const bool above = child->y() > panel->size().height;
            moveNodes({child.get()}, above ? aside : 0, above ? 0 : up);
        }
    }
}

void addMenus(gameScene& town)
{
    town.mainMenuLayout = town.add(loadNodeEX("mainemenu.csd"), Z_MAIN_MENU);
    town.main_Build_UI = town.add(loadNodeEX("buildScene.csd"), Z_LISTS);
    // Stays hidden until showButtons meets a mode with BAR_LISTS.
    town.main_Build_UI->setVisible(false);
    bindMainMenu(town);
    bindTexts(town);
    bindBuildLayout(town);

    town.menuOpen = true;
    town.socialOpen = false;
    // The panel is laid out open.
    moveButtons(town.widgets->Button_Social, -100, -110);
    if (!tutorialDone()) {
        // The flags have to be set by now, as this is the same handler that a tap on Button_Menu
        // calls.
        town.button_menu_Action();
    }
    town.updateProfileImage();
}

// A picture may arrive when another town is on show.
void gameScene::updateProfileImage()
{
    // Reads shown_town anew at each call: once for the request and again when the picture arrives.
    const auto shown = [] { return profileImageUrl(shown_town.disp_user_id, shown_town.profile_image); };
    if (shown_town.disp_user_id.empty()) { // known with the town's data
        return;
    }
    downloadProfileImage(shown(), [shown](const std::string& url) {
        gameScene* town = sharedGameScene();
        // A picture of a town that was left in the meantime has another url and is dropped. The
        // scene is looked up again because it may be gone or replaced by then.
        if (town && town->widgets->profilePicture && url == shown()) {
            setProfileImageCache(url, town->widgets->profilePicture);
        }
    });
}
