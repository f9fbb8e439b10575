/*
 * Shows the guild's worship offers as wines, each with a price, its gains and a button that sends
 * the offering. `refresh()` passes the configured rows to the list, which draws each of them with
 * `renderWine()`. The number of offerings left comes from the guild's record; it is shown below
 * the title's label name `ttfRemainTimes` and decides whether the buttons are enabled.
 */
#include "features/guild/UnionGfUI.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/GuildCfg.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/guild/GuildController.h"
#include "net/GameSocket.h"
#include "ui/Dialog.h"
#include "ui/NodeTools.h"
#include "ui/RewardText.h"
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Palette.h"

namespace {
constexpr int LIGHT_EFFECT = 91;

// The wines for the worship ids 1 and 2, and for all others.
constexpr struct Wine {
	const char *name, *picture;
	Rgb color;
} WINES[] = {{"union.xiang1", "lianmeng_nierhong.png", Color::GREEN},
			 {"union.xiang2", "lianmeng_bailixiang.png", Color::BLUE},
			 {"union.xiang3", "lianmeng_qianrizui.png", Color::GOLDEN}};

// Shortens prices from 10000 up: 9999 stays as it is, while 20000 becomes 2 followed by the unit.
// The division drops any remainder.
std::string priceText(int price)
{
	constexpr int TEN_THOUSAND = 10000;
	return price < TEN_THOUSAND ? std::to_string(price)
								: std::to_string(price / TEN_THOUSAND) + text("common.ten_thousand");
}

void renderWine(ListItem &cell, const GuildWorshipRow &row)
{
	constexpr int MOST_EXPENSIVE = 2;
	// Ids 1 and 2 give the indexes 0 and 1. Any other id gives 2, so the index always stays within
	// `WINES`.
	const int wineIndex = row.id == 1 || row.id == 2 ? row.id - 1 : MOST_EXPENSIVE;
	const Wine &wine = WINES[wineIndex];
	auto &controller = the<GuildController>();
	// The handler runs after this function has returned, so it keeps a copy of the id instead of
	// the reference to the row.
	Layout &form =
		cell.load("ui/union/unionGfItem",
				  {{"onMoby", withClickSound([id = row.id] { the<GuildController>().union_gongfeng(id); })}});
	const auto rewards = rewardsStrToRewardItems(row.player_rewards);
	const auto setText = [&](const char *label, const std::string &value) { form.node<Label>(label).setText(value); };

	setText("ttfName", text(wine.name));
	form.node<Label>("ttfName").setColor(colorOnDarkBackground(wine.color));
	form.node<Sprite>("sprWine").setFrame(wine.picture);

	const bool costsGold = row.currency_type == RewardType::eGold;
	form.node<Sprite>("sprCurrency").setFrame(costsGold ? "commonnew_yuanbao.png" : "commonnew_tongqian.png");
	setText("ttfPrice", priceText(row.currency_num));
	setText("ttfWealth", "+" + std::to_string(row.add_guild_wealth));
	setText("ttfDonate", "+" + std::to_string(row.player_donate));
	// Only the first reward is shown. The check for an empty list must come first, since `front()`
	// needs an element.
	setText("ttfReward", rewards.empty() ? "" : "+" + std::to_string(rewards.front().num));

	auto &button = form.node<MenuItem>("btnMoby");
	// The other wines keep the button pictures of the layout.
	if(wineIndex == MOST_EXPENSIVE)
		button.setFrames("common_btn_red.png", "common_btn_red_on.png", "common_btn_off.png");
	button.setEnabled(controller.getPlayerUnionInfo().remain_worship_times > 0);
}
}

void UnionGfUI::initUI()
{
	MoneyScreen::initUI();
	// Three wines side by side. The cells themselves take no clicks, as each has its own button.
	wines = &List<GuildWorshipRow>::createIn(node("nodeList"),
											 {.repeat_x = 3, .enable_scroll = false, .enable_click = false});
	wines->renderItemHandler = renderWine;
	node("nodeEffect").add(SceneEffect::create(LIGHT_EFFECT, {.removes = false}));
	refreshOnReplies<GuildState, WorshippedInGuild>();
	// After an offering, a late second tap would pay for another one.
	keepSubscription(
		the<GameSocket>().subscribeTo<WorshippedInGuild>([this](auto &) { ignoreImpatientTap(*dialog()); }));
}

void UnionGfUI::refresh()
{
	std::vector<GuildWorshipRow> rows;
	for(auto &[id, row] : the<GuildCfg>().getWorship())
		rows.push_back(row);
	// Setting the data again also draws the buttons anew, which disables them once no offerings
	// are left.
	wines->set_data(std::move(rows));

	const int remainingTimes = the<GuildController>().getPlayerUnionInfo().remain_worship_times;
	node<Label>("ttfRemainTimes").setText(text("union.remain_worship_times", remainingTimes));
}
