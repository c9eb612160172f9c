#pragma once

class gameDialog;
namespace engine {
class Widget;
}

// What the buttons of single kinds do, each in the file of its feature.

// --- status_buttons.cpp: a building, stored or standing ---
void button_storage_Action(gameDialog& dialog, engine::Widget* = nullptr);
void button_sell_Action(gameDialog& dialog, engine::Widget* = nullptr);
void button_exchange_Action(gameDialog& dialog, engine::Widget* = nullptr);
void button_speedup_Action(gameDialog& dialog, engine::Widget* = nullptr);
void button_production_Action(gameDialog& dialog,
                              engine::Widget* sender); // by tag: 0 repair, 1 and 2 product
void button_upgrade_Action(gameDialog& dialog, engine::Widget* = nullptr);
void button_color_show_Action(gameDialog& dialog, engine::Widget* = nullptr);

// --- production.cpp, paint.cpp, event_status.cpp ---
void button_use_left_Action(gameDialog& dialog, engine::Widget* = nullptr); // pays for the speed-up
void button_color_Action(gameDialog& dialog,
                         engine::Widget* sender); // by tag: 0 the colour before, 1 the next
void button_dialog_evreward_Action(gameDialog& dialog, engine::Widget* = nullptr);

// --- cityhall.cpp ---
void button_central_upgrade_Action(gameDialog& dialog, engine::Widget* = nullptr);
void button_central_kazari_Action(gameDialog& dialog, engine::Widget* = nullptr);
void button_central_change_Action(gameDialog& dialog, engine::Widget* sender); // by tag: 0 a look, 1 turn
void button_central_arraw_Action(gameDialog& dialog,
                                 engine::Widget* sender); // by tag: 0 the one before, 1 next
void button_central_detail_Action(gameDialog& dialog, engine::Widget* = nullptr);

// --- site_actions.cpp ---
void button_crystalUse_Action(gameDialog& dialog, engine::Widget* = nullptr);
void button_dialog_help_Action(gameDialog& dialog, engine::Widget* = nullptr); // friends are called
void button_scout_help_Action(gameDialog& dialog, engine::Widget* = nullptr);  // what calling workers means

// --- shortages.cpp ---
void button_recovery_Action(gameDialog& dialog, engine::Widget* = nullptr); // to the potions in the storage
void button_buy_cristal_Action(gameDialog& dialog, engine::Widget* = nullptr); // to the crystal shop
