#include "config/tables/GuildCfg.h"
#include "config/tables/VipCfg.h"
#include "core/Enums.h"
#include "core/WallClock.h"
#include "features/guild/GuildPosts.h"
#include "gameserver/Guilds.h"
#include "gameserver/Progress.h"
#include "gameserver/Tasks.h"
#include "net/messages/pt_40.h"

// Donations and worship by members of a guild, and what the guild gives to them: daily rewards and technologies.
namespace {
enum DonateRefusal : uint8_t { NO_MONEY = 1, LIMIT, BAD_AMOUNT, OUTSIDE };
enum GrowRefusal : uint8_t { MAY_NOT_GROW = 1, NO_WEALTH, HIGHEST, NO_GUILD };
enum WelfareRefusal : uint8_t { TAKEN = 1, NO_CONTRIBUTION, FAILED = 5 };
enum SkillRefusal : uint8_t { MAY_NOT_RAISE = 1, TOO_POOR, GUILD_TOO_LOW, TOP };
enum StudyRefusal : uint8_t { TOO_LITTLE = 1, NOT_OPEN, KNOWN, NOBODYS };
enum WorshipRefusal : uint8_t { NO_WORSHIPS = 1, NO_COINS, NO_GOLD, IN_NO_GUILD = 5 };

constexpr int COIN_STEP = 20000, GOLD_STEP = 20, COINS_A_DAY = 100000, WORSHIPS_A_DAY = 3;
constexpr int TOP_SKILL = 5, STUDY_LASTS = ONE_DAY_SECONDS;

struct Studies {
	struct Study {
		int level;
		double until;
	};
	std::map<int, Study> known; // by the technology's id
};

void addGuildContribution(Player &player, int wealth, int contribution)
{
	Guild::of(player)->wealth += wealth;
	addContribution(player, contribution);
	countDailyTaskProgress(player, FunctionIDS::Union);
}

// For every `step` coins or gold, the guild gets one point of wealth and the player one point of contribution.
uint8_t donateToGuild(Player &player, int currency, int amount, int step, int maxAmount)
{
	if(!Guild::of(player))
		return OUTSIDE;
	if(amount <= 0 || amount % step)
		return BAD_AMOUNT;
	if(amount > maxAmount)
		return LIMIT;
	if(!pay(player, currency, amount))
		return NO_MONEY;
	addGuildContribution(player, amount / step, amount / step);
	return 0;
}

uint8_t upgradeGuild(Player &officer)
{
	const auto guild = Guild::of(officer);
	if(!guild)
		return NO_GUILD;
	if(!isGuildActionAllowed(guildPost(officer), GuildAction::upgradeGuild))
		return MAY_NOT_GROW;
	if(!table<GuildCfg>().getByLevel(guild->level + 1))
		return HIGHEST;
	const int cost = table<GuildCfg>().getByLevel(guild->level)->upgrade_wealth;
	if(guild->wealth < cost)
		return NO_WEALTH;
	guild->wealth -= cost;
	guild->level++;
	guild->unlockSkills();
	return 0;
}

GuildDailyRewardClaimed claimGuildWelfare(Player &player)
{
	const auto guild = Guild::of(player);
	const auto *row = guild ? table<GuildCfg>().getByLevel(guild->level) : nullptr;
	int &contribution = *currencyAmount(player, RewardType::eGuildDonate);
	if(!row)
		return {FAILED, contribution};
	if(player.dailyData<GuildDay>().welfareClaimed)
		return {TAKEN, contribution};
	if(contribution < row->donate_consume)
		return {NO_CONTRIBUTION, contribution};
	player.dailyData<GuildDay>().welfareClaimed = true;
	contribution -= row->donate_consume;
	auto rewards = rewardsForCareer(row->welfare, player.role.ga.career);
	rewards.insert(rewards.end(), guild->battleWelfare.begin(), guild->battleWelfare.end());
	giveRewards(player, rewards);
	player.push(GuildDailyRewardState{0});
	return {0, contribution, rewards};
}

uint8_t worshipInGuild(Player &player, int kind)
{
	const auto *row = findRow(table<GuildCfg>().getWorship(), kind);
	if(!Guild::of(player) || !row)
		return IN_NO_GUILD;
	if(remainingWorships(player) <= 0)
		return NO_WORSHIPS;
	if(!pay(player, row->currency_type, row->currency_num))
		return row->currency_type == RewardType::eGold ? NO_GOLD : NO_COINS;
	player.dailyData<GuildDay>().worships++;
	giveRewards(player, rewardsForCareer(row->player_rewards, player.role.ga.career));
	addGuildContribution(player, row->add_guild_wealth, row->player_donate);
	return 0;
}

// ---------------------------------------------------------------- guild skills (technologies)

uint8_t upgradeGuildSkill(Player &chief, int skill)
{
	const auto guild = Guild::of(chief);
	if(!isGuildActionAllowed(guildPost(chief), GuildAction::upgradeTech) || !guild->skills.contains(skill))
		return MAY_NOT_RAISE;
	int &level = guild->skills[skill];
	const auto *row = table<GuildCfg>().getSkill(skill, level), *next = table<GuildCfg>().getSkill(skill, level + 1);
	if(level >= TOP_SKILL || !next)
		return TOP;
	if(guild->level < next->upgrade_required_lv)
		return GUILD_TOO_LOW;
	if(guild->wealth < row->upgrade_required_wealth)
		return TOO_POOR;
	guild->wealth -= row->upgrade_required_wealth;
	level++;
	return 0;
}

int remainingStudySeconds(const Studies::Study &study)
{
	return std::max(0.0, study.until - the<WallClock>().now());
}

uint8_t studyGuildSkill(Player &player, int skill)
{
	const auto guild = Guild::of(player);
	if(!guild)
		return NOBODYS;
	const int level = guild->skills.contains(skill) ? guild->skills[skill] : 0;
	if(!level)
		return NOT_OPEN;
	auto &known = player.data<Studies>().known;
	if(known.contains(skill) && remainingStudySeconds(known[skill]) > 0)
		return KNOWN;
	int &contribution = *currencyAmount(player, RewardType::eGuildDonate);
	const int cost = table<GuildCfg>().getSkill(skill, level)->study_required_donate;
	if(contribution < cost)
		return TOO_LITTLE;
	contribution -= cost;
	known[skill] = {level, the<WallClock>().now() + STUDY_LASTS};
	return 0;
}

GuildTechnologies makeGuildSkillList(Player &player)
{
	GuildTechnologies message;
	if(const auto guild = Guild::of(player))
		for(auto &[skill, level] : guild->skills)
			message.guild_skills.push_back({skill, uint8_t(level)});
	for(auto &[skill, study] : player.data<Studies>().known)
		if(const int left = remainingStudySeconds(study))
			message.player_skills.push_back({skill, uint8_t(study.level), left});
	return message;
}

const Feature gifts([](GameServer &server) {
	server.answer<DonateCoinsToGuild>([](Player &player, const DonateCoinsToGuild &asked) {
		const uint8_t ret =
			donateToGuild(player, RewardType::eCoin, asked.coin, COIN_STEP, remainingCoinDonation(player));
		if(!ret)
			player.dailyData<GuildDay>().donatedCoins += asked.coin;
		return CoinsDonatedToGuild{ret, remainingCoinDonation(player), ret ? 0 : asked.coin / COIN_STEP};
	});
	server.answer<DonateGoldToGuild>([](Player &player, const DonateGoldToGuild &asked) {
		const uint8_t ret =
			donateToGuild(player, RewardType::eGold, asked.gold, GOLD_STEP, remainingGoldDonation(player));
		if(!ret)
			player.dailyData<GuildDay>().donatedGold += asked.gold;
		return GoldDonatedToGuild{ret, remainingGoldDonation(player), ret ? 0 : asked.gold / GOLD_STEP};
	});
	server.answer<UpgradeGuild>([](Player &player, const UpgradeGuild &) {
		const uint8_t ret = upgradeGuild(player);
		return GuildUpgraded{ret, ret ? 0 : Guild::of(player)->wealth};
	});
	server.answer<ClaimGuildDailyReward>(
		[](Player &player, const ClaimGuildDailyReward &) { return claimGuildWelfare(player); });
	server.answer<UpgradeGuildTechnology>([](Player &player, const UpgradeGuildTechnology &asked) {
		const uint8_t ret = upgradeGuildSkill(player, asked.skill_id);
		if(ret)
			return GuildTechnologyUpgraded{ret, asked.skill_id};
		const auto guild = Guild::of(player);
		return GuildTechnologyUpgraded{0, asked.skill_id, uint8_t(guild->skills[asked.skill_id]), guild->wealth};
	});
	server.answer<LearnGuildTechnology>([](Player &player, const LearnGuildTechnology &asked) {
		const uint8_t ret = studyGuildSkill(player, asked.skill_id);
		if(ret)
			return GuildTechnologyLearned{ret, asked.skill_id};
		const auto &study = player.data<Studies>().known[asked.skill_id];
		return GuildTechnologyLearned{.skill_id = asked.skill_id,
									  .skill_lv = uint8_t(study.level),
									  .skill_remain_time = remainingStudySeconds(study),
									  .donate = *currencyAmount(player, RewardType::eGuildDonate)};
	});
	server.answer<RequestGuildTechnologies>(
		[](Player &player, const RequestGuildTechnologies &) { return makeGuildSkillList(player); });
	server.answer<WorshipInGuild>([](Player &player, const WorshipInGuild &asked) {
		return WorshippedInGuild{worshipInGuild(player, asked.worship_type)};
	});
});
}

