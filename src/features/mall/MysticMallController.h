#pragma once
#include "core/TimeLeft.h"
#include "features/mall/Offer.h"
#include "net/PendingRequests.h"

// The merchant who comes by night. What he has lies in numbered cells; from time to time, or for a token, he brings
// other goods.
class MysticMallController {
public:
	void start();

	void requestMysticMallInfo();
	void buy(const Offer &offer); // all that lies in its cell
	void refresh();
	void askToRefresh(); // first asks the player, unless he holds a token

	const std::map<int, DATA_MYSTIC_SHOP_GOODS_ITEM> &getMysticMallInfo() const { return cells; }
	int getRefreshTools() const { return refresh_tools_num; }
	TimeLeft nextRefill() const { return refill; }

private:
	std::map<int, DATA_MYSTIC_SHOP_GOODS_ITEM> cells;
	int refresh_tools_num = 0;
	TimeLeft refill;
	PendingRequests<int> buying; // cells
};

std::string refillText(double seconds); // until he brings other goods
