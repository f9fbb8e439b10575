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
		const char *place, *label;
	} GAINS[] = {{RewardType::eCoin, "nodeCoin", "ttfCoin"}, {RewardType::eArenaPoint, "nodeVitality", "ttfVitality"}};
	for(auto &it : GAINS) {
		const auto num = findRewardAmount(it.type);
		node(it.place).setVisible(num.has_value());
		if(num)
			node<Label>(it.label).setText("+" + std::to_string(*num));
	}
}
