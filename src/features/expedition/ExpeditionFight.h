#pragma once
#include "net/messages/pt_12.h"
#include "scene/Bout.h"

class AssistNPC;
class Monster;

// What is left of a general after a fight.
struct ExpeditionSurvivor : DATA_EXPEDITION_HP_INFO {
	int max_cd = 0; // of his special skill, in seconds
};

// Up to three generals against up to three who hold a barrier. They fight by themselves, each with somebody whom he
// goes for first; the hero watches and only calls out their special skills. Whatever it costs, both sides keep.
class ExpeditionFight : public Bout {
public:
	static constexpr int GENERALS = 3, GAME_TIME = 120; // seconds

	// Who fights, by slot: generals in the first three, defenders in the others.
	struct Fighter {
		std::string name;
		int monster_id = 0;
		int general_base_id = 0; // 0 for a defender
		int cd = 0; // what his special skill still rests since the last fight
		DATA_BATTLE_ATTR ba;
		ObjId instId; // once he stands there
		bool fell = false;
	};
	explicit ExpeditionFight(const SCMD12582 &accepted);

	const Fighter *fighter(int slot) const; // null when nobody fights there
	AssistNPC *general(int slot) const; // as he stands there; null, too, once he has fallen

	void preload(ObjMgr &preloads) override;
	void entered() override;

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
