#pragma once
#include "features/dailytask/Board.h"
#include "features/duel/Duel.h"

// The hero has 20 seconds to hit a toad. The more damage he does, the more coins the player gets.
class BasinFight : public Bout {
public:
	explicit BasinFight(const BasinFightStarted &accepted) : Bout("daily_task.exit_confirm"), key(accepted.cipher_key)
	{
	}

	void onHeroEntered() override;
	void addHudPanels(Hud &hud) override;
	void onHeroDied() override { endFight(); }

	int getDamage() const { return damage; }

private:
	void giveUp() override { endFight(); }
	void updateDamage();
	void endFight();

	int key; // the server expects this key with the result; 0 once the result has been sent
	int damage = 0;
};

// A duel of the board game. Leaving it doesn't count as a defeat: the player gets no reward, but pays nothing either.
class BoardDuel : public CopyDuel {
public:
	BoardDuel(Rival rival, int sceneType);
	bool showsLifeInNumbers() const override { return false; }

private:
	void giveUp() override { leave(); }
};

// A duel against the mirror. The opponent looks like another player, and the player has chosen its strength.
class MirrorDuel : public BoardDuel {
public:
	MirrorDuel(const MirrorDuelStarted &accepted, int strengthPercent);
	bool isWon() const { return won; } // the server's reply contains only the rewards, not the winner

private:
	void sendResult(bool hasWon) override;
	const int key, percent;
	bool won = false;
};

// A duel against the governor of a city. The player pays no toll after a victory.
class GovernorDuel : public BoardDuel {
public:
	explicit GovernorDuel(const GovernorDuelStarted &accepted);

private:
	void sendResult(bool won) override;
	const int key;
};

// Tells the player the result of the last fight, when the board opens again after it. `fight` is the type of its cell.
void showFightResultOnBoard(CellType::Value fight);
