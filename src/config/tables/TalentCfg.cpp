/*
 * Fills the talent table from its ini file, one TalentRow per talent.
 */
#include "config/tables/TalentCfg.h"

template <class Fields> void fields(Fields &key, TalentRow &row)
{
	key.rowId(row.id);
	key("level", row.level);
	key("trunk_value", row.trunk_value);
	key("branch_value", row.branch_value);
	key("sub_branch_value", row.sub_branch_value);
	key("ba_type", row.ba_type);
	key("ba_value", row.ba_value);
	// The spelling "carrer" is part of the key and has to match the ini file, so it can't be
	// changed here alone.
	key("carrer_1_skill", row.carrer_1_skill);
	key("carrer_2_skill", row.carrer_2_skill);
	key("carrer_3_skill", row.carrer_3_skill);
	key("required_lv", row.required_lv);
	key("need_coin", row.need_coin);
	key("need_experience", row.need_experience);
}

void TalentCfg::load()
{
	readMainFile("ini/base_talent.ini");
}
