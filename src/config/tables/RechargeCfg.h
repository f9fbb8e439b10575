#pragma once
#include "config/Table.h"

// An offer of the store.
struct RechargeRow {
	int id = 0;
	int amount = 0; // price in money
	std::string title;
	int extra_gold = 0;
	int is_recommend = 0;
	int is_double = 0; // the first purchase
	std::string icon;
	std::string productId; // the store's
};

// By amount.
class RechargeCfg : public Table<RechargeRow> {
public:
	void load() override;
	const std::map<int, RechargeRow> &getRecharge() const { return all(); }
	const std::map<int, RechargeRow> &getMonthCard() const { return month_card; }

private:
	std::map<int, RechargeRow> month_card;
};
