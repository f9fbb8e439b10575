#pragma once
#include "config/Table.h"

struct VisitorChance {
	int color = 0; // quality
	int chance = 0;
};

struct VisitorTypeChance {
	int type = 0;
	int chance = 0;
};

struct CampLevelRow {
	int lv = 0; // level of the barracks, from 1
	int exp = 0; // experience needed to reach this level from the previous one
	int reward_visitor_num = 0;
	// Limits for visitors at the same time, and for visitors per day.
	int visitor_num_limit_simultaneously = 0, visitor_num_limit = 0;
	int facility_field_num = 0, facility_stable_num = 0;
	std::vector<VisitorChance> visitor_color_possibility; // sorted by quality, lowest first
	std::vector<VisitorTypeChance> visitor_type_possibility;
};

struct CampVisitorRow {
	int id = 0;
	int type = 0, color = 0;
	std::string name;
	std::vector<RewardEntry> reward; // rewards for handling the visitor
};

struct CampInvestmentRow {
	int color = 0; // the merchant's quality
	int investment = 0; // amount that the player invests
	int income_times = 0; // number of payments that the player gets back
	int income_duration = 0; // seconds between the payments
	int final_income = 0; // amount of each payment to the player
};

struct CampBusinessRow {
	int id = 0;
	int goods_id = 0, num = 0;
	int currency_type = 0, currency_num = 0;
};

struct CampVisitorResRow {
	int visitor_type = 0;
	std::vector<int> res_ids; // figures for this type of visitor; one is chosen at random
};

// The design tables of the barracks.
class CampCfg : public Table<CampLevelRow> {
public:
	void load() override;
	const CampLevelRow *get_base_camp_by_lv(int level) const { return get(level); }
	const CampVisitorRow *get_base_visitor_by_type_and_color(int type, int color) const
	{
		return findRow(base_visitors, {type, color});
	}
	const CampInvestmentRow *get_base_investment_by_color(int color) const { return findRow(base_investments, color); }
	const CampBusinessRow *get_base_business_by_id(int id) const { return findRow(base_business, id); }
	int businessCount() const { return base_business.size(); }
	const CampVisitorResRow *getVisitorFigures(int type) const { return findRow(base_visitor_res, type); }

	// These return the first level of the barracks with this number of fields or stables, or 0 if there is none.
	int get_field_open_lv(int count) const { return findFirstLevelWith(&CampLevelRow::facility_field_num, count); }
	int get_stable_open_lv(int count) const { return findFirstLevelWith(&CampLevelRow::facility_stable_num, count); }

private:
	int findFirstLevelWith(int CampLevelRow::*facilityCount, int count) const;

	std::map<std::pair<int, int>, CampVisitorRow> base_visitors; // by type and quality
	std::map<int, CampInvestmentRow> base_investments;
	std::map<int, CampBusinessRow> base_business;
	std::map<int, CampVisitorResRow> base_visitor_res;
};
