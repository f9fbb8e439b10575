#pragma once
#include "core/TimeLeft.h"
#include "net/messages/pt_12.h"
#include "scene/SceneFeature.h"
#include "ui/RewardText.h"

class Obj;

// What the run has brought or its wave has changed.
inline constexpr EventName<> GUARD_BARRIER_UPDATE_REWARD_INFO{"GUARD_BARRIER_UPDATE_REWARD_INFO"};

struct GuardLevel : DATA_GUARD_ITEM {
	TimeLeft rest; // since whichever reply named it last
	bool isPassed() const { return passed_max_wave >= max_wave; }
};

// One man and a lamp against the night. Wave after wave wants to put the lamp out; each that is beaten back is paid at
// once, so the longer it burns, the better. It ends with the lamp, the hero or the last wave.
class GuardBarrierController : public SceneFeature {
public:
	void start();

	void query_info();
	void enter_dungeon(int level);
	void sweep_dungeon(int level);
	void buy_fight_times(int level);
	void clean_cd(int level);

	const std::vector<GuardLevel> &getLevels() const { return levels; } // in the server's order
	const GuardLevel *get_barrier_item(int level) const; // null when the server doesn't list it

	// Of the run, which the next one begins anew
	const RewardItems &getAccRewardItems() const { return gains; }
	int getCurrentWave() const;
	bool isLampOut() const { return lampOut; }

	// As the mode of its scenes
	void addPanels(Hud &hud) override;
	void waveCame() override;
	void entered() override;
	void won() override;
	void heroDied() override { endRun(); }

private:
	void hear();
	GuardLevel *item(int level);
	void pass_wave();
	void struck(const Obj &target);
	void endRun();

	std::vector<GuardLevel> levels;
	int level = 0, wave = 1; // of the run
	RewardItems gains;
	bool lampOut = false;
	std::vector<Subscription> fight; // what the run hears
	Subscription entry;
};
