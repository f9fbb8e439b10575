#pragma once
#include "config/Table.h"

struct WingRow {
	int id = 0;
	int res_id = 0;
	std::string name;
	int career = 0, gender = 0; // heroes who may wear the wing; gender 0 for both
	int icon_id = 0;
	int duration = 0; // seconds, -1 for ever
	std::string des; // how the wing is obtained
	std::vector<AttrValue> attr_list;
	std::map<int, int> spec_attr_list; // attribute 1 adds steps of strengthening to the equipment
	std::string spec_attr_desc;
	std::string from_ui; // where the obtain button leads: vip, activity, login, mars
};

class WingCfg : public Table<WingRow> {
public:
	void load() override;
	std::vector<const WingRow *> getAllWings(int career, int gender) const; // sorted by id
	int getWingSpecAttribute(int wingId, int attribute) const; // 0 if the wing has no such attribute
};
