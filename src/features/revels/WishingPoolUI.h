#pragma once
#include "engine/Timers.h"
#include "features/activity/ActivityRecords.h"
#include "features/revels/Revels.h"
#include "ui/Screen.h"

// Eight treasures lie in a pool. A lamp that is let rise wins one of them; more lamps are sold here.
class WishingPoolUI : public Screen<WishingPoolUI> {
public:
	static constexpr const char *NAME = "WishingPoolUI";

	std::vector<int> onPullData() override;
	void initUI() override;
	void refresh() override;
	void destroy(bool keepTextures) override;

private:
	enum Wish : uint8_t { ONE = 1, ALL };

	void initPanels();
	void moveWater();
	void showTreasure(int place, const DATA_WISHING_INFO &treasure);
	void showAutoBuy();
	void wish(Wish what);
	void letLampsRise(Wish what);
	void wishSuccess(const WishMade &won);
	void runLight(int place);
	void putOutLight();
	void tell(const std::vector<int> &won);
	void openShop();
	void setLamps(int number);

	std::vector<DATA_WISHING_INFO> shown; // as the pool lay before a wish was answered
	Node *light = nullptr; // on what was won last
	Timer running;
	Hold hold;
	int m_buyNum = 1, m_price = 0; // to buy, and in gold for each
};
