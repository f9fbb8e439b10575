#include "features/ring/RingResultUI.h"
#include "battle/show/RoleGraph.h"
#include "engine/Label.h"
#include "scene/Dress.h"
#include "ui/widgets/Palette.h"

RingResultUI::RingResultUI(bool won, int rank, int opponentsRank, RewardItems rewards)
	: Screen(won), rank(rank), opponentsRank(opponentsRank), rewards(std::move(rewards))
{
}

// Who lost lies below the post on which the other one stands.
void RingResultUI::initUI()
{
	DuelResult::initUI();
	const auto hero = heroFigure(), rival = rivalFigure();
	(won ? rival : hero)->runAnimation("lay");
	node("nodeWinner").add(won ? hero : rival);
	node("nodeLoser").add(won ? rival : hero);
	const bool rises = won && rank > opponentsRank;
	auto &label = node<Label>("labelRank");
	label.setText(std::to_string(rises ? opponentsRank : rank));
	label.setColor(onInk(rises ? Color::GOLDEN : Color::BLUE));
	node("nodeRankHigh").setVisible(rises);
	if(rises)
		node<Label>("labelRankUp").setText(std::to_string(rank - opponentsRank) + ")");
	for(auto &reward : rewards)
		if(reward.type == RewardType::eArenaPoint)
			node<Label>("ttfFightSpirit").setText("+" + std::to_string(reward.num));
}
