#pragma once
#include "battle/show/Graph.h"
#include "net/messages/pt_30.h"
#include "ui/Screen.h"

constexpr int DIE_FIGURE = 55;
constexpr double DIE_LIES = 0.1; // seconds, before it counts

// Big or small: he bets on a side, three dice fall, and he has won or not. One bet each time that it opens. Base of the
// screens that share the table of "ui/camp/gamble".
class DiceGamble : public DialogUI {
public:
	void initUI() override;

	struct Outcome {
		bool won = false;
		std::vector<DATA_RICH_GAMBLE_POINT> points; // by the number of their die, from 1
		int coin = 0; // that it has brought
	};
	void onGambleResult(const Outcome &outcome);
	void refuse(); // no bet was taken: he may only leave

protected:
	explicit DiceGamble(std::string title) : title(std::move(title)) {}
	virtual void wager(int side) = 0;
	void updateCurWinCoin(int coin);

private:
	void bet(int side);
	void show(const Outcome &outcome);
	void flyHome(int coin, Label &words);
	void endGamble();

	const std::string title;
	int winCoin = 0;
	bool rolls = false;
};

// One of the three: it is thrown, falls back a little and lies.
class GambleDice : public Graph {
public:
	GambleDice(int number, int face, std::function<void()> lies);

protected:
	void initAfterResLoaded() override;
	void animationHandler(const std::string &movement) override;

private:
	const int number, face;
	std::function<void()> lies;
};
