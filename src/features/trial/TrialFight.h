#pragma once
#include "net/messages/pt_12.h"
#include "scene/Bout.h"

class Obj;
class Sprite;
struct TrialDungeonRow;

// A trial's fight: beat a toad until it returns the coins that it has swallowed, guard a cart, or survive. Several
// events can end the fight. Each is reported, and the server counts the first one.
class TrialFight : public Bout {
public:
	enum Result : uint8_t { RESULT_LOSE, RESULT_WIN }; // as sent to the server
	TrialFight(const TrialDungeonRow &dungeon, const TrialDungeonEntered &admission);
	~TrialFight() override;

	void onHeroEntered() override;
	void addHudPanels(Hud &hud) override;
	void onWaveStarted() override;
	void onLastAreaCleared() override { pass_trial_dungeon(RESULT_WIN); }
	void onHeroDied() override { pass_trial_dungeon(RESULT_LOSE); }
	Victory getVictoryRewards() override;

private:
	void pass_trial_dungeon(Result result);
	void onTimeUp();
	void onAllyAdded(Obj &ally);
	void onObjectHit(Obj &target);
	void onToadHit(Obj &toad);
	void dropCoin(const Obj &toad);

	const TrialDungeonRow &dungeon;
	const std::vector<DATA_REWARD_ITEM> rewards; // for a victory
	int key; // the fight's key for reporting the result; 0 afterwards
	bool isTimeRunning = false;
	ObjId escortId;
	std::vector<std::shared_ptr<Sprite>> coins; // stay on the ground until the player leaves
};
