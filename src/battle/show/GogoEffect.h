#pragma once
#include "battle/show/Graph.h"

// The arrow that shows the way to the next area. It reappears a second after each animation.
class GogoEffect : public Graph {
public:
	static std::shared_ptr<GogoEffect> create(int resId);
	using Graph::Graph;

protected:
	void animationHandler(const std::string &movement) override;
};
