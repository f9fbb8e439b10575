#pragma once
#include "core/Enums.h"
#include "engine/Sprite.h"

// The pictures of a hero, NPC or monster: files, or empty where there is none.
struct HeadAndHalf {
	std::string head, half;
};
HeadAndHalf getRoleHeadAndHalf(int career, int gender);
HeadAndHalf getHeadAndHalf(ObjType::Value kind, int id); // eNPC or eMonster, by their tables

// These are null when the picture is missing.
std::shared_ptr<Sprite> createRoleHeadSprite(int career, int gender);
std::shared_ptr<Sprite> createMainRoleHalf(); // the player's career, on the results of dungeons
std::shared_ptr<Sprite> getCareerIcon(int career);

FramePtr getSkillIconSF(int skillId = SpecialButtonId::eDefault, bool small = false); // or a SpecialButtonId
std::shared_ptr<Sprite> getSkillIcon(int skillId, bool small = false);
