#include "scene/BodyChanges.h"
#include "core/Log.h"
#include "features/story/StoryMgr.h"
#include "hud/Huds.h"
#include "scene/Dress.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"
#include "scene/brains/Brain.h"
#include <utility>

namespace {
void joinScene(MainRole &newBody, bool fightsAutomatically)
{
	the<Scene>().objJoinScene(std::static_pointer_cast<Obj>(newBody.shared_from_this()));
	if(!newBody.isBodyChanged())
		dress(newBody, getHeroEquipment()); // the figure has lost its equipment when it left the scene
	newBody.interruptAndStand(); // the body may still have an act from its last use
	if(fightsAutomatically)
		newBody.AIStart();
	else
		newBody.AIStop();
}

void returnToOwnBody()
{
	MainRole *hero = the<Game>().getMainRole();
	if(hero->attr.hp > 0) // a dead hero keeps the body
		hero->unchangeBody();
}
}

void BodyChanges::mainRoleChangeBody(std::shared_ptr<MainRole> newBody, std::optional<double> seconds)
{
	const MainRole *hero = the<Game>().getMainRole();
	if(!hero)
		return ccwarn("Game.mainRoleChangeBody: no main role yet");
	if(nextHeroBody)
		return ccwarn("Game.mainRoleChangeBody: pending not handled");
	nextHeroBody = {std::move(newBody), seconds};
	if(!hero->scene())
		apply();
}

void BodyChanges::otherRoleChangeBody(Obj &last, std::shared_ptr<Obj> newBody)
{
	nextOtherBodies.push_back({last.getInstID(), std::move(newBody)});
}

void BodyChanges::apply()
{
	const auto heroBody = std::exchange(nextHeroBody, std::nullopt);
	if(heroBody && !the<Game>().getMainRole()->isPlayingVictoryPose())
		changeHeroBody(*heroBody);

	if(nextOtherBodies.empty())
		return;
	const OtherBody otherBody = std::move(nextOtherBodies.front());
	nextOtherBodies.pop_front();
	changeOtherBody(otherBody);
}

void BodyChanges::changeHeroBody(const HeroBody &next)
{
	MainRole &oldBody = *the<Game>().getMainRole(), &newBody = *next.body;
	const Vec2 position = oldBody.position();
	const bool isInScene = oldBody.scene();
	const bool fightsAutomatically = oldBody.isAIActive();

	oldBody.unlistenJoystick();
	newBody.subArea = oldBody.subArea; // obstacles divide the area, and the new body has to stay in the same part
	// Stories block the joystick, and one may have begun or ended since the hero last had this body.
	newBody.mIgnoreJs = oldBody.mIgnoreJs;
	if(isInScene)
		the<Scene>().objLeaveScene(oldBody);

	the<Game>().setMainRole(next.body); // may destroy the old body
	newBody.turnRight();
	newBody.setPosition(position);
	newBody.clearAtkInput();
	newBody.buffs.isDisplayOutdated = true; // the HUD still shows the buffs of the old body
	if(isInScene)
		joinScene(newBody, fightsAutomatically);

	const bool startsTimer = next.seconds && !the<StoryMgr>().isPlayingStory();
	the<Huds>().mainRoleChangeBody(next.seconds, startsTimer, returnToOwnBody);
}

void BodyChanges::changeOtherBody(const OtherBody &next)
{
	auto &scene = the<Scene>();
	Obj *oldBody = scene.findObj(next.id);
	if(!oldBody)
		return;
	next.body->setPosition(oldBody->position());
	scene.objLeaveScene(*oldBody);
	scene.objJoinScene(next.body);
}
