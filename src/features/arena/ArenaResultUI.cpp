/*
 * Fills the result screen after an arena fight with the new rank, the hero's figure on the
 * winner's or loser's side, and the coins and arena points gained.
 */
#include "features/arena/ArenaResultUI.h"
#include "battle/show/RoleGraph.h"
#include "core/Enums.h"
#include "engine/Label.h"
#include "scene/Dress.h"

void ArenaResultUI::initUI()
{
	LadderResult::initUI();
	node<Label>("ttfRung").setText(std::to_string(getNewRank()));
	node("sprBurst").setVisible(won);

	const auto hero = createHeroFigure();
	if(!won)
		hero->runAnimation("lay");
	node(won ? "nodeWinner" : "nodeLoser").add(hero);

	constexpr struct {
		int type;
		const char *parent, *label;
	} REWARDS[] = {{RewardType::eCoin, "nodeCoin", "ttfCoin"},
				   {RewardType::eArenaPoint, "nodeVitality", "ttfVitality"}};
	for(auto &reward : REWARDS) {
		// Without an amount for this type the whole node is hidden, so the label needs no text.
		const auto amount = findRewardAmount(reward.type);
		node(reward.parent).setVisible(amount.has_value());
		if(amount)
			node<Label>(reward.label).setText("+" + std::to_string(*amount));
	}
}
