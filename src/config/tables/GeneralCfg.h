#pragma once
#include "config/Table.h"

// A general, who can fight beside the hero.
struct GeneralRow {
	int id = 0;
	std::string name;
	int monster_id = 0; // the general looks and fights like this monster
	int spirit_id = 0; // goods id of the spirit stones that are needed to recruit and improve the general
	int active_spirit_need = 0;
	int star_lv_after_active = 1;
	int color = 0; // a GoodQuality
	int career = 0;
	std::vector<AttrValue> base_attr_list;
	// Skill ids; the first is the special skill, whose level is the general's star level + 1.
	std::vector<int> active_skill;
};

struct GeneralUpgradeRow {
	int target_lv = 0;
	int exp_required = 0; // experience needed to reach this level from the previous one
};

struct GeneralUpstarRow {
	int target_star = 0;
	int spirit_required = 0, coin_required = 0;
};

class GeneralCfg : public Table<GeneralRow> {
public:
	void load() override;
	int get_general_count() const { return static_cast<int>(all().size()); }
	std::vector<const GeneralRow *> get_all_base_generals() const; // sorted by id
	const GeneralRow *get_base_general_by_spirit_id(int goodsId) const;

	const GeneralUpgradeRow *get_base_upgrade(int level) const { return findRow(base_general_upgrade, level); }
	int get_max_upgrade_lv() const { return countKeysUntilGap(base_general_upgrade); }
	const GeneralUpstarRow *get_base_upstar(int star) const { return findRow(base_general_upstar, star); }

private:
	std::map<int, GeneralUpgradeRow> base_general_upgrade;
	std::map<int, GeneralUpstarRow> base_general_upstar;
};
