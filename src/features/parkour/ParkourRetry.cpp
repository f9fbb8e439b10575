/*
 * Counts down the time for a decision and closes the dialog when it is over. A click on the button
 * interrupts the countdown and sends the request through `ParkourController`, which passes the
 * answer to `confirmRevive()`. Success closes the dialog, and failure resumes the countdown. The
 * flag `revived` finally decides which callback of the offer is called.
 */
#include "features/parkour/ParkourRetry.h"
#include "config/Registry.h"
#include "core/Format.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "features/parkour/ParkourController.h"
#include <cmath>

namespace {
int getSecondsToDecide()
{
	constexpr double DEFAULT_SECONDS = 3;
	const double seconds = the<Registry>().get("parkour.reviveTimeout", DEFAULT_SECONDS);
	// Rounds up to whole seconds, so 0.4 becomes 1. Zero or a negative setting gives the default.
	return std::ceil(seconds > 0 ? seconds : DEFAULT_SECONDS);
}
}

void ParkourRetry::initUI()
{
	constexpr double MAX_REPLY_SECONDS = 5;
	onButton("onRevive", [this] {
		node<MenuItem>("ButtonRevive").setEnabled(false);
		auto &digit = node("sprCountDown");
		// The wait for the reply runs on the same node as the countdown, so `startCountDown()`
		// also cancels it.
		digit.stopActions();
		// If the reply is lost, the player can try again.
		digit.run(sequence(wait(MAX_REPLY_SECONDS), call([this] { confirmRevive(false); })));
		the<ParkourController>().reborn();
	});

	const int missingPoints = offer.high_score_diff;
	node("nodeHint").setVisible(missingPoints > 0);
	if(missingPoints > 0) {
		const std::string hint =
			text("parkour.high_score_hint1") + std::to_string(missingPoints) + text("parkour.high_score_hint2");
		node<Label>("ttfHighScoreHint").setText(hint);
	}

	node("nodeRoleHalf").addNew<Sprite>("images/headandhalf/half_round_girl.png");
	node<Label>("ttfRebornCost").setText(std::to_string(the<ParkourController>().getRebornCost().value_or(0)));
	startCountDown(getSecondsToDecide());
}

void ParkourRetry::startCountDown(int seconds)
{
	secondsLeft = seconds;
	auto &digit = node<Sprite>("sprCountDown");
	digit.stopActions();
	digit.setFrame(fillPlaceholders("runner_num_%d.png", {secondsLeft % 10}));

	// One of the candles goes out in each of the last seconds.
	constexpr int CANDLES = 3;
	// With 2 seconds left, candles 1 and 2 burn, and 3 is out.
	for(int number = 1; number <= CANDLES; number++)
		node("sprWick" + std::to_string(number)).setVisible(number <= secondsLeft);

	const auto onSecondPassed = [this] {
		if(secondsLeft > 1)
			startCountDown(secondsLeft - 1);
		else
			hideDlg();
	};
	digit.run(sequence(wait(1), call(onSecondPassed)));
}

void ParkourRetry::confirmRevive(bool isRevived)
{
	if(isRevived) {
		// Set this before closing, because `hideCompletely()` reads it.
		revived = true;
		return hideDlg();
	}
	node<MenuItem>("ButtonRevive").setEnabled(true);
	// `secondsLeft` hasn't changed during the wait, so the interrupted second starts again.
	startCountDown(secondsLeft);
}

void ParkourRetry::hideCompletely()
{
	if(revived)
		offer.revive_cb();
	else
		offer.exit_cb();
}
