#include "scene/actors/Followers.h"
#include "battle/BattleEvent.h"
#include "battle/fighter/Obj.h"
#include "core/Random.h"
#include "features/dungeon/DungeonController.h"
#include "scene/Scene.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/EscapeNPC.h"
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

bool canStillFight(const Obj &follower)
{
	const auto *general = dynamic_cast<const AssistNPC *>(&follower);
	const bool isDead = follower.attr.hp <= 0 && follower.attr.hpLim > 0; // traps have no life, but aren't dead
	return !isDead && (!general || general->checkDuration());
}

// Where the map has placed this follower; empty if he doesn't come from the map.
std::optional<Vec2> getPlaceOnMap(const Obj &follower)
{
	if(const auto *escort = dynamic_cast<const EscapeNPC *>(&follower))
		return escort->ptOrigPos;
	if(const auto *general = dynamic_cast<const AssistNPC *>(&follower))
		return general->entrance.getInitialPosition();
	return {};
}

// On the first map of a barrier (campaign level), followers are in the right place already.
bool mustComeAlong(const Obj &follower)
{
	const bool canWalk = follower.mSpeed > 0;
	return canWalk && the<DungeonController>().getCurBarrierOrder() != 1;
}

Vec2 chooseRandomPlace(const Rect &area, Vec2 heroPosition)
{
	constexpr int MAX_DISTANCE = 150; // from the hero, to either side
	auto &random = the<GameRandom>();
	const float x = heroPosition.x + random.fromOneTo(2 * MAX_DISTANCE + 1) - MAX_DISTANCE - 1;
	const float y = area.y + (area.height >= 1 ? random.fromOneTo(area.height) : 0);
	return {x, y};
}

void joinScene(Obj &follower)
{
	the<Scene>().objJoinScene(std::static_pointer_cast<Obj>(follower.shared_from_this()));
	follower.interruptAndStand(); // the follower may still have an act from the last map
	if(follower.brain)
		follower.brain->reset();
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

void Followers::enterArea(const Rect &area, Vec2 heroPosition)
{
	for(auto &follower : std::vector(followers)) {
		if(!canStillFight(*follower)) {
			removeFollower(*follower);
			continue;
		}
		const Vec2 randomPlace = chooseRandomPlace(area, heroPosition);
		if(mustComeAlong(*follower))
			follower->setPosition(getPlaceOnMap(*follower).value_or(randomPlace));
		if(!follower->scene())
			joinScene(*follower);
	}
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
