#pragma once

void showGlowLevel(); // over everything, until it is closed: the level that the weapon's light has reached
void hideGlowLevel();
