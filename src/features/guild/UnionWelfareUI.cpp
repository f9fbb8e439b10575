/*
 * Shows the guild's rewards and lets the player claim the daily ones. The lists are created in
 * initUI because refresh fills them without a null check. Each refresh reads the guild record and
 * the config row for the guild's level again.
 */
#include "features/guild/UnionWelfareUI.h"
#include "config/tables/GuildCfg.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "engine/Controls.h"
#include "features/guild/GuildController.h"
#include "ui/Icons.h"

List<RewardItem> *UnionWelfareUI::createRewardList(const char *nodeName)
{
	auto &list = List<RewardItem>::createIn(node(nodeName), {.repeat_x = 4});
	list.renderItemHandler = [](ListItem &cell, const RewardItem &item) { showGoodTips({item}, cell); };
	return &list;
}

void UnionWelfareUI::initUI()
{
	dailyRewards = createRewardList("nodeWelfare");
	cityRewards = createRewardList("nodeBattleWelfare");
	onButton("onGetWelfare", [] { the<GuildController>().take_welfare(); });
	onButton("onBtnAddDonate", [] { the<Screens>().show("UnionDonateUI"); });
	addCurrencyEffect(node("nodeDonate"), CurrencyType::eGuildDonate);
	refreshOnReplies<CoinsDonatedToGuild, GoldDonatedToGuild, GuildDailyRewardClaimed, GuildState>();
}

void UnionWelfareUI::refresh()
{
	const GuildRecord &guild = the<GuildController>().getPlayerUnionInfo();
	const auto *row = the<GuildCfg>().getByLevel(guild.guild_lv);
	// Any value other than 0 counts as claimed, which changes the button's text and disables it.
	const bool isTaken = guild.today_reward_take != 0;
	const auto setText = [this](const char *label, const std::string &value) { node<Label>(label).setText(value); };
	setText("ttfWealth", std::to_string(guild.wealth));
	setText("ttfDonate", std::to_string(guild.current_donate));
	setText("ttfLevel", fillPlaceholders("LV%d", {guild.guild_lv}));
	// Without a config row for the level, the cost is blank and the daily list is empty, so
	// nothing from an earlier level remains.
	setText("ttfCost", row ? std::to_string(row->donate_consume) : "");
	setText("ttfGet", text(isTaken ? "alert.have_got" : "alert.get"));
	node<MenuItem>("btnGet").setEnabled(!isTaken);

	dailyRewards->set_data(row ? rewardsStrToRewardItems(row->welfare) : RewardItems());
	// These rewards come from the guild record and don't need the config row.
	cityRewards->set_data(RewardItems(guild.guild_battle_welfare));
}
