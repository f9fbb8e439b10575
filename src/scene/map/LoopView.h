#pragma once
#include "scene/map/View.h"

class LoopMapLayer;

// The hero runs on the spot while a loop map moves below him. The scene's own ground leaves the screen to the left.
class LoopView : public View {
public:
	LoopView(int loop, Leaving &leaving);
	~LoopView() override;
	void follow(double dt) override;

	LoopMapLayer *strip() const { return loopMap.get(); } // null if the loop map doesn't exist
	bool ended() const { return over; }

private:
	void end();

	Leaving &leaving;
	const std::shared_ptr<LoopMapLayer> loopMap;
	std::vector<std::shared_ptr<Node>> foregrounds;
	const double speed; // speed of the ground, in units a second
	bool over = false;
};
