/*
 * Loads the parts of the body as the main table, and inlay costs, wash data and jade stone suits
 * into maps beside it. It also calculates the highest value of a washed attribute from the item's
 * wash row and the hero's level.
 */
#include "config/tables/EquipPartCfg.h"

// The loops below run over the arrays in the rows and use the same index here, so each list needs
// a name for every element of its array.
static constexpr const char *HOLE_KEYS[] = {"hole_1_type", "hole_2_type", "hole_3_type", "hole_4_type"};
static constexpr const char *WASH_KEYS[] = {"attr1", "attr2", "attr3", "attr4"};

template <class Fields> void fields(Fields &key, EquipPartRow &row)
{
	key.rowId(row.id);
	key("open_lv", row.open_lv);
	for(size_t hole = 0; hole < row.holeTypes.size(); hole++)
		key(HOLE_KEYS[hole], row.holeTypes[hole]);
}

template <class Fields> void fields(Fields &key, InlayCostRow &row)
{
	key.rowId(row.lv);
	key("inlay_cost", row.inlay_cost);
	key("inlay_cost_type", row.inlay_cost_type);
	key("detach_cost", row.detach_cost);
	key("detach_cost_type", row.detach_cost_type);
}

template <class Fields> void fields(Fields &key, EquipWashRow &row)
{
	key.rowId(row.id);
	key("coeff", row.coeff);
	for(size_t line = 0; line < row.lines.size(); line++)
		key(WASH_KEYS[line], row.lines[line], parseFirstPair<AttrValue>);
}

template <class Fields> void fields(Fields &key, JadeStoneSuitRow &row)
{
	key.rowId(row.id);
	key("level", row.level);
	key("num", row.num);
	key("attr_list", row.attr_list);
}

void EquipPartCfg::load()
{
	readMainFile("ini/base_equip_part.ini");
	equipInlayCosts = readMap<InlayCostRow>("ini/base_inlay_cost.ini");
	equipWash = readMap<EquipWashRow>("ini/base_equip_wash.ini");
	jadeStoneSuit = readMap<JadeStoneSuitRow>("ini/base_jade_stone_suit.ini");
}

int EquipPartCfg::getEquipMaxWash(int goodsId, int line, int roleLevel) const // `line` counts from 1
{
	const EquipWashRow *row = getEquipWash(goodsId);
	// `line` is checked before it is used as an index. A result of 0 also stands for goods without
	// wash data.
	if(!row || line < 1 || line > std::ssize(row->lines))
		return 0;
	const int baseValue = row->lines[line - 1].value;
	// `coeff` is a percentage. As it is a double, the division keeps its fraction and ceil can
	// round up: a base value of 3 at level 25 with a coeff of 50 gives 37.5, so 38.
	return static_cast<int>(std::ceil(baseValue * roleLevel * row->coeff / 100));
}
