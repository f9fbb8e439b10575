/*
 * Cuts a step's parameter into text values and turns them into numbers when asked.
 */
#include "features/story/StoryFields.h"
#include "core/Texts.h"

StoryFields::StoryFields(const std::string &tuple)
{
	if(tuple.size() > 2)
		values = split(std::string_view(tuple).substr(1, tuple.size() - 2), ",");
}

std::optional<double> StoryFields::getNumber(size_t index) const
{
	const std::string value = getText(index);
	char *end = nullptr;
	const double number = std::strtod(value.c_str(), &end);
	// The whole text has to be a number, so "12a" counts as none.
	const bool isNumber = !value.empty() && *end == 0 && std::isfinite(number);
	return isNumber ? std::optional(number) : std::nullopt;
}
