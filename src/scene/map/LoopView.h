#pragma once
#include "scene/map/View.h"

class LoopMapLayer;

// The hero runs on the spot while an endless strip passes below him. The map's own ground leaves to the left.
class LoopView : public View {
public:
	LoopView(int loop, Leaving &leaving);
	~LoopView() override;
	void follow(double dt) override;

	LoopMapLayer *strip() const { return loopMap.get(); } // null when the map lacks it
	bool ended() const { return over; }

private:
	void end();

	Leaving &leaving;
	const std::shared_ptr<LoopMapLayer> loopMap;
	std::vector<std::shared_ptr<Node>> foregrounds;
	const double speed; // units a second
	bool over = false;
};
