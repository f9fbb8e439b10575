#pragma once
#include "engine/Sprite.h"

// Nodes one below the other on a framed ground that grows with them.
class LinearLayout : public Node {
public:
	LinearLayout();
	void addNode(std::shared_ptr<Node> node); // at the bottom; none is ignored

private:
	std::shared_ptr<Panel> ground;
	std::vector<std::shared_ptr<Node>> nodes;
	Size inner;
};
