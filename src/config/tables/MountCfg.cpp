/*
 * Loads everything about mounts: the mounts themselves, their training, upgrades, skills, training
 * goods, strengthening, draws and a list of prices. Each kind of row has a `fields` overload that
 * names its keys, and load() reads each file into a map of its own. The mounts are the main table.
 * To add a value from a file, add a member to the row and a line to its overload.
 */
#include "config/tables/MountCfg.h"

// Parses "{1,7}{2,8}". The second number of each pair is the skill.
static std::vector<int> parseSkillIds(const std::string &text)
{
	std::vector<int> ids;
	// The use of group[1] relies on groups of the two numbers requested here. The skills keep the
	// order of the text, so the example above gives 7 and 8.
	for(auto &group : parseIntegerGroups(text, 2))
		ids.push_back(group[1]);
	return ids;
}

template <class Fields> void fields(Fields &key, MountRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("level", row.level);
	key("res_id", row.res_id);
	key("special_flag", row.special_flag);
	key("speed", row.speed);
	key("movement_suffix", row.movement_suffix);
	key("goods_id", row.goods_id);
	key("ba_values", row.ba_values);
	// This value needs its own parser because only half of each pair is stored; the first numbers
	// are dropped.
	key("skill_list", row.skill_list, parseSkillIds);
}

template <class Fields> void fields(Fields &key, MountTrainRow &row)
{
	key.rowId(row.id);
	key("exp_limit", row.exp_limit);
	key("skill_desc", row.skill_desc);
	key("parkour_power_lim", row.parkour_power_lim);
}

template <class Fields> void fields(Fields &key, MountUpgradeRow &row)
{
	key.rowId(row.id);
	key("required_goods", row.required_goods);
	key("coin", row.coin);
	key("train_lv_limit", row.train_lv_limit);
	key("factor_list", row.factor_list);
}

template <class Fields> void fields(Fields &key, MountSkillRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("desc", row.desc);
}

template <class Fields> void fields(Fields &key, MountFodderRow &row)
{
	key.rowId(row.id);
	key("add_exp", row.add_exp);
	key("small_crit_ratio", row.small_crit_ratio);
	key("big_crit_ratio", row.big_crit_ratio);
	key("small_crit_exp", row.small_crit_exp);
	key("big_crit_exp", row.big_crit_exp);
}

template <class Fields> void fields(Fields &key, MountStrengthenRow &row)
{
	key.rowId(row.id);
	key("required_goods", row.required_goods);
	key("required_coin", row.required_coin);
	key("success_ratio", row.success_ratio);
	key("downgrade_ratio", row.downgrade_ratio);
	key("attr_list", row.attr_list);
}

template <class Fields> void fields(Fields &key, MountDrawRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("weight", row.weight);
}

template <class Fields> void fields(Fields &key, GoodsPriceRow &row)
{
	key.rowId(row.id);
	key("currency_type", row.currency_type);
	key("currency_value", row.currency_value);
}

void MountCfg::load()
{
	readMainFile("ini/base_mount.ini");
	// The row type can't be deduced from a file name, so it is given explicitly. It also selects
	// the `fields` overload, so the type and the file have to match.
	mount_trains = readMap<MountTrainRow>("ini/base_mount_train.ini");
	mount_upgrade = readMap<MountUpgradeRow>("ini/base_mount_upgrade.ini");
	mount_skill = readMap<MountSkillRow>("ini/base_mount_skill.ini");
	mount_trains_goods = readMap<MountFodderRow>("ini/base_mount_train_goods.ini");
	mount_strengthen = readMap<MountStrengthenRow>("ini/base_mount_strengthen.ini");
	mount_draw = readMap<MountDrawRow>("ini/base_mount_draw_goods.ini");
	// These rows hold just a currency type and an amount for each id. The name of the file doesn't
	// mention mounts, unlike those of the other tables here.
	mount_lucky = readMap<GoodsPriceRow>("ini/base_goods_shop.ini");
}
