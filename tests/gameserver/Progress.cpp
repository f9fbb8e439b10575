/*
 * Changes a player's experience, level and currencies, and sends the role's new amounts to the
 * client. Rewards enter through giveRewards, which passes them on to the experience, the bag or a
 * balance. Balances live in two places, the role's attributes and ShopPoints, and currencyAmount
 * hides the difference from pay and giveRewards. When experience raises the level, gainExperience
 * starts what depends on it, from new attributes to formations; the level must already be changed
 * by then, and several of these calls need the old level to see what is new.
 */
#include "gameserver/Progress.h"
#include "config/Notations.h"
#include "config/tables/ExpCfg.h"
#include "config/tables/OpenFunctionCfg.h"
#include "core/Enums.h"
#include "gameserver/Activities.h"
#include "gameserver/Bag.h"
#include "gameserver/Formations.h"
#include "gameserver/Generals.h"
#include "gameserver/Kept.h"
#include "gameserver/Skills.h"
#include "gameserver/Strength.h"
#include "gameserver/Tasks.h"
#include "gameserver/Welfare.h"

// The player's level, money and other rewards.
namespace {
enum Attribute : uint8_t { EXP_ATTRIBUTE = 30, LEVEL_ATTRIBUTE = 36 };

// Ties a RewardType to the attribute number sent to the client and to the field of the role that
// holds the amount. The functions below work from this table, so another currency of the role
// needs just a row.
struct Currency {
	int type, attribute;
	int DATA_GEN_ATTR::*field;
} constexpr CURRENCIES[] = {
	{RewardType::eGold, 32, &DATA_GEN_ATTR::gold},
	{RewardType::eCoin, 33, &DATA_GEN_ATTR::coin},
	{RewardType::ePrestige, 34, &DATA_GEN_ATTR::prestige},
	{RewardType::eExperience, 35, &DATA_GEN_ATTR::experience},
	{RewardType::ePs, 31, &DATA_GEN_ATTR::ps},
	{RewardType::eFightingSpirit, 38, &DATA_GEN_ATTR::fighting_spirit},
	{RewardType::eVitality, 40, &DATA_GEN_ATTR::strategy},
};

// Currencies that are only used in shops. The client learns their amounts from the shops' messages, not from the role's
// attributes.
constexpr int SHOP_POINTS[] = {RewardType::eGuildDonate, RewardType::eArenaPoint, RewardType::eRichPoint,
							   RewardType::eShootHalberdPoint, RewardType::eRechargePoint};

struct ShopPoints {
	std::map<int, int> amounts; // by RewardType
};

const Currency *findCurrency(int type)
{
	const auto it = std::find_if(std::begin(CURRENCIES), std::end(CURRENCIES),
								 [&](auto &currency) { return currency.type == type; });
	return it == std::end(CURRENCIES) ? nullptr : it;
}

enum FunctionListKind : uint8_t { ALL_OPEN_FUNCTIONS = 1, FUNCTIONS_OPENED_NOW = 2 };

// Both levels are included. A rise from 9 to 11 asks for 10 to 11, so functions of level 9 aren't
// announced again.
std::vector<int16_t> functionsOpenedBetween(int firstLevel, int lastLevel)
{
	std::vector<int16_t> functions;
	for(auto &[id, row] : table<OpenFunctionCfg>().all())
		if(row.open_lv >= firstLevel && row.open_lv <= lastLevel)
			functions.push_back(id);
	return functions;
}

void addExperience(DATA_GEN_ATTR &role, int amount)
{
	const auto &levels = table<ExpCfg>();
	role.exp += amount;
	// One gain can bring several levels. If level 5 needs 100 and level 6 needs 150, a role at
	// level 5 with 80 that gains 200 has 280, then 180 at level 6, then 30 at level 7.
	while(const ExpRow *level = levels.get(role.lv)) {
		const bool isHighestLevel = !levels.get(role.lv + 1);
		// At the last level, experience fills up to the limit and stops there. Without this case,
		// the role would rise to a level that has no row.
		if(isHighestLevel)
			role.exp = std::min(role.exp, level->exp);
		if(role.exp < level->exp || isHighestLevel)
			return;
		role.exp -= level->exp;
		role.lv++;
	}
}

void gainExperience(Player &player, int amount)
{
	auto &role = player.role.ga;
	const int oldLevel = role.lv;
	addExperience(role, amount);

	HeroAttributesChanged changes{{{EXP_ATTRIBUTE, role.exp}}};
	if(role.lv == oldLevel)
		return player.push(changes);

	// Experience and level go out in one message, because the experience was already reduced by
	// what the new levels cost.
	changes.attrs.push_back({LEVEL_ATTRIBUTE, role.lv});
	player.push(changes);
	updateAndSendAttributes(player);
	sendNewSkills(player, oldLevel);
	sendBadgeCounts(player); // a new level can make gifts available
	const auto newFunctions = functionsOpenedBetween(oldLevel + 1, role.lv);
	if(!newFunctions.empty())
		player.push(FunctionsOpened{FUNCTIONS_OPENED_NOW, newFunctions});
	sendNewTasks(player, oldLevel);
	giveFirstGoodsForGenerals(player);
	openFormations(player, oldLevel);
}

const Kept keptPoints("points", [](Player &player, Archive &archive) { archive(player.data<ShopPoints>().amounts); });

const Feature progress([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) {
		player.push(FunctionsOpened{ALL_OPEN_FUNCTIONS, functionsOpenedBetween(0, player.role.ga.lv)});
	});
});
}

