#include "scene/actors/Followers.h"
#include "battle/BattleEvent.h"
#include "battle/fighter/Obj.h"
#include "scene/Scene.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/MainRole.h"
#include "scene/brains/Brain.h"
#include <utility>

namespace {
// Shows the cooldown of a general's special skill on the HUD's button for that skill.
void showCoolDownOnButton(AssistNPC &general, double seconds)
{
	MainRole *hero = general.scene() ? general.scene()->hero() : nullptr;
	if(hero)
		hero->showCoolDown(EventType::eAssistSpecialSkill, seconds);
}

void disconnectFromButton(Obj &follower)
{
	if(auto *general = dynamic_cast<AssistNPC *>(&follower))
		general->onSpecialSkillCD = nullptr;
}
}

void Followers::addFollower(Obj &obj)
{
	for(auto &follower : followers)
		if(follower.get() == &obj)
			return;

	followers.push_back(std::static_pointer_cast<Obj>(obj.shared_from_this()));
	if(obj.getType() == ObjType::eEscapeNPC)
		escapeNPCs++;
	if(auto *general = dynamic_cast<AssistNPC *>(&obj))
		general->onSpecialSkillCD = [general](double seconds) { showCoolDownOnButton(*general, seconds); };
}

void Followers::removeFollower(Obj &obj)
{
	const bool wasFollower = std::erase_if(followers, [&](auto &it) { return it.get() == &obj; }) > 0;
	if(!wasFollower)
		return;
	disconnectFromButton(obj);
	the<Scene>().events({.type = EventType::eAssistSpecialSkillUpdate, .obj = &obj}); // removes the general's button
}

void Followers::clearFollowers()
{
	for(auto &it : std::exchange(followers, {}))
		disconnectFromButton(*it);
	escapeNPCs = 0;
	deadEscapeNPCs = 0;
}

void Followers::updateFollowersActArea(const Rect &area)
{
	for(auto &it : followers)
		it->actArea = area;
}

void Followers::startAI()
{
	for(auto &it : followers)
		if(it->brain)
			it->brain->start();
}

void Followers::stopAI()
{
	for(auto &it : followers)
		if(it->brain)
			it->brain->stop();
}
