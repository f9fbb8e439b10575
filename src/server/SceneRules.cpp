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
constexpr const char *REFLOATS_PVP = "battleConf.totalRefloatLimPVP",
					 *REFLOATS_QIECUO = "battleConf.totalRefloatLimQiecuo";

// Attacks never interrupt a boss.
class BossLogic : public SceneRules {
	Subscription monsters = the<Event>().Register(ON_SCENE_MON_ADDED, [](Obj &obj) {
		dynamic_cast<Monster &>(obj).initSceneConfig();
		obj.superBodyOverride = true;
		obj.brain->start();
	});
};

class GuildBattleFinalLogic : public SceneRules {
public:
	GuildBattleFinalLogic()
	{
		ccinfo("GuildBattleFinalLogic.start");
		the<ServerSocket>().addMessageListener<CCMD40208>([this](const CCMD40208 &told) {
			ccinfo("handlerMatchingData");
			cclog("%s", messageToText(told));
			sides = told;
		});
	}

private:
	void takeSide(Obj &role) const
	{
		const auto among = [&](auto &list) {
			return std::find(list.begin(), list.end(), role.getInstID()) != list.end();
		};
		if(among(sides.defender_player_id_list))
			role.side.camp = CampType::DEFENDER;
		else if(among(sides.attacker_player_id_list))
			role.side.camp = CampType::ATTACKER;
	}

	CCMD40208 sides;
	Subscription roles = the<Event>().Register(ON_SCENE_ROLE_ADDED, [this](Obj &role) { takeSide(role); });
	Subscription monsters = the<Event>().Register(ON_SCENE_MON_ADDED, [](Obj &monster) { monster.brain->start(); });
};

void makeEverybodysEnemy(Obj &role, const char *refloats)
{
	role.side.enemyType = ObjType::eRole;
	role.refloats.limit = the<Registry>().get(refloats, 0);
}

// All players are enemies of each other.
class DuelLogic : public SceneRules {
public:
	explicit DuelLogic(const char *refloats)
		: roles(the<Event>().Register(ON_SCENE_ROLE_ADDED, [=](Obj &role) { makeEverybodysEnemy(role, refloats); }))
	{
	}

private:
	Subscription roles;
};

// Duels between two players, in rounds that the game server starts and ends.
class MarsPromotionLogic : public SceneRules {
public:
	MarsPromotionLogic()
	{
		the<ServerSocket>().addMessageListener<CCMD58011>([this](const CCMD58011 &both) {
			round++;
			fight(both.player_a);
			fight(both.player_b);
		});
		the<ServerSocket>().addMessageListener<CCMD58013>([this](const CCMD58013 &) { cease(); });
	}

private:
	void fight(const DATA_MARS_DEFENDER &who)
	{
		constexpr double SIGN = 3; // seconds in which the clients show the start signal
		auto *role = dynamic_cast<Role *>(the<Scene>().findObj(who.id));
		if(!role)
			return;
		role->buffs.endAll();
		role->apply_data_battle_attr(who.battle_attr);
		role->setPosition(who.x, who.y);
		makeEverybodysEnemy(*role, REFLOATS_PVP);
		role->resetState();
		role->superBody.clear();
		if(who.is_robot != 1)
			return;
		role->AIStop();
		role->callLater(SIGN, [this, role, mine = round] {
			if(mine == round)
				role->AIStart();
		});
	}

	void cease()
	{
		round++;
		for(Obj *obj : the<Scene>().findObjsByType(ObjType::eRole)) {
			obj->side.enemyType.reset();
			obj->brain->stop();
		}
	}

	int round = 0;
};

// Players collect rewards by walking near them. Rewards that nobody reaches are collected automatically.
class AbyssLogic : public SceneRules {
public:
	void step(double dt) override { collectNearbyDrops(true, dt); }

private:
	Subscription passed = the<Event>().Register(ON_REMOTE_PASS_DUNGEON, [] {
		for(Obj *obj : the<Scene>().findObjsByType(ObjType::eDropItem))
			if(isPermanentReward(obj->mTpltID))
				the<ServerLogic>().collect(dynamic_cast<DropItem &>(*obj), nullptr);
	});
};

struct Waiting { // how long a drop has been lying on the ground
	double seconds = 0;
};
}

void collectNearbyDrops(bool collectsUnreached, double dt)
{
	constexpr float NEAR = 50;
	constexpr double PATIENCE = 3; // seconds until a reward is collected without a player
	const auto roles = the<Scene>().getAreaObjsByType(ObjType::eRole);
	for(Obj *drop : the<Scene>().getAreaObjsByType(ObjType::eDropItem)) {
		if(collectsUnreached && !isPermanentReward(drop->mTpltID))
			continue;
		const auto takes = [&](const Obj *role) {
			const Vec2 off = role->position() - drop->position();
			return role->attr.hp > 0 && std::abs(off.x) < NEAR && std::abs(off.y) < NEAR;
		};
		const auto by = std::find_if(roles.begin(), roles.end(), takes);
		if(by != roles.end())
			the<ServerLogic>().collect(dynamic_cast<DropItem &>(*drop), dynamic_cast<Role *>(*by));
		else if(collectsUnreached && (drop->attachedData<Waiting>().seconds += dt) > PATIENCE)
			the<ServerLogic>().collect(dynamic_cast<DropItem &>(*drop), nullptr);
	}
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
