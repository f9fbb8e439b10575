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

void contribute(Player &player, int wealth, int contribution)
{
	Guild::of(player)->wealth += wealth;
	earnContribution(player, contribution);
	everydayTaskDone(player, FunctionIDS::Union);
}

// Each `step` in the amount brings one point of guild wealth and of contribution.
uint8_t donate(Player &player, int currency, int amount, int step, int left)
{
	if(!Guild::of(player))
		return OUTSIDE;
	if(amount <= 0 || amount % step)
		return BAD_AMOUNT;
	if(amount > left)
		return LIMIT;
	if(!pay(player, currency, amount))
		return NO_MONEY;
	contribute(player, amount / step, amount / step);
	return 0;
}

uint8_t growGuild(Player &officer)
{
	const auto guild = Guild::of(officer);
	if(!guild)
		return NO_GUILD;
	if(!isGuildActionAllowed(postOf(officer), GuildAction::upgradeGuild))
		return MAY_NOT_GROW;
	if(!table<GuildCfg>().getByLevel(guild->level + 1))
		return HIGHEST;
	const int cost = table<GuildCfg>().getByLevel(guild->level)->upgrade_wealth;
	if(guild->wealth < cost)
		return NO_WEALTH;
	guild->wealth -= cost;
	guild->level++;
	guild->openSkills();
	return 0;
}

SCMD40016 takeWelfare(Player &player)
{
	const auto guild = Guild::of(player);
	const auto *row = guild ? table<GuildCfg>().getByLevel(guild->level) : nullptr;
	int &contribution = *purse(player, RewardType::eGuildDonate);
	if(!row)
		return {FAILED, contribution};
	if(player.today<GuildDay>().welfare)
		return {TAKEN, contribution};
	if(contribution < row->donate_consume)
		return {NO_CONTRIBUTION, contribution};
	player.today<GuildDay>().welfare = true;
	contribution -= row->donate_consume;
	auto rewards = rewardsOf(row->welfare, player.role.ga.career);
	rewards.insert(rewards.end(), guild->battleWelfare.begin(), guild->battleWelfare.end());
	give(player, rewards);
	player.push(SCMD40041{0});
	return {0, contribution, rewards};
}

uint8_t worship(Player &player, int kind)
{
	const auto *row = findRow(table<GuildCfg>().getWorship(), kind);
	if(!Guild::of(player) || !row)
		return IN_NO_GUILD;
	if(worshipsLeft(player) <= 0)
		return NO_WORSHIPS;
	if(!pay(player, row->currency_type, row->currency_num))
		return row->currency_type == RewardType::eGold ? NO_GOLD : NO_COINS;
	player.today<GuildDay>().worships++;
	give(player, rewardsOf(row->player_rewards, player.role.ga.career));
	contribute(player, row->add_guild_wealth, row->player_donate);
	return 0;
}

// ---------------------------------------------------------------- technologies

uint8_t raiseSkill(Player &chief, int skill)
{
	const auto guild = Guild::of(chief);
	if(!isGuildActionAllowed(postOf(chief), GuildAction::upgradeTech) || !guild->skills.contains(skill))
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

int secondsLeft(const Studies::Study &study)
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
	auto &known = player.its<Studies>().known;
	if(known.contains(skill) && secondsLeft(known[skill]) > 0)
		return KNOWN;
	int &contribution = *purse(player, RewardType::eGuildDonate);
	const int cost = table<GuildCfg>().getSkill(skill, level)->study_required_donate;
	if(contribution < cost)
		return TOO_LITTLE;
	contribution -= cost;
	known[skill] = {level, the<WallClock>().now() + STUDY_LASTS};
	return 0;
}

SCMD40033 skillsOf(Player &player)
{
	SCMD40033 told;
	if(const auto guild = Guild::of(player))
		for(auto &[skill, level] : guild->skills)
			told.guild_skills.push_back({skill, uint8_t(level)});
	for(auto &[skill, study] : player.its<Studies>().known)
		if(const int left = secondsLeft(study))
			told.player_skills.push_back({skill, uint8_t(study.level), left});
	return told;
}

