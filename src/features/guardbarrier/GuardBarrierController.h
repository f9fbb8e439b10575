#pragma once
#include "core/TimeLeft.h"
#include "net/messages/pt_12.h"
#include "scene/SceneFeature.h"
#include "ui/RewardText.h"

class Obj;

// The rewards or the wave of the current run have changed.
inline constexpr EventName<> GUARD_BARRIER_UPDATE_REWARD_INFO{"GUARD_BARRIER_UPDATE_REWARD_INFO"};

struct GuardLevel : DATA_GUARD_ITEM {
	TimeLeft cooldown; // as last sent by the server
	bool isPassed() const { return passed_max_wave >= max_wave; }
};

// The hero guards a lamp against waves of monsters. Each wave that is beaten is rewarded at once. The run ends when the
// lamp is out, the hero is defeated, or the last wave is beaten.
class GuardBarrierController : public SceneFeature {
public:
	void start();

	void query_info();
	void enter_dungeon(int level);
	void sweep_dungeon(int level);
	void buy_fight_times(int level);
	void clean_cd(int level);

	const std::vector<GuardLevel> &getLevels() const { return levels; } // in the server's order
	const GuardLevel *get_barrier_item(int level) const; // null if the server doesn't list the level

	// Values of the current run. The next run resets them.
	const RewardItems &getAccRewardItems() const { return gains; }
	int getCurrentWave() const;
	bool isRunLost() const { return runLost; }

	void addHudPanels(Hud &hud) override;
	void onWaveStarted() override;
	void onHeroEntered() override;
	void onLastAreaCleared() override;
	void onHeroDied() override { loseRun(); }

private:
	void subscribeToReplies();
	GuardLevel *findLevel(int level);
	void pass_wave();
	void onObjectHit(const Obj &target);
	bool isRunActive() const { return !runSubscriptions.empty(); }
	void loseRun();
	bool endRun(); // returns false if the run had already ended

	std::vector<GuardLevel> levels;
	int level = 0, wave = 1; // level and wave of the current run
	RewardItems gains;
	bool runLost = false;
	std::vector<Subscription> runSubscriptions; // events of the current run, which ends when they are cleared
	Subscription sceneSubscription;
};
