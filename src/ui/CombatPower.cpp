/*
 * Parses texts of attribute names and values and adds up their combat power. parseAttrList2 keeps
 * both parts of a pair as text; count_ba_attr_list_power3 later turns the names into attribute
 * numbers through NAMES and passes the result to the template in the header.
 */
#include "ui/CombatPower.h"
#include "core/MultiLang.h"
#include <cstdlib>

// Indexed by BattleAttribute - 1.
static constexpr std::string_view NAMES[] = {
	"hp",	"force",	"ext_attack", "int_attack", "total_defence", "int_defence",	 "hit",		 "dodge",
	"crit", "tenacity", "ap",		  "block",		"blessing",		 "total_attack", "accuracy", "cursing"};
// NAMES needs one entry for each value from 1 to cursing. This catches a missing entry, but not a
// wrong order.
static_assert(std::size(NAMES) == BattleAttribute::cursing);

std::string getBaTypeStr(int attribute)
{
	return text("battle_attribute_" + std::to_string(attribute));
}

// Names and numbers are matched by their order in the text.
std::vector<NamedAttr> parseAttrList2(std::string_view text)
{
	const auto isPartOfName = [](char c) {
		return std::isalpha(static_cast<unsigned char>(c)) || c == '+' || c == '_' || c == '*';
	};
	const auto numbers = parseIntegers(text);
	std::vector<NamedAttr> attributes;
	std::string name;
	const auto finishName = [&] {
		if(name.empty())
			return;
		const size_t index = attributes.size();
		// A name without a matching number gets an empty value, which strtod later reads as 0.
		attributes.emplace_back(name, index < numbers.size() ? std::to_string(numbers[index]) : "");
		name.clear();
	};

	for(const char c : text)
		if(isPartOfName(c))
			name += c;
		else
			finishName();
	finishName();
	return attributes;
}

int64_t count_ba_attr_list_power3(const std::vector<NamedAttr> &attributes)
{
	std::vector<std::pair<int, double>> knownAttributes;
	for(auto &[name, value] : attributes) {
		const auto knownName = std::find(std::begin(NAMES), std::end(NAMES), name);
		if(knownName == std::end(NAMES))
			continue;
		const int attribute = knownName - std::begin(NAMES) + 1;
		knownAttributes.emplace_back(attribute, std::strtod(value.c_str(), nullptr));
	}
	return count_ba_attr_list_power(knownAttributes);
}
