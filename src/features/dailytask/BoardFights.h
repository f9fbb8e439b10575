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

// Somebody who looks like another player, as strong as the hero wanted him.
class MirrorDuel : public CopyDuel {
public:
	MirrorDuel(const SCMD30146 &accepted, int percent);
	bool showsLife() const override { return false; }

private:
	void report(bool won) override;
	const int key, percent;
};

// Who beats a city's governor owes no toll.
class GovernorDuel : public CopyDuel {
public:
	explicit GovernorDuel(const SCMD30147 &accepted);
	bool showsLife() const override { return false; }

private:
	void report(bool won) override;
	const int key;
};
