#pragma once

class Hud;

// Updates the player's name, level, money and other values at the top of the town's HUD.
void updateRoleInfo(const Hud &town);
