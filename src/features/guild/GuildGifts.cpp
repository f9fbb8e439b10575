/*
 * Sends donations, worship, the guild's upgrade and the claim of the daily reward, and applies
 * their results to the guild's record. The replies carry only part of the new state, so the
 * handlers work out the rest from the gained amounts or from the tables in GuildCfg. Contributions
 * are held twice, in guild_data and in the player's entry of the member list; donations and the
 * daily reward update both if that entry exists.
 */
#include "config/tables/GuildCfg.h"
#include "core/MultiLang.h"
#include "features/guild/GuildController.h"
#include "features/guild/GuildEvents.h"
#include "features/guild/UnionDonateUI.h"
#include "features/role/RoleController.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"
#include "ui/RewardText.h"

// Donations to the guild, its upgrade, worship and daily rewards.

void GuildController::donate_coin(int coin)
{
	the<GameSocket>().sendUnlessRepeated(DonateCoinsToGuild{coin});
}
void GuildController::donate_gold(int gold)
{
	the<GameSocket>().sendUnlessRepeated(DonateGoldToGuild{gold});
}
void GuildController::take_welfare()
{
	the<GameSocket>().sendUnlessRepeated(ClaimGuildDailyReward{});
}
void GuildController::upgrade_guild()
{
	the<GameSocket>().sendUnlessRepeated(UpgradeGuild{});
}

void GuildController::union_gongfeng(int worshipType)
{
	// The type is remembered only if the request was really sent. A tap that is ignored while a
	// reply is pending must not replace it, or the reply would be credited with the values of
	// another worship.
	if(the<GameSocket>().sendUnlessReplyPending(WorshipInGuild{uint8_t(worshipType)}))
		lastWorshipType = worshipType;
}

void GuildController::subscribeToGifts()
{
	auto &socket = the<GameSocket>();

	socket.on<CoinsDonatedToGuild>([this](const CoinsDonatedToGuild &reply) {
		if(!reportResult(reply))
			return;
		guild_data.remain_donate_coin = reply.coin;
		onDonated(reply.add_wealth);
	});

	socket.on<GoldDonatedToGuild>([this](const GoldDonatedToGuild &reply) {
		if(reply.ret != 0) // unlike other refusals, this isn't shown in red
			return showMsg(text("guild.scmd40013_ret_" + std::to_string(reply.ret)));
		// The reply holds the amount that may still be donated, so it replaces the old value,
		// while add_wealth is a gain that onDonated() adds.
		guild_data.remain_donate_gold = reply.gold;
		onDonated(reply.add_wealth);
	});

	socket.on<GuildUpgraded>([this](const GuildUpgraded &reply) {
		if(!reportResult(reply))
			return;
		guild_data.wealth = reply.wealth;
		// The wealth comes from the server, but the level is counted up here. The member limit
		// then follows from the row of the new level: going from 4 to 5 reads row 5. Without such
		// a row the old limit stays.
		guild_data.guild_lv++;
		if(const auto *row = the<GuildCfg>().getByLevel(guild_data.guild_lv))
			guild_data.num_limit = int16_t(row->max_member);
		the<Event>().Trigger(ON_GUILD_CHANGED);
		showMsg(text("union.union_level_suc"));
	});

	socket.on<GuildDailyRewardClaimed>([this](const GuildDailyRewardClaimed &reply) {
		if(!reportResult(reply))
			return;
		showRewardMsg(reply.reward_items);
		// The claim changes the player's current contributions, so the copy in the member list
		// gets the same value.
		guild_data.current_donate = reply.current_donate;
		guild_data.today_reward_take = 1;
		if(auto *self = findMember(the<RoleController>().getRoleID()))
			self->current_donate = reply.current_donate;
	});

	socket.on<WorshippedInGuild>([this](const WorshippedInGuild &reply) {
		if(reportResult(reply))
			onWorshipped(lastWorshipType);
	});

	// Whether the daily reward can be taken
	socket.on<GuildDailyRewardState>([this](const GuildDailyRewardState &message) {
		// Stored for needsAttention(), so it must be set before the event makes the notices check
		// again.
		welfare_flag = message.flag > 0;
		the<Event>().Trigger(ON_CHECK_NOTICE_UPDATE);
	});
}

// A donation adds the same amount to the guild's wealth and to the player's contributions.
void GuildController::onDonated(int gainedWealth)
{
	guild_data.wealth += gainedWealth;
	// A generic lambda, because the guild's record and the member are different types that share
	// these three fields. A gain of 200 raises each of them by 200. The higher total_donate can
	// change getPlayerDonateRank() at once, without a new member list.
	const auto addContribution = [gainedWealth](auto &record) {
		record.total_donate += gainedWealth;
		record.current_donate += gainedWealth;
		record.daily_donate += gainedWealth;
	};
	addContribution(guild_data);
	if(auto *self = findMember(the<RoleController>().getRoleID()))
		addContribution(*self);

	the<Event>().Trigger(ON_GUILD_MEMBERS_CHANGED);
	UnionDonateUI::closeDlg();
	showMsg(text("union.donate_suc_tip", gainedWealth, gainedWealth));
}

void GuildController::onWorshipped(int worshipType)
{
	// The reply doesn't tell the gains, so they are read from the table. For an unknown type
	// nothing is changed and no message appears.
	const auto *row = findRow(the<GuildCfg>().getWorship(), worshipType);
	if(!row)
		return;
	guild_data.wealth += row->add_guild_wealth;
	guild_data.current_donate += row->player_donate;
	guild_data.remain_worship_times--;
	the<Event>().Trigger(ON_GUILD_CHANGED);

	const auto rewards = rewardsStrToRewardItems(row->player_rewards);
	// The message has room for one amount, so it names that of the first reward, or 0 if the row
	// has none.
	const auto rewardAmount = rewards.empty() ? 0 : rewards.front().num;
	showMsg(text("union.gongfeng_get_tip", row->player_donate, row->add_guild_wealth, rewardAmount));
}
