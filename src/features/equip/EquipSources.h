#pragma once
#include "ui/Screens.h"

// Where equipment, its fragments and mount gear are found.
struct EquipSource {
	enum Mark { none, recommended, closed };
	std::string name;
	int function; // the feature that leads there
	ScreenArg arg = {};
	Mark mark = none;
};

// `goodsType` is a GoodType. `id` is the part of the body, or for fragments the goods id.
std::vector<EquipSource> equipSources(int goodsType, int id);
void showLackOfEquipAlert(int goodsType, int id); // with a button for each source; not used
