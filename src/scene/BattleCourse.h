#pragma once
#include "core/Event.h"
#include <optional>

// Leads the hero through a battle: from area to area, and to the next map of the barrier (campaign level). AreaFight
// controls the fight in each area. BattleOutcome knows whether the battle is won or lost.
class BattleCourse {
public:
	BattleCourse();
	~BattleCourse();

	void start(); // only the first call has an effect
	void resetForBattle(); // call when a battle begins, before `startFight`
	void startFight(int loopId); // id of the loop map before the first area, or MapLayer::NO_LOOP
	void onSceneLeft(); // call when the hero leaves the scene

	void updateAreaChange(); // call each frame, before the objects act; leads from a cleared area to the next
	// An area without a fight ends once the hero has crossed it. Call the first function when an area begins, and the
	// second one each frame, after the objects have acted.
	void updateEmptyAreaEnd();
	void checkEmptyAreaCrossed();

	// The current area is cleared, so the hero can go on to the next area, or leave the map after its last area.
	void readyToNextArea();
	void onAreaClearedByServer(); // the server may clear the area before the player has entered the scene
	void nextDungeon(); // leaves the map: for the next map of the barrier, or with the victory after the last map

	bool isStayingInArea() const { return stage == Stage::stayInArea; } // false on the way to the next area or map
	bool getIsReadyToNextArea() const; // the hero may leave the area
	// Where the next area begins; empty unless the hero is on the way there.
	std::optional<float> getPendingNextAreaX() const;
	bool isPendingNextDungeon() const { return stage == Stage::leaveMap; }

private:
	// The first four stages follow each other in each area. After the last area of the map, `leaveMap` comes instead of
	// `walk`. These functions lead from stage to stage:
	// stayInArea, readyToNextArea(), areaCleared, nextArea(), areaStory, prepareNextArea(), walk, inNextArea()
	enum class Stage {
		stayInArea, // the hero fights, or nothing leads him on: he is in town, or can leave through a portal
		areaCleared, // waits until no other story is playing
		areaStory, // the story after the cleared area is playing
		walk, // the hero walks to the next area
		leaveMap // lasts until the hero has entered the next scene
	};

	void onSceneEntered();
	void setStage(Stage newStage);
	void endFight(Stage nextStage); // the fight in this map
	void resetProgress(Stage firstStage);

	void onAreaEntered();
	void skipAreaWithoutMonsters();

	// The way to the next area, in this order
	void nextArea(); // plays the story after the cleared area
	void prepareNextArea(); // shows the hero the way, or leaves the map if this was the last area
	void inNextArea(); // the hero has reached the next area

	Stage stage = Stage::stayInArea;
	float nextAreaX = 0; // where the next area begins; only valid during Stage::walk
	int areasCleared = 0; // in this map
	std::optional<float> emptyAreaEndX; // x where the current area ends, if it has no fight
	bool isClearedBeforeEntry = false; // the server has cleared the first area before the player entered
	Subscription enterSceneSubscription;
};
