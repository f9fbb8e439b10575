/*
 * Shows the boxes found, their points and the same boxes as rewards, and leaves the dungeon when
 * it closes. Opening it also makes the hunt send its report. The hunt is held weakly, and the
 * counts are shown even if it is gone.
 */
#include "features/boxhunt/BeatBadBoyResultUI.h"
#include "features/activity/Prizes.h"
#include "features/dungeon/DungeonController.h"
#include "ui/Icons.h"
#include "ui/ResultLook.h"

BeatBadBoyResultUI::BeatBadBoyResultUI() : hunt(the<SceneFeatures>().getSharedBout<BoxHunt>()) {}

void BeatBadBoyResultUI::initUI()
{
	constexpr float SMALL_ICON_SIZE = 56, REWARD_ICON_SIZE = 80, REWARD_GAP = 10;
	constexpr int ALL_SMALL_BOXES = 6, ALL_BIG_BOXES = 1; // in the whole street
	showHeroInRays(node("nodeEffect"), node("nodeRoleHalf"));
	node("nodeSmall").add(createGood(FoundBoxes::SMALL, {SMALL_ICON_SIZE, SMALL_ICON_SIZE}));
	node("nodeBig").add(createGood(FoundBoxes::BIG, {SMALL_ICON_SIZE, SMALL_ICON_SIZE}));
	if(const auto finishedHunt = hunt.lock())
		finishedHunt->sendPointsAndBoxs(); // not earlier, since the hero collected the last boxes after the fight

	// With 4 small boxes and 1 big one, the labels read 4/6 and 1/1, and the points are 5 * 1 + 4
	// = 9.
	const FoundBoxes found = countFoundBoxes();
	node<Label>("ttfSmallNums").setText(fillPlaceholders("%d/%d", {found.small, ALL_SMALL_BOXES}));
	node<Label>("ttfBigNums").setText(fillPlaceholders("%d/%d", {found.big, ALL_BIG_BOXES}));
	node<Label>("ttfPoints").setText(std::to_string(found.points()));

	RewardItems boxes;
	// Kinds that weren't found are left out, so no icon appears with a count of 0.
	if(found.small > 0)
		boxes.push_back({RewardType::eGoods, found.small, FoundBoxes::SMALL});
	if(found.big > 0)
		boxes.push_back({RewardType::eGoods, found.big, FoundBoxes::BIG});
	showPrizes(node("nodeReward"), boxes,
			   {.pitch = {REWARD_ICON_SIZE + REWARD_GAP, 0}, .size = REWARD_ICON_SIZE, .name = PrizeLook::none});

	for(const char *button : {"menuItemContinue", "onClose"})
		onButton(button, [this] { hideDlg(); });
}

void BeatBadBoyResultUI::destroy(bool)
{
	// Without a hunt the player is already on the way out, and must not be sent out again.
	if(hunt.lock())
		the<DungeonController>().leaveDungeon();
}
