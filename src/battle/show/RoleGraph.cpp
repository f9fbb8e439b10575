#include "battle/show/RoleGraph.h"
#include "engine/Action.h"
#include "engine/Armature.h"

namespace {
constexpr float ARRIVED = 10; // distance at which the figure counts as arrived
constexpr double FIRST_LOOK = 0.02; // seconds between loading and the callback
}

std::shared_ptr<RoleGraph> RoleGraph::create(int resId, std::function<void()> initDone)
{
	auto made = std::make_shared<RoleGraph>(resId);
	made->mInitDoneCB = std::move(initDone);
	made->loadAnimate();
	return made;
}

void RoleGraph::initAfterResLoaded()
{
	if(curMovement.empty())
		runAnimation("stand");
	if(mInitDoneCB && getArmature() && the<Armatures>().isLoaded(getArmature()->armatureName()))
		run(sequence(wait(FIRST_LOOK), call(mInitDoneCB)));
}

void RoleGraph::animationHandler(const std::string &)
{
	runAnimation("stand");
}

// Walks to a position. The last step is shortened, so that the figure doesn't run past it after a long frame.
void RoleGraph::walkTo(Vec2 to, Arrival onArrived)
{
	runAnimation("run");
	to.x > position().x ? turnRight() : turnLeft();
	everyFrame([=, this](double dt) {
		const Vec2 way = to - position();
		const float left = way.length();
		if(left >= ARRIVED)
			return setPosition(position() + way * (std::min(left, speed * float(dt)) / left));
		setPosition(to);
		stopEveryFrameCallback();
		runAnimation("stand");
		if(onArrived)
			onArrived(*this);
		the<Event>().Trigger(ON_MULTI_PLAYER_RUNEND);
	});
}
