#pragma once
#include "engine/Signal.h"
#include "features/dungeon/PickUp.h"
#include "scene/SceneFeature.h"

struct DungeonScore {
	int grade = 0; // DungeonEvaluation
	int battleUsedTime = 0; // seconds
};

// How the player fought in an area.
struct AreaRecord {
	int seconds = 0, maxCombo = 0, monsters = 0, hits = 0, hitsTaken = 0;
};

// The run through a barrier: from map to map, to its result or defeat, and back to town. The modes share parts of it;
// in theirs no barrier is current.
class DungeonController : public SceneFeature {
public:
	void start();

	void enterDungeon(int barrier, int order); // its map, from 1
	void enterNextDungeon(); // after a won one: the next, or the result
	void leaveDungeon();
	int getCurBarrier() const { return barrier; } // 0 for none
	int getCurBarrierOrder() const { return order; }
	bool isLastDungeon() const;
	bool isCurrentBarrierFirstFight() const;

	void storeEvaluationPerArea(); // one was cleared
	const std::vector<AreaRecord> &areaRecords() const { return areas; }
	DungeonScore getDungeonScore();
	void collectItem(const PickUp &item); // serves the hero at once, or waits for the result of the battle
	const std::vector<PickUp> &getDungeonCollections() const { return collections; }
	void prefinishInfo(); // it is won
	void passBarrier(); // its result was shown
	void barrierFailed();
	void save_dungeon_check_point();

	// The dungeons that a new role plays first, one after another.
	bool isCreateRoleDungeon(int64_t scene) const { return link(scene).has_value(); }
	bool isFirstCreateRoleDungeon(int64_t scene) const { return link(scene).value_or(Link{}).first; }
	bool isLastCreateRoleDungeon(int64_t scene) const { return link(scene) && !link(scene)->next; }
	int getNextCreateRoleDungeon(int64_t scene) const { return link(scene).value_or(Link{}).next; } // 0 for none

	// As the mode of its maps
	bool laterMap() override;
	bool keepsValues() override;
	bool getsReady() override { return order == 1; } // a new role begins at once
	bool isLastMap() override { return isLastDungeon(); }
	TimeLimit timeLimit() override;
	void won() override;
	void heroDied() override;
	Victory victory() override;
	void victorySeen() override { passBarrier(); }
	void goOn() override;

private:
	struct Link {
		bool first = false;
		int next = 0;
	};
	static std::map<int, Link> createRoleDungeons(); // by scene
	std::optional<Link> link(int64_t scene) const;
	void clearDungeonData();
	void showResult();

	int barrier = 0, order = 0;
	struct {
		int barrier = 0, order = 0, scene = 0;
	} asked; // for a map last
	std::vector<AreaRecord> areas;
	DungeonScore score;
	std::optional<RewardItems> rewards; // what the server grants, once it has answered
	std::vector<PickUp> collections;
	size_t reported = 0; // of them, until the server has answered
	Subscription cut, entry;
};
