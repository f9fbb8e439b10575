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
	const double read = std::strtod(value.c_str(), &end);
	return value.empty() || *end || !std::isfinite(read) ? std::nullopt : std::optional(read);
}
