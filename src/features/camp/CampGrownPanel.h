#pragma once
#include "engine/Node.h"

class Layout;
struct CampLevelRow;

// What a new level of the barracks brings. It goes with the next touch.
class CampGrownPanel : public Node {
public:
	static void showOn(Node &screen);

private:
	void fill(Layout &form, const CampLevelRow &before, const CampLevelRow &now);
	void leave();
	std::shared_ptr<Node> panel;
};
