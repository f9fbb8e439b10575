#pragma once
#include "battle/fighter/Obj.h"
#include "core/Drops.h"

// A captive whom a monster holds and beats during a battle. He can't die. Once free he runs, and leaves a reward.
class InBattleNPC : public Obj {
public:
	static std::shared_ptr<InBattleNPC> create(int monId); // also for an id without a row, but then he has no reward
	explicit InBattleNPC(int resId);

	int escapeLine = 0; // in inBattleDialog
	void delayRushOut(double seconds);

protected:
	void takeBlow(const Blow &blow) override;
	void losesLife(double howMuch) override { attr.hp += howMuch; } // so what burns him leaves him as he is

private:
	void dropAll();

	const DropTable *drops = nullptr; // of his row
};
