#include "config/Notations.h"
#include "config/Literal.h"
#include "core/Texts.h"
#include <charconv>
#include <limits>

int toInt(double number)
{
	using Range = std::numeric_limits<int>;
	if(!(number >= Range::min() && number <= Range::max()))
		throw std::out_of_range("a number is too large");
	return static_cast<int>(number);
}

std::vector<int> parseIntegers(std::string_view text)
{
	std::vector<int> numbers;
	size_t position = 0;
	while(position < text.size()) {
		const char *start = text.data() + position;
		int number = 0;
		const auto result = std::from_chars(start, text.data() + text.size(), number);
		const bool isNumber = result.ptr != start && *start != '-'; // a minus sign is a separator, too
		if(!isNumber) {
			position++;
			continue;
		}
		const bool isTooLarge = result.ec != std::errc();
		numbers.push_back(isTooLarge ? 0 : number);
		position = result.ptr - text.data();
	}
	return numbers;
}

std::vector<std::string> parseWords(std::string_view text)
{
	return split(text, ", ");
}

std::vector<std::vector<int>> parseIntegerGroups(std::string_view text, size_t groupSize)
{
	std::vector<std::vector<int>> groups;
	if(groupSize == 0)
		return groups;
	const std::vector<int> numbers = parseIntegers(text);
	for(size_t start = 0; start + groupSize <= numbers.size(); start += groupSize)
		groups.emplace_back(numbers.begin() + start, numbers.begin() + start + groupSize);
	return groups;
}

std::vector<RewardEntry> parseRewards(std::string_view text)
{
	std::vector<RewardEntry> rewards;
	for(size_t open = text.find('{'); open != text.npos; open = text.find('{', open + 1)) {
		const size_t close = text.find_first_not_of("0123456789, \t", open + 1);
		const bool hasOnlyNumbers = close != text.npos && text[close] == '}';
		if(!hasOnlyNumbers)
			continue;
		auto numbers = parseIntegers(text.substr(open, close - open));
		if(numbers.empty())
			continue;
		numbers.resize(4);
		rewards.push_back({numbers[0], numbers[1], numbers[2], numbers[3]});
	}
	return rewards;
}

std::vector<RewardEntry> parseRewardsForAllCareers(std::string_view text)
{
	auto rewards = parseRewards(text);
	std::erase_if(rewards, [](const RewardEntry &item) { return item.career != 0; });
	return rewards;
}

Literal parseSquareBracketLiteral(std::string text)
{
	const size_t first = text.find('['), last = text.rfind(']');
	if(first != text.npos)
		text[first] = '{';
	if(last != text.npos)
		text[last] = '}';
	return parseLiteral(text);
}
