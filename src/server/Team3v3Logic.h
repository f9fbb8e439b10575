#pragma once
#include "core/Event.h"
#include "net/messages/pt_24.h"
#include "server/SceneRules.h"
#include <array>
#include <set>

class DropItem;
class Monster;
class Obj;
class Role;

// Two camps of three players. Each camp has two statues and a flag, which can only be destroyed in this order. A camp
// loses when its flag is destroyed.
class Team3v3Logic : public SceneRules {
public:
	Team3v3Logic();
	void step(double /*dt*/) override { collectReachedDrops(); }
	void onSceneReady() override { sendCampObjs(); }

private:
	struct Fighter : DATA_TEAM_3V3_RESULT_ITEM {
		int win_streak = 0, add_attack_step = 0;
		bool fallen = false; // defeated and waiting for the respawn
		std::set<ObjId> hurt_by_players; // ids of all players who ever hurt this one
	};
	struct Camp {
		int attack_seq = 1; // number of the camp's object that can be attacked now
		DATA_TEAM_INFO_DETAIL team;
		std::map<int, ObjId> drops; // ids of the camp's pick-ups on the map, by kind
	};

	Camp &camp(int campType) { return camps[campType - 1]; }
	Fighter *findFighter(ObjId id);
	Monster *findAttackableObj(int campType); // the object that can be attacked now; null if it is destroyed
	void sendCampObjs();
	void onTeamsReceived(const SetFlagBattleTeams &teams);
	void onRoleAdded(Obj &role);
	void onFighterHit(Obj &attacker, Obj &victim, double damage);
	void onPlayerKilled(Fighter &killer, Fighter &victim);
	void onFighterDefeated(Fighter &fighter);
	void onRoleDied(Role &role);
	void respawn(ObjId id);
	void onMonsterDied(const Monster &monster);
	void endGame();
	int determineWinner();
	void dropItems();
	void dropItem(int campType, int kind, const std::string &positionKey);
	void onItemCollected(DropItem &item, Role *collector);
	void increaseAttackOfAllPlayers();

	std::array<Camp, 2> camps;
	std::map<ObjId, Fighter> fighters;
	bool over = false;
	int dropCount = 0;
	std::vector<Subscription> events;
};
