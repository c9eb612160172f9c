#pragma once

// What the connection remembers about the menu queue.

void clearMenuQueue();
// Once the line is free; looks again by itself. A repeat lets no deed go first: it carries the same id.
void sendMenuHead(bool repeat = false);
