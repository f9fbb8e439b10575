/*
 * Fills a screen's VIP progress and a page of benefits and gifts for each level. It works on nodes
 * of the host screen and keeps references to that screen and to the list created in it, so it must
 * not outlive the screen. Page numbers are used as VIP levels throughout, so the reward rows have
 * to start at level 1 and have no gaps. Each page is drawn by showLevel from the role's level and
 * the gifts already taken, which is why a claim needs a refresh to become visible.
 */
#include "features/recharge/VipPages.h"
#include "config/tables/RewardCfg.h"
#include "config/tables/VipCfg.h"
#include "core/MultiLang.h"
#include "core/Texts.h"
#include "engine/Controls.h"
#include "engine/Files.h"
#include "engine/Gauge.h"
#include "features/activity/Prizes.h"
#include "features/recharge/RechargeController.h"
#include "features/reward/RewardController.h"
#include "features/role/RoleController.h"
#include "ui/ArtNum.h"
#include "ui/FloatingMsg.h"
#include "ui/Icons.h"
#include "ui/NodeTools.h"
#include "ui/Screen.h"
#include "ui/widgets/PageList.h"

namespace {
constexpr int LEVELS_AHEAD = 5; // how many levels beyond his own the player can look at
constexpr int VISIBLE_GIFTS = 6;
constexpr float GIFT_SCALE = 0.88f;

// Writes each line with a flower as its bullet.
void writeLines(Node &place, const std::string &text)
{
	constexpr float LINE_HEIGHT = 29, TEXT_X = 24, BULLET_X = 8;
	float y = 0;
	for(auto &line : split(text, "\n")) {
		place.addNew<Sprite>("recharge_bullet.png").setPosition(BULLET_X, y);
		auto &label = place.addNew<Label>(line, 16.f);
		label.setColor(INK);
		label.setAnchor({0, 0.5f});
		label.setPosition(TEXT_X, y);
		// Later lines go down: the third one stands at y = -58.
		y -= LINE_HEIGHT;
	}
}

void showLevel(ListItem &cell, const VipRow &row)
{
	const int level = row.level;
	// The button keeps the level number rather than the row, so a later click doesn't depend on
	// `row`.
	Layout &page = cell.load("ui/mail/rechargeDescItem",
							 {{"onGet", withClickSound([level] { the<RewardController>().takeVipGift(level); })}});
	const std::string path = "vip/" + std::to_string(level);
	// If the text can't be read, the page still appears, with an empty description.
	writeLines(page.node("ttfDesc"), the<Files>().read(path + ".txt").value_or(""));
	page.node("nodeVipLevel").add(getArtNum("common_zhandouli", level));

	Node &frame = page.node("nodeJpgShow");
	auto &picture = frame.addNew<Sprite>(path + ".jpg");
	picture.stretchTo(frame.size());
	picture.setPosition(frame.size().width / 2, frame.size().height / 2);

	const auto &takenGifts = the<RewardController>().getVip().take_reward_list;
	const bool isReached = level <= the<RoleController>().get_vip();
	const bool isTaken = isReached && std::ranges::find(takenGifts, level) != takenGifts.end();
	// At VIP 3 with the gifts {1, 2} taken, page 2 is marked as taken, page 3 has an active
	// button, and page 4 has a disabled one.
	page.node<MenuItem>("btnGet").setEnabled(isReached && !isTaken);
	page.node("nodeNotGet").setVisible(!isTaken);
	page.node("nodeHaveGet").setVisible(isTaken);

	auto &gifts = List<RewardItem>::createIn(
		page.node("nodeRewardItem"), {.repeat_x = VISIBLE_GIFTS, .enable_scroll = false, .enable_click = false});
	gifts.renderItemHandler = [](ListItem &place, const RewardItem &gift) {
		// One gift goes in, so the first icon is the one to scale and to give a glow.
		Node &icon = *showGoodTips({gift}, place).front();
		icon.setScale(GIFT_SCALE);
		addRewardGlow(icon, glowQuality(gift));
	};
	gifts.set_data(rewardsStrToRewardItems(row.rewards));
}
}

VipPages::VipPages(const DialogUI &screen)
	: screen(screen),
	  pages(List<const VipRow *>::createIn(screen.node("nodeShowList"), {.enable_click = false, .align_page = true}))
{
	hidePageArrows(pages);
	pages.renderItemHandler = [](ListItem &cell, const VipRow *row) { showLevel(cell, *row); };
	pages.pageChangeHandler = [this](int page) { updateArrowLabels(page); };
}

void VipPages::refresh()
{
	showVipProgress();
	pages.set_data(the<RewardCfg>().getValidRewards());
	// The page may have stayed the same, so the labels can't wait for pageChangeHandler.
	updateArrowLabels(pages.get_cur_page());
}

void VipPages::nextPage()
{
	// At VIP 3 the player can move on as far as page 8. Only this method applies the limit;
	// turnToLevel doesn't.
	if(pages.get_cur_page() >= the<RoleController>().get_vip() + LEVELS_AHEAD)
		return showFailMsg(text("welfare.check_vip_alert"));
	pages.next_page();
}

// At the top level, the bar is full.
void VipPages::showVipProgress()
{
	const auto &info = the<RechargeController>().getRechargeInfo();
	const int level = the<RoleController>().get_vip();
	const int value = info.vip_value, requiredValue = info.vip_value_limit;
	// A limit of 0 marks the top level. This flag also guards the division for the bar.
	const bool hasNextLevel = requiredValue > 0;
	screen.node<Label>("ttfVipLevel").setText(std::to_string(level));
	screen.node("nodeNextVip").setVisible(hasNextLevel);
	screen.node<Label>("ttfNextLevel").setText(std::to_string(level + 1));
	screen.node<Label>("ttfLeftValue").setText(std::to_string(requiredValue - value));

	const std::string progress =
		hasNextLevel ? fillPlaceholders("%d/%d", {value, requiredValue}) : std::to_string(value);
	screen.node<Label>("ttfPercent").setText(progress);
	// Starting with 100.f keeps the division out of integers: 150 of 600 gives 25, while 150 / 600
	// alone would give 0.
	screen.node<Gauge>("sprProcess").setPercent(hasNextLevel ? 100.f * value / requiredValue : 100);
}

void VipPages::updateArrowLabels(int page)
{
	screen.node<Label>("ttfDescPrevLevel").setText(std::to_string(page - 1));
	// On the last page the label repeats that page's level instead of naming one that doesn't
	// exist.
	screen.node<Label>("ttfDescNextLevel").setText(std::to_string(std::min(page + 1, getHighestVipLevel())));
}
