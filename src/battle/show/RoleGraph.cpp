#include "battle/show/RoleGraph.h"
#include "engine/Action.h"
#include "engine/Armature.h"

std::shared_ptr<RoleGraph> RoleGraph::create(int resId, std::function<void()> initDone)
{
	auto figure = std::make_shared<RoleGraph>(resId);
	figure->mInitDoneCB = std::move(initDone);
	figure->loadAnimate();
	return figure;
}

void RoleGraph::initAfterResLoaded()
{
	constexpr double CALLBACK_DELAY_SECONDS = 0.02;
	if(curMovement.empty())
		runAnimation("stand");
	const bool hasBody = getArmature() && the<Armatures>().isLoaded(getArmature()->armatureName());
	if(mInitDoneCB && hasBody)
		run(sequence(wait(CALLBACK_DELAY_SECONDS), call(mInitDoneCB)));
}

void RoleGraph::animationHandler(const std::string &)
{
	runAnimation("stand");
}

// Walks to a position. The last step is shortened, so that the figure doesn't run past it after a long frame.
void RoleGraph::walkTo(Vec2 to, Arrival onArrived)
{
	constexpr float ARRIVAL_DISTANCE = 10; // at this distance, the figure counts as arrived
	runAnimation("run");
	if(to.x > position().x)
		turnRight();
	else
		turnLeft();

	everyFrame([=, this](double dt) {
		const Vec2 distance = to - position();
		const float length = distance.length();
		if(length >= ARRIVAL_DISTANCE) {
			const float step = std::min(length, speed * float(dt));
			return setPosition(position() + distance * (step / length));
		}

		setPosition(to);
		stopEveryFrameCallback();
		runAnimation("stand");
		if(onArrived)
			onArrived(*this);
		the<Event>().Trigger(ON_MULTI_PLAYER_RUNEND);
	});
}
