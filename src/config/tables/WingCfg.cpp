/*
 * Loads the wings and answers which ones a hero can wear and how strong a special attribute of a
 * wing is.
 */
#include "config/tables/WingCfg.h"

static std::map<int, int> specialAttributes(const std::string &text)
{
	std::map<int, int> values;
	// Each group is an attribute number and its value; if a number is repeated, the last value
	// counts.
	for(auto &pair : parseIntegerGroups(text, 2))
		values[pair[0]] = pair[1];
	return values;
}

template <class Fields> void fields(Fields &key, WingRow &row)
{
	key.rowId(row.id);
	key("res_id", row.res_id);
	key("name", row.name);
	key("career", row.career);
	key("gender", row.gender);
	key("icon_id", row.icon_id);
	key("duration", row.duration);
	key("des", row.des);
	key("attr_list", row.attr_list);
	key("spec_attr_list", row.spec_attr_list, specialAttributes);
	key("spec_attr_desc", row.spec_attr_desc);
	key("from_ui", row.from_ui);
}

void WingCfg::load()
{
	readMainFile("ini/base_wing.ini");
}

std::vector<const WingRow *> WingCfg::getAllWings(int career, int gender) const
{
	std::vector<const WingRow *> list;
	// The career has to match exactly, while gender 0 in a row suits both genders.
	for(auto &[id, wing] : all())
		if(wing.career == career && (wing.gender == gender || wing.gender == 0))
			list.push_back(&wing);
	return list;
}

int WingCfg::getWingSpecAttribute(int wingId, int attribute) const
{
	const WingRow *wing = get(wingId);
	// Unknown wings and missing attributes both give 0, so callers can add the result without a
	// check.
	if(!wing)
		return 0;
	const auto value = wing->spec_attr_list.find(attribute);
	return value == wing->spec_attr_list.end() ? 0 : value->second;
}
