#pragma once
#include "config/Table.h"
#include <array>

// A part of the body where the hero wears equipment. The id is an EquipSubtype.
struct EquipPartRow {
	int id = 0;
	int open_lv = 0;
	std::array<int, 4> holeTypes{}; // for each hole, the first digits of the ids of jade stones that fit into it
};

// The costs of inserting and removing a jade stone of this level. If they are 0, the player needn't confirm.
struct InlayCostRow {
	int lv = 0;
	int inlay_cost = 0, inlay_cost_type = 0; // a CurrencyType
	int detach_cost = 0, detach_cost_type = 0;
};

struct EquipWashRow {
	int id = 0;
	double coeff = 0;
	// Attributes that a wash can change at random, each with a factor for its highest value.
	std::array<AttrValue, 4> lines;
};

struct JadeStoneSuitRow {
	int id = 0;
	int level = 0, num = 0; // the suit needs `num` stones of this level
	std::vector<AttrValue> attr_list;
};

class EquipPartCfg : public Table<EquipPartRow> {
public:
	void load() override;
	const InlayCostRow *getEquipInlayCost(int stoneLevel) const { return findRow(equipInlayCosts, stoneLevel); }

	const EquipWashRow *getEquipWash(int goodsId) const { return findRow(equipWash, goodsId); }
	// Returns the highest value that a wash can give to an attribute. `line` is the attribute's number, from 1 to 4.
	int getEquipMaxWash(int goodsId, int line, int roleLevel) const;

	const JadeStoneSuitRow *getJadeStoneSuit(int id) const { return findRow(jadeStoneSuit, id); }
	int getJadeStoneSuitCount() const { return countKeysUntilGap(jadeStoneSuit); }

private:
	std::map<int, InlayCostRow> equipInlayCosts;
	std::map<int, EquipWashRow> equipWash;
	std::map<int, JadeStoneSuitRow> jadeStoneSuit;
};
