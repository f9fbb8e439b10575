#pragma once
#include "battle/show/Graph.h"
#include "core/Event.h"

// a figure has reached the end of its walk
inline constexpr EventName<> ON_MULTI_PLAYER_RUNEND{"ON_MULTI_PLAYER_RUNEND"};

// A character or another figure that a screen shows outside a fight. It stands, plays a requested movement, and stands
// again.
class RoleGraph : public Graph {
public:
	using Arrival = std::function<void(RoleGraph &)>;

	// `initDone` is called once, a moment after the figure has loaded, but never if its file is missing.
	static std::shared_ptr<RoleGraph> create(int resId, std::function<void()> initDone = {});
	using Graph::Graph;

	void walkTo(Vec2 to, Arrival onArrived = {}); // replaces the current walk

protected:
	void initAfterResLoaded() override;
	void animationHandler(const std::string &movement) override;

	float speed = 620; // units a second

private:
	std::function<void()> mInitDoneCB;
};
