#pragma once
#include "scene/map/View.h"
#include <map>

// Everybody stands on a boat that goes up and down, and the land passes by.
class BoatView : public View {
public:
	explicit BoatView(Leaving &leaving);
	~BoatView() override;
	void follow(double dt) override;
	void addProps(); // that stand on the banks

private:
	// Where a background stands on each of its banks: in turn they reach along the whole boat, also just before the
	// first of them jumps behind the other.
	static std::vector<float> turns(int number);
	void pass(float step);
	void bob(double dt);
	Vec2 target() const;

	Leaving &leaving;
	std::map<int, std::shared_ptr<Node>> banks; // each background twice, one behind the other; by its number
	bool up = true;
};
