#pragma once
#include "ui/Screens.h"

// Where equipment, its fragments and mount gear are found.
struct EquipSource {
	enum Mark { none, recommended, closed };
	std::string name;
	int function; // id of the function that leads to the source
	ScreenArg arg = {};
	Mark mark = none;
};

// `goodsType` is a GoodType. `id` is the part of the body, or for fragments the goods id.
std::vector<EquipSource> getEquipSources(int goodsType, int id);
void showLackOfEquipAlert(int goodsType, int id); // has a button for each source; currently unused
