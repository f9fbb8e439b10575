/*
 * Loads the five tables of the barracks. The levels are the main table in `rows`, while visitors,
 * investments, business offers and visitor figures go into maps of their own, which the getters of
 * the class search. Two more getters search the levels for the one that first offers a given
 * number of fields or stables.
 */
#include "config/tables/CampCfg.h"

template <class Fields> void fields(Fields &key, CampLevelRow &row)
{
	key.rowId(row.lv);
	key("exp", row.exp);
	key("reward_visitor_num", row.reward_visitor_num);
	key("visitor_num_limit_simultaneously", row.visitor_num_limit_simultaneously);
	key("visitor_num_limit", row.visitor_num_limit);
	key("facility_field_num", row.facility_field_num);
	key("facility_stable_num", row.facility_stable_num);
	key("visitor_color_possibility", row.visitor_color_possibility, parsePairs<VisitorChance>);
	key("visitor_type_possibility", row.visitor_type_possibility, parsePairs<VisitorTypeChance>);
}

template <class Fields> void fields(Fields &key, CampVisitorRow &row)
{
	key.rowId(row.id);
	key("type", row.type);
	key("color", row.color);
	key("name", row.name);
	key("reward", row.reward);
}

template <class Fields> void fields(Fields &key, CampInvestmentRow &row)
{
	key.rowId(row.color);
	key("investment", row.investment);
	key("income_times", row.income_times);
	key("income_duration", row.income_duration);
	key("final_income", row.final_income);
}

template <class Fields> void fields(Fields &key, CampBusinessRow &row)
{
	key.rowId(row.id);
	key("goods_id", row.goods_id);
	key("num", row.num);
	key("currency_type", row.currency_type);
	key("currency_num", row.currency_num);
}

// No column is read as the row's id here. load() names visitor_type as the key of the map instead.
template <class Fields> void fields(Fields &key, CampVisitorResRow &row)
{
	key("visitor_type", row.visitor_type);
	key("res_ids", row.res_ids);
}

void CampCfg::load()
{
	readMainFile("ini/base_camp.ini");
	// The key is a pair and not the row's id: a visitor of type 2 and color 3 is stored under {2,
	// 3}, just as get_base_visitor_by_type_and_color looks it up.
	base_visitors = readMapWithKeys<CampVisitorRow>("ini/base_camp_visitor.ini",
													[](auto &row) { return std::pair(row.type, row.color); });
	base_investments = readMap<CampInvestmentRow>("ini/base_camp_investment.ini");
	base_business = readMap<CampBusinessRow>("ini/base_camp_business.ini");
	base_visitor_res = readMap("ini/base_camp_visitor_res.ini", &CampVisitorResRow::visitor_type);
}

// `facilityCount` points to a member of the row, so one search serves both fields and stables.
int CampCfg::findFirstLevelWith(int CampLevelRow::*facilityCount, int count) const
{
	// Goes upwards from level 1, so the lowest match wins. The limit stops the loop before the
	// first missing level, where at() would throw.
	for(int level = 1; level <= countKeysUntilGap(rows); level++)
		if(rows.at(level).*facilityCount == count)
			return level;
	return 0;
}
