#pragma once
#include "engine/Sprite.h"

struct DATA_SACRED_WEAPON;
struct SacredWeaponRow;

// Shared by the screens of the sacred weapons. showWeaponIcon, showWeaponFigure and showWeaponSkill replace the
// previous content of the given node.

std::shared_ptr<Sprite> get_icon(int icon); // `icon` of a SacredWeaponRow; null if the picture is missing
void showWeaponIcon(Node &parent, const SacredWeaponRow &weapon, float size);
// Adds the weapon's stars at the lower edge of its icon, and its level at the upper edge.
void addStarsAndLevel(Node &parent, const DATA_SACRED_WEAPON &weapon, float size, bool levelOnRight = false);
void showWeaponFigure(Node &parent, const SacredWeaponRow &weapon, float scale); // the animated weapon
void showWeaponSkill(Node &parent, const SacredWeaponRow &weapon, float scale = 1);
std::string toVerticalText(std::string_view name); // one character per line

// `ownWeapon` is null for a weapon that the player lacks.
void showWeaponSkillTip(const SacredWeaponRow &weapon, const DATA_SACRED_WEAPON *ownWeapon, const Node &anchor);
void showSpiritSources(int weaponId); // tells where to get the spirit for the weapon's stars
