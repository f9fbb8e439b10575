#pragma once
#include "battle/show/Graph.h"

// The arrow that shows the way on: it comes again and again, a second after it went.
class GogoEffect : public Graph {
public:
	static std::shared_ptr<GogoEffect> create(int resId);
	using Graph::Graph;

protected:
	void animationHandler(const std::string &movement) override;
};
