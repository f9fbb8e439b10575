#include "config/tables/UserPromptsCfg.h"
#include "core/Random.h"
#include "engine/Runtime.h"

static std::vector<size_t> findPositions(char sign, const std::string &text)
{
	std::vector<size_t> places;
	for(size_t i = text.find(sign); i != text.npos; i = text.find(sign, i + 1))
		places.push_back(i);
	return places;
}

// Splits a text into plain and coloured parts. Each coloured part stands between "<" and ">".
static std::vector<PromptSegment> parseSegments(const std::string &text)
{
	const auto opens = findPositions('<', text), closes = findPositions('>', text);
	if(opens.empty())
		return {{text, PromptSegment::NO_COLOR}};
	std::vector<PromptSegment> segments;
	const auto add = [&](size_t from, size_t to, PromptSegment::Colour colour) {
		segments.push_back({from < to ? text.substr(from, to - from) : "", colour});
	};
	if(opens[0] > 0)
		add(0, opens[0], PromptSegment::NO_COLOR);
	for(size_t i = 0; i < opens.size() && i < closes.size(); i++) {
		add(opens[i] + 1, closes[i], PromptSegment::COLOR);
		if(i + 1 < opens.size())
			add(closes[i] + 1, opens[i + 1], PromptSegment::NO_COLOR);
		else if(closes[i] + 1 < text.size())
			add(closes[i] + 1, text.size(), PromptSegment::NO_COLOR);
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
	std::vector<const Row *> fitting;
	for(auto &[id, row] : rows)
		if(row.min_lv <= level && level <= row.max_lv)
			fitting.push_back(&row);
	return fitting.empty() ? nullptr : fitting[the<ShowRandom>().fromOneTo(static_cast<int>(fitting.size())) - 1];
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
