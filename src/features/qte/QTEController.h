#pragma once
#include "core/Event.h"
#include "features/qte/QuickClick.h"
#include "features/qte/SlashReward.h"
#include "net/PendingRequests.h"
#include <functional>

class Monster;
class PowerSlash;
struct QTERow;

// Quick-time events: a finishing move on a boss in the first fight of a barrier, and skills that get stronger with each
// tap.
class QTEController {
public:
	void start();
	// Starts a finishing move if this monster has one. If so, returns true, and calls `done` at its end.
	bool checkQTEActive(const Monster &felled, std::function<void()> done);
	void startQuickClickSkillQTE(TapGame game); // shows the buttons above the battle
	bool slashes() const { return bool(pending); }

private:
	void open(const Monster &felled, const QTERow &row);
	void ended(int monster, const SlashReward &gained);
	void uncover();
	void submit_power_slash_reward(int monster, const SlashReward &gained);

	std::function<void()> pending; // set during a finishing move, and called at its end
	std::weak_ptr<PowerSlash> game;
	std::weak_ptr<Node> victim; // the monster, hidden during the finishing move
	PendingRequests<SlashReward> claimed;
	// Value of a single drop; a boss that doesn't set one of the values keeps the previous one.
	SlashReward drop{.coin = 100, .experience = 10};
	Subscription leaves;
};
