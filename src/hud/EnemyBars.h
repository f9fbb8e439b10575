#pragma once
#include "net/ObjId.h"
#include <array>
#include <string>

class HPBarMove;
class Label;
class Node;
class Obj;
class Role;

// Shows the enemy that the hero fights: a common enemy with one life bar, or a boss with several layers of life.
class EnemyBars {
public:
	explicit EnemyBars(Node &block);

	// `wasAttacked` is false if the enemy's life has changed without an attacker.
	void onMonsterLifeChanged(const Obj &monster, bool wasAttacked);
	void onRoleHit(const Role &role); // for other players, in the camp war
	ObjId shownEnemyId() const { return mCurrentMonInstID; } // the enemy whose bar is visible; 0 for none
	void hideAndForgetEnemy(); // for a new map, on which monster ids are reused

private:
	void showIdentity(Node &bar, const std::string &name, int level, const std::string &headFile, float headSize) const;
	void showOnly(Node &bar) const;
	void hideAfterDeath(Node &bar) const;
	void updateBossLife(const Obj &boss);

	Node &monster, &boss;
	HPBarMove *mMonHpProgress = nullptr;
	std::array<HPBarMove *, 6> mBossHpProgress{}; // the sixth is for the lowest layer
	Label &labelBossHpProgressNum;
	ObjId mCurrentMonInstID;
	double bossStaysUntil = 0; // game time until which common enemies don't replace the boss
};
