#pragma once
#include "engine/Sprite.h"

struct DATA_SACRED_WEAPON;
struct SacredWeaponRow;

// Shared by the screens of the sacred weapons. showWeapon, showFigure and showSkill replace the previous content of the
// given node.

std::shared_ptr<Sprite> get_icon(int icon); // `icon` of a SacredWeaponRow; null if the picture is missing
void showWeapon(Node &place, const SacredWeaponRow &weapon, float size);
void addRank(Node &place, const DATA_SACRED_WEAPON &weapon, float size,
			 bool right = false); // adds the weapon's stars below, and its level above
void showFigure(Node &place, const SacredWeaponRow &weapon, float scale); // the animated weapon
void showSkill(Node &place, const SacredWeaponRow &weapon, float scale = 1);
std::string downwards(std::string_view name); // one character per line

// `own` is null for a weapon that the player lacks.
void showSkillTip(const SacredWeaponRow &weapon, const DATA_SACRED_WEAPON *own, const Node &beside);
void showSpiritSources(int weapon); // tells where to get the spirit for the weapon's stars
