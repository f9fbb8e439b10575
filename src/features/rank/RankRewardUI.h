#pragma once
#include "ui/RewardText.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

class RankRewardUI : public Screen<RankRewardUI> {
public:
	static constexpr const char *NAME = "RankRewardUI";
	struct Bracket {
		std::string desc; // title, such as 八强 (top eight); not shown for the first three, which have medals
		RewardItems rewards;
	};

	explicit RankRewardUI(std::vector<Bracket> brackets) : brackets(std::move(brackets)) {}
	void initUI() override;

private:
	static void renderBracketRewards(ListItem &cell, const Bracket &bracket);
	const std::vector<Bracket> brackets;
};
