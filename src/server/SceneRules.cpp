/*
 * Adds the rules that only some kinds of scenes have, and finds the players who collect drops.
 * createSceneRules turns the scene type into one rules object or none. The rules defined here
 * mostly react to events and messages: they set sides, enemies and brains when fighters join or a
 * round starts. AbyssLogic also works in every step, handing drops to nearby players through
 * ServerLogic::collect. Listeners for socket messages keep a pointer to their rules object, so it
 * has to live as long as messages can arrive.
 */
#include "server/SceneRules.h"
#include "config/Registry.h"
#include "core/Log.h"
#include "net/messages/pt_40.h"
#include "net/messages/pt_58.h"
#include "scene/Scene.h"
#include "scene/SceneEvents.h"
#include "scene/actors/DropItem.h"
#include "scene/actors/Role.h"
#include "scene/brains/RoleBrain.h"
#include "server/ServerLogic.h"
#include "server/ServerSocket.h"
#include "server/Team3v3Logic.h"

namespace {
// Settings that limit how often a floating fighter can be thrown up again.
constexpr const char *REFLOATS_PVP = "battleConf.totalRefloatLimPVP",
					 *REFLOATS_QIECUO = "battleConf.totalRefloatLimQiecuo";

// Attacks never interrupt a boss.
class BossLogic : public SceneRules {
	Subscription monsters = the<Event>().Register(ON_SCENE_MON_ADDED, [](Obj &obj) {
		// The brain starts last, when the scene's settings and the override are already in place.
		dynamic_cast<Monster &>(obj).initSceneConfig();
		obj.superBodyOverride = true;
		obj.brain->start();
	});
};

// Splits the heroes into defenders and attackers. The camp is chosen when a hero joins, so
// SetGuildBattleSides has to arrive first; it doesn't change heroes who are already in the scene.
class GuildBattleFinalLogic : public SceneRules {
public:
	GuildBattleFinalLogic()
	{
		ccinfo("GuildBattleFinalLogic.start");
		the<ServerSocket>().addMessageListener<SetGuildBattleSides>([this](const SetGuildBattleSides &message) {
			ccinfo("handlerMatchingData");
			cclog("%s", messageToText(message));
			sides = message;
		});
	}

private:
	void setCamp(Obj &role) const
	{
		const auto isIn = [&](auto &playerIds) {
			return std::find(playerIds.begin(), playerIds.end(), role.getInstID()) != playerIds.end();
		};
		// A player on both lists becomes a defender; one on neither list keeps the camp he has.
		if(isIn(sides.defender_player_id_list))
			role.side.camp = CampType::DEFENDER;
		else if(isIn(sides.attacker_player_id_list))
			role.side.camp = CampType::ATTACKER;
	}

	SetGuildBattleSides sides;
	Subscription roles = the<Event>().Register(ON_SCENE_ROLE_ADDED, [this](Obj &role) { setCamp(role); });
	Subscription monsters = the<Event>().Register(ON_SCENE_MON_ADDED, [](Obj &monster) { monster.brain->start(); });
};

void makeEnemyOfAllRoles(Obj &role, const char *refloatsSetting)
{
	role.side.enemyType = ObjType::eRole;
	role.refloats.limit = the<Registry>().get(refloatsSetting, 0);
}

// All players are enemies of each other.
class DuelLogic : public SceneRules {
public:
	explicit DuelLogic(const char *refloatsSetting)
	{
		// The lambda copies only the pointer, so the name of the setting must outlive this object,
		// as the constants above do.
		roles =
			the<Event>().Register(ON_SCENE_ROLE_ADDED, [=](Obj &role) { makeEnemyOfAllRoles(role, refloatsSetting); });
	}

private:
	Subscription roles;
};

// Duels between two players, in rounds that the game server starts and ends.
class MarsPromotionLogic : public SceneRules {
public:
	MarsPromotionLogic()
	{
		the<ServerSocket>().addMessageListener<StartKnockoutRound>([this](const StartKnockoutRound &message) {
			// Counted before the fighters are prepared, because restartAI remembers the number of
			// the round that it belongs to.
			round++;
			prepareFighter(message.player_a);
			prepareFighter(message.player_b);
		});
		the<ServerSocket>().addMessageListener<FinishKnockoutRound>(
			[this](const FinishKnockoutRound &) { endRound(); });
	}

private:
	void prepareFighter(const DATA_MARS_DEFENDER &fighter)
	{
		auto *role = dynamic_cast<Role *>(the<Scene>().findObj(fighter.id));
		if(!role)
			return;
		// Buffs end before the attributes are set, so that the values from the game server have
		// the last word.
		role->buffs.endAll();
		role->apply_data_battle_attr(fighter.battle_attr);
		role->setPosition(fighter.x, fighter.y);
		makeEnemyOfAllRoles(*role, REFLOATS_PVP);
		role->resetState();
		role->superBody.clear();

		const bool isRobot = fighter.is_robot == 1;
		if(isRobot)
			restartAI(*role);
	}

