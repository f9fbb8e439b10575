#pragma once
#include "core/Enums.h"
#include "engine/Stage.h"
#include <vector>

// Somebody with the skills that he uses in battle.
struct Performer {
	ObjType::Value kind = ObjType::eUnknown;
	int id = 0; // a role's figure, else the number in the table of monsters
	std::vector<int> skills;
};
std::vector<Performer> skillPerformers(); // both bodies of each career, the generals, every monster that fights

// To look at and listen to while working on skills: all of them come in turn and use each skill once against dummies.
std::shared_ptr<Stage> skillParade();
