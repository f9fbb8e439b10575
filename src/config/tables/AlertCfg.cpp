#include "config/tables/AlertCfg.h"

template <class Fields> void fields(Fields &key, LackOfResRow &row)
{
	key.rowId(row.id);
	key("resName", row.resName);
	key("resType", row.resType);
	key("functionName", row.functionName);
	key("functionID", row.functionID);
	key("functionIcon", row.functionIcon);
	key("recommend", row.recommend);
	key("priority", row.priority);
	key("params", row.params);
}

void AlertCfg::load()
{
	readMainFile("ini/lack_of_res.ini");
	groups.clear();
	for(auto &[id, row] : rows) {
		const LackOfResGroup emptyGroup{row.resName, row.resType, {}};
		LackOfResGroup &group = groups.try_emplace(row.resType, emptyGroup).first->second;
		const auto position = row.recommend ? group.sources.begin() : group.sources.end();
		group.sources.insert(position, &row);
	}
}