const Feature gifts([](GameServer &server) {
	server.answer<CCMD40012>([](Player &player, const CCMD40012 &asked) {
		const uint8_t ret = donate(player, RewardType::eCoin, asked.coin, COIN_STEP, coinsToDonate(player));
		if(!ret)
			player.today<GuildDay>().coins += asked.coin;
		return SCMD40012{ret, coinsToDonate(player), ret ? 0 : asked.coin / COIN_STEP};
	});
	server.answer<CCMD40013>([](Player &player, const CCMD40013 &asked) {
		const uint8_t ret = donate(player, RewardType::eGold, asked.gold, GOLD_STEP, goldToDonate(player));
		if(!ret)
			player.today<GuildDay>().gold += asked.gold;
		return SCMD40013{ret, goldToDonate(player), ret ? 0 : asked.gold / GOLD_STEP};
	});
	server.answer<CCMD40014>([](Player &player, const CCMD40014 &) {
		const uint8_t ret = growGuild(player);
		return SCMD40014{ret, ret ? 0 : Guild::of(player)->wealth};
	});
	server.answer<CCMD40016>([](Player &player, const CCMD40016 &) { return takeWelfare(player); });
	server.answer<CCMD40017>([](Player &player, const CCMD40017 &asked) {
		const uint8_t ret = raiseSkill(player, asked.skill_id);
		if(ret)
			return SCMD40017{ret, asked.skill_id};
		const auto guild = Guild::of(player);
		return SCMD40017{0, asked.skill_id, uint8_t(guild->skills[asked.skill_id]), guild->wealth};
	});
	server.answer<CCMD40018>([](Player &player, const CCMD40018 &asked) {
		const uint8_t ret = studyGuildSkill(player, asked.skill_id);
		if(ret)
			return SCMD40018{ret, asked.skill_id};
		const auto &study = player.its<Studies>().known[asked.skill_id];
		return SCMD40018{.skill_id = asked.skill_id,
						 .skill_lv = uint8_t(study.level),
						 .skill_remain_time = secondsLeft(study),
						 .donate = *purse(player, RewardType::eGuildDonate)};
	});
	server.answer<CCMD40033>([](Player &player, const CCMD40033 &) { return skillsOf(player); });
	server.answer<CCMD40038>(
		[](Player &player, const CCMD40038 &asked) { return SCMD40038{worship(player, asked.worship_type)}; });
});
}

int coinsToDonate(Player &player)
{
	return COINS_A_DAY - player.today<GuildDay>().coins;
}

int goldToDonate(Player &player)
{
	const auto *row = table<VipCfg>().get(player.role.ga.vip);
	return GOLD_STEP * (row ? row->guild_donate_gold_times : 0) - player.today<GuildDay>().gold;
}

int worshipsLeft(Player &player)
{
	return WORSHIPS_A_DAY - player.today<GuildDay>().worships;
}

void Guild::openSkills()
{
	using namespace UnionTechAddType;
	for(const int skill : {eCoin, eExp, eExperience, eVitality}) {
		const auto *first = table<GuildCfg>().getSkill(skill, 0);
		int &its = skills[skill];
		if(first && !its && level >= first->upgrade_required_lv)
			its = first->skill_lv;
	}
}

void earnContribution(Player &player, int points)
{
	if(const auto guild = Guild::of(player))
		guild->find(player.id)->total += points;
	*purse(player, RewardType::eGuildDonate) += points;
	player.today<GuildDay>().contribution += points;
}

int studied(Player &player, int rewardType)
{
	static constexpr int GAINS[] = {RewardType::eCoin, RewardType::eExp, RewardType::eExperience,
									RewardType::eVitality};
	const int skill = std::ranges::find(GAINS, rewardType) - GAINS + 1;
	const auto &known = player.its<Studies>().known;
	const auto it = known.find(skill);
	if(it == known.end() || !secondsLeft(it->second))
		return 0;
	return table<GuildCfg>().getSkill(skill, it->second.level)->buff_param;
}

std::vector<DATA_REWARD_ITEM> withStudies(Player &player, std::vector<DATA_REWARD_ITEM> gains)
{
	for(auto &item : gains)
		item.num += item.num * studied(player, item.type) / 100;
	return gains;
}
