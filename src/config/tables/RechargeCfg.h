#pragma once
#include "config/Table.h"

// An offer of the store.
struct RechargeRow {
	int id = 0;
	int amount = 0; // price in money
	std::string title;
	int extra_gold = 0;
	int is_recommend = 0;
	int is_double = 0; // 1: the first purchase is doubled
	std::string icon;
	std::string productId; // id of the product in the store
};

// The offers by `amount`.
class RechargeCfg : public Table<RechargeRow> {
public:
	void load() override;
	const std::map<int, RechargeRow> &getRecharge() const { return all(); }
	const std::map<int, RechargeRow> &getMonthCard() const { return month_card; }

private:
	std::map<int, RechargeRow> month_card;
};
