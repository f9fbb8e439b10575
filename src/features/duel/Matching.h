#pragma once
#include "core/Enums.h"
#include "engine/Node.h"
#include <array>

class Label;
class Sprite;

// An opponent who is still being searched for, and the button for the search. Meanwhile the silhouettes of several
// heroes alternate; the opponent found is lit. The position is the middle of the portrait's lower edge, and the
// portrait looks left.
class Matching : public Node {
public:
	// The button's texts are `texts` + "start_matching", "stop_matching" and "wait_fight_result".
	Matching(Label &button, std::string texts);

	void show(MatchingStateType::Value state, int career); // career: that of the opponent found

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

inline constexpr Rgb IN_SHADOW{22, 11, 8}; // tint of an opponent who isn't known, or not there

// A half-length picture that looks right. Its position is the middle of its lower edge.
std::shared_ptr<Sprite> createHalf(int career, int gender);
