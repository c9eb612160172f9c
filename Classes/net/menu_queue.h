#pragma once

// What the connection remembers about the menu queue.

void clearMenuQueue();
void sendMenuHead(); // once the line is free; looks again by itself
