#pragma once
#include "engine/Node.h"

class Layout;
struct CampLevelRow;

// Shows what a new level of the barracks brings. The next touch closes it.
class CampGrownPanel : public Node {
public:
	static void showOn(Node &screen);

private:
	static void showChanges(Layout &layout, const CampLevelRow &oldLevel, const CampLevelRow &newLevel);
	void closeAnimated();
	std::shared_ptr<Node> panel;
};
