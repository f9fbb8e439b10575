#pragma once
#include "net/messages/pt_12.h"
#include "scene/Bout.h"

class AssistNPC;
class Monster;

// A general's state after a fight.
struct ExpeditionSurvivor : DATA_EXPEDITION_HP_INFO {
	int max_cd = 0; // cooldown of the special skill, in seconds
};

// Up to three generals against up to three defenders of a barrier. They fight by themselves, each with a preferred
// target. The player only triggers the generals' special skills. Both sides keep their losses.
class ExpeditionFight : public Bout {
public:
	static constexpr int GENERALS = 3, GAME_TIME = 120; // seconds

	// A fighter. Slots 1 to 3 contain generals, the other slots defenders.
	struct Fighter {
		std::string name;
		int monster_id = 0;
		int general_base_id = 0; // 0 for a defender
		int cd = 0; // remaining cooldown of the special skill from the last fight, in seconds
		DATA_BATTLE_ATTR ba;
		ObjId instId; // set when the fighter is in the scene
		bool fell = false;
	};
	explicit ExpeditionFight(const SCMD12582 &accepted);

	const Fighter *fighter(int slot) const; // null for an empty slot
	AssistNPC *general(int slot) const; // the general in the scene; null for an empty slot, or once defeated

	void preload(ObjMgr &preloads) override;
	void onHeroEntered() override;

private:
	void sendGeneral(int slot, Fighter &who);
	void placeDefender(int slot, Fighter &who);
	Vec2 rank(int slot) const;
	void begin();
	std::vector<ObjId> foesOf(int slot) const;
	void fell(const Monster &who);
	bool anybodyLeft(bool generals) const;
	void finish_game(bool won);
	ExpeditionSurvivor account(const Fighter &general, bool won) const;

	std::map<int, Fighter> fighters;
	Subscription deaths, cut;
};
