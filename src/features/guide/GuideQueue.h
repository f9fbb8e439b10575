#pragma once
#include <vector>

// Decides which guide the player gets next in town, in this order:
// 1. the lesson about equipment, if the bag contains better equipment
// 2. urgent guides that had to wait, the newest first
// 3. the guide to the level reward
class GuideQueue {
public:
	void add(int guide); // this guide is now the newest
	void addOldest(int guide);
	void remove(int guide) { std::erase(waitingGuides, guide); }
	void setFollowUp(int guide) { followUpGuide = guide; } // waits until the next arrival in town; 0 for none
	void onArrivedInTown();

	// Returns 0 if no guide is due. Forgets waiting guides that the player doesn't need any more.
	int chooseNextGuide();

private:
	void addFollowUp();

	std::vector<int> waitingGuides; // the newest at the end
	int followUpGuide = 0;
};
