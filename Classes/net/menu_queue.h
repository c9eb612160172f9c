#pragma once

// What the connection remembers about the menu queue.

void clearMenuQueue();
