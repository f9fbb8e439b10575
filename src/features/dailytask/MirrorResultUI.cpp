/*
 * Adapts the common duel result to two kinds of duel, told apart by whether `rewards` holds a
 * value. That choice and `won` decide which decorations are visible, how the fighters stand or
 * lie, and whether rewards appear.
 */
#include "features/dailytask/MirrorResultUI.h"
#include "battle/show/RoleGraph.h"
#include "engine/Sprite.h"
#include "features/dailytask/ChallengeMirrorUI.h"
#include "scene/Dress.h"
#include "ui/Icons.h"
#include "ui/widgets/List.h"

MirrorResultUI::MirrorResultUI(bool won, std::optional<RewardItems> mirrorRewards)
	: Screen(won), rewards(std::move(mirrorRewards))
{
}

void MirrorResultUI::initUI()
{
	DuelResult::initUI();

	for(Node *part : nodes({"nodeMirror", "nodeBronze"}))
		part->setVisible(isMirrorDuel());
	node("nodeGate").setVisible(!isMirrorDuel());
	node("nodeRewards").setVisible(isMirrorDuel());
	for(Node *part : nodes({"sprCracks", "sprRays"}))
		part->setVisible(won);
	node("nodeShade").setVisible(!won);

	showFighters();
	if(isMirrorDuel())
		showRewards();
}

// An opponent from the mirror disappears when defeated. Any other loser lies on the ground.
void MirrorResultUI::showFighters()
{
	const auto hero = createHeroFigure();
	if(!won) {
		constexpr float LYING_HERO_X = 330;
		hero->runAnimation("lay");
		node("nodeHero").setX(LYING_HERO_X);
		// The rival moves along with the hero and keeps a distance of 150, at 480.
		node("nodeRival").setX(LYING_HERO_X + 150);
	}
	node("nodeHero").add(hero);

	if(isMirrorDuel() && won)
		return;
	const auto rival = createRivalFigure();
	rival->turnLeft();
	if(won)
		rival->runAnimation("lay");
	if(isMirrorDuel())
		applyShadowLook(*rival);
	node("nodeRival").add(rival);
}

// Shows up to four rewards in the middle, and more in a list.
void MirrorResultUI::showRewards()
{
	constexpr int COLUMNS = 4;
	Node &rewardList = node("nodeRewardList");
	// `rewards` has a value here, because initUI calls this for mirror duels only. Four rewards
	// still go into the middle; a fifth switches to the list with rows of four.
	if(std::ssize(*rewards) <= COLUMNS) {
		auto &centre = rewardList.addNew<Node>();
		centre.setPosition(rewardList.size().width / 2, rewardList.size().height / 2);
		showGoodTips(*rewards, centre);
		return;
	}

	auto &list = List<RewardItem>::createIn(rewardList, {.repeat_x = COLUMNS});
	list.renderItemHandler = [](ListItem &cell, const RewardItem &item) { showGoodTips({item}, cell); };
	list.set_data(*rewards);
}
