#pragma once
#include "ui/RewardText.h"
#include "ui/Screen.h"
#include <set>

class SceneEffect;

// Two rows of cards to draw after a victory. The first row is free, the second costs money. When the screen closes, the
// player always leaves the dungeon.
class DungeonDrawUI : public Screen<DungeonDrawUI> {
public:
	static constexpr const char *NAME = "DungeonDrawUI";

	void initUI() override;
	void destroy(bool keepTextures) override;

private:
	static constexpr int CARDS = 4;
	struct Row {
		const char *slotsNode, *drawsLeftLabel;
		int backgroundEffect = 0;
		int drawsLeft = 0;
		std::set<int> requested, drawn; // positions of requested cards, and of cards that the server has confirmed
		std::shared_ptr<SceneEffect> background; // shows the closed cards
		std::map<int, RewardItem> shownRewards; // rewards on the open cards, by position
	};
	Row &getCardRow(bool isFree) { return isFree ? freeRow : goldRow; }
	void makeCardsTappable(Row &row);
	void onFreeRowShown();
	void showGoldRow();
	void onGoldRowShown();
	void countDownToClosing();
	void onTimeOver();
	void onCardTapped(bool isFree, int position);
	void requestCard(bool isFree, int position);
	void onCardDrawn(bool isFree, int position, const RewardItems &items);
	void turnCard(bool isFree, int position, const RewardItems &items);
	void addTurningCard(Node &slot, bool isFree, const RewardItem &prize);
	static void addPrizeName(Node &slot, const RewardItem &prize);
	void allowNewRequests(); // after a refusal, unconfirmed cards can be requested again
	void onNoDrawLeft();
	void requestRemainingCards(const Row &row);
	void drawAllOrLeave();
	void showDrawsLeft();

	Row freeRow{"nodeFreeDraw", "ttfFreeDrawTimes", 61}, goldRow{"nodeGoldDraw", "ttfGoldDrawTimes", 66};
	int seconds = 30; // until the screen closes
	bool automatic = false, lastFree = true, isGoldRowShown = false, drawsAllGoldCards = false;
	bool isFreeCardRefused = false; // the server refused a free card, so the exit button no longer draws the rest
};
