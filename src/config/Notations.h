#pragma once
#include <string>
#include <string_view>
#include <vector>

class Literal;

// Parsers for structured texts in design tables. Use `split` for simple lists of texts.

int toInt(double number); // drops the fraction; throws when the number is too large

std::vector<int> parseIntegers(std::string_view text); // all numbers in the text; every other character separates them
std::vector<std::string> parseWords(std::string_view text);

// Returns all numbers of the text in groups of n. An incomplete last group is dropped.
std::vector<std::vector<int>> parseIntegerGroups(std::string_view text, size_t groupSize);

// A list of rewards looks like "{type,number,goods id,career},{...}". Numbers at the end of a reward may be left out.
// Braces with other contents are skipped.
struct RewardEntry {
	int type = 0, num = 0, goods_id = 0;
	int career = 0; // 0 for all careers
};
std::vector<RewardEntry> parseRewards(std::string_view text);
std::vector<RewardEntry> parseRewardsForAllCareers(std::string_view text); // skips rewards for a single career

// In rewards, the ids 8130xxxx (equipment) and 8030xxxx (its fragments) stand for the item of the receiver's career.
// This returns the id of that item.
inline int goodsIdForCareer(int goodsId, int career)
{
	const int family = goodsId / 10000;
	return family == 8030 || family == 8130 ? goodsId + career * 10000 : goodsId;
}

// Pairs of numbers with any kind of brackets: "{14,30},{1,200}".
template <class Couple> std::vector<Couple> parsePairs(std::string_view text)
{
	std::vector<Couple> list;
	for(auto &pair : parseIntegerGroups(text, 2))
		list.push_back({pair[0], pair[1]});
	return list;
}
template <class Couple> Couple parseFirstPair(std::string_view text)
{
	const auto list = parsePairs<Couple>(text);
	return list.empty() ? Couple() : list[0];
}

struct AttrValue {
	int type = 0; // a BattleAttribute
	int value = 0;
};
struct GoodsNum {
	int goods_id = 0, num = 0;
};

// Parses a literal whose outermost brackets are square: "[{1,2},{3,4}]".
Literal parseSquareBracketLiteral(std::string text);
