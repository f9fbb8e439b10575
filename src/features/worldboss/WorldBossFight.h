#pragma once
#include "scene/Bout.h"

class HurtRank;
class Monster;
class Obj;
using WorldBossDamageRanking = struct SCMD52005;

// One fight against the world boss. It ends when the player leaves the scene.
class WorldBossFight : public Bout {
public:
	// `startTime` and `endTime` are the fight's start and end on the game clock, or 0 if that time is already past.
	WorldBossFight(int bossId, int64_t bossHp, double startTime, double endTime);

	void preloadFighters(ObjMgr &preloads) override;
	void addHudPanels(Hud &hud) override;
	void onHeroEntered() override;
	void onHeroDied() override;

	void showDamageRanking(const WorldBossDamageRanking &message);
	void reviveHero(int64_t hp);
	void onFightEnded();

private:
	Obj *findBoss() const;
	void onBossAppeared(Monster &boss);
	void showCountdown(bool hasBossAppeared);
	void rememberAutoFight(const MainRole &hero);

	int bossId; // the boss's id in the scene; before it appears, the id that the server sent on entry
	int64_t bossHp;
	const double startTime, endTime;
	std::weak_ptr<HurtRank> ranking;
	bool usesAutoFight = false; // The hero was fighting automatically until defeated.
};
