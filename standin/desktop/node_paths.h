#pragma once

#include "engine/node.h"

#include <optional>
#include <ostream>
#include <string>
#include <string_view>
#include <vector>

namespace standin {

// Nodes below `root` that a path names, depth first. A path is made of names and #tags with "/" between
// them; each part may lie at any depth below the one before, and `name[2]` takes the second match.
std::vector<engine::Node*> findNodes(engine::Node& root, std::string_view path);

// What a player reads on it; nothing for kinds that have no text.
std::optional<std::string> textOf(const engine::Node& node);

// Line breaks written as \n.
std::string oneLine(std::string_view text);

// The node and all below it, a line each. Places are boxes on the screen.
void printTree(std::ostream& out, const engine::Node& node, int depth = 0);

} // namespace standin
