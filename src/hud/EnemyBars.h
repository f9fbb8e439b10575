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
	void roleHit(const Role &role);						// in the war of the camps
	ObjId shown() const { return mCurrentMonInstID; }	// 0 for none

private:
	struct Bar {
		Node *node = nullptr;
		float head = 0; // the size of the picture
	};
	Bar barOf(int tag, float head) const;
	void introduce(const Bar &bar, const std::string &name, int level, const std::string &head) const;
	void only(const Bar &bar) const;
	void hideSoon(const Bar &bar) const;
	void fillBoss(const Obj &boss);

	Node &block;
	const Bar monster, boss;
	HPBarMove *mMonHpProgress = nullptr;
	std::array<HPBarMove *, 6> mBossHpProgress{}; // the sixth is the last that burns
	Label *labelBossHpProgressNum = nullptr;
	ObjId mCurrentMonInstID;
	double bossUntil = 0; // on the game clock: common enemies don't take its place
};
