/*
 * Loads the tables of the welfare screens, most of which share one row type and differ in what
 * their id means. The login rewards are the main table, and the others sit in maps of their own.
 * Rewards for ranks and VIP levels aren't stored here but fetched from their own tables on
 * request.
 */
#include "config/tables/RewardCfg.h"
#include "config/tables/ArenaCfg.h"
#include "config/tables/RingCfg.h"
#include "config/tables/VipCfg.h"
#include "engine/Runtime.h"

template <class Fields> void fields(Fields &key, RewardRow &row)
{
	key.rowId(row.id);
	key("rewards", row.rewards);
	key("vip3_rewards", row.vip3_rewards);
}

template <class Fields> void fields(Fields &key, SpecialRewardRow &row)
{
	key.rowId(row.id);
	key("goods_id", row.goods_id);
	key("goods_name", row.goods_name);
	key("comments", row.comments);
}

void RewardCfg::load()
{
	onlineReward = readMap<RewardRow>("ini/base_online_reward.ini");
	specialReward = readMap<SpecialRewardRow>("ini/base_login_special_reward.ini");
	readMainFile("ini/base_login_reward.ini");
	levelReward = readMap<RewardRow>("ini/base_level_reward.ini");
	sevenLoginReward = readMap<RewardRow>("ini/base_seven_login_reward.ini");
	iphoneReward = readMap<RewardRow>("ini/base_login_draw.ini");
}

const std::map<int, RankRewardRow> &RewardCfg::getRewardItems() const
{
	return the<ArenaCfg>().all();
}

const std::map<int, RankRewardRow> &RewardCfg::getRingRewards() const
{
	return the<RingCfg>().all();
}

std::vector<const VipRow *> RewardCfg::getValidRewards() const
{
	std::vector<const VipRow *> list;
	// The pointers refer to rows of the VIP table and are of use as long as that table isn't
	// loaded again.
	for(auto &[level, row] : the<VipCfg>().all())
		if(level != 0)
			list.push_back(&row);
	return list;
}

std::map<int, const RewardRow *> RewardCfg::getIphoneReward() const
{
	constexpr int PRIZE_BOARD_PLACES = 11;
	std::map<int, const RewardRow *> prizes;
	// Rows outside places 1 to 11 are left out: a row 12 is missing here, though
	// getIphoneRewardByIndex still finds it.
	for(auto &[place, row] : iphoneReward)
		if(place >= 1 && place <= PRIZE_BOARD_PLACES)
			prizes[place] = &row;
	return prizes;
}
