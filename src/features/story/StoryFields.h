#pragma once
#include "engine/Geometry.h"
#include <optional>
#include <string>
#include <vector>

// The values of a story step's parameter, such as "(101,620,140,1)" or the list "620;140;1". A missing value is empty,
// and so is a text that should be a number.
class StoryFields {
public:
	explicit StoryFields(const std::string &tuple);
	explicit StoryFields(const std::vector<std::string> &list) : values(list) {}

	std::optional<double> number(size_t place) const;
	int whole(size_t place) const { return number(place).value_or(0); }
	std::string text(size_t place) const { return place < values.size() ? values[place] : ""; }
	Vec2 point(size_t place) const { return {float(number(place).value_or(0)), float(number(place + 1).value_or(0))}; }

private:
	std::vector<std::string> values;
};
