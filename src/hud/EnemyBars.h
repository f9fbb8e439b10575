#pragma once
#include "hud/BuffIcons.h"
#include "net/ObjId.h"
#include <array>
#include <string>

class HPBarMove;
class Hud;
class Label;
class Role;

// Shows the enemy that the hero fights, with its buffs: a common enemy with one life bar, or a boss with several layers
// of life.
class EnemyBars {
public:
	explicit EnemyBars(Hud &hud);

	// `wasAttacked` is false if the enemy's life has changed without an attacker.
	void onMonsterLifeChanged(const Obj &monster, bool wasAttacked);
	void onRoleHit(const Role &role); // for other players, in the camp war
	void updateBuffs(); // once a frame
	void hideAndForgetEnemy(); // for a new map, on which monster ids are reused

private:
	void showMonsterLife(const Obj &monster, bool wasAttacked);
	void showIdentity(Node &bar, const std::string &name, int level, const std::string &headFile, float headSize) const;
	void showOnly(Node &bar) const;
	void hideAfterDeath(Node &bar) const;
	void updateBossLife(const Obj &boss);

	Node &monster, &boss;
	HPBarMove *mMonHpProgress = nullptr;
	std::array<HPBarMove *, 6> mBossHpProgress{}; // the sixth is for the lowest layer
	Label &labelBossHpProgressNum;
	BuffIcons buffs;
	ObjId mCurrentMonInstID; // the enemy whose bar is visible; 0 for none
	ObjId mCurrentMonInstIDBuff; // the enemy whose buffs are shown beside its bar
	double bossStaysUntil = 0; // game time until which common enemies don't replace the boss
};
