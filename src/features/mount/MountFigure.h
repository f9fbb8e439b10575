#pragma once
#include "engine/Node.h"

class RoleGraph;

// A mount for display on a screen, with or without the hero in the saddle. Its feet are at the node's position.
class MountFigure : public Node {
public:
	MountFigure(int mountId, bool withRider);

private:
	void seatRider();

	std::shared_ptr<RoleGraph> mount, rider;
};
