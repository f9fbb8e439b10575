#pragma once
#include "battle/show/Graph.h"
#include "core/Event.h"

inline constexpr EventName<> ON_MULTI_PLAYER_RUNEND{"ON_MULTI_PLAYER_RUNEND"}; // one of them has arrived

// A player, or any other figure, as screens show it. It has nothing of a fighter: it stands, does what it is asked to
// and stands again.
class RoleGraph : public Graph {
public:
	using Arrival = std::function<void(RoleGraph &)>;

	// `initDone` is called once, a moment after the figure has loaded; never when there is none.
	static std::shared_ptr<RoleGraph> create(int resId, std::function<void()> initDone = {});
	using Graph::Graph;

	void walkTo(Vec2 to, Arrival there = {}); // in place of the way it was on

protected:
	void initAfterResLoaded() override;
	void animationHandler(const std::string &movement) override;

	float speed = 620; // units a second

private:
	std::function<void()> mInitDoneCB;
};
