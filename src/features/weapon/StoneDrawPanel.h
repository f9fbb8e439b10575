#pragma once
#include "net/PendingRequests.h"
#include "net/messages/pt_15.h"
#include "ui/widgets/List.h"

class DialogUI;

// The tab of the weapon screen where stones are drawn, one by one or in a series that continues by itself.
class StoneDrawPanel {
public:
	explicit StoneDrawPanel(const DialogUI &screen);
	void updateDrawStoneInfo();

	void drawForCoins();
	void drawForGold();
	void onDrawn(const WeaponStoneDrawn &reply);

	void toggleSeries();
	void stopSeries();

private:
	void showPlaces();
	void draw(bool forGold);
	void continueSeries();

	const DialogUI &screen;
	List<int> &foundStones; // goods ids, 0 for an empty cell
	bool isSeriesRunning = false;
	PendingRequests<bool> pendingDraws; // true for a draw paid in gold
};
