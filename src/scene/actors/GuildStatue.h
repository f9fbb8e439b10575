#pragma once
#include "battle/fighter/Obj.h"

class Label;
class Sprite;

// The statue in town of the guild that holds the capital: whoever leads it, and its name below. Standing before it, the
// player can look at the guild battle. Hidden while nobody holds the capital.
class GuildStatue : public Obj {
public:
	// The leader's career and gender, as the guild battle's state tells them: 21; 0 for nobody.
	static std::shared_ptr<GuildStatue> create(int careerGender, const std::string &guild);
	GuildStatue();

	void refreshData(int careerGender, const std::string &guild);
	void step(double dt) override;
	Rect getBoundingBox() const override; // within which the player stands before it

private:
	void leave() override;

	Sprite *spr = nullptr;
	Label *label = nullptr;
	bool flag = false; // he stands there
};
