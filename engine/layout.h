#pragma once

#include "engine/node.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Builds the nodes of a layout file; each call gives new, independent ones. A layout that begins with a
// "Shield" is a window: it keeps its design and is fitted to the screen as a whole; with "strip" in its first
// line it stands at the lower edge. The root of any other one, or of a missing file, is as large as the
// visible area.
Ref<Node> loadLayout(std::string_view file);

// Where a layout has a text in this language ("en"), it takes the place of the usual one from now on.
void setLayoutLanguage(std::string_view language);

// Works out all shares of parents again.
void layOutAgain(Node& root);

// Names that were looked up in nodes of a layout and not found, as "layout: name". For tests.
std::vector<std::string> missedLayoutNames();
void noteMissedLayoutNames(bool on);
// Called by nodes that don't find a child.
void noteMissedName(const Node& node, std::string_view name);

} // namespace engine
