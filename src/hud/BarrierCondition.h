#pragma once
#include "core/Event.h"
#include <memory>

class Node;
class PassCondition;

// The condition for winning the current barrier, at the top of the battle's HUD. A banner explains it at first. On
// looping maps, it may also show how far the hero has come.
class BarrierCondition {
public:
	explicit BarrierCondition(Node &place);

	void check_and_show_pass_barrier_condition(); // replaces everything else at this place
	void setInLoopMap(bool on);
	void updateView(); // once a frame

private:
	void showBanner(const std::string &message);

	Node &place;
	std::shared_ptr<PassCondition> condition; // null when the barrier has none
	std::weak_ptr<Node> banner;
	bool showsLoopProgress = false; // only on looping maps of finite length
	Subscription rescueEvents;
};
