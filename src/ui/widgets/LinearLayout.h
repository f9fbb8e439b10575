#pragma once
#include "engine/Sprite.h"

// A column of nodes on a framed background that grows with them.
class LinearLayout : public Node {
public:
	LinearLayout();
	void addNode(std::shared_ptr<Node> node); // at the bottom; ignores null

private:
	std::shared_ptr<Panel> background;
	std::vector<std::shared_ptr<Node>> nodes;
	Size contentSize;
};
