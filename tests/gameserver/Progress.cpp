#include "gameserver/Progress.h"
#include "config/Notations.h"
#include "config/tables/ExpCfg.h"
#include "config/tables/OpenFunctionCfg.h"
#include "core/Enums.h"
#include "gameserver/Activities.h"
#include "gameserver/Bag.h"
#include "gameserver/Kept.h"
#include "gameserver/Skills.h"
#include "gameserver/Strength.h"
#include "gameserver/Tasks.h"
#include "gameserver/Welfare.h"

namespace {
enum Attribute { EXP = 30, LEVEL = 36 };

struct Purse {
	int type, attribute;
	int DATA_GEN_ATTR::*field;
} constexpr PURSES[] = {
	{RewardType::eGold, 32, &DATA_GEN_ATTR::gold},
	{RewardType::eCoin, 33, &DATA_GEN_ATTR::coin},
	{RewardType::ePrestige, 34, &DATA_GEN_ATTR::prestige},
	{RewardType::eExperience, 35, &DATA_GEN_ATTR::experience},
	{RewardType::ePs, 31, &DATA_GEN_ATTR::ps},
	{RewardType::eFightingSpirit, 38, &DATA_GEN_ATTR::fighting_spirit},
	{RewardType::eVitality, 40, &DATA_GEN_ATTR::strategy},
};

// Currencies for shops only. Their amounts aren't attributes of the role: the shops' messages contain them.
constexpr int POINTS[] = {RewardType::eGuildDonate, RewardType::eArenaPoint, RewardType::eRichPoint,
						  RewardType::eShootHalberdPoint, RewardType::eRechargePoint};

struct Points {
	std::map<int, int> of; // by RewardType
};

const Purse *purseOf(int type)
{
	const auto it = std::find_if(std::begin(PURSES), std::end(PURSES), [&](auto &purse) { return purse.type == type; });
	return it == std::end(PURSES) ? nullptr : it;
}

std::vector<int16_t> functionsAt(int from, int to)
{
	std::vector<int16_t> open;
	for(auto &[id, row] : table<OpenFunctionCfg>().all())
		if(row.open_lv >= from && row.open_lv <= to)
			open.push_back(id);
	return open;
}

void gainExperience(Player &player, int amount)
{
	auto &role = player.role.ga;
	const int before = role.lv;
	role.exp += amount;
	const auto &levels = table<ExpCfg>();
	for(const ExpRow *row; (row = levels.get(role.lv)) && role.exp >= row->exp && levels.get(role.lv + 1); role.lv++)
		role.exp -= row->exp;
	SCMD13018 told{{{EXP, role.exp}}};
	if(role.lv > before)
		told.attrs.push_back({LEVEL, role.lv});
	player.push(told);
	if(role.lv > before) {
		tellStrength(player);
		tellNewSkills(player, before);
		tellCounts(player); // some gifts depend on the level
	}
	if(const auto opened = functionsAt(before + 1, role.lv); !opened.empty())
		player.push(SCMD13019{2, opened});
	if(role.lv > before)
		tellNewTasks(player, before);
}

const Kept points("points", [](Player &player, Chest &chest) { chest(player.its<Points>().of); });

const Feature progress([](GameServer &server) {
	server.greet([](Player &player) { player.push(SCMD13019{1, functionsAt(0, player.role.ga.lv)}); });
});
}

int *purse(Player &player, int type)
{
	if(const Purse *its = purseOf(type))
		return &(player.role.ga.*its->field);
	return std::ranges::count(POINTS, type) ? &player.its<Points>().of[type] : nullptr;
}

bool pay(Player &player, int type, int amount)
{
	int *its = purse(player, type);
	if(!its || *its < amount)
		return false;
	*its -= amount;
	tellPurse(player, type);
	if(type == RewardType::eGold)
		countForActivities(player, ActivityKind::todaysSpending, amount);
	return true;
}

void tellPurse(Player &player, int type)
{
	if(const Purse *its = purseOf(type))
		player.push(SCMD13018{{{uint8_t(its->attribute), player.role.ga.*its->field}}});
}

std::vector<DATA_REWARD_ITEM> rewardsOf(const std::vector<RewardEntry> &entries, int career)
{
	std::vector<DATA_REWARD_ITEM> rewards;
	for(auto &entry : entries)
		if(!entry.career || entry.career == career)
			rewards.push_back({uint8_t(entry.type), entry.num, goodsIdForCareer(entry.goods_id, career)});
	return rewards;
}

void pile(std::vector<DATA_REWARD_ITEM> &all, const std::vector<DATA_REWARD_ITEM> &more)
{
	for(auto &item : more) {
		const auto same =
			std::ranges::find_if(all, [&](auto &it) { return it.type == item.type && it.goods_id == item.goods_id; });
		if(same == all.end())
			all.push_back(item);
		else
			same->num += item.num;
	}
}

void give(Player &player, const std::vector<DATA_REWARD_ITEM> &rewards)
{
	for(auto &item : rewards)
		if(item.type == RewardType::eExp)
			gainExperience(player, item.num);
		else if(item.type == RewardType::eGoods)
			putIntoBag(player, item.goods_id, item.num);
		else if(int *its = purse(player, item.type)) {
			*its += item.num;
			tellPurse(player, item.type);
		}
}
