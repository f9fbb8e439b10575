#pragma once
#include "net/ObjId.h"
#include <array>
#include <string>

class HPBarMove;
class Label;
class Node;
class Obj;
class Role;

// Whom the hero fights, one at a time: a common enemy, or a boss, whose life lies in several layers.
class EnemyBars {
public:
	explicit EnemyBars(Node &block);

	void monsterHit(const Obj &monster, bool attacked); // or only its life changed
	void roleHit(const Role &role); // in the war of the camps
	ObjId shown() const { return mCurrentMonInstID; } // 0 for none
	void forget(); // the next map counts its monsters anew

private:
	void introduce(Node &bar, const std::string &name, int level, const std::string &head, float size) const;
	void only(Node &bar) const;
	void hideSoon(Node &bar) const;
	void fillBoss(const Obj &boss);

	Node &monster, &boss;
	HPBarMove *mMonHpProgress = nullptr;
	std::array<HPBarMove *, 6> mBossHpProgress{}; // the sixth is the last that burns
	Label &labelBossHpProgressNum;
	ObjId mCurrentMonInstID;
	double bossUntil = 0; // on the game clock: common enemies don't take its place
};
