#pragma once
#include "config/Table.h"

struct RankRewardRow;
struct VipRow;

struct RewardRow {
	int id = 0; // minutes, days, level or place on the prize board; the getters below tell which
	std::vector<RewardEntry> rewards;
	std::vector<RewardEntry> vip3_rewards; // additional rewards for players with VIP level 3 or higher
};

struct SpecialRewardRow {
	int id = 0;
	int goods_id = 0;
	std::string goods_name, comments;
};

// The rewards of the welfare screens, and the rewards for ranks in the arena and the ring.
class RewardCfg : public Table<RewardRow> {
public:
	void load() override;
	const std::map<int, RankRewardRow> &getRewardItems() const; // rewards of the arena
	const std::map<int, RankRewardRow> &getRingRewards() const;
	std::vector<const VipRow *> getValidRewards() const; // the rows of all VIP levels except 0

	const std::map<int, RewardRow> &getOnlineRewards() const { return onlineReward; } // by minutes online
	const std::map<int, RewardRow> &getTotalRewards() const { return all(); } // by number of days with a login
	const std::map<int, RewardRow> &getLevelRewards() const { return levelReward; } // by hero level
	const std::map<int, RewardRow> &getSevenLoginReward() const { return sevenLoginReward; } // by day, from 1 to 7
	const std::map<int, SpecialRewardRow> &getSpecialRewards() const { return specialReward; }

	std::map<int, const RewardRow *> getIphoneReward() const; // places 1 to 11 of the prize board
	const RewardRow *getIphoneRewardByIndex(int place) const { return findRow(iphoneReward, place); }

private:
	std::map<int, RewardRow> onlineReward, levelReward, sevenLoginReward, iphoneReward;
	std::map<int, SpecialRewardRow> specialReward;
};
