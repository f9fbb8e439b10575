/*
 * Shows the contents of one star box and lets the player take them. Once the box is taken, a mark
 * replaces the button. ON_CHAPTER_INFO_CHANGE closes the screen.
 */
#include "features/dungeon/DungeonStarRewardUI.h"
#include "engine/Controls.h"
#include "features/dungeon/Campaign.h"
#include "ui/Icons.h"

void DungeonStarRewardUI::initUI()
{
	const auto &campaign = the<Campaign>();
	onButton("menuItemTakeReward", [this] { the<Campaign>().takeChapterStarReward(chapter, star); });
	node<Label>("ttfStarNum").setText(std::to_string(star));
	const bool taken = campaign.is_chapter_star_reward_token(chapter, star);
	node<MenuItem>("btnTakeReward").setVisible(!taken);
	// Too few stars only disable the button: with 9, a box for 10 still shows it.
	node<MenuItem>("btnTakeReward").setEnabled(star <= campaign.get_chapter_star_num(chapter));
	node("sprRewardGot").setVisible(taken);
	showGoodTips(campaign.getBoxRewards(chapter, star), node("nodeRewards"), {20, Align::start});
	keepSubscription(the<Event>().Register(ON_CHAPTER_INFO_CHANGE, [this] { hideDlg(); }));
}
