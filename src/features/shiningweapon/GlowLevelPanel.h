#pragma once

void showGlowLevel(); // shows the current level of the weapon's glow above all dialogs
void hideGlowLevel();
