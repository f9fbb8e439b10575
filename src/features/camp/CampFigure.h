#pragma once
#include "battle/show/RoleGraph.h"
#include "features/camp/CampRules.h"

class MenuItem;

// A person in the yard of the barracks. A sign above the head shows what a tap does.
class CampFigure : public RoleGraph {
public:
	static std::shared_ptr<CampFigure> create(int resId, Vec2 position, std::function<void()> onTapped);
	using RoleGraph::RoleGraph;

	void setPosition(Vec2 newPosition) override; // figures lower on the screen are drawn in front
	// Replaces the sign above the head. `withArrow` adds an arrow that attracts the player's attention.
	void showSign(const std::string &frame, bool withArrow = false);
	// The figure walks there and disappears. It ignores taps from now on.
	void walkAwayTo(Vec2 destination, std::function<void()> onArrived = {});
	MenuItem &tapArea() const { return *touch; }

	VisitorSpots::Spot spot; // where a visitor stands

protected:
	void initAfterResLoaded() override;

private:
	std::shared_ptr<MenuItem> touch;
	std::weak_ptr<Node> shadow, sign; // hidden until the figure has loaded
};
