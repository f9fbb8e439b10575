#pragma once
#include "engine/Geometry.h"
#include <memory>
#include <vector>

class Obj;

// Who goes with the hero: generals that he has called, and people whom he brings to safety. They are his in whatever
// body, and from one map of a barrier to the next.
class Followers {
public:
	void addFollower(Obj &obj);
	void removeFollower(Obj &obj); // nothing when it is none
	void clearFollowers();
	const std::vector<std::shared_ptr<Obj>> &getFollowers() const { return followers; } // in the order they came

	void EscapeNPCDead() { deadEscapeNPCs++; }
	int getEscapeNPCCount() const { return escapeNPCs; } // all who were ever to be escorted here
	int getEscapeNPCDeadCount() const { return deadEscapeNPCs; }

	void updateFollowersActArea(const Rect &area);
	void startAI();
	void stopAI();

private:
	std::vector<std::shared_ptr<Obj>> followers;
	int escapeNPCs = 0, deadEscapeNPCs = 0;
};