	void restartAI(Role &role)
	{
		constexpr double START_SIGNAL_SECONDS = 3; // the clients show a start signal for this time
		// Example: the start makes `round` 1, which the delayed call remembers. If the round ends
		// within 3 seconds, `round` is 2, or 3 once the next one starts, and the call does
		// nothing.
		role.AIStop();
		role.callLater(START_SIGNAL_SECONDS, [this, &role, startedRound = round] {
			if(round == startedRound) // otherwise the round has already ended
				role.AIStart();
		});
	}

	void endRound()
	{
		round++;
		for(Obj *obj : the<Scene>().findObjsByType(ObjType::eRole)) {
			obj->side.enemyType.reset();
			obj->brain->stop();
		}
	}

	int round = 0; // counts the starts and ends of rounds
};

// Returns a living player who stands near the drop; null if there is none.
Role *findCollector(const std::vector<Obj *> &roles, const Obj &drop)
{
	// Measured per axis, so the reach is a square: for a drop at (100, 100), a hero at (149, 51)
	// is near, one at (150, 100) isn't. If several are near, the first in the list gets it.
	constexpr float MAX_DISTANCE = 50;
	for(Obj *role : roles) {
		const Vec2 distance = role->position() - drop.position();
		const bool isNear = std::abs(distance.x) < MAX_DISTANCE && std::abs(distance.y) < MAX_DISTANCE;
		if(isNear && role->attr.hp > 0)
			return dynamic_cast<Role *>(role);
	}
	return nullptr;
}

struct UnreachedTime { // how long a drop has been lying on the ground without a player near it
	double seconds = 0;
};

// Players collect rewards by walking near them. Rewards that nobody reaches are collected automatically. Drops with a
// temporary effect are left lying.
class AbyssLogic : public SceneRules {
public:
	void step(double dt) override
	{
		const auto roles = the<Scene>().getAreaObjsByType(ObjType::eRole);
		for(Obj *obj : the<Scene>().getAreaObjsByType(ObjType::eDropItem))
			if(isPermanentReward(obj->mTpltID))
				collectWhenDue(dynamic_cast<DropItem &>(*obj), roles, dt);
	}

private:
	static void collectWhenDue(DropItem &reward, const std::vector<Obj *> &roles, double dt)
	{
		constexpr double MAX_UNREACHED_SECONDS = 3;
		if(Role *collector = findCollector(roles, reward))
			return the<ServerLogic>().collect(reward, collector);

		double &unreachedSeconds = reward.attachedData<UnreachedTime>().seconds;
		// Only frames without a player nearby are counted. With steps of 0.5 seconds, six give
		// exactly 3, which isn't enough yet; the seventh collects the drop for nobody.
		unreachedSeconds += dt;
		if(unreachedSeconds > MAX_UNREACHED_SECONDS)
			the<ServerLogic>().collect(reward, nullptr);
	}

	// After the last area nobody has to walk to the rewards: those of the whole scene, not just of
	// the current area, are collected without waiting and without a collector.
	Subscription passed = the<Event>().Register(ON_REMOTE_PASS_DUNGEON, [] {
		for(Obj *obj : the<Scene>().findObjsByType(ObjType::eDropItem))
			if(isPermanentReward(obj->mTpltID))
				the<ServerLogic>().collect(dynamic_cast<DropItem &>(*obj), nullptr);
	});
};
}

// Unlike AbyssLogic, this takes drops with a temporary effect too and has no time limit, so a drop
// that nobody reaches stays.
void collectReachedDrops()
{
	const auto roles = the<Scene>().getAreaObjsByType(ObjType::eRole);
	for(Obj *drop : the<Scene>().getAreaObjsByType(ObjType::eDropItem))
		if(Role *collector = findCollector(roles, *drop))
			the<ServerLogic>().collect(dynamic_cast<DropItem &>(*drop), collector);
}

std::unique_ptr<SceneRules> createSceneRules(int sceneType)
{
	switch(sceneType) {
	case SceneType::stGuildBattleQualify: ccinfo("GuildBattleQualifyLogic.start"); [[fallthrough]];
	case SceneType::stWorldBoss: return std::make_unique<BossLogic>();
	case SceneType::stGuildBattleFinal: return std::make_unique<GuildBattleFinalLogic>();
	case SceneType::stPVP:
	case SceneType::stMarsSelection:
	case SceneType::stCsMarsSelection: return std::make_unique<DuelLogic>(REFLOATS_PVP);
	case SceneType::stQiecuo: return std::make_unique<DuelLogic>(REFLOATS_QIECUO);
	case SceneType::stMarsPromotion:
	case SceneType::stCsMarsPromotion: return std::make_unique<MarsPromotionLogic>();
	case SceneType::stTeam3V3: return std::make_unique<Team3v3Logic>();
	case SceneType::stAbyss: return std::make_unique<AbyssLogic>();
	default: return nullptr;
	}
}
