#pragma once
#include "config/Table.h"

struct WingRow {
	int id = 0;
	int res_id = 0;
	std::string name;
	int career = 0, gender = 0; // who may wear it; gender 0 is both
	int icon_id = 0;
	int duration = 0; // seconds, -1 for ever
	std::string des; // how it is obtained
	std::vector<AttrValue> attr_list;
	std::map<int, int> spec_attr_list; // 1: steps of strengthening added to the equipment
	std::string spec_attr_desc;
	std::string from_ui; // where the obtain button leads: vip, activity, login, mars
};

class WingCfg : public Table<WingRow> {
public:
	void load() override;
	std::vector<const WingRow *> getAllWings(int career, int gender) const; // by id
	int getWingSpecAttribute(int wingId, int attribute) const; // 0 when it has none
};
