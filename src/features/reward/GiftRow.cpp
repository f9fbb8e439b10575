#include "features/reward/GiftRow.h"
#include "config/tables/RewardCfg.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "engine/Layout.h"
#include "engine/Sprite.h"
#include "features/activity/Prizes.h"
#include "ui/widgets/ClaimRow.h"

namespace {
// ROOM: width of the row of icons. USUAL: size of an icon. FILLED: the part of its place that an icon fills.
constexpr float ROOM = 400, USUAL = 80, FILLED = 0.92f;
constexpr int LEAST = 5; // fewest places in a row
constexpr int TAKEN_SHADE = 150;

struct Gift {
	RewardItem item;
	bool forVips, taken;
};

void add(std::vector<Gift> &to, const std::vector<RewardEntry> &gifts, int career, bool forVips, GiftState state)
{
	for(auto &item : rewardsStrToRewardItems(gifts, career))
		to.push_back({item, forVips, state == GiftState::taken});
}

void markForVips(Node &place)
{
	auto &tag = place.addNew<Sprite>("common_dingbiaoqian.png");
	tag.setY(USUAL / 2);
	auto &word = place.addNew<Sprite>("common_VIP.png"), &number = place.addNew<Sprite>("common_phb_3.png");
	for(Sprite *part : {&word, &number}) {
		part->setScale(0.7f);
		part->setY(USUAL / 2);
	}
	word.setX(-8);
	number.setX(18);
}

void showStrip(Node &place, const std::vector<Gift> &gifts)
{
	const float pitch = ROOM / std::max<int>(LEAST, gifts.size());
	for(size_t i = 0; i < gifts.size(); i++) {
		auto &cell = place.addNew<Node>();
		cell.setX(pitch * (i + 0.5f));
		cell.setScale(FILLED * pitch / USUAL);
		showPrizes(cell, {gifts[i].item}, {.size = USUAL, .name = PrizeLook::none});
		if(gifts[i].taken) {
			auto &shade = cell.addNew<Panel>("common_tongmingheidi.png", Size{USUAL, USUAL});
			shade.setOpacity(TAKEN_SHADE);
			cell.addNew<Sprite>("welfare_tick.png");
		}
		if(gifts[i].forVips)
			markForVips(cell);
	}
}
}

void showRegularAndVipGift(Layout &row, const RewardRow *gift, TwofoldGift state, std::function<void()> onTake,
						   int career)
{
	std::vector<Gift> strip;
	if(gift) {
		add(strip, gift->rewards, career, false, state.regular);
		add(strip, gift->vip3_rewards, career, true, state.vip);
	}
	showStrip(row.node("nodeReward"), strip);
	const bool early = state.regular == GiftState::early, onlyForVips = state.regular == GiftState::taken;
	row.node("ttfState").setVisible(early);
	showClaimState(row, {.isClaimable = state.isClaimable(),
						 .isClaimed = onlyForVips && state.vip == GiftState::taken,
						 .onClaim = std::move(onTake)});
	if(early)
		row.node("btnGet").setVisible(false);
	auto &title = row.node<Label>("labelBtnGetTitle");
	title.setText(text(onlyForVips ? "welfare.get_vip3_reward" : "alert.get"));
	title.setScale(onlyForVips ? 0.8f : 1);
}
