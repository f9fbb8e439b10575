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
	int getCurBarrier() const { return barrier; } // 0 outside of barriers
	int getCurBarrierOrder() const { return order; }
	bool isLastDungeon() const;
	bool isCurrentBarrierFirstFight() const;

	void storeEvaluationPerArea(); // called after an area has been cleared
	const std::vector<AreaRecord> &getFightRecordsByArea() const { return areas; }
	DungeonScore getDungeonScore(); // calculates the score anew, also for passBarrier
	// Keeps currencies and goods for the result. Other items take effect on the hero at once.
	void collectItem(const PickUp &item);
	const std::vector<PickUp> &getDungeonCollections() const { return collections; }
	void prefinishInfo(); // reports the victory to the server
	void passBarrier(); // reports the score that was calculated last, after the result was shown
	void barrierFailed();
	void save_dungeon_check_point();

	// The dungeons that a new role plays first, one after another
	bool isCreateRoleDungeon(int64_t scene) const { return findNewRoleDungeon(scene).has_value(); }
	bool isFirstCreateRoleDungeon(int64_t scene) const
	{
		return findNewRoleDungeon(scene).value_or(NewRoleDungeon{}).isFirst;
	}
	bool isLastCreateRoleDungeon(int64_t scene) const
	{
		return findNewRoleDungeon(scene) && !findNewRoleDungeon(scene)->nextScene;
	}
	// Returns 0 after the last of these dungeons.
	int getNextCreateRoleDungeon(int64_t scene) const
	{
		return findNewRoleDungeon(scene).value_or(NewRoleDungeon{}).nextScene;
	}

	// Overrides of SceneFeature for the maps of barriers
	bool continuesPreviousMap() override;
	bool keepsHeroAttributes() override;
	bool showsReadySign() override { return order == 1; } // a new role's first dungeons (order 0) have no start sign
	bool isLastMap() override { return isLastDungeon(); }
	TimeLimit getTimeLimit() override;
	void onLastAreaCleared() override;
	void onHeroDied() override;
	Victory getVictoryRewards() override;
	void onVictoryScreenSeen() override { passBarrier(); }
	void leaveAfterResult() override;

private:
	struct NewRoleDungeon {
		bool isFirst = false;
		int nextScene = 0; // 0 for the last of these dungeons
	};
	static std::map<int, NewRoleDungeon> readNewRoleDungeons(); // by scene id
	std::optional<NewRoleDungeon> findNewRoleDungeon(int64_t scene) const;
	void clearDungeonData();
	void showResult();
	void updateScore();

	int barrier = 0, order = 0;
	struct {
		int barrier = 0, order = 0, scene = 0;
	} lastRequest;
	std::vector<AreaRecord> areas;
	DungeonScore score;
	std::optional<RewardItems> rewards; // granted by the server; empty until the server replies
	std::vector<PickUp> collections;
	size_t reportedItems = 0; // number of collected items in the last report; 0 after the reply
	Subscription disconnectSubscription, sceneSubscription;
};
