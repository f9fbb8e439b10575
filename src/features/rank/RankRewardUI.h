#pragma once
#include "ui/RewardText.h"
#include "ui/Screen.h"
#include "ui/widgets/List.h"

// What each part of a ranking earns, the first three places with their medals.
class RankRewardUI : public Screen<RankRewardUI> {
public:
	static constexpr const char *NAME = "RankRewardUI";
	struct Bracket {
		std::string desc; // which places; the first three brackets don't say it
		RewardItems rewards;
	};

	explicit RankRewardUI(std::vector<Bracket> brackets) : brackets(std::move(brackets)) {}
	void initUI() override;

private:
	static void renderBracket(ListItem &cell, const Bracket &bracket);
	const std::vector<Bracket> brackets;
};
