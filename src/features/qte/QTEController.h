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
	// Starts a finishing move if this monster has one. If so, returns true, and calls `onDone` at its end.
	bool checkQTEActive(const Monster &monster, std::function<void()> onDone);
	void startQuickClickSkillQTE(TapGame game); // shows the buttons above the battle
	bool isFinishingMoveActive() const { return bool(onFinishingMoveDone); }

private:
	void startFinishingMove(const Monster &boss, const QTERow &row);
	void onFinishingMoveEnded(int monsterId, const SlashReward &gained);
	void resumeBattle();
	void submit_power_slash_reward(int monsterId, const SlashReward &gained);

	std::function<void()> onFinishingMoveDone; // set during a finishing move, and called at its end
	std::weak_ptr<PowerSlash> game;
	std::weak_ptr<Node> victim; // the monster, hidden during the finishing move
	PendingRequests<SlashReward> pendingClaims;
	// Value of a single drop; a boss that doesn't set one of the values keeps the previous one.
	SlashReward dropValue{.coin = 100, .experience = 10};
	Subscription sceneSubscription;
};
