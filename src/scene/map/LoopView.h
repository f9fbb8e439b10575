#pragma once
#include "scene/map/View.h"

class LoopMapLayer;

// The hero runs on the spot while a loop map moves below him. The scene's own ground leaves the screen to the left.
class LoopView : public View {
public:
	LoopView(int loop, LeavingLayers &leaving);
	~LoopView() override;
	void update(double dt) override;

	LoopMapLayer *getLoopLayer() const { return loopMap.get(); } // null if the loop map doesn't exist
	bool hasEnded() const { return over; }

private:
	void endLoop();

	LeavingLayers &leaving;
	const std::shared_ptr<LoopMapLayer> loopMap;
	const double speed; // speed of the ground, in units a second
	bool over = false;
};
