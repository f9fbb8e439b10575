#pragma once
#include "battle/fighter/Obj.h"
#include "core/Drops.h"

// A captive who is beaten by a monster during a battle. He can't die. Once freed, he runs away and leaves a reward.
class InBattleNPC : public Obj {
public:
	static std::shared_ptr<InBattleNPC> create(int monId); // an id without a row works as well, but leaves no reward
	explicit InBattleNPC(int resId);

	int escapeLine = 0; // number of a line in inBattleDialog
	void delayRushOut(double seconds);

protected:
	void takeBlow(const Blow &blow) override;
	void losesLife(double howMuch) override { attr.hp += howMuch; } // compensates for the damage of buffs

private:
	void dropAll();

	const DropTable *drops = nullptr; // from the monster table
};
