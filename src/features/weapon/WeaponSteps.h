#pragma once

class DialogUI;

// Two tabs of the weapon screen. Each shows what the next step of the weapon brings, and its price.
void updateStrengthenInfo(const DialogUI &weaponScreen);
void updateForgeInfo(const DialogUI &weaponScreen);
