#pragma once
#include "battle/fighter/Obj.h"

class Label;
class Sprite;

// The statue in town for the guild that holds the capital. It shows the guild's leader, with the guild's name below. A
// player whose hero stands before it can open the screen of the guild battle. Hidden while no guild holds the capital.
class GuildStatue : public Obj {
public:
	// `careerGender` is the leader's career and gender as two digits, such as 21, or 0 without a leader.
	static std::shared_ptr<GuildStatue> create(int careerGender, const std::string &guild);
	GuildStatue();

	void refreshData(int careerGender, const std::string &guild);
	void step(double dt) override;
	Rect getBoundingBox() const override; // where the hero counts as standing before the statue

private:
	void onLeaveScene() override;

	Sprite *spr = nullptr;
	Label *label = nullptr;
	bool isHeroHere = false;
};
