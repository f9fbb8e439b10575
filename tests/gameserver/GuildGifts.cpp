/*
 * Turns coins, gold and worship into wealth of the guild and contribution of the player, and lets
 * both be spent. Wealth pays for guild levels and skill upgrades; contribution pays for the daily
 * reward and for learning skills. A skill is unlocked by the guild's level, raised with wealth,
 * learned by a player at the level the guild has reached, and then increases one type of reward
 * until it runs out. The request handlers check everything before they change anything, and the
 * day's limits are counted in GuildDay.
 */
#include "config/tables/GuildCfg.h"
#include "config/tables/VipCfg.h"
#include "core/Enums.h"
#include "core/WallClock.h"
#include "features/guild/GuildPosts.h"
#include "gameserver/Guilds.h"
#include "gameserver/Kept.h"
#include "gameserver/Progress.h"
#include "gameserver/Tasks.h"
#include "net/messages/pt_40.h"

// Donations and worship by members of a guild, and what the guild gives to them: daily rewards and technologies.
//
// Functions that carry out a request return the code of the refusal, or 0 if they have succeeded.
namespace {
// The coins or gold for which the guild gets one point of wealth, and the player one point of contribution.
constexpr int COINS_PER_POINT = 20000, GOLD_PER_POINT = 20;
// At 20000 coins per point, a player can earn at most 5 points a day with coins.
constexpr int MAX_COINS_PER_DAY = 100000, WORSHIPS_PER_DAY = 3;
constexpr int MAX_SKILL_LEVEL = 5, LEARNED_SKILL_SECONDS = ONE_DAY_SECONDS;

// The guild skills that a player has learned. Their effects last for a day.
struct LearnedSkills {
	struct Skill {
		// Copied from the guild when the player learns the skill. If the guild goes from level 3
		// to 4 afterwards, the player keeps 3 until the skill has run out and is learned again.
		int level;
		double endTime; // on the wall clock

