#pragma once
#include "core/Enums.h"
#include "engine/Node.h"
#include <array>

class Label;
class Sprite;

// The portrait of the next opponent, and the button that starts the search for one. During the search, the silhouettes
// of several heroes alternate. The portrait looks left, and stays dark until an opponent has been found. The node's
// position is the middle of the portrait's lower edge.
class Matching : public Node {
public:
	// The button's texts are `texts` + "start_matching", "stop_matching" and "wait_fight_result".
	Matching(Label &button, std::string texts);

	void show(MatchingStateType::Value newState, int opponentCareer);

protected:
	void update(double dt) override;

private:
	void showPortrait(int index, Rgb tint);

	Label &button;
	const std::string texts;
	std::array<Sprite *, 3> portraits; // sorted by career
	MatchingStateType::Value state = MatchingStateType::init;
	double secondsWaited = 0;
};

inline constexpr Rgb IN_SHADOW{22, 11, 8}; // tint for an opponent who isn't known yet, or who is absent

// A portrait from head to waist that looks right. Its position is the middle of its lower edge.
std::shared_ptr<Sprite> createHalfPortrait(int career, int gender);
