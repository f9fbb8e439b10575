#pragma once
#include "engine/Node.h"

// While the game is paused, this class holds its layers in a node of its own, at the same place on the screen. So code
// that moves or zooms them meanwhile doesn't affect the camera, which uses their usual parent node.
class PausedLayers {
public:
	void takeLayersFrom(Node &gameLayer);
	void returnLayersTo(Node &gameLayer);
	Node *node() const { return holder.get(); } // null unless the game is paused

private:
	std::shared_ptr<Node> holder;
	std::vector<std::weak_ptr<Node>> order; // the drawing order of all layers, including those that stay
};
