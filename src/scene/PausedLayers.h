#pragma once
#include "engine/Node.h"

// While the game is paused, its layers are in a separate node, at the same place on the screen. Moving or zooming this
// node doesn't affect the camera, because the camera moves the layers' usual parent node.
class PausedLayers {
public:
	void takeLayersFrom(Node &gameLayer);
	void returnLayersTo(Node &gameLayer);
	Node *layersParent() const { return holder.get(); } // null unless the game is paused

private:
	std::shared_ptr<Node> holder;
	std::vector<std::weak_ptr<Node>> order; // the drawing order of all layers, including those that stay
};
