#pragma once
#include "battle/show/RoleGraph.h"
#include "features/camp/CampRules.h"

class MenuItem;

// Somebody in the yard of the barracks, with a sign over his head that tells what a tap on him brings.
class CampFigure : public RoleGraph {
public:
	static std::shared_ptr<CampFigure> create(int resId, Vec2 at, std::function<void()> tapped);
	using RoleGraph::RoleGraph;

	void setPosition(Vec2 to) override; // who is nearer stands in front
	// In place of the one before; with an arrow when it calls the player.
	void showSign(const std::string &frame, bool calls = false);
	void leaveFor(Vec2 to, std::function<void()> there = {}); // and is gone; nobody can tap him any more
	MenuItem &reach() const { return *touch; } // what of him can be tapped

	VisitorSpots::Spot spot; // of a visitor

protected:
	void initAfterResLoaded() override;

private:
	std::shared_ptr<MenuItem> touch;
	std::weak_ptr<Node> shadow, sign; // neither shows before he does
};
