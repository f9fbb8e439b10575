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

	void monsterHit(const Obj &monster, bool attacked); // `attacked` is false if only its life has changed
	void roleHit(const Role &role); // for other players, in the camp war
	ObjId shown() const { return mCurrentMonInstID; } // the enemy whose bar is visible; 0 for none
	void forget(); // for a new map, on which monster ids are reused

private:
	void introduce(Node &bar, const std::string &name, int level, const std::string &head, float size) const;
	void only(Node &bar) const;
	void hideSoon(Node &bar) const;
	void fillBoss(const Obj &boss);

	Node &monster, &boss;
	HPBarMove *mMonHpProgress = nullptr;
	std::array<HPBarMove *, 6> mBossHpProgress{}; // the sixth is for the lowest layer
	Label &labelBossHpProgressNum;
	ObjId mCurrentMonInstID;
	double bossUntil = 0; // game time until which common enemies don't replace the boss
};
