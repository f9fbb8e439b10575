#pragma once

void openGlowLevelPanel(); // shows the current level of the weapon's glow above all dialogs
void closeGlowLevelPanel();
