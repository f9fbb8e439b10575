#pragma once
#include "engine/Sprite.h"

struct DATA_SACRED_WEAPON;
struct SacredWeaponRow;

// What several screens of the sacred weapons show alike. Each fills the place that it is given anew.

std::shared_ptr<Sprite> get_icon(int icon); // of a weapon, by its row; null when the picture is missing
void showWeapon(Node &place, const SacredWeaponRow &weapon, float size);
void addRank(Node &place, const DATA_SACRED_WEAPON &weapon, float size,
			 bool right = false); // stars below, "+level" above
void showFigure(Node &place, const SacredWeaponRow &weapon, float scale); // it floats there
void showSkill(Node &place, const SacredWeaponRow &weapon, float scale = 1);
std::string downwards(std::string_view name); // one sign below the other

// Without a record: of a weapon that the player lacks.
void showSkillTip(const SacredWeaponRow &weapon, const DATA_SACRED_WEAPON *own, const Node &beside);
void showSpiritSources(int weapon); // where its stars come from
