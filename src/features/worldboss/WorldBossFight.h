#pragma once
#include "scene/Bout.h"

class HurtRank;
class Monster;
class Obj;
struct SCMD52005;

// One fight against the world boss. It ends when the player leaves the scene.
class WorldBossFight : public Bout {
public:
	// `opens` and `closes` are the fight's start and end on the game clock, or 0 if that time is already past.
	WorldBossFight(int boss, int64_t bossHp, double opens, double closes);

	void preload(ObjMgr &preloads) override;
	void addHudPanels(Hud &hud) override;
	void onHeroEntered() override;
	void onHeroDied() override;

	void showHurt(const SCMD52005 &told);
	void reviveHero(int64_t hp);
	void isOver();

private:
	Obj *findBoss() const;
	void bossCame(Monster &boss);
	void countDown(bool begun);
	void noteHow(const MainRole &hero);

	int boss; // the boss's id in the scene; before it appears, the id that the server sent on entry
	int64_t bossHp;
	const double opens, closes;
	std::weak_ptr<HurtRank> ranking;
	bool fightsAlone = false; // The hero was fighting automatically until defeated.
};
