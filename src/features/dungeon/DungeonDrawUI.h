#pragma once
#include "features/dungeon/CardDraw.h"
#include "ui/RewardText.h"
#include "ui/Screen.h"

class MenuItem;
class SceneEffect;

// Two rows of cards to draw after a victory. The first row is free, the second costs money. When the screen closes, the
// player always leaves the dungeon.
class DungeonDrawUI : public Screen<DungeonDrawUI> {
public:
	static constexpr const char *NAME = "DungeonDrawUI";

	void initUI() override;
	void destroy(bool keepTextures) override;

private:
	std::shared_ptr<SceneEffect> showClosedCards(int effect, std::function<void()> onShown);
	void onFreeRowShown();
	void subscribeToDraws();
	void showGoldRow();
	void onGoldRowShown();
	void makeCardsTappable(CardRow row);
	void showDrawsLeft();

	void countDownToClosing();
	void onTimeOver();

	void requestCard(CardRow row, int position);
	void requestRemainingCards(CardRow row);
	void requestGoldCardsAndClose();
	void drawAllOrLeave();
	void onRequestRefused();
	void onNoDrawLeft();

	void onCardDrawn(CardRow row, int position, const RewardItems &items);
	void turnCard(CardRow row, int position, const RewardItem &prize);
	void addTurningCard(Node &slot, MenuItem *button, CardRow row, const RewardItem &prize);

	CardDraw draw;
	bool drawsGoldCardsNext = false; // the player wants all cards: draw those of the gold row once it is shown
	int secondsLeft = 30; // until the screen closes
	std::shared_ptr<SceneEffect> closedFreeCards, closedGoldCards;
};
