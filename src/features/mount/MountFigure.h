#pragma once
#include "engine/Node.h"

class RoleGraph;

// A mount as screens show it, with the player's hero in its saddle or without. It stands on its place.
class MountFigure : public Node {
public:
	MountFigure(int mountId, bool ridden);

private:
	void seat();

	std::shared_ptr<RoleGraph> mount, rider;
};
