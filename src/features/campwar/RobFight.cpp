#include "features/campwar/RobFight.h"
#include "features/duel/Rival.h"
#include "features/role/RoleController.h"
#include "hud/BoutClock.h"
#include "hud/Hud.h"
#include "net/GameSocket.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/Victory.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "scene/actors/MonsterEvents.h"
#include "scene/brains/Brain.h"
#include <utility>

namespace {
// Id for a copy of the player's own hero. The player's id can't be used, since the hero in the scene already has it.
constexpr ObjId OWN_COPY_ID{227};

// The copies at the flanks stand in pairs, one pair behind the other.
Vec2 getFlankPosition(size_t index)
{
	constexpr Vec2 FIRST_PAIR[] = {{2000, 100}, {2000, 300}};
	constexpr float PAIR_DISTANCE = 150;
	return FIRST_PAIR[index % 2] + Vec2{PAIR_DISTANCE * (index / 2), 0};
}
}

// Subscribes to events before the fight begins, because the scene's own monsters may appear before the hero.
RobFight::RobFight(int key) : Bout("campwar.exit_campwar_scene"), key(key)
{
	keepSubscription(the<Event>().Register(ON_SCENE_MON_ADDED, [this](Obj &monster) {
		monster.side.camp = CampType::DEFENDER;
		enemies.insert(monster.getInstID());
		if(hasHeroEntered) // otherwise the monster starts to fight later, together with all others
			monster.brain->start();
	}));
	keepSubscription(the<Event>().Register(ON_MONSTER_REAL_DEATH,
										   [this](const Monster &monster) { enemies.erase(monster.getInstID()); }));
}

void RobFight::onHeroEntered()
{
	MainRole *hero = the<Scene>().hero();
	if(!hero)
		return;
	hero->side.camp = CampType::ATTACKER;
	keepSubscription(
		the<Event>().Register(ON_ROLE_DEATH, whileAlive(*this, [this](const Role &role) { onDefeated(role); })));

	constexpr double FIGHT_SECONDS = 180;
	setDisplayedTime(FIGHT_SECONDS, Count::down);
	the<Scene>().callLater(FIGHT_SECONDS, whileAlive(*this, [this] { sendResult(RobberyResult::RESULT_LOSE); }));

	hasHeroEntered = true;
	placeDefenders();
}

void RobFight::addHudPanels(Hud &hud)
{
	hud.node("nodeTopCenter").addNew<PlateClock>();
}

void RobFight::addDefenders(const std::vector<DATA_CAMP_WAR_DEFENDER_INFO> &defenders)
{
	waitingDefenders.insert(waitingDefenders.end(), defenders.begin(), defenders.end());
	if(hasHeroEntered)
		placeDefenders();
}

void RobFight::placeDefenders()
{
	constexpr Vec2 OWN_COPY_POSITION{2500, 200};
	const auto newDefenders = std::exchange(waitingDefenders, {});
	for(auto &defender : newDefenders) {
		Rival rival = createRival(defender);
		Vec2 position;
		if(rival.player_id == the<RoleController>().getRoleID()) {
			rival.player_id = OWN_COPY_ID;
			position = OWN_COPY_POSITION;
		} else {
			position = getFlankPosition(copiesAtFlanks);
			copiesAtFlanks++;
		}
		rival.x = position.x;
		rival.y = position.y;

		const auto copy = addCopyToScene(rival);
		copy->side.camp = CampType::DEFENDER;
		copy->turnLeft();
		copy->AIStart();
		enemies.insert(copy->getInstID());
	}
}

// The player wins if the last enemy to be defeated is a copy. If it is one of the scene's own monsters, the fight goes
// on until the time is up, and the player loses.
void RobFight::onDefeated(const Obj &fighter)
{
	if(fighter.getType() == ObjType::eMainRole)
		return sendResult(RobberyResult::RESULT_LOSE);
	const bool wasEnemy = enemies.erase(fighter.getInstID()) > 0;
	if(wasEnemy && enemies.empty())
		sendResult(RobberyResult::RESULT_WIN);
}

void RobFight::sendResult(RobberyResult::Value result)
{
	if(stopFight())
		the<GameSocket>().send(ReportRobbery{key, result});
}

void RobFight::showRobberyResult(const RobberyReported &result)
{
	rewards = result.rob_rewards;
	showCampaignResult(result.result == RobberyResult::RESULT_WIN);
}

void RobFight::onNextAreaEntered()
{
	the<GameSocket>().send(EnterNextRobberyArea{key});
}

Victory RobFight::getVictoryRewards()
{
	return {.rewards = rewards};
}

void RobFight::giveUp()
{
	sendResult(RobberyResult::RESULT_LOSE);
	leave();
}
