#pragma once
#include "scene/map/View.h"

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
	const std::shared_ptr<Node> banks = std::make_shared<Node>(); // each background twice, one behind the other
	bool up = true;
};
