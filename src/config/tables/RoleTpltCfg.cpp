/*
 * Reads the looks and sounds of the heroes and answers lookups with a usable value even when
 * nothing matches.
 */
#include "config/tables/RoleTpltCfg.h"

template <class Fields> void fields(Fields &key, RoleTpltRow &row)
{
	key.rowId(row.id);
	key("career", row.career);
	key("gender", row.gender);
	key("res_id", row.res_id);
	key("headimg", row.headimg);
	key("halfimg", row.halfimg);
	key("role_audio", row.role_audio);
	key("dead_audio", row.dead_audio);
	key("hitted_audio", row.hitted_audio);
	key("victory_audio", row.victory_audio);
}

void RoleTpltCfg::load()
{
	readMainFile("ini/base_role_tplt.ini");
}

const RoleTpltRow &RoleTpltCfg::get(int id) const
{
	const RoleTpltRow *row = findRow(rows, id);
	// The fallback is a member, so the returned reference stays valid; it has id 0, career 1 and
	// gender 1.
	return row ? *row : nobody;
}

std::pair<int, int> RoleTpltCfg::getCareerGenderByResId(int resId) const
{
	// If several heroes share a figure, the one with the lowest id decides.
	for(auto &[id, row] : all())
		if(row.res_id == resId)
			return {row.career, row.gender};
	return {1, 1};
}
