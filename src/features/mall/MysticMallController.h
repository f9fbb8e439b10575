#pragma once
#include "core/TimeLeft.h"
#include "features/mall/Offer.h"
#include "net/PendingRequests.h"

// The mystic merchant, whose goods are in numbered cells. The goods are replaced from time to time. The player can also
// replace them at once by paying a token or gold.
class MysticMallController {
public:
	void start();

	void requestMysticMallInfo();
	void buy(const Offer &offer); // buys all pieces in the offer's cell
	void refresh(); // replaces the goods without asking
	void askToRefresh(); // asks for confirmation unless the player has a token

	const std::map<int, DATA_MYSTIC_SHOP_GOODS_ITEM> &getMysticMallInfo() const { return cells; }
	int getRefreshTokenCount() const { return refresh_tools_num; }
	TimeLeft getTimeToRefill() const { return timeToRefill; }

private:
	std::map<int, DATA_MYSTIC_SHOP_GOODS_ITEM> cells;
	int refresh_tools_num = 0;
	TimeLeft timeToRefill;
	PendingRequests<int> pendingCells; // numbers of cells, because the replies don't contain them
};

std::string formatRefillTime(double seconds); // time left until the goods are replaced
