#pragma once
#include "net/messages/pt_12.h"
#include "scene/Bout.h"

class Obj;
class Sprite;
struct TrialDungeonRow;

// One trial: a toad to be beaten until it gives back what it swallowed, a cart to be guarded, blades to be survived.
// Several things can end it, and each is reported; the server goes by the first.
class TrialFight : public Bout {
public:
	enum Result : uint8_t { RESULT_LOSE, RESULT_WIN }; // as the server is told
	TrialFight(const TrialDungeonRow &dungeon, const SCMD12571 &admission);
	~TrialFight() override;

	void entered() override;
	void addPanels(Hud &hud) override;
	void waveCame() override;
	void won() override { pass_trial_dungeon(RESULT_WIN); }
	void heroDied() override { pass_trial_dungeon(RESULT_LOSE); }
	Victory victory() override;

private:
	void pass_trial_dungeon(Result result);
	void timesUp();
	void allyCame(Obj &ally);
	void struck(Obj &target);
	void beatToad(Obj &toad);
	void throwCoin(const Obj &toad);

	const TrialDungeonRow &dungeon;
	const std::vector<DATA_REWARD_ITEM> rewards; // for a victory
	int key; // of the fight, until its result is told
	bool counts = false; // down
	ObjId escort;
	std::vector<std::shared_ptr<Sprite>> coins; // they lie there until the player leaves
};
