/*
 * Loads the source texts of goods and groups them by goods type for lookup.
 */
#include "config/tables/TipsCfg.h"

template <class Fields> void fields(Fields &key, GoodsSourceRow &row)
{
	key.rowId(row.id);
	key("name", row.name);
	key("goodType", row.goodType);
	key("source", row.source);
}

void TipsCfg::load()
{
	readMainFile("ini/base_goods_source_tips.ini");
	byType.clear();
	for(auto &[id, row] : rows) {
		// The first row of a type names its group; later rows only add their source.
		GoodsSources &group = byType.try_emplace(row.goodType, GoodsSources{row.name, {}}).first->second;
		group.sources.push_back(row.source);
	}
}
