/*
 * Shows who is missing during a pause and how long the wait can last. onPullData asks the server
 * for the remaining time and names the reply to expect; initUI then reads the value that
 * AbyssController stored from it and counts down locally.
 */
#include "features/abyss/AbyssPauseUI.h"
#include "app/GameMgr.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "features/abyss/AbyssController.h"

std::vector<int> AbyssPauseUI::onPullData()
{
	the<AbyssController>().query_pause_left_time();
	return replyCommandNumbers<AbyssPauseTime>();
}

void AbyssPauseUI::initUI()
{
	auto &abyss = the<AbyssController>();
	on("menuItemKick", [&abyss] {
		// Looked up again at the tap, because the teammate may have left since the dialog opened.
		if(const auto *teammate = abyss.get_teammate())
			abyss.kickPlayer(teammate->player_id);
	});
	on("menuItemLeave", [] { the<GameMgr>().returnToMainScene(); });

	const auto *teammate = abyss.get_teammate();
	const bool canKick = abyss.isLeader() && teammate; // anybody else can leave
	for(const char *name : {"btnKick", "ttfKick"})
		node(name).setVisible(canKick);
	for(const char *name : {"btnLeave", "ttfLeave"})
		node(name).setVisible(!canKick);
	node<Label>("ttfName").setText(teammate ? teammate->name : "");

	secondsLeft = abyss.get_pause_left_time();
	showSecondsLeft();
	const auto countDown = [this] {
		// Stops at zero and leaves the end of the pause to the server's message.
		secondsLeft = std::max(0, secondsLeft - 1);
		showSecondsLeft();
	};
	node("nodeCountDown").run(forever(sequence(wait(1), call(countDown))));
}

void AbyssPauseUI::showSecondsLeft()
{
	constexpr int DIGITS = 3;
	int remainingDigits = std::max(0, secondsLeft);
	// Child 1 is the rightmost digit. For 45 seconds the children 1, 2 and 3 get 5, 4 and 0, so a
	// leading zero is shown; of 1234 only 234 would appear.
	for(int place = 1; place <= DIGITS; place++) { // from the right
		const int digit = remainingDigits % 10;
		remainingDigits /= 10;
		if(auto *picture = dynamic_cast<Sprite *>(node("nodeCountDown").findChild(place)))
			picture->setFrame("common_zhandouli" + std::to_string(digit) + ".png");
	}
}
