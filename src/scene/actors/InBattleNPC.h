#pragma once
#include "battle/fighter/Obj.h"
#include "core/Drops.h"

// A captive who is beaten by a monster during a battle. He can't die. Once freed, he runs away and leaves a reward.
class InBattleNPC : public Obj {
public:
	// If the monster table lacks this id, the captive leaves no reward.
	static std::shared_ptr<InBattleNPC> create(int monId);
	explicit InBattleNPC(int resId);

	int escapeLineId = 0; // what the captive says when he is freed: a line number in inBattleDialog
	void delayRushOut(double seconds);

protected:
	void takeBlow(const Blow &blow) override;
	void onLifeLoss(double howMuch) override { attr.hp += howMuch; } // compensates for the damage of buffs

private:
	void dropRewards();

	const DropTable *drops = nullptr; // from the monster table
};
