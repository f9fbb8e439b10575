#pragma once
#include "engine/Signal.h"
#include "features/dungeon/PickUp.h"
#include "scene/SceneFeature.h"

struct DungeonScore {
	int grade = 0; // a value of DungeonEvaluation
	int battleUsedTime = 0; // seconds
};

// How the hero fought in one area.
struct AreaRecord {
	int seconds = 0, maxCombo = 0, monsters = 0, hits = 0, hitsTaken = 0;
};

// Runs a barrier: from map to map, to the victory or defeat, and back to town. Other modes use parts of this class
// without a current barrier.
class DungeonController : public SceneFeature {
public:
	void start();

	void enterDungeon(int barrier, int order); // order: number of the map, from 1
	void enterNextDungeon(); // after a victory: enters the next map, or shows the result
	void leaveDungeon();
	int getCurBarrier() const { return run.barrier; } // 0 outside of barriers
	int getCurBarrierOrder() const { return run.order; }
	bool isLastDungeon() const;
	bool isCurrentBarrierFirstFight() const;

	void storeEvaluationPerArea(); // called after an area has been cleared
	const std::vector<AreaRecord> &getFightRecordsByArea() const { return run.areas; }
	DungeonScore getDungeonScore(); // calculates the score anew, also for passBarrier
	// Keeps currencies and goods for the result. Other items take effect on the hero at once.
	void collectItem(const PickUp &item);
	const std::vector<PickUp> &getDungeonCollections() const { return collections; }
	void prefinishInfo(); // reports the victory to the server
	void passBarrier(); // reports the score that was calculated last, after the result was shown
	void barrierFailed();
	void save_dungeon_check_point();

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

	// The current fight, from the request to enter the barrier until the player leaves. Other modes have no barrier.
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

	std::vector<PickUp> collections;
	size_t reportedItems = 0; // number of collected items in the last report; 0 after the reply
	std::optional<RewardItems> rewards; // granted by the server; empty until the server replies
	Subscription disconnectSubscription, sceneSubscription;
};
