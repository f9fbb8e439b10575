#include "ui/CombatPower.h"
#include "core/MultiLang.h"
#include <cstdlib>

// Indexed by BattleAttribute - 1.
static constexpr std::string_view NAMES[] = {
	"hp",	"force",	"ext_attack", "int_attack", "total_defence", "int_defence",	 "hit",		 "dodge",
	"crit", "tenacity", "ap",		  "block",		"blessing",		 "total_attack", "accuracy", "cursing"};

std::string getBaTypeStr(int attribute)
{
	return text("battle_attribute_" + std::to_string(attribute));
}

// Names and numbers are matched by their order in the text.
std::vector<NamedAttr> parseAttrList2(std::string_view text)
{
	std::vector<NamedAttr> list;
	const auto numbers = parseIntegers(text);
	std::string word;
	const auto finish = [&] {
		if(word.empty())
			return;
		list.emplace_back(word, list.size() < numbers.size() ? std::to_string(numbers[list.size()]) : "");
		word.clear();
	};
	for(const char c : text)
		if(std::isalpha(static_cast<unsigned char>(c)) || c == '+' || c == '_' || c == '*')
			word += c;
		else
			finish();
	finish();
	return list;
}

int64_t count_ba_attr_list_power3(const std::vector<NamedAttr> &attributes)
{
	std::vector<std::pair<int, double>> known;
	for(auto &[name, value] : attributes) {
		const auto it = std::find(std::begin(NAMES), std::end(NAMES), name);
		if(it != std::end(NAMES))
			known.emplace_back(it - std::begin(NAMES) + 1, std::strtod(value.c_str(), nullptr));
	}
	return count_ba_attr_list_power(known);
}
