#pragma once
#include "config/Table.h"

// An offer of the store.
struct RechargeRow {
	int id = 0;
	int amount = 0; // price in real money
	std::string title;
	int extra_gold = 0;
	int is_recommend = 0;
	int is_double = 0; // 1 if the first purchase brings double gold
	std::string icon;
	std::string productId; // id of the product in the store
};

// The offers of the store, by `amount`.
class RechargeCfg : public Table<RechargeRow> {
public:
	void load() override;
	const std::map<int, RechargeRow> &getRecharge() const { return all(); }
	const std::map<int, RechargeRow> &getMonthCard() const { return month_card; }

private:
	std::map<int, RechargeRow> month_card;
};
