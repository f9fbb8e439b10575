#pragma once
#include "ui/Screen.h"

// Goods for sale in exchange for points from runs. No table contains such goods yet, so nothing opens the shop.
struct ParkourWare {
	int goods_id = 0;
	std::string goods_name;
	int points = 0, level = 0; // the price, and the level of the goods' tier
};

// The shop where the player pays with points from runs.
class ParkourShop : public Screen<ParkourShop> {
public:
	static constexpr const char *NAME = "ParkourShop";

	explicit ParkourShop(std::vector<ParkourWare> goods = {}, int points = 0) : goods(std::move(goods)), points(points)
	{
	}
	void initUI() override;

private:
	void refreshShop();

	const std::vector<ParkourWare> goods;
	const int points; // the points that the player owns
};