		// The conversion to int drops fractions, so a skill with 0.9 seconds left already counts
		// as expired. The result is never negative.
		int remainingSeconds() const { return std::max(0.0, endTime - the<WallClock>().now()); }
	};
	std::map<int, Skill> byId;
};

// ---------------------------------------------------------------- donations, worship and daily rewards

void addWealthAndContribution(Player &player, int wealth, int contribution)
{
	// The player must be in a guild, which both callers have checked.
	Guild::of(player)->wealth += wealth;
	addContribution(player, contribution);
	countDailyTaskProgress(player, FunctionIDS::Union);
}

// Does not count the amount towards the daily limit: the caller must do that after a success.
// `maxAmount` is what the player may still donate today, not the whole limit.
uint8_t donateToGuild(Player &player, int currency, int amount, int amountPerPoint, int maxAmount)
{
	enum Refusal : uint8_t { NO_MONEY = 1, ABOVE_DAILY_LIMIT, INVALID_AMOUNT, NO_GUILD };
	if(!Guild::of(player))
		return NO_GUILD;
	// Only whole points can be bought: 30000 coins are refused at 20000 per point, while 40000
	// give 2 points.
	if(amount <= 0 || amount % amountPerPoint != 0)
		return INVALID_AMOUNT;
	if(amount > maxAmount)
		return ABOVE_DAILY_LIMIT;
	// Paying comes last, so that no other refusal can follow once the money is taken.
	if(!pay(player, currency, amount))
		return NO_MONEY;

	const int points = amount / amountPerPoint;
	addWealthAndContribution(player, points, points);
	return 0;
}

CoinsDonatedToGuild donateCoins(Player &player, const DonateCoinsToGuild &request)
{
	const uint8_t refusal =
		donateToGuild(player, RewardType::eCoin, request.coin, COINS_PER_POINT, remainingCoinDonation(player));
	if(refusal)
		return {refusal, remainingCoinDonation(player), 0};
	// Counted before the reply is made, so the reply shows the reduced rest: after a first
	// donation of 40000 coins, 60000 remain.
	player.dailyData<GuildDay>().donatedCoins += request.coin;
	return {0, remainingCoinDonation(player), request.coin / COINS_PER_POINT};
}

GoldDonatedToGuild donateGold(Player &player, const DonateGoldToGuild &request)
{
	const uint8_t refusal =
		donateToGuild(player, RewardType::eGold, request.gold, GOLD_PER_POINT, remainingGoldDonation(player));
	if(refusal)
		return {refusal, remainingGoldDonation(player), 0};
	player.dailyData<GuildDay>().donatedGold += request.gold;
	return {0, remainingGoldDonation(player), request.gold / GOLD_PER_POINT};
}

uint8_t worshipInGuild(Player &player, int kind)
{
	enum Refusal : uint8_t { NO_WORSHIPS_LEFT = 1, NO_COINS, NO_GOLD, NO_GUILD = 5 };
	const auto *worship = findRow(table<GuildCfg>().getWorship(), kind);
	// An unknown kind of worship gets the same refusal as a missing guild.
	if(!Guild::of(player) || !worship)
		return NO_GUILD;
	if(remainingWorships(player) <= 0)
		return NO_WORSHIPS_LEFT;
	if(!pay(player, worship->currency_type, worship->currency_num))
		return worship->currency_type == RewardType::eGold ? NO_GOLD : NO_COINS;

	player.dailyData<GuildDay>().worships++;
	giveRewards(player, rewardsForCareer(worship->player_rewards, player.role.ga.career));
	// Unlike a donation, worship can give the guild and the player different amounts, since the
	// row has a value for each.
	addWealthAndContribution(player, worship->add_guild_wealth, worship->player_donate);
	return 0;
}

GuildDailyRewardClaimed claimDailyReward(Player &player, const ClaimGuildDailyReward &)
{
	enum Refusal : uint8_t { ALREADY_CLAIMED = 1, CONTRIBUTION_TOO_LOW, NO_REWARD = 5 };
	const auto guild = Guild::of(player);
	const auto *levelRow = guild ? table<GuildCfg>().getByLevel(guild->level) : nullptr;
	// A reference to the player's balance, so the subtraction below changes the balance itself and
	// the replies show its current value.
	int &contribution = *currencyAmount(player, RewardType::eGuildDonate);
	bool &isClaimed = player.dailyData<GuildDay>().welfareClaimed;
	if(!levelRow)
		return {NO_REWARD, contribution};
	if(isClaimed)
		return {ALREADY_CLAIMED, contribution};
	if(contribution < levelRow->donate_consume)
		return {CONTRIBUTION_TOO_LOW, contribution};

	isClaimed = true;
	contribution -= levelRow->donate_consume;
	auto rewards = rewardsForCareer(levelRow->welfare, player.role.ga.career);
	// The guild's reward for owning a city is added to that of its level; it is empty if the guild
	// owns none.
	rewards.insert(rewards.end(), guild->battleWelfare.begin(), guild->battleWelfare.end());
	giveRewards(player, rewards);
	// Must follow the change of isClaimed, which makes canClaimWelfare false and so clears a mark
	// that was set.
	updateWelfareMark(player);
	return {0, contribution, rewards};
}

// ---------------------------------------------------------------- the guild's level

uint8_t upgradeGuild(Player &player)
{
	enum Refusal : uint8_t { NOT_ALLOWED = 1, WEALTH_TOO_LOW, HIGHEST_LEVEL, NO_GUILD };
	const auto guild = Guild::of(player);
	if(!guild)
		return NO_GUILD;
	if(!isGuildActionAllowed(guildPost(player), GuildAction::upgradeGuild))
		return NOT_ALLOWED;
	if(!table<GuildCfg>().getByLevel(guild->level + 1))
		return HIGHEST_LEVEL;
	// The price is in the row of the present level: going from level 2 to 3 costs what row 2 says.
	// The row of level 3 only shows that the level exists.
	const int cost = table<GuildCfg>().getByLevel(guild->level)->upgrade_wealth;
	if(guild->wealth < cost)
		return WEALTH_TOO_LOW;

	guild->wealth -= cost;
	guild->level++;
	// Needs the raised level, because it compares that with the level each skill requires.
	guild->unlockSkills();
	for(auto &member : guild->members)
		if(member.player != &player) // the player's own client counts the level by itself
			sendGuildState(*member.player);
	return 0;
}

// ---------------------------------------------------------------- guild skills (technologies)

uint8_t upgradeGuildSkill(Player &player, int skillId)
{
	enum Refusal : uint8_t { NOT_ALLOWED = 1, WEALTH_TOO_LOW, GUILD_LEVEL_TOO_LOW, HIGHEST_LEVEL };
	const auto guild = Guild::of(player);
	if(!isGuildActionAllowed(guildPost(player), GuildAction::upgradeTech) || !guild->skills.contains(skillId))
		return NOT_ALLOWED;
	// A reference into the guild's map, so that the increment below is the upgrade. The check
	// above ensures that the operator doesn't insert a new skill.
	int &level = guild->skills[skillId];
	const auto *levelRow = table<GuildCfg>().getSkill(skillId, level);
	const auto *nextLevelRow = table<GuildCfg>().getSkill(skillId, level + 1);
	if(level >= MAX_SKILL_LEVEL || !nextLevelRow)
		return HIGHEST_LEVEL;
	// The required guild level comes from the row of the next skill level, but the wealth to pay
	// from the row of the present one.
	if(guild->level < nextLevelRow->upgrade_required_lv)
		return GUILD_LEVEL_TOO_LOW;
	if(guild->wealth < levelRow->upgrade_required_wealth)
		return WEALTH_TOO_LOW;

	guild->wealth -= levelRow->upgrade_required_wealth;
	level++;
	return 0;
}

GuildTechnologyUpgraded onUpgradeGuildTechnology(Player &player, const UpgradeGuildTechnology &request)
{
	const uint8_t refusal = upgradeGuildSkill(player, request.skill_id);
	if(refusal)
		return {refusal, request.skill_id};
	const auto guild = Guild::of(player);
	return {0, request.skill_id, uint8_t(guild->skills[request.skill_id]), guild->wealth};
}

uint8_t learnGuildSkill(Player &player, int skillId)
{
	enum Refusal : uint8_t { CONTRIBUTION_TOO_LOW = 1, SKILL_LOCKED, ALREADY_LEARNED, NO_GUILD };
	const auto guild = Guild::of(player);
	if(!guild)
		return NO_GUILD;
	// A skill missing from the map and one still at level 0 are both locked. Looking with contains
	// first avoids adding an entry.
	const int level = guild->skills.contains(skillId) ? guild->skills[skillId] : 0;
	if(level == 0)
		return SKILL_LOCKED;
	auto &learnedSkills = player.data<LearnedSkills>().byId;
	// Expired skills stay in the map, so the remaining time decides; learning again overwrites the
	// old entry.
	if(learnedSkills.contains(skillId) && learnedSkills[skillId].remainingSeconds() > 0)
		return ALREADY_LEARNED;
	int &contribution = *currencyAmount(player, RewardType::eGuildDonate);
	// The cost depends on the guild's level of the skill, which is also the level the player gets.
	const int cost = table<GuildCfg>().getSkill(skillId, level)->study_required_donate;
	if(contribution < cost)
		return CONTRIBUTION_TOO_LOW;

	contribution -= cost;
	learnedSkills[skillId] = {level, the<WallClock>().now() + LEARNED_SKILL_SECONDS};
	return 0;
}

GuildTechnologyLearned onLearnGuildTechnology(Player &player, const LearnGuildTechnology &request)
{
	const uint8_t refusal = learnGuildSkill(player, request.skill_id);
	if(refusal)
		return {refusal, request.skill_id};
	const auto &skill = player.data<LearnedSkills>().byId[request.skill_id];
	return {.skill_id = request.skill_id,
			.skill_lv = uint8_t(skill.level),
			.skill_remain_time = skill.remainingSeconds(),
			.donate = *currencyAmount(player, RewardType::eGuildDonate)};
}

GuildTechnologies makeGuildSkillList(Player &player, const RequestGuildTechnologies &)
{
	GuildTechnologies reply;
	// Locked skills are listed too, with level 0. The player's own skills below don't depend on
	// being in a guild.
	if(const auto guild = Guild::of(player))
		for(auto &[skillId, level] : guild->skills)
			reply.guild_skills.push_back({skillId, uint8_t(level)});

	for(auto &[skillId, skill] : player.data<LearnedSkills>().byId)
		if(const int remainingSeconds = skill.remainingSeconds(); remainingSeconds > 0)
			reply.player_skills.push_back({skillId, uint8_t(skill.level), remainingSeconds});
	return reply;
}

// ---------------------------------------------------------------- messages

const Kept keptSkills("guildSkills", [](Player &player, Archive &archive) {
	auto &skills = player.data<LearnedSkills>().byId;
	// The keys come first, since the loop below only reaches entries that are in the map. End
	// times are moments on the wall clock, so skills also run out while the player is away.
	archive.serializeKeys(skills);
	for(auto &[id, skill] : skills)
		archive(skill.level, skill.endTime);
});

const Feature guildGifts([](GameServer &server) {
	server.answer<DonateCoinsToGuild>(donateCoins);
	server.answer<DonateGoldToGuild>(donateGold);
	server.answer<WorshipInGuild>([](Player &player, const WorshipInGuild &request) {
		return WorshippedInGuild{worshipInGuild(player, request.worship_type)};
	});
	server.answer<ClaimGuildDailyReward>(claimDailyReward);
	server.answer<UpgradeGuild>([](Player &player, const UpgradeGuild &) {
		const uint8_t refusal = upgradeGuild(player);
		// After a refusal the player may have no guild, so its wealth is read only on success.
		return GuildUpgraded{refusal, refusal ? 0 : Guild::of(player)->wealth};
	});

	server.answer<RequestGuildTechnologies>(makeGuildSkillList);
	server.answer<UpgradeGuildTechnology>(onUpgradeGuildTechnology);
	server.answer<LearnGuildTechnology>(onLearnGuildTechnology);
});
}

