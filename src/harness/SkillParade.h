#pragma once
#include "core/Enums.h"
#include "engine/Stage.h"
#include <vector>

// A fighter with the skills that it uses in battle.
struct Performer {
	ObjType::Value kind = ObjType::eUnknown;
	int id = 0; // id of a role's figure, otherwise an id in MonsterCfg
	std::vector<int> skills;
};
std::vector<Performer> listSkillPerformers(); // both figures of each career, the generals, and all monsters with skills

// A developer scene for working on skills: all fighters appear one after another and use each of their skills once
// against dummies.
std::shared_ptr<Stage> createSkillParadeScene();
