#include "features/boxhunt/BeatBadBoyResultUI.h"
#include "features/activity/Prizes.h"
#include "features/dungeon/DungeonController.h"
#include "ui/Icons.h"
#include "ui/ResultLook.h"

namespace {
constexpr int ALL_SMALL = 6, ALL_BIG = 1;
}

BeatBadBoyResultUI::BeatBadBoyResultUI() : hunt(the<SceneFeatures>().getSharedBout<BoxHunt>()) {}

void BeatBadBoyResultUI::initUI()
{
	constexpr float ICON = 80, GAP = 10, SEEN = 56;
	showHeroInRays(node("nodeEffect"), node("nodeRoleHalf"));
	node("nodeSmall").add(createGood(FoundBoxes::SMALL, {SEEN, SEEN}));
	node("nodeBig").add(createGood(FoundBoxes::BIG, {SEEN, SEEN}));
	if(const auto over = hunt.lock())
		over->sendPointsAndBoxs();
	const FoundBoxes found = countFoundBoxes();
	node<Label>("ttfSmallNums").setText(fillPlaceholders("%d/%d", {found.small, ALL_SMALL}));
	node<Label>("ttfBigNums").setText(fillPlaceholders("%d/%d", {found.big, ALL_BIG}));
	node<Label>("ttfPoints").setText(std::to_string(found.points()));
	RewardItems boxes;
	for(auto [goods, count] : {std::pair(FoundBoxes::SMALL, found.small), {FoundBoxes::BIG, found.big}})
		if(count > 0)
			boxes.push_back({RewardType::eGoods, count, goods});
	showPrizes(node("nodeReward"), boxes, {.pitch = {ICON + GAP, 0}, .size = ICON, .name = PrizeLook::none});
	for(const char *button : {"menuItemContinue", "onClose"})
		onButton(button, [this] { hideDlg(); });
}

void BeatBadBoyResultUI::destroy(bool)
{
	if(hunt.lock())
		the<DungeonController>().leaveDungeon();
}
