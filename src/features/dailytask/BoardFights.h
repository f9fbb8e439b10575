#pragma once
#include "features/duel/Duel.h"
#include "net/messages/pt_30.h"

// Twenty seconds to shake the money out of a toad: the harder he hits, the more there is.
class BasinFight : public Bout {
public:
	explicit BasinFight(const SCMD30141 &accepted) : Bout("daily_task.exit_confirm"), key(accepted.cipher_key) {}

	void entered() override;
	void addPanels(Hud &hud) override;
	void heroDied() override { end(); }

	int hurt() const { return harm; }

private:
	void giveUp() override { end(); }
	void see();
	void end();

	int key; // 0 once it was told
	int harm = 0;
};

// Who leaves such a duel has not lost it: he gets nothing for it, and owes nothing.
class BoardDuel : public CopyDuel {
public:
	BoardDuel(Rival rival, int sceneType);
	bool showsLife() const override { return false; }

private:
	void giveUp() override { leave(); }
};

// Somebody who looks like another player, as strong as the hero wanted him.
class MirrorDuel : public BoardDuel {
public:
	MirrorDuel(const SCMD30146 &accepted, int percent);
	bool isWon() const { return won; } // the server only answers what that brings

private:
	void report(bool hasWon) override;
	const int key, percent;
	bool won = false;
};

// Who beats a city's governor owes no toll.
class GovernorDuel : public BoardDuel {
public:
	explicit GovernorDuel(const SCMD30147 &accepted);

private:
	void report(bool won) override;
	const int key;
};