int remainingCoinDonation(Player &player)
{
	return COINS_A_DAY - player.dailyData<GuildDay>().donatedCoins;
}

int remainingGoldDonation(Player &player)
{
	const auto *row = table<VipCfg>().get(player.role.ga.vip);
	return GOLD_STEP * (row ? row->guild_donate_gold_times : 0) - player.dailyData<GuildDay>().donatedGold;
}

int remainingWorships(Player &player)
{
	return WORSHIPS_A_DAY - player.dailyData<GuildDay>().worships;
}

void Guild::unlockSkills()
{
	using namespace UnionTechAddType;
	for(const int skill : {eCoin, eExp, eExperience, eVitality}) {
		const auto *first = table<GuildCfg>().getSkill(skill, 0);
		int &skillLevel = skills[skill];
		if(first && !skillLevel && level >= first->upgrade_required_lv)
			skillLevel = first->skill_lv;
	}
}

void addContribution(Player &player, int points)
{
	if(const auto guild = Guild::of(player))
		guild->findMember(player.id)->totalContribution += points;
	*currencyAmount(player, RewardType::eGuildDonate) += points;
	player.dailyData<GuildDay>().contribution += points;
}

int guildSkillBonusPercent(Player &player, int rewardType)
{
	static constexpr int GAINS[] = {RewardType::eCoin, RewardType::eExp, RewardType::eExperience,
									RewardType::eVitality};
	const int skill = std::ranges::find(GAINS, rewardType) - GAINS + 1;
	const auto &known = player.data<Studies>().known;
	const auto it = known.find(skill);
	if(it == known.end() || !remainingStudySeconds(it->second))
		return 0;
	return table<GuildCfg>().getSkill(skill, it->second.level)->buff_param;
}

std::vector<DATA_REWARD_ITEM> addGuildSkillBonus(Player &player, std::vector<DATA_REWARD_ITEM> rewards)
{
	for(auto &item : rewards)
		item.num += item.num * guildSkillBonusPercent(player, item.type) / 100;
	return rewards;
}
