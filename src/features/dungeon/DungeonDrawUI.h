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
		const bool isFree;
		const char *slotsNode, *drawsLeftLabel;
		int backgroundEffect = 0;
		int drawsLeft = 0;
		// Positions of cards. `requested` includes those in `drawn`, which the server has confirmed.
		std::set<int> requested, drawn;
		std::shared_ptr<SceneEffect> background; // shows the closed cards
	};
	void makeCardsTappable(Row &row);
	void onFreeRowShown();
	void showGoldRow();
	void onGoldRowShown();
	void countDownToClosing();
	void onTimeOver();
	void requestCard(Row &row, int position); // does nothing if the card was requested before
	void onCardDrawn(bool isFree, int position, const RewardItems &items);
	void turnCard(const Row &row, int position, const RewardItems &items);
	void addTurningCard(Node &slot, bool isFree, const RewardItem &prize);
	static void addPrizeName(Node &slot, const RewardItem &prize);
	void allowNewRequests(); // after a refusal, unconfirmed cards can be requested again
	void onNoDrawLeft();
	void requestRemainingCards(Row &row);
	void requestGoldCardsAndClose();
	void drawAllOrLeave();
	void showDrawsLeft();

	Row freeRow{true, "nodeFreeDraw", "ttfFreeDrawTimes", 61};
	Row goldRow{false, "nodeGoldDraw", "ttfGoldDrawTimes", 66};
	int seconds = 30; // until the screen closes
	bool isServerDrawing = false; // the time was up, so the server draws the free cards
	bool wasLastCardFree = true, isGoldRowShown = false;
	bool drawsAllGoldCards = false; // all gold cards are to be requested as soon as their row is shown
	bool isFreeCardRefused = false; // the server refused a free card, so the exit button no longer draws the rest
};
