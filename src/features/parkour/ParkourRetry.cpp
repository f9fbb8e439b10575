#include "features/parkour/ParkourRetry.h"
#include "config/Registry.h"
#include "core/Format.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "features/parkour/ParkourController.h"
#include <cmath>

namespace {
constexpr int WICKS = 3; // candles; one goes out in each of the last seconds
constexpr double REPLY_SECONDS = 5; // seconds to wait for the reply

int secondsToDecide()
{
	constexpr double USUAL = 3;
	const double seconds = the<Registry>().get("parkour.reviveTimeout", USUAL);
	return std::ceil(seconds > 0 ? seconds : USUAL);
}
}

void ParkourRetry::initUI()
{
	onButton("onRevive", [this] {
		node<MenuItem>("ButtonRevive").setEnabled(false);
		auto &digit = node("sprCountDown");
		digit.stopActions();
		// If the reply is lost, the player can try again.
		digit.run(sequence(wait(REPLY_SECONDS), call([this] { confirmRevive(false); })));
		the<ParkourController>().reborn();
	});
	if(offer.high_score_diff > 0)
		node<Label>("ttfHighScoreHint")
			.setText(text("parkour.high_score_hint1") + std::to_string(offer.high_score_diff) +
					 text("parkour.high_score_hint2"));
	node("nodeHint").setVisible(offer.high_score_diff > 0);
	node("nodeRoleHalf").addNew<Sprite>("images/headandhalf/half_round_girl.png");
	node<Label>("ttfRebornCost").setText(std::to_string(the<ParkourController>().getRebornCost()));
	startCountDown(secondsToDecide());
}

void ParkourRetry::startCountDown(int seconds)
{
	secondsLeft = seconds;
	auto &digit = node<Sprite>("sprCountDown");
	digit.stopActions();
	digit.setFrame(fillPlaceholders("runner_num_%d.png", {secondsLeft % 10}));
	for(int i = 1; i <= WICKS; i++)
		node("sprWick" + std::to_string(i)).setVisible(i <= secondsLeft);
	digit.run(sequence(wait(1), call([this] {
						   if(secondsLeft > 1)
							   startCountDown(secondsLeft - 1);
						   else
							   hideDlg();
					   })));
}

void ParkourRetry::confirmRevive(bool isRevived)
{
	if(isRevived) {
		revived = true;
		return hideDlg();
	}
	node<MenuItem>("ButtonRevive").setEnabled(true);
	startCountDown(secondsLeft);
}

void ParkourRetry::hideCompletely()
{
	(revived ? offer.revive_cb : offer.exit_cb)();
}
