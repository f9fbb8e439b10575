#pragma once
#include "config/Table.h"

struct MountRow {
	int id = 0;
	std::string name;
	int level = 0; // rank of the mount; mounts of rank 0 aren't shown in the list
	int res_id = 0;
	// 0 if the player gets the mount by reaching its rank, 2 if the player has it for a limited time.
	int special_flag = 0;
	double speed = 0; // speed of the rider in pixels per second
	std::string movement_suffix; // suffix of the names of the rider's animations
	int goods_id = 0; // goods id whose icon is shown for the mount
	std::vector<AttrValue> ba_values;
	std::vector<int> skill_list; // ids of MountSkillRow
};

struct MountTrainRow {
	int id = 0; // training level of the mount
	int exp_limit = 0; // experience needed for the next level
	std::string skill_desc;
	double parkour_power_lim = 0;
};

struct MountUpgradeRow {
	int id = 0; // rank of the mount before the upgrade
	std::vector<GoodsNum> required_goods;
	int coin = 0;
	int train_lv_limit = 0; // training level needed for the upgrade
	std::vector<AttrValue> factor_list; // attributes that each training level adds
};

struct MountSkillRow {
	int id = 0;
	std::string name, desc;
};

struct MountFodderRow {
	int id = 0; // goods id
	int add_exp = 0;
	double small_crit_ratio = 0, big_crit_ratio = 0;
	int small_crit_exp = 0, big_crit_exp = 0;
};

struct MountStrengthenRow {
	int id = 0;
	std::vector<GoodsNum> required_goods;
	int required_coin = 0;
	double success_ratio = 0, downgrade_ratio = 0;
	std::vector<AttrValue> attr_list;
};

struct MountDrawRow {
	int id = 0;
	std::string name;
	int weight = 0;
};

struct GoodsPriceRow {
	int id = 0; // goods id
	int currency_type = 0, currency_value = 0;
};

class MountCfg : public Table<MountRow> {
public:
	void load() override;
	const MountRow *getMountById(int id) const { return get(id); }
	const std::map<int, MountRow> &getMounts() const { return all(); }
	const MountTrainRow *getMountTrainListByLevel(int trainLevel) const { return findRow(mount_trains, trainLevel); }
	const MountUpgradeRow *getUpgradeInfoByLevel(int rank) const { return findRow(mount_upgrade, rank); }
	const MountSkillRow *getMountSkill(int id) const { return findRow(mount_skill, id); }
	const GoodsPriceRow *getLucky(int goodsId) const { return findRow(mount_lucky, goodsId); }
	const MountFodderRow *getFodder(int goodsId) const { return findRow(mount_trains_goods, goodsId); }
	const MountStrengthenRow *getStrengthenStep(int step) const { return findRow(mount_strengthen, step); }
	const std::map<int, MountDrawRow> &getDrawPrizes() const { return mount_draw; }

private:
	std::map<int, MountTrainRow> mount_trains;
	std::map<int, MountUpgradeRow> mount_upgrade;
	std::map<int, MountSkillRow> mount_skill;
	std::map<int, MountFodderRow> mount_trains_goods;
	std::map<int, MountStrengthenRow> mount_strengthen;
	std::map<int, MountDrawRow> mount_draw;
	std::map<int, GoodsPriceRow> mount_lucky;
};