// The pointer leads to the balance itself, so whoever changes it should then call
// sendCurrencyAmount. Shop points that the player never had get an entry of 0 here, so null means
// an unknown type and not an empty balance.
int *currencyAmount(Player &player, int currency)
{
	if(const Currency *roleCurrency = findCurrency(currency))
		return &(player.role.ga.*roleCurrency->field);
	const bool isShopPoint = std::ranges::count(SHOP_POINTS, currency) > 0;
	return isShopPoint ? &player.data<ShopPoints>().amounts[currency] : nullptr;
}

bool pay(Player &player, int currency, int amount)
{
	int *balance = currencyAmount(player, currency);
	// The whole balance may be spent, and a price of 0 succeeds even with an empty balance.
	if(!balance || *balance < amount)
		return false;
	*balance -= amount;
	sendCurrencyAmount(player, currency);
	if(currency == RewardType::eGold)
		countActivityProgress(player, ActivityKind::todaysSpending, amount);
	return true;
}

void sendCurrencyAmount(Player &player, int currency)
{
	if(const Currency *roleCurrency = findCurrency(currency))
		player.push(HeroAttributesChanged{{{uint8_t(roleCurrency->attribute), player.role.ga.*roleCurrency->field}}});
}

std::vector<DATA_REWARD_ITEM> rewardsForCareer(const std::vector<RewardEntry> &entries, int career)
{
	std::vector<DATA_REWARD_ITEM> rewards;
	// Entries with career 0 are for everyone.
	for(auto &entry : entries)
		if(!entry.career || entry.career == career)
			rewards.push_back({uint8_t(entry.type), entry.num, goodsIdForCareer(entry.goods_id, career)});
	return rewards;
}

void mergeRewards(std::vector<DATA_REWARD_ITEM> &target, const std::vector<DATA_REWARD_ITEM> &added)
{
	for(auto &item : added) {
		// The target is searched anew for each item, so duplicates within the added list are
		// combined too: 2 and 3 of the same goods become 5.
		const auto sameItem = std::ranges::find_if(
			target, [&](auto &it) { return it.type == item.type && it.goods_id == item.goods_id; });
		if(sameItem == target.end())
			target.push_back(item);
		else
			sameItem->num += item.num;
	}
}

void giveRewards(Player &player, const std::vector<DATA_REWARD_ITEM> &rewards)
{
	for(auto &item : rewards) {
		// eExp can raise the level, while eExperience is a balance in CURRENCIES. A type that fits
		// no branch is skipped.
		if(item.type == RewardType::eExp)
			gainExperience(player, item.num);
		else if(item.type == RewardType::eGoods)
			putIntoBag(player, item.goods_id, item.num);
		else if(int *balance = currencyAmount(player, item.type)) {
			*balance += item.num;
			sendCurrencyAmount(player, item.type);
		}
	}
}
