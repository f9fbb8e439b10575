#pragma once
#include "core/TimeLeft.h"
#include "features/mall/Offer.h"
#include "net/PendingRequests.h"

// The mystic merchant. His goods lie in numbered cells. They are replaced from time to time, or at once for a token or
// gold.
class MysticMallController {
public:
	void start();

	void requestMysticMallInfo();
	void buy(const Offer &offer); // buys everything in the offer's cell
	void refresh();
	void askToRefresh(); // asks for confirmation unless the player has a token

	const std::map<int, DATA_MYSTIC_SHOP_GOODS_ITEM> &getMysticMallInfo() const { return cells; }
	int getRefreshTools() const { return refresh_tools_num; }
	TimeLeft nextRefill() const { return refill; }

private:
	std::map<int, DATA_MYSTIC_SHOP_GOODS_ITEM> cells;
	int refresh_tools_num = 0;
	TimeLeft refill;
	PendingRequests<int> buying; // cell numbers; the replies don't name them
};

std::string refillText(double seconds); // time left until the goods are replaced
