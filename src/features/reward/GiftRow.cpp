/*
 * Fills one list row with a gift that has a regular and a VIP part. The reward strings of both
 * parts become one list of icons, regular ones first, which share a fixed width and get a tick or
 * a VIP tag where due. The label, the button and its title follow from the two states alone, so
 * they are set even if there is no gift data.
 */
#include "features/reward/GiftRow.h"
#include "config/tables/RewardCfg.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "engine/Layout.h"
#include "engine/Sprite.h"
#include "features/activity/Prizes.h"
#include "ui/widgets/ClaimRow.h"

namespace {
constexpr float GIFT_ICON_SIZE = 80; // before the icon is scaled to its place

struct Gift {
	RewardItem item;
	bool isForVips, isTaken;
};

// Adds the label "VIP3" to an icon.
void addVipTag(Node &icon)
{
	constexpr float Y = GIFT_ICON_SIZE / 2;
	auto &tag = icon.addNew<Sprite>("common_dingbiaoqian.png");
	tag.setY(Y);
	auto &word = icon.addNew<Sprite>("common_VIP.png"), &number = icon.addNew<Sprite>("common_phb_3.png");
	for(Sprite *part : {&word, &number}) {
		part->setScale(0.7f);
		part->setY(Y);
	}
	word.setX(-8);
	number.setX(18);
}

void addTakenMark(Node &icon)
{
	constexpr int DARKNESS = 150;
	auto &shade = icon.addNew<Panel>("common_tongmingheidi.png", Size{GIFT_ICON_SIZE, GIFT_ICON_SIZE});
	shade.setOpacity(DARKNESS);
	icon.addNew<Sprite>("welfare_tick.png");
}

void showGiftIcons(Node &place, const std::vector<Gift> &gifts)
{
	constexpr float ROW_WIDTH = 400;
	constexpr int MIN_PLACES = 5;
	constexpr float FILLED_SHARE = 0.92f; // the part of its place that an icon fills
	// Up to five gifts get places of 80, so that a short row doesn't have huge icons. More gifts
	// share the 400: eight get places of 50, with the first icon at x = 25 and a scale of 0.92 *
	// 50 / 80 = 0.575.
	const float placeWidth = ROW_WIDTH / std::max<int>(MIN_PLACES, gifts.size());
	for(size_t i = 0; i < gifts.size(); i++) {
		auto &icon = place.addNew<Node>();
		icon.setX(placeWidth * (i + 0.5f));
		icon.setScale(FILLED_SHARE * placeWidth / GIFT_ICON_SIZE);
		showPrizes(icon, {gifts[i].item}, {.size = GIFT_ICON_SIZE, .name = PrizeLook::none});
		if(gifts[i].isTaken)
			addTakenMark(icon);
		if(gifts[i].isForVips)
			addVipTag(icon);
	}
}
}

void showRegularAndVipGift(Layout &row, const RewardRow *gift, TwofoldGift state, std::function<void()> onTake,
						   int career)
{
	const bool isRegularTaken = state.regular == GiftState::taken, isVipTaken = state.vip == GiftState::taken;
	std::vector<Gift> gifts;
	if(gift) {
		for(auto &item : rewardsStrToRewardItems(gift->rewards, career))
			gifts.push_back({.item = item, .isForVips = false, .isTaken = isRegularTaken});
		for(auto &item : rewardsStrToRewardItems(gift->vip3_rewards, career))
			gifts.push_back({.item = item, .isForVips = true, .isTaken = isVipTaken});
	}
	showGiftIcons(row.node("nodeReward"), gifts);

	const bool isEarly = state.regular == GiftState::early;
	row.node("ttfState").setVisible(isEarly);
	showClaimState(
		row,
		{.isClaimable = state.isClaimable(), .isClaimed = isRegularTaken && isVipTaken, .onClaim = std::move(onTake)});
	// Only the regular part decides this. It comes after showClaimState to have the last word on
	// the button.
	if(isEarly)
		row.node("btnGet").setVisible(false);

	// Once the regular part is taken, the button is about the VIP part, and its text is smaller.
	auto &title = row.node<Label>("labelBtnGetTitle");
	title.setText(text(isRegularTaken ? "welfare.get_vip3_reward" : "alert.get"));
	title.setScale(isRegularTaken ? 0.8f : 1);
}
