#pragma once
#include "core/Event.h"
#include "features/qte/QuickClick.h"
#include "features/qte/SlashReward.h"
#include "net/PendingRequests.h"
#include <functional>

class Monster;
class PowerSlash;
struct QTERow;

// Moments in which the player has to act in time: a boss who has lost for the first time may be cut to pieces, and some
// skills grow with taps.
class QTEController {
public:
	void start();
	// Whether the blow that felled this monster starts one. Then `done` is called when that is over.
	bool checkQTEActive(const Monster &felled, std::function<void()> done);
	void startQuickClickSkillQTE(TapGame game); // over the battle
	bool slashes() const { return bool(pending); }

private:
	void open(const Monster &felled, const QTERow &row);
	void ended(int monster, const SlashReward &gained);
	void uncover();
	void submit_power_slash_reward(int monster, const SlashReward &gained);

	std::function<void()> pending; // while the blade comes down
	std::weak_ptr<PowerSlash> game;
	std::weak_ptr<Node> victim; // hidden meanwhile
	PendingRequests<SlashReward> claimed;
	SlashReward drop{.coin = 100, .experience = 10}; // what a single one is worth; what a boss doesn't name stays
	Subscription leaves;
};
