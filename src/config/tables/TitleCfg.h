#pragma once
#include "config/Table.h"

struct TitleRow {
	int id = 0;
	int res_id = 0; // picture above the name
	std::string name;
	std::string desc; // how the title is gained
	int duration = 0; // seconds, -1 for ever
	int level = 0; // GoodQuality, which sets the colour of the name
	std::vector<AttrValue> attr_list;
};

class TitleCfg : public Table<TitleRow> {
public:
	void load() override;
};
