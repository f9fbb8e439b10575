#pragma once
#include "config/Table.h"

struct TitleRow {
	int id = 0;
	int res_id = 0; // resource of the picture above the hero's name
	std::string name;
	std::string desc; // text that tells how to get the title
	int duration = 0; // in seconds, -1 if the title doesn't expire
	int level = 0; // a GoodQuality, which determines the colour of the name
	std::vector<AttrValue> attr_list;
};

class TitleCfg : public Table<TitleRow> {
public:
	void load() override;
};
