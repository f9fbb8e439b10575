#pragma once
#include "config/Table.h"
#include <array>

// A place where the hero wears equipment (EquipSubtype).
struct EquipPartRow {
	int id = 0;
	int open_lv = 0;
	std::array<int, 4> holeTypes{}; // a jade stone fits when its id begins with this number
};

// The costs of inserting and removing a jade stone, by its level. The player isn't asked about costs of 0.
struct InlayCostRow {
	int lv = 0;
	int inlay_cost = 0, inlay_cost_type = 0; // CurrencyType
	int detach_cost = 0, detach_cost_type = 0;
};

struct EquipWashRow {
	int id = 0;
	double coeff = 0;
	std::array<AttrValue, 4> lines; // an attribute and its factor
};

struct JadeStoneSuitRow {
	int id = 0;
	int level = 0, num = 0; // number of stones of this level that the suit needs
	std::vector<AttrValue> attr_list;
};

class EquipPartCfg : public Table<EquipPartRow> {
public:
	void load() override;
	const InlayCostRow *getEquipInlayCost(int stoneLevel) const { return findRow(equipInlayCosts, stoneLevel); }

	const EquipWashRow *getEquipWash(int goodsId) const { return findRow(equipWash, goodsId); }
	int getEquipMaxWash(int goodsId, int line, int roleLevel) const; // the highest value of a line, 1 to 4

	const JadeStoneSuitRow *getJadeStoneSuit(int id) const { return findRow(jadeStoneSuit, id); }
	int getJadeStoneSuitNum() const { return runLength(jadeStoneSuit); }

private:
	std::map<int, InlayCostRow> equipInlayCosts;
	std::map<int, EquipWashRow> equipWash;
	std::map<int, JadeStoneSuitRow> jadeStoneSuit;
};
