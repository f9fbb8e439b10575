/*
 * Reads the automatic test battles; the hero's fields come from the same row.
 */
#include "config/tables/SanityCfg.h"

template <class Fields> void fields(Fields &key, SanityCase &row)
{
	key.rowId(row.id);
	key("barrier_id", row.barrier_id);
	listFighterFields(key, row.hero);
}

void SanityCfg::load()
{
	readMainFile("ini/base_sanity_case.ini");
}
