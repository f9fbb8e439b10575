#pragma once

void showGlowLevel(); // opens a panel above all dialogs with the current level of the weapon's glow
void hideGlowLevel();
