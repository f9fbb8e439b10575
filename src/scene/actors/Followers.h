#pragma once
#include "engine/Geometry.h"
#include <memory>
#include <vector>

class Obj;

// The fighters who follow the hero: generals and escorted NPCs. Followers remain when the hero changes into another
// body and when a barrier (campaign level) continues on its next map.
class Followers {
public:
	void addFollower(Obj &obj);
	void removeFollower(Obj &obj); // ignored if `obj` doesn't follow the hero
	void clearFollowers();
	// In the order in which they joined the hero.
	const std::vector<std::shared_ptr<Obj>> &getFollowers() const { return followers; }

	// Call when the hero has entered an area. Followers who can't fight any more are removed.
	void enterArea(const Rect &area, Vec2 heroPosition);

	void EscapeNPCDead() { deadEscapeNPCs++; }
	int getEscapeNPCCount() const { return escapeNPCs; } // number of escorted NPCs, including the dead
	int getEscapeNPCDeadCount() const { return deadEscapeNPCs; }

	void updateFollowersActArea(const Rect &area);
	void startAI();
	void stopAI();

private:
	std::vector<std::shared_ptr<Obj>> followers;
	int escapeNPCs = 0, deadEscapeNPCs = 0;
};
