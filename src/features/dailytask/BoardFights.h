#pragma once
#include "features/duel/Duel.h"
#include "net/messages/pt_30.h"

// Twenty seconds to shake the money out of a toad: the harder he hits, the more there is.
class BasinFight : public Bout {
public:
	explicit BasinFight(int key) : key(key) {}

	void entered() override;
	void addPanels(Hud &hud) override;
	void heroDied() override { end(); }
	bool askToLeave() override;
	void finish(std::function<void()> showResult); // after his pose

	int hurt() const { return harm; }

private:
	void see();
	void end();

	int key; // 0 once it was told
	int harm = 0;
	bool over = false;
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
