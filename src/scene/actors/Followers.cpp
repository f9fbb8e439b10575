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
void tellButton(AssistNPC &general, double seconds)
{
	if(MainRole *hero = general.scene() ? general.scene()->hero() : nullptr)
		hero->showCoolDown(EventType::eAssistSpecialSkill, seconds);
}

void leave(Obj &obj)
{
	if(auto *general = dynamic_cast<AssistNPC *>(&obj))
		general->onSpecialSkillCD = nullptr;
}
}

void Followers::addFollower(Obj &obj)
{
	const auto same = [&](auto &it) { return it.get() == &obj; };
	if(std::any_of(followers.begin(), followers.end(), same))
		return;
	followers.push_back(std::static_pointer_cast<Obj>(obj.shared_from_this()));
	escapeNPCs += obj.getType() == ObjType::eEscapeNPC;
	if(auto *general = dynamic_cast<AssistNPC *>(&obj))
		general->onSpecialSkillCD = [general](double seconds) { tellButton(*general, seconds); };
}

void Followers::removeFollower(Obj &obj)
{
	if(!std::erase_if(followers, [&](auto &it) { return it.get() == &obj; }))
		return;
	leave(obj);
	the<Scene>().events({.type = EventType::eAssistSpecialSkillUpdate, .obj = &obj}); // removes the general's button
}

void Followers::clearFollowers()
{
	for(auto &it : std::exchange(followers, {}))
		leave(*it);
	escapeNPCs = deadEscapeNPCs = 0;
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
