#pragma once

extern float g_windowWidhRate;   // visible width / 800
extern float g_windowHeightRate; // visible height / 480
