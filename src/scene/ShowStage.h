#pragma once
#include "battle/show/BattleShow.h"
#include "scene/Scene.h"

class Role;
struct SkillMoveLevelRow;

// A small stage on a screen, where characters demonstrate skills. The node's position is the middle of the floor. If a
// skill has moved a character, he walks back to his place and turns to his initial direction.
class ShowStage : public Node {
public:
	explicit ShowStage(float halfWidth);
	~ShowStage() override;

	Role &addCharacter(int career, int gender, Vec2 home, bool looksLeft = false);
	void removeCharacter(Role &character);
	void perform(Role &character, const SkillMoveLevelRow &move); // the character first returns to his place

private:
	struct Person {
		std::shared_ptr<Role> role;
		Vec2 home;
		bool looksLeft;
		double restedFor = 0; // seconds since the last skill or walk has ended
		void faceInitialDirection() const;
	};
	void step(double dt);

	Scene scene;
	std::unique_ptr<BattleShow> show;
	std::vector<Person> people;
};
