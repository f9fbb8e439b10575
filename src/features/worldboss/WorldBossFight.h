#pragma once
#include "scene/Bout.h"

class HurtRank;
class Monster;
class Obj;
struct SCMD52005;

// One fight against the world boss, until the player is elsewhere.
class WorldBossFight : public Bout {
public:
	// When it begins and ends, on the game clock: 0 for never.
	WorldBossFight(int boss, int64_t bossHp, double opens, double closes);

	void preload(ObjMgr &preloads) override;
	void addPanels(Hud &hud) override;
	void entered() override;
	void heroDied() override;

	void showHurt(const SCMD52005 &told);
	void reviveHero(int64_t hp);
	void isOver();

private:
	Obj *findBoss() const;
	void bossCame(Monster &boss);
	void countDown(bool begun);
	void noteHow(const MainRole &hero);

	int boss; // his id in the scene; until he comes, as far as the server knew it
	int64_t bossHp;
	const double opens, closes;
	std::weak_ptr<HurtRank> ranking;
	bool fightsAlone = false; // the hero did, as long as he stood
};
