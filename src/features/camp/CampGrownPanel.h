#pragma once
#include "engine/Node.h"

class Layout;
struct CampLevelRow;

// Shows what a new level of the barracks brings. The next touch closes it.
class CampGrownPanel : public Node {
public:
	static void showOn(Node &screen);

private:
	void fill(Layout &form, const CampLevelRow &before, const CampLevelRow &now);
	void leave();
	std::shared_ptr<Node> panel;
};
