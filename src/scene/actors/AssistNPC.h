#pragma once
#include "scene/actors/Monster.h"
#include <functional>

struct SkillMoveLevelRow;

// A general who fights on the player's side: his own, a summoned one, or one that a map places.
class AssistNPC : public Monster {
public:
	static std::shared_ptr<AssistNPC> create(int monId); // null for an id without a row
	explicit AssistNPC(const MonsterRow &row) : Monster(row) { side.type = ObjType::eAssistNPC; }

	void setDuration(double /*seconds*/) {}		// then he goes, as does who came for a time before him
	bool checkDuration() const { return true; } // whether he may still follow the hero

	// The skill that the player fires from a button, or he himself when he may.
	void setSpecialSkillInfo(int /*id*/, int /*level*/, int /*slot*/ = 0) {} // 0 for none
	bool hasSpecialSkill() const { return false; }
	void specialSkillBtnEventHandler(double /*pressedAt*/) {} // 0 when the button is let go
	bool specialSkillAI = false;
	bool isSpecialSkillAIPending() const { return false; }
	struct SpecialSkill {
		const SkillMoveLevelRow *move = nullptr;
		double cd = 0;
	};
	SpecialSkill getSpecialSkillDetails() const { return {}; }
	void applySpecialSkillCD(double /*seconds*/) {}
	std::function<void(double seconds)> onSpecialSkillCD; // the button shows it
};
