#pragma once
#include "config/Table.h"

struct WingRow {
	int id = 0;
	int res_id = 0;
	std::string name;
	int career = 0, gender = 0; // the heroes who can wear the wings; gender 0 for both
	int icon_id = 0;
	int duration = 0; // in seconds, -1 if the wings don't expire
	std::string des; // text that tells how to get the wings
	std::vector<AttrValue> attr_list;
	std::map<int, int> spec_attr_list; // special attributes by number; 1: additional strengthening steps
	std::string spec_attr_desc;
	std::string from_ui; // screen that the button for getting the wings opens: vip, activity, login or mars
};

class WingCfg : public Table<WingRow> {
public:
	void load() override;
	std::vector<const WingRow *> getAllWings(int career, int gender) const; // sorted by id
	int getWingSpecAttribute(int wingId, int attribute) const; // returns 0 if the wings don't have this attribute
};
