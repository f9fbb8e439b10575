/*
 * Adds both fighters' figures and the arena points gained to the ladder's result screen.
 */
#include "features/ring/RingResultUI.h"
#include "battle/show/RoleGraph.h"
#include "core/Enums.h"
#include "engine/Label.h"
#include "scene/Dress.h"

// The winner stands on the post; the loser lies below it.
void RingResultUI::initUI()
{
	LadderResult::initUI();
	const auto hero = createHeroFigure(), rival = createRivalFigure();
	const auto winner = won ? hero : rival, loser = won ? rival : hero;
	loser->runAnimation("lay");
	node("nodeWinner").add(winner);
	node("nodeLoser").add(loser);

	// Without arena points among the rewards, the label's text is left alone here.
	if(const auto points = findRewardAmount(RewardType::eArenaPoint))
		node<Label>("ttfFightSpirit").setText("+" + std::to_string(*points));
}
