#pragma once
#include "engine/Node.h"

class Layout;
struct CampLevelRow;

// Shows what a new level of the barracks brings. The next touch closes it.
class CampGrownPanel : public Node {
public:
	static void showOn(Node &screen);

private:
	void showChanges(Layout &form, const CampLevelRow &before, const CampLevelRow &now);
	void closeAnimated();
	std::shared_ptr<Node> panel;
};
