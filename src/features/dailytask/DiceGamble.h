#pragma once
#include "battle/show/Graph.h"
#include "net/messages/pt_30.h"
#include "ui/Screen.h"

constexpr int DIE_FIGURE = 55;
constexpr double DIE_REST_SECONDS = 0.1; // seconds that a die lies still before the game goes on

// A bet on a high or a low sum of three dice. The player can bet once each time the screen opens. Base class of screens
// with the layout "ui/camp/gamble".
class DiceGamble : public DialogUI {
public:
	void initUI() override;

	struct Outcome {
		bool won = false;
		std::vector<DATA_RICH_GAMBLE_POINT> points; // `times` is the number of the die, from 1
		int coin = 0; // coins won
	};
	void onGambleResult(const Outcome &outcome);
	void onBetRefused(); // after this, the player can only leave

protected:
	explicit DiceGamble(std::string title) : title(std::move(title)) {}
	virtual void sendBet(int side) = 0;
	void updateCurWinCoin(int coin);

private:
	void placeBet(int side);
	void announceOutcome(const Outcome &outcome);
	void animateCoinsWon(int coin, Label &message);
	void endGamble();

	const std::string title;
	int winCoin = 0;
	bool hasResult = false; // the server has thrown the dice; there is only one bet
};

// One of the three dice: it is thrown, rolls and stops.
class GambleDice : public Graph {
public:
	GambleDice(int number, int face, std::function<void()> onStopped);

protected:
	void initAfterResLoaded() override;
	void animationHandler(const std::string &movement) override;

private:
	const int number, face;
	std::function<void()> onStopped;
};
