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
	void pass(float step);
	void bob(double dt);
	Vec2 target() const;

	Leaving &leaving;
	std::map<int, std::shared_ptr<Node>> banks; // each background twice, one behind the other; by its number
	bool up = true;
};
