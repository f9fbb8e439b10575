/*
 * Shows the current barrier's winning condition with a banner, and passes rescued captives and map
 * progress on to it. The condition has to be created before setInLoopMap is called, which decides
 * whether updateView reports progress each frame.
 */
#include "hud/BarrierCondition.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/BarrierCfg.h"
#include "engine/Action.h"
#include "features/dungeon/DungeonController.h"
#include "hud/PassCondition.h"
#include "scene/Game.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/MonsterEvents.h"
#include "scene/map/MapView.h"

namespace {
constexpr float BANNER_Y = -44; // below the condition that it explains
}

BarrierCondition::BarrierCondition(Node &place) : place(place)
{
	rescueEvents = the<Event>().Register(INBATTLENPC_BE_RESCUED, [this] {
		if(condition)
			condition->onCaptiveRescued();
	});
}

void BarrierCondition::check_and_show_pass_barrier_condition()
{
	const BarrierRow *barrier = the<BarrierCfg>().get(the<DungeonController>().getCurBarrier());
	if(!barrier)
		return;

	condition = PassCondition::create(*barrier);
	// Without a condition the place keeps its children, and the banner, if there is a text, is
	// added to them.
	if(condition) {
		place.removeChildren();
		place.add(condition);
	}
	if(!barrier->pass_condition_desc.empty())
		showBanner(barrier->pass_condition_desc);
}

// Explains the condition. Its display, if there is one, shines meanwhile.
void BarrierCondition::showBanner(const std::string &message)
{
	constexpr int SHINE_EFFECT = 40;
	const auto newBanner = PassCondition::createBanner(message);
	newBanner->setY(BANNER_Y);
	place.add(newBanner);
	// Held weakly, so that setInLoopMap moves the banner only while it exists.
	banner = newBanner;
	if(!condition)
		return;

	const auto shine = SceneEffect::create(SHINE_EFFECT, {.removes = false});
	// The effect is created with removes = false, so this sequence takes it away after the
	// banner's time.
	shine->run(sequence(wait(PassCondition::STAYS + PassCondition::FADES), removeSelf()));
	condition->add(shine);
}

void BarrierCondition::setInLoopMap(bool on)
{
	// The condition is tested for null before it is asked. If any part fails, updateView does
	// nothing.
	showsLoopProgress = on && condition && condition->showsLoopMapProgress() && the<MapView>().isFiniteLoopMap();
	if(!showsLoopProgress)
		return;

	const MainRole *hero = the<Game>().getMainRole();
	condition->showProgressBar(hero ? hero->getPortraitFile() : "");
	// Moves the banner from -44 to -88.
	if(const auto currentBanner = banner.lock())
		currentBanner->setY(2 * BANNER_Y); // makes room for the progress bar
}

void BarrierCondition::updateView()
{
	if(showsLoopProgress)
		condition->setProgress(the<MapView>().getLoopMapPercent());
}
