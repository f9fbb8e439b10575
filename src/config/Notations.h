#pragma once
#include <string>
#include <string_view>
#include <vector>

class Literal;

// The notations of structured texts in tables, each decoded in one place. Lists of texts are cut with `split`.

int whole(double number); // without its fraction; throws when it is too large

std::vector<int> digitRuns(std::string_view text); // every run of digits, in order
std::vector<std::string> wordList(std::string_view text);

// Digit runs in groups of n; an incomplete last group is dropped.
std::vector<std::vector<int>> numberTuples(std::string_view text, size_t n);

// "{type,number,goods id,career}", any number of them; the last ones may be left out. Other braces are skipped.
struct RewardEntry {
	int type = 0, num = 0, goods_id = 0;
	int career = 0; // 0: for all
};
std::vector<RewardEntry> rewardList(std::string_view text);
std::vector<RewardEntry> commonRewards(std::string_view text); // without what is for one career only

// Rewards name equipment and its fragments by the ids 8130.... and 8030...., which stand for the receiver's career.
inline int careerGoods(int goodsId, int career)
{
	const int family = goodsId / 10000;
	return family == 8030 || family == 8130 ? goodsId + career * 10000 : goodsId;
}

// Couples of numbers, however they are bracketed: "{14,30},{1,200}".
template <class Couple> std::vector<Couple> coupleList(std::string_view text)
{
	std::vector<Couple> list;
	for(auto &pair : numberTuples(text, 2))
		list.push_back({pair[0], pair[1]});
	return list;
}
template <class Couple> Couple firstCouple(std::string_view text)
{
	const auto list = coupleList<Couple>(text);
	return list.empty() ? Couple() : list[0];
}

struct AttrValue {
	int type = 0; // BattleAttribute
	int value = 0;
};
struct GoodsNum {
	int goods_id = 0, num = 0;
};

// A literal whose outermost brackets are written square: "[{1,2},{3,4}]".
Literal bracketLiteral(std::string text);
