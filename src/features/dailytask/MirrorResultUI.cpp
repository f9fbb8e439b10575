#include "features/dailytask/MirrorResultUI.h"
#include "battle/show/RoleGraph.h"
#include "engine/Sprite.h"
#include "features/dailytask/ChallengeMirrorUI.h"
#include "scene/Dress.h"
#include "ui/Icons.h"
#include "ui/widgets/List.h"

MirrorResultUI::MirrorResultUI(bool won, std::optional<RewardItems> rewards) : Screen(won), rewards(std::move(rewards))
{
}

// An opponent from the mirror disappears when defeated. Any other loser lies on the ground.
void MirrorResultUI::initUI()
{
	constexpr int IN_A_ROW = 4;
	DuelResult::initUI();
	const bool mirror = rewards.has_value();
	for(Node *its : nodes({"nodeMirror", "nodeBronze"}))
		its->setVisible(mirror);
	node("nodeGate").setVisible(!mirror);
	node("nodeRewards").setVisible(mirror);
	for(Node *its : nodes({"sprCracks", "sprRays"}))
		its->setVisible(won);
	node("nodeShade").setVisible(!won);
	const auto hero = createHeroFigure();
	if(!won) {
		constexpr float WHERE_HE_LIES = 330;
		hero->runAnimation("lay");
		node("nodeHero").setX(WHERE_HE_LIES);
		node("nodeRival").setX(WHERE_HE_LIES + 150);
	}
	node("nodeHero").add(hero);
	if(!mirror || !won) {
		const auto rival = createRivalFigure();
		rival->turnLeft();
		if(won)
			rival->runAnimation("lay");
		if(mirror)
			applyShadowLook(*rival);
		node("nodeRival").add(rival);
	}
	if(!mirror)
		return;
	Node &place = node("nodeRewardList");
	if(std::ssize(*rewards) <= IN_A_ROW) {
		auto &middle = place.addNew<Node>();
		middle.setPosition(place.size().width / 2, place.size().height / 2);
		showGoodTips(*rewards, middle);
		return;
	}
	auto &list = List<RewardItem>::createIn(place, {.repeat_x = IN_A_ROW});
	list.renderItemHandler = [](ListItem &cell, const RewardItem &item) { showGoodTips({item}, cell); };
	list.set_data(*rewards);
}
