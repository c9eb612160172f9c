#pragma once

namespace engine {
class Node;
}

// What dialogs and the shop show of a building on a panel.

void showLevelFigures(engine::Node* panel, int object_id, int level); // what depends on the level
// The mark and texts of objects that count more during the running event or a raid.
void showBonusNotice(engine::Node* panel, int object_id);
