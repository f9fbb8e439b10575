#pragma once
#include "config/Table.h"

struct DrawRow {
	int id = 0;
	int goods_id = 0, goods_num = 0;
	int weight = 0;
};

struct GoldenDrawRow {
	int id = 0;
	int goods_id = 0, goods_num = 0;
	int spec = 0; // 1 if the prize is revealed with a special animation
	int init_weight = 0, inc_weight = 0, inc_drawtimes = 0;
};

// The prize pools of the lottery, by goods id.
class DrawCfg : public Table<GoldenDrawRow> {
public:
	void load() override;
	bool checkGoldenSpecByID(int goodsId) const;

	const std::map<int, DrawRow> &getCoinPrizes() const { return breezes; }
	const std::map<int, DrawRow> &getGuaranteedCoinPrizes() const { return breezes10; }
	const std::map<int, GoldenDrawRow> &getGoldPrizes() const { return all(); }
	const std::map<int, DrawRow> &getGuaranteedGoldPrizes() const { return goldens10; }

private:
	std::map<int, DrawRow> breezes, breezes10, goldens10;
};
