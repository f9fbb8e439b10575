#pragma once
#include "ui/Screens.h"

// Where equipment, its fragments and mount gear are found.
struct EquipSource {
	enum Mark { none, recommended, closed };
	std::string name;
	int function; // leads there
	ScreenArg arg = {};
	Mark mark = none;
};

// Of a GoodType, for a part of the body or, of fragments, a goods id.
std::vector<EquipSource> equipSources(int goodsType, int id);
void showLackOfEquipAlert(int goodsType, int id); // with a button for each; nobody calls it
