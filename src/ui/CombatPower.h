#pragma once
#include "config/Notations.h"
#include "core/BattleAttr.h"
#include "core/Enums.h"
#include <limits>
#include <string>
#include <utility>

// The combat power of a list of attributes, given as AttrValue or as pairs of attribute and value. The power of each
// attribute is rounded up separately.
template <class List> int64_t count_ba_attr_list_power(const List &attributes)
{
	double power = 0;
	for(const auto &[attribute, value] : attributes)
		power += count_ba_attr_power(attribute, value);
	return power;
}

// Lists the attributes in a fighter's record, such as DATA_BATTLE_ATTR. Only values above 0 are included.
template <class Record> std::vector<AttrValue> parse_ba_list(const Record &ba)
{
	using namespace BattleAttribute;
	const std::pair<int, double> all[] = {{hp, ba.hp},
										  {force, ba.force},
										  {ext_attack, ba.ext_attack},
										  {int_attack, ba.int_attack},
										  {total_defence, ba.total_defence},
										  {int_defence, ba.int_defence},
										  {hit, ba.hit},
										  {dodge, ba.dodge},
										  {crit, ba.crit},
										  {tenacity, ba.tenacity},
										  {ap, ba.ap},
										  {block, ba.block},
										  {blessing, ba.blessing},
										  {total_attack, ba.total_attack},
										  {accuracy, ba.accuracy},
										  {cursing, ba.cursing}};
	constexpr double MOST = std::numeric_limits<int>::max();
	std::vector<AttrValue> list;
	for(auto &[attribute, value] : all)
		if(value > 0)
			list.push_back({attribute, static_cast<int>(std::min(value, MOST))});
	return list;
}

std::string getBaTypeStr(int attribute); // the attribute's name; empty if unknown

// Splits a text of attribute names and values: "hp+120,crit+30" gives {"hp+", "120"} and {"crit+", "30"}.
using NamedAttr = std::pair<std::string, std::string>;
std::vector<NamedAttr> parseAttrList2(std::string_view text);
// The combat power of such a list. Unknown names are ignored.
int64_t count_ba_attr_list_power3(const std::vector<NamedAttr> &attributes);
