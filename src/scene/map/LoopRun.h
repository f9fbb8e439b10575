#pragma once
#include "scene/map/LoopCourse.h"
#include "scene/map/Loops.h"

class Monster;

// The hero's way through a loop: counts the laps, and creates the props and monsters that come next.
class LoopRun {
public:
	LoopRun(const Loop &loop, const TileMap &lap);

	// Call each frame. `groundX` is the start of the copy of the ground that lies at the right edge of the screen.
	void update(float groundX);
	bool isOver() const { return !loop.endless && curLoopCount > loop.laps; }
	int getCurrentPercent() const; // share of the loop that is over, from 0 to 100; only for loops that end
	void removeAllLoopMonsters(); // the monsters run away

private:
	void startNextLap();
	void createLoopObj(const LoopCourse::Entry &entry) const;
	void createLoopMonster(const LoopCourse::Entry &entry);
	void stopAllLoopMonstersAI();
	std::vector<std::shared_ptr<Monster>> getActiveMonsters() const;

	const Loop loop;
	const float lapWidth;
	LoopCourse course;
	std::vector<std::weak_ptr<Monster>> createdMonsters;
	int curLoopCount = 0; // the current lap, from 1
	std::optional<float> lastGroundX;
	double distance = 0; // from the start of the first lap to the right edge of the screen
};
