/*
 * Derives pages, yields and texts from the data passed in, without changing it.
 */
#include "features/campwar/CampWarRules.h"
#include "config/tables/CampWarCfg.h"
#include <cmath>

std::vector<CampWarPage> listCampWarPages(const CampWarData &data)
{
	std::vector<CampWarPage> pages;
	// The map is sorted, so veins appear by rising resource id. If vein 1 is being mined, vein 2
	// has rewards and there is a target, the pages are exploit 1, exploitReward 2, rob and main.
	for(auto &[resource, vein] : data.veins) {
		const bool hasRewards = !vein.info.exploit_rewards.empty();
		pages.push_back({hasRewards ? CampWarPage::exploitReward : CampWarPage::exploit, resource});
	}

	// Uncollected loot hides the target, so there is at most one robbery page.
	if(!data.rob_rewards.empty())
		pages.push_back({CampWarPage::robReward});
	else if(data.target)
		pages.push_back({CampWarPage::rob, data.target->resource_id});
	pages.push_back({CampWarPage::main});
	return pages;
}

RewardItems calculateYield(const CampWarResourceRow &row, double miningSeconds)
{
	constexpr double HOUR = 3600;
	RewardItems items = rewardsStrToRewardItems(row.basic_rewards);
	// A negative time counts as 0. Fractions are dropped for each item: 100 an hour gives 2 after
	// 90 seconds.
	for(RewardItem &item : items)
		item.num = std::floor(item.num * std::max(0.0, miningSeconds) / HOUR);
	return items;
}

int sumRewardsOfType(const RewardItems &items, int type)
{
	int sum = 0;
	for(const RewardItem &item : items) {
		if(item.type == type)
			sum += item.num;
	}
	return sum;
}

Markup describeAttack(const DATA_DEFENSE_LOG &attack)
{
	constexpr std::pair<int, const char *> UNITS[] = {{86400, "day"}, {3600, "hour"}, {60, "min"}};
	// `result` is the attacker's result.
	const std::string outcome = attack.result == RobberyResult::RESULT_WIN ? "_lose" : "_win";
	Markup loot;
	for(auto &item : attack.rob_rewards)
		loot += translateRewardItemToHtmlText1(item);

	// The largest unit that fits wins: 7300 seconds become 2 hours. Below 60 seconds, the text has
	// no number.
	for(auto &[seconds, unit] : UNITS) {
		const int elapsedUnits = attack.attack_time / seconds;
		if(elapsedUnits != 0)
			return markup("campwar.defense_log_desc_" + std::string(unit) + outcome, elapsedUnits, loot);
	}
	return markup("campwar.defense_log_desc_sec" + outcome, loot);
}