int remainingCoinDonation(Player &player)
{
	return MAX_COINS_PER_DAY - player.dailyData<GuildDay>().donatedCoins;
}

int remainingGoldDonation(Player &player)
{
	const auto *vipRow = table<VipCfg>().get(player.role.ga.vip);
	// Without a row for the VIP level no gold can be donated. With 5 points allowed, the limit is
	// 20 * 5 = 100 gold, and after donating 60 there are 40 left.
	const int maxPoints = vipRow ? vipRow->guild_donate_gold_times : 0;
	return GOLD_PER_POINT * maxPoints - player.dailyData<GuildDay>().donatedGold;
}

int remainingWorships(Player &player)
{
	return WORSHIPS_PER_DAY - player.dailyData<GuildDay>().worships;
}

void Guild::unlockSkills()
{
	using namespace UnionTechAddType;
	for(const int skillId : {eCoin, eExp, eExperience, eVitality}) {
		const auto *firstRow = table<GuildCfg>().getSkill(skillId, 0);
		// Creates a missing entry with level 0, which is why locked skills are known to the guild
		// as well. Skills above level 0 are left as they are, so repeated calls do no harm to
		// upgrades.
		int &skillLevel = skills[skillId];
		if(firstRow && skillLevel == 0 && level >= firstRow->upgrade_required_lv)
			skillLevel = firstRow->skill_lv;
	}
}

