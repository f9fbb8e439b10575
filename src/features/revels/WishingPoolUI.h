#pragma once
#include "engine/Timers.h"
#include "features/activity/ActivityRecords.h"
#include "features/revels/Revels.h"
#include "ui/Screen.h"

// A pool with eight treasures. Each lamp that the player releases wins one of them. The screen also sells lamps.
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
	void subscribeToMessages();
	void setUpWishButtons();
	void animateWater();
	void animateRings();
	void showTreasure(int place, const DATA_WISHING_INFO &treasure);
	static void addTakenStamp(Node &slot);
	void updateAutoBuyBox();
	void makeWish(Wish type);
	void playRisingLamps(Wish type);
	void wishSuccess(const WishMade &won);
	void moveLightTo(int prizePlace);
	void createLight();
	void setLightPlace(int place);
	void onLightArrived(int prizePlace);
	void removeLight();
	void showWonTreasures(const std::vector<int> &goodsIndexes);
	void openLampShop();
	void setLampsToBuy(int count);

	std::vector<DATA_WISHING_INFO> shownTreasures; // the treasures on display, as they were before the latest wish
	Node *light = nullptr; // marks the latest prize
	Timer lightTimer;
	GameLock hold;
	int m_buyNum = 1, m_price = 0; // lamps to buy, and the price of each in gold
};
