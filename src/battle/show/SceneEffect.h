#pragma once
#include "battle/show/Graph.h"

// An effect that plays once, goes away and then calls back. One that waits stays hidden until it is started.
class SceneEffect : public Graph {
public:
	static std::shared_ptr<SceneEffect> create(int resId, std::function<void()> ended = {}, bool waits = false);
	using Graph::Graph;

	void start();

protected:
	void initAfterResLoaded() override;
	void animationHandler(const std::string &movement) override;
	void leaveSoon(bool removes = true); // or stays; calls back either way

	std::function<void()> ended;
	bool waits = false;
};
