#pragma once

class Hud;

// Who the player is, what he has and how far he has come, at the head of the town.
void updateRoleInfo(const Hud &town);
