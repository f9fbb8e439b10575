/*
 * Fills the defeat dialog when it opens: the price of a revival, a countdown that closes the
 * dialog by itself, and two buttons whose handlers pass the player's choice to the controller.
 */
#include "features/worldboss/WorldBossBattleFailUI.h"
#include "app/GameMgr.h"
#include "engine/Label.h"
#include "features/worldboss/WorldBossController.h"
#include "ui/widgets/CountDown.h"

void WorldBossBattleFailUI::initUI()
{
	constexpr int SECONDS = 20; // shown as 19 to 0
	const int price = the<WorldBossController>().getRevivePrice();
	node("nodePrice").setVisible(price > 0);
	node<Label>("ttfPrice").setText(std::to_string(price));
	// Drops the fraction and takes one off, so 12.7 seconds left show as 11; max keeps the final
	// second at 0 instead of -1.
	const auto formatSeconds = [](double secondsLeft) { return std::to_string(std::max(0, int(secondsLeft) - 1)); };
	countDown(node<Label>("ttfCountDown"), TimeLeft(SECONDS), formatSeconds, [this] { hideDlg(); });
	on("menuItemRevive", [] { the<WorldBossController>().revive(); });
	on("menuItemExit", [] {
		the<WorldBossController>().exit();
		the<GameMgr>().returnToMainScene();
	});
}
