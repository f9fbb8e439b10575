#pragma once
#include "core/Enums.h"
#include "engine/Node.h"
#include <array>

class Label;
class Sprite;

// The opponent before he is known, and the button by which he is looked for: while the player waits one shadow follows
// the other, until the lamp shows who has come. His place is the middle of his feet; he looks left.
class Matching : public Node {
public:
	// The button's texts are `texts` + "start_matching", "stop_matching" and "wait_fight_result".
	Matching(Label &button, std::string texts);

	void show(MatchingStateType::Value state, int career); // of whoever was found

protected:
	void update(double dt) override;

private:
	void light(int hero, Rgb tint);

	Label &button;
	const std::string texts;
	std::array<Sprite *, 3> heroes; // by career
	MatchingStateType::Value state = MatchingStateType::init;
	double waited = 0;
};

inline constexpr Rgb IN_SHADOW{22, 11, 8}; // the tint of who isn't known, or not there

// Somebody from the hips up, who stands on his place and looks right.
std::shared_ptr<Sprite> createHalf(int career, int gender);
