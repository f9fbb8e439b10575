#pragma once
#include "features/activity/ActivityRecords.h"

// Games during events: the wishing pool, the halberd shooting, two roulettes, the lanterns for the magpie bridge, and
// finger-guessing. Stores their state, and reports refusals by the server.
class RevelsController {
public:
	void start();

	// The server's latest replies, updated after each game. Empty until it has sent them.
	const WishingPoolState &getWishingPool() const { return wishingPool; }
	const HalberdGameOpen &getHalberdEvent() const { return halberdEvent; }
	const HalberdGameState &getHalberdGame() const { return halberdGame; }
	const RouletteState &getRoulette() const { return roulette; }
	const MultiplierOpen &getMultiplierEvent() const { return multiplierEvent; }
	const MultiplierState &getMultiplierRoulette() const { return multiplierRoulette; }
	const DoubleSevenState &getDoubleSeven() const { return doubleSeven; }
	const FingerGuessEntered &getFingerGuess() const { return fingerGuess; }
	bool isFingerGuessOpen() const { return fingerGuessEvent.is_open == 1; }

	// Whether the player has chosen to buy missing lamps for wishes without being asked. Kept until the game is closed.
	bool buysWishingLamps = false;

private:
	void registerTownIcons();
	void subscribeToWishingPool();
	void subscribeToHalberdGame();
	void subscribeToRoulettes();
	void subscribeToDoubleSeven();
	void subscribeToFingerGuess();

	WishingPoolOpen wishingPoolEvent;
	WishingPoolState wishingPool;
	HalberdGameOpen halberdEvent;
	HalberdGameState halberdGame;
	RouletteOpen rouletteEvent;
	RouletteState roulette;
	MultiplierOpen multiplierEvent;
	MultiplierState multiplierRoulette;
	DoubleSevenOpen doubleSevenEvent;
	DoubleSevenState doubleSeven;
	FingerGuessOpen fingerGuessEvent;
	FingerGuessEntered fingerGuess;
};
