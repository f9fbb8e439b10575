#include "ui/widgets/RankTier.h"
#include "core/MultiLang.h"
#include "ui/Icons.h"
#include "ui/widgets/ListItem.h"

void showRankTier(ListItem &cell, const RankTier &tier)
{
	constexpr const char *MEDALS[][2] = {
		{"sprFirst", "sprGold"}, {"sprSecond", "sprSilver"}, {"sprThird", "sprBronze"}};
	Layout &form = cell.load("ui/mail/towerRewardListItem");
	for(int place = 1; place <= int(std::size(MEDALS)); place++)
		for(const char *part : MEDALS[place - 1])
			form.node(part).setVisible(tier.medal == place);
	form.node("sprIron").setVisible(!tier.medal);
	form.node<Label>("ttfFourBehind").setText(tier.medal ? "" : tier.words);
	form.node("nodeOwn").setVisible(tier.own);
	showGoodTips(tier.rewards, form.node("nodeItemReward"), {8, Align::start});
}
