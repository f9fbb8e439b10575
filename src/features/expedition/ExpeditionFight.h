#pragma once
#include "net/messages/pt_12.h"
#include "scene/Bout.h"

class AssistNPC;
class Monster;

// A general's state after a fight; one without life was defeated.
struct GeneralAfterFight : DATA_EXPEDITION_HP_INFO {
	int max_cd = 0; // cooldown of the special skill, in seconds
};

// Up to three generals against up to three defenders of a barrier. They fight by themselves, each with a preferred
// target. The player only triggers the generals' special skills. Both sides keep their losses.
class ExpeditionFight : public Bout {
public:
	static constexpr int GENERALS = 3, GAME_TIME = 120; // GAME_TIME in seconds

	// A fighter. Slots 1 to 3 contain generals, the other slots defenders.
	struct Fighter {
		std::string name;
		int monster_id = 0;
		int general_base_id = 0; // 0 for a defender
		int cd = 0; // remaining cooldown of the special skill from the last fight, in seconds
		DATA_BATTLE_ATTR ba;
		ObjId instId; // set when the fighter is in the scene
		bool isDefeated = false;
	};
	explicit ExpeditionFight(const ExpeditionBarrierChallenged &accepted);

	const Fighter *getFighter(int slot) const; // null for an empty slot
	AssistNPC *findGeneral(int slot) const; // the general in the scene; null for an empty slot, or once defeated

	void preloadFighters(ObjMgr &preloads) override;
	void onHeroEntered() override;

private:
	void placeGeneral(int slot, Fighter &fighter);
	void placeDefender(int slot, Fighter &fighter);
	Vec2 getStartPosition(int slot) const;
	void startFighters();
	std::vector<ObjId> getPreferredTargets(int slot) const;
	void onDefeated(const Monster &monster);
	void finish_game(bool hasWon);
	GeneralAfterFight getGeneralAfterFight(const Fighter &fighter, bool hasWon) const;

	std::map<int, Fighter> fighters; // by slot
	Subscription deaths, disconnects;
};
