#pragma once
#include "engine/Node.h"

// While the game is paused its layers hang here, each where it was on the screen. So whoever moves or zooms them then
// leaves the camera alone.
class PausedLayers {
public:
	void lift(Node &gameLayer);
	void lower(Node &gameLayer);
	Node *node() const { return holder.get(); } // null unless they hang here

private:
	std::shared_ptr<Node> holder;
	std::vector<std::weak_ptr<Node>> order; // in which all were drawn, also those that stay
};
