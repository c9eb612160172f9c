/*
 * Gathers pointers to the widgets of the town's two layouts, so that scene code can reach a
 * button, text or sprite as a member instead of searching for it by name. The struct has no code
 * of its own: other code fills it, and the tutorial and the visit bar read it to show, hide or
 * point at widgets. The pointers are plain ones, so dropping the struct frees no widget, and a
 * pointer is good only as long as its widget lives.
 */
#pragma once

#include "engine/button.h"

#include <array>

inline constexpr int kStripTag = 29; // the small list

// What the town's code touches of its two layouts, each under its name there. Null until the menus stand, and
// where a layout lacks it.
struct TownWidgets
{
    // --- main menu ---
    engine::Button *Button_Menu = nullptr, *Button_Strage = nullptr, *Button_Build = nullptr,
                   *Button_Design = nullptr, *Button_Land = nullptr, *Button_Option = nullptr,
                   *Button_Premium = nullptr, *Button_Gasha = nullptr, *Button_News = nullptr,
                   *Button_Present = nullptr;
    engine::Button *Button_Social = nullptr, *Button_Friend = nullptr, *Button_Ranking = nullptr,
                   *Button_Message = nullptr;
    // Button_Event, Button_Raid and Button_Order are hidden during a visit; back home Button_Event
    // returns only while an event runs. Button_stamina also serves as a state: while it is bright
    // Text_Stamina is shown, otherwise Text_Stamina_time.
    engine::Button *Button_Profile = nullptr, *Button_Profile_dummy = nullptr, *Button_Mission = nullptr,
                   *Button_Event = nullptr, *Button_Raid = nullptr, *Button_Order = nullptr,
                   *Button_grid = nullptr, *Button_ScreenShot = nullptr, *Button_clystal = nullptr,
                   *Button_stamina = nullptr, *Button_Ok = nullptr, *Button_temp_mode = nullptr;

    // --- design tools, beside the object in hand ---
    engine::Button *Button_design_end = nullptr, *Button_design_end_2 = nullptr,
                   *Button_design_combine = nullptr, *Button_design_rotate = nullptr,
                   *Button_design_delete = nullptr, *Button_design_delete_2 = nullptr,
                   *Button_design_add = nullptr, *Button_design_sell = nullptr, *Button_design_coin = nullptr,
                   *Button_design_strage = nullptr, *Button_design_color = nullptr,
                   *Button_design_color1 = nullptr, *Button_design_color2 = nullptr,
                   *Button_design_color3 = nullptr, *Button_design_color4 = nullptr;
    engine::Text* text_road_build_up = nullptr;

    // --- visit bar ---
    engine::Button *Button_Fri_return = nullptr, *Button_Fri_land = nullptr, *Button_Fri_message = nullptr,
                   *Button_Fri_refuse = nullptr, *Button_Fri_share = nullptr, *Button_Fri_ranking = nullptr,
                   *Button_Fri_friend = nullptr, *Button_Fri_good = nullptr, *Button_Fri_question = nullptr,
                   *Button_Fri_gift = nullptr, *Button_Fri_accept = nullptr, *Button_Fri_denial = nullptr;
    // Switched together with visit_message_panel, and opposite to the own town's widgets: shown in
    // a friend's town, hidden at home.
    engine::Text* visit_maeesage = nullptr;
    engine::Node* visit_message_panel = nullptr;
    engine::Node* parking_hint = nullptr;

    // --- status ---
    engine::Text *Text_Coin = nullptr, *Text_Electricity = nullptr, *Text_Clystal = nullptr,
                 *Text_Stamina = nullptr, *Text_Stamina_time = nullptr;
    engine::Text* xxchild_Text_userLevel = nullptr; // the player's name
    engine::Text* xxchild_Text_userName = nullptr;  // the population
    engine::Text* xxchild_Text_userMessage = nullptr;
    // These four sprites go with the coin, clystal and electricity texts: showOwnWidgets shows and
    // hides them in one call, so a new status sprite has to be added to that list too.
    engine::Sprite *mainmenu_alpha13 = nullptr, *mainmenu_alpha13_Copy = nullptr,
                   *mainmenu_alpha13_Copy_Copy = nullptr, *mainmenu_alpha13_Copy_Copy_0 = nullptr;
    engine::Node* btn_plus = nullptr;
    engine::Sprite* electricityWarning = nullptr;
    engine::Sprite* profilePicture = nullptr;

    // --- build layout ---
    engine::Button *Button_Save = nullptr, *Button_Cancel = nullptr, *Button_Big_Cancel = nullptr,
                   *Button_Debug = nullptr, *Button_left_arrow = nullptr, *Button_right_arrow = nullptr,
                   *Button_build_close = nullptr, *Button_change_build = nullptr,
                   *Button_Big_change_build = nullptr, *Button_change_strage = nullptr,
                   *Button_Big_change_strage = nullptr, *Button_Switch = nullptr,
                   *Button_change_temp = nullptr, *Button_Big_change_temp = nullptr;

    // --- as laid out ---
    engine::Vec2 optionButtonHome, eventButtonHome;
    // Plain floats have no value of their own, so without the zeros they would hold garbage until
    // the positions are noted. Zero is a possible position as well, so it doesn't tell whether
    // that has happened.
    float screenShotButtonHomeY = 0, eventButtonHomeY = 0;
};
