#pragma once
#include "engine/Signal.h"
#include "features/dungeon/CollectedItems.h"
#include "features/dungeon/DungeonScore.h"
#include "scene/SceneFeature.h"

// Runs a barrier: from map to map, to the victory or defeat, and back to town.
class DungeonController : public SceneFeature {
public:
	void start();

	void enterDungeon(int barrier, int order); // order: number of the map, from 1
	void enterNextDungeon(); // after a victory: enters the next map, or shows the result
	int getCurBarrier() const { return run.barrier; } // 0 outside of barriers
	int getCurBarrierOrder() const { return run.order; }
	bool isCurrentBarrierFirstFight() const;

	// ---- Reports to the server
	void save_dungeon_check_point(); // the hero has reached the next area
	void prefinishInfo(); // the hero has won; the reply brings the rewards
	void passBarrier(); // the player has seen the result; reports the score that was calculated last
	void barrierFailed();

	// ---- Also used by all other modes with a fight, which have no current barrier
	bool isLastDungeon() const; // whether the current map is the last one
	void storeEvaluationPerArea(); // called after an area has been cleared
	const std::vector<AreaRecord> &getFightRecordsByArea() const { return run.areas; }
	DungeonScore getDungeonScore(); // calculates the score anew, also for passBarrier
	// Keeps currencies and goods for the result. Other items take effect on the hero at once.
	void collectItem(const PickUp &item);
	const std::vector<PickUp> &getDungeonCollections() const { return collectedItems.getAll(); }
	void leaveDungeon();

	// The dungeons that a new role plays first, one after another; see NewRoleDungeons.h
	bool isCreateRoleDungeon(int64_t scene) const;
	bool isFirstCreateRoleDungeon(int64_t scene) const;
	bool isLastCreateRoleDungeon(int64_t scene) const;
	int getNextCreateRoleDungeon(int64_t scene) const; // 0 after the last of these dungeons

	// Overrides of SceneFeature for the maps of barriers
	bool continuesPreviousMap() override;
	bool keepsHeroAttributes() override;
	bool showsReadySign() override { return run.order == 1; } // order 0, in a new role's dungeons: no sign
	bool isLastMap() override { return isLastDungeon(); }
	TimeLimit getTimeLimit() override;
	void onLastAreaCleared() override;
	void onHeroDied() override;
	Victory getVictoryRewards() override;
	void onVictoryScreenSeen() override { passBarrier(); }
	void leaveAfterResult() override;

private:
	void onSceneEntered(int64_t scene);
	void subscribeToRewards();
	void clearDungeonData();
	void showResult();
	void updateScore();

	// The current fight, from the request to enter the barrier until the player leaves.
	struct {
		int barrier = 0, order = 0;
		std::vector<AreaRecord> areas; // those that the player has cleared
		DungeonScore score;
	} run;
	// The last map that the player has asked for. If a late reply first opens a scene of another mode, `run` is
	// cleared, and continues with this map afterwards.
	struct {
		int barrier = 0, order = 0, scene = 0;
	} requestedMap;

	CollectedItems collectedItems;
	std::optional<RewardItems> rewards; // granted by the server; empty until the server replies
	Subscription disconnectSubscription, sceneSubscription;
};
