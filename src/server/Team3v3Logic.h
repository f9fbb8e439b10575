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

// Two camps of three players. Each has three objects, which fall one after another: two statues and the flag. Whose
// flag falls has lost.
class Team3v3Logic : public SceneRules {
public:
	Team3v3Logic();
	void step(double dt) override { pickUpNearby(false, dt); }
	void ready() override { sendCampObjs(); }

private:
	struct Fighter : DATA_TEAM_3V3_RESULT_ITEM {
		int win_streak = 0, add_attack_step = 0;
		bool fallen = false; // and will be back
		std::set<ObjId> hurt_by_players; // ever
	};
	struct Camp {
		int attack_seq = 1; // the number of its object that can be hit
		DATA_TEAM_INFO_DETAIL team;
		std::map<int, ObjId> drops; // that lie on the map for it, by kind
	};

	Camp &camp(int which) { return camps[which - 1]; }
	Fighter *fighter(ObjId id);
	Monster *currentObj(int which); // null when it is gone
	void sendCampObjs();
	void teamsKnown(const CCMD24156 &teams);
	void roleAdded(Obj &role);
	void beAttacked(Obj &attacker, Obj &victim, double damage);
	void playerKilled(Fighter &by, Fighter &victim);
	void fall(Fighter &who);
	void diedAlone(Role &role);
	void respawn(ObjId id);
	void monsterDied(const Monster &monster);
	void gameOver();
	int winner();
	void dropItems();
	void drop(int which, int kind, const std::string &place);
	void collected(DropItem &item, Role *by);
	void growAttack();

	std::array<Camp, 2> camps;
	std::map<ObjId, Fighter> fighters;
	bool over = false;
	int lastDrop = 0;
	std::vector<Subscription> events;
};
