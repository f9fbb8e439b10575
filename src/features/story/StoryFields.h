#pragma once
#include "engine/Geometry.h"
#include <optional>
#include <string>
#include <vector>

// The values of a story step's parameter, such as "(101,620,140,1)" or the list "620;140;1". `getNumber` returns
// nothing if the value is missing or isn't a number.
class StoryFields {
public:
	explicit StoryFields(const std::string &tuple);
	explicit StoryFields(const std::vector<std::string> &list) : values(list) {}

	std::optional<double> getNumber(size_t index) const;
	int getInteger(size_t index) const { return getNumber(index).value_or(0); }
	std::string getText(size_t index) const { return index < values.size() ? values[index] : ""; }
	Vec2 getPoint(size_t index) const
	{
		return {float(getNumber(index).value_or(0)), float(getNumber(index + 1).value_or(0))};
	}

private:
	std::vector<std::string> values;
};
