/*
 * Loads hints and pictures for ranges of hero levels and picks a random one that suits a given
 * level. Hint texts are cut into plain and coloured segments once, while the table is read, so a
 * lookup only returns a pointer to finished segments. Both lookups share one picking routine and
 * return null if no row suits the level.
 */
#include "config/tables/UserPromptsCfg.h"
#include "core/Random.h"
#include "engine/Runtime.h"

static std::vector<size_t> findPositions(char sign, const std::string &text)
{
	std::vector<size_t> positions;
	for(size_t i = 0; i < text.size(); i++)
		if(text[i] == sign)
			positions.push_back(i);
	return positions;
}

// Splits a text into plain and coloured parts. Each coloured part stands between "<" and ">".
static std::vector<PromptSegment> parseSegments(const std::string &text)
{
	const auto opens = findPositions('<', text), closes = findPositions('>', text);
	// Without an opening sign the whole text is one plain segment, even if it is empty.
	if(opens.empty())
		return {{text, PromptSegment::NO_COLOR}};

	std::vector<PromptSegment> segments;
	const auto addSegment = [&](size_t start, size_t end, PromptSegment::Colour colour) {
		// An empty range gives an empty segment, as for the coloured part of "<>" or the plain
		// part between the pairs in "<a><b>".
		segments.push_back({start < end ? text.substr(start, end - start) : "", colour});
	};

	if(opens[0] > 0)
		addSegment(0, opens[0], PromptSegment::NO_COLOR);
	// Pairs the signs by their order, so coloured parts can't be nested. "Hi <Bob>!" has its signs
	// at 3 and 7 and gives "Hi " plain, "Bob" coloured and "!" plain.
	for(size_t i = 0; i < opens.size() && i < closes.size(); i++) {
		addSegment(opens[i] + 1, closes[i], PromptSegment::COLOR);
		const bool isLast = i + 1 == opens.size();
		if(!isLast)
			addSegment(closes[i] + 1, opens[i + 1], PromptSegment::NO_COLOR);
		else if(closes[i] + 1 < text.size())
			addSegment(closes[i] + 1, text.size(), PromptSegment::NO_COLOR);
	}
	return segments;
}

template <class Fields> void fields(Fields &key, UserPromptRow &row)
{
	key.rowId(row.id);
	key("min_lv", row.min_lv);
	key("max_lv", row.max_lv);
	key("content", row.content, parseSegments);
}

template <class Fields> void fields(Fields &key, PromptImageRow &row)
{
	key.rowId(row.id);
	key("min_lv", row.min_lv);
	key("max_lv", row.max_lv);
	key("name", row.name);
}

void UserPromptsCfg::load()
{
	readMainFile("ini/base_user_prompts.ini");
	promptsImage = readMap<PromptImageRow>("ini/base_user_prompts_image.ini");
}

template <class Row> static const Row *pickForLevel(const std::map<int, Row> &rows, int level)
{
	std::vector<const Row *> suitableRows;
	for(auto &[id, row] : rows)
		if(row.min_lv <= level && level <= row.max_lv)
			suitableRows.push_back(&row);
	// Has to come before the draw, which needs at least one candidate.
	if(suitableRows.empty())
		return nullptr;
	// The draw counts from 1 and the vector from 0, hence the subtraction below.
	const int position = the<ShowRandom>().fromOneTo(static_cast<int>(suitableRows.size()));
	return suitableRows[position - 1];
}

const std::vector<PromptSegment> *UserPromptsCfg::get(int level) const
{
	const UserPromptRow *prompt = pickForLevel(rows, level);
	return prompt ? &prompt->content : nullptr;
}

const std::string *UserPromptsCfg::getImageName(int level) const
{
	const PromptImageRow *image = pickForLevel(promptsImage, level);
	return image ? &image->name : nullptr;
}
