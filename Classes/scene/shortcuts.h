#pragma once

#include <string>

// Ways from a request to the place where it can be done, by the action that it wants.
std::string shortcutPicture(int action_id); // without "_on" and ending; empty when it leads nowhere
void followShortcut(int action_id);
