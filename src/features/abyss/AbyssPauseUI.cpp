#include "features/abyss/AbyssPauseUI.h"
#include "app/GameMgr.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "features/abyss/AbyssController.h"

std::vector<int> AbyssPauseUI::onPullData()
{
	the<AbyssController>().query_pause_left_time();
	return replyCommandNumbers<SCMD24202>();
}

void AbyssPauseUI::initUI()
{
	auto &abyss = the<AbyssController>();
	on("menuItemKick", [&abyss] {
		if(const auto *mate = abyss.get_teammate())
			abyss.kickPlayer(mate->player_id);
	});
	on("menuItemLeave", [] { the<GameMgr>().returnToMainScene(); });
	const auto *mate = abyss.get_teammate();
	const bool decides = abyss.isLeader() && mate; // a leader can remove the other player; anybody else can leave
	for(const char *name : {"btnKick", "ttfKick"})
		node(name).setVisible(decides);
	for(const char *name : {"btnLeave", "ttfLeave"})
		node(name).setVisible(!decides);
	node<Label>("ttfName").setText(mate ? mate->name : "");
	secondsLeft = abyss.get_pause_left_time();
	showSecondsLeft();
	node("nodeCountDown").run(forever(sequence(wait(1), call([this] {
												   secondsLeft = std::max(0, secondsLeft - 1);
												   showSecondsLeft();
											   }))));
}

void AbyssPauseUI::showSecondsLeft()
{
	constexpr int DIGITS = 3;
	int rest = std::max(0, secondsLeft);
	for(int place = 1; place <= DIGITS; place++, rest /= 10)
		if(auto *digit = dynamic_cast<Sprite *>(node("nodeCountDown").findChild(place)))
			digit->setFrame("common_zhandouli" + std::to_string(rest % 10) + ".png");
}
