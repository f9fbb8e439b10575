#pragma once
#include <string>

class DialogUI;
struct SkillLevelRow;

// The part of the skill screen that describes one skill, with the price of its next level and the button that buys it.
class SkillDetails {
public:
	explicit SkillDetails(const DialogUI &screen) : screen(screen) {}
	void show(int skillId); // 0 for none
	bool showsLearnButton() const { return !isLearntSkillShown; } // otherwise the button upgrades the skill

private:
	void showPrice(const SkillLevelRow &level);
	void showMissingPrice(); // for a skill at its highest level
	void showCost(const char *labelName, const std::string &cost, bool hasEnough);

	const DialogUI &screen;
	bool isLearntSkillShown = false;
};