// Raises three separate sums: the member's total in the guild, the balance that can be spent, and
// the points of the day. Spending lowers only the balance.
void addContribution(Player &player, int points)
{
	if(const auto guild = Guild::of(player))
		guild->findMember(player.id)->totalContribution += points;
	*currencyAmount(player, RewardType::eGuildDonate) += points;
	player.dailyData<GuildDay>().contribution += points;
}

bool canClaimWelfare(Player &player)
{
	// These conditions must match the checks in claimDailyReward, or the mark would promise a
	// reward that is then refused.
	const auto guild = Guild::of(player);
	const auto *levelRow = guild ? table<GuildCfg>().getByLevel(guild->level) : nullptr;
	return levelRow && !player.dailyData<GuildDay>().welfareClaimed &&
		   *currencyAmount(player, RewardType::eGuildDonate) >= levelRow->donate_consume;
}

void updateWelfareMark(Player &player)
{
	bool &isMarked = player.dailyData<GuildDay>().isWelfareMarked;
	// The client is told only when the state changes. Past this line the two values differ, so
	// flipping the mark makes them equal.
	if(isMarked == canClaimWelfare(player))
		return;
	isMarked = !isMarked;
	player.push(GuildDailyRewardState{isMarked});
}

int guildSkillBonusPercent(Player &player, int rewardType)
{
	// Skill 1 increases the first of these rewards, skill 2 the second, and so on.
	static constexpr int INCREASED_REWARDS[] = {RewardType::eCoin, RewardType::eExp, RewardType::eExperience,
												RewardType::eVitality};
	// The order of the array therefore fixes the skill ids. A type that isn't in it gives the end
	// position, 1 + 4 = 5, and no bonus as long as no learned skill has that id.
	const int skillId = 1 + (std::ranges::find(INCREASED_REWARDS, rewardType) - INCREASED_REWARDS);
	const auto &learnedSkills = player.data<LearnedSkills>().byId;
	const auto learned = learnedSkills.find(skillId);
	if(learned == learnedSkills.end() || learned->second.remainingSeconds() == 0)
		return 0;
	// Uses the level the player learned, not the level the guild has now.
	return table<GuildCfg>().getSkill(skillId, learned->second.level)->buff_param;
}

std::vector<DATA_REWARD_ITEM> addGuildSkillBonus(Player &player, std::vector<DATA_REWARD_ITEM> rewards)
{
	// Multiplying before dividing matters: 50 items at 10 percent get 50 * 10 / 100 = 5 more,
	// whereas 10 / 100 alone would be 0 in integers.
	for(auto &item : rewards)
		item.num += item.num * guildSkillBonusPercent(player, item.type) / 100;
	return rewards;
}
