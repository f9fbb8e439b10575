#include "config/tables/HandbookCfg.h"

static std::string lineBreaks(std::string text)
{
	for(size_t at = text.find("\\n"); at != text.npos; at = text.find("\\n", at))
		text.replace(at, 2, "\n");
	return text;
}

template <class Fields> void fields(Fields &key, HandbookPowerRow &row)
{
	key.section(row.id);
	key("function_name", row.function_name);
	key("function_id", row.function_id);
	key("desc", row.desc, lineBreaks);
	key("factor", row.factor);
	key("params", row.params);
}

template <class Fields> void fields(Fields &key, HandbookLevelRow &row)
{
	key.section(row.id);
	key("function_name", row.function_name);
	key("function_icon", row.function_icon);
	key("function_id", row.function_id);
	key("desc", row.desc);
	key("params", row.params);
}

template <class Fields> void fields(Fields &key, HandbookResRow &row)
{
	key.section(row.id);
	key("res_name", row.res_name);
	key("res_type", row.res_type);
	key("desc", row.desc);
}

void HandbookCfg::load()
{
	read("ini/base_handbook_power.ini");
	levelCfg = readMap<HandbookLevelRow>("ini/base_handbook_level.ini");
	resCfg = readMap<HandbookResRow>("ini/base_handbook_res.ini");
}
