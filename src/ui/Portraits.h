#pragma once
#include "core/Enums.h"
#include "engine/Sprite.h"

// The portrait files of a hero, NPC or monster. Empty if there is none.
struct HeadAndHalf {
	std::string head, half;
};
HeadAndHalf getRolePortraitFiles(int career, int gender);
HeadAndHalf getHeadAndHalf(ObjType::Value kind, int id); // `kind` is eNPC or eMonster

// These are null when the picture is missing.
std::shared_ptr<Sprite> createRoleHeadSprite(int career, int gender);
std::shared_ptr<Sprite> createMainRoleHalf(); // a large picture of the hero for result screens
std::shared_ptr<Sprite> getCareerIcon(int career);

// `skillId` may also be a SpecialButtonId.
FramePtr getSkillIconSF(int skillId = SpecialButtonId::eDefault, bool small = false);
std::shared_ptr<Sprite> getSkillIcon(int skillId, bool small = false);
