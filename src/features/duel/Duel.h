#pragma once
#include "features/duel/Rival.h"
#include "scene/Bout.h"

class Obj;

// A fight of one against one, with both fighters shown at the top of the screen. They stand face to face, and a sign
// begins the fight. At the end the winner strikes a pose before the result appears.
//
// Modes derive from CopyDuel or HostedDuel below.
class Duel : public Bout {
public:
	Duel(Rival rival, bool facesRight, const char *exitQuestion);

	Rival rival; // as the server has announced him; his looks are updated once he is in the scene
	Role *opponent() const; // null while the opponent isn't in the scene
	virtual bool showsLife() const { return true; } // whether life is also shown in numbers

	void preload(ObjMgr &preloads) override;
	void entered() override;
	virtual void finish(bool won, Call showResult);

protected:
	// Called before the sign, for example to let the fighters ride in or to wait for the other player.
	virtual void comeIn(Call then) { then(); }
	virtual void fight() = 0; // called after the sign

	int refloats = 0; // how often a fighter in the air can be hit up again

private:
	void joined(Obj &role);
	void ready(Obj &fighter, bool right) const;

	const bool facesRight; // whether the player faces right
	ObjId opponentId;
	Subscription roles;
};

// A duel against a copy of another player, which this client controls. The first to be defeated loses, and so does a
// player who leaves. The server gets the outcome and replies with the result.
class CopyDuel : public Duel {
public:
	CopyDuel(Rival rival, double lives, const char *exitQuestion); // lives: factor for the life of the copy

	void entered() override;

protected:
	virtual void report(bool won) = 0; // called once
	void fight() override;
	void giveUp() override;

private:
	void fell(const Role &who);
};

// The latest time of a duel sent by the server, perhaps before the player has entered.
struct DuelTime {
	int seconds = 0;
	bool counts = false; // the countdown is running
};

// A duel that the server runs and decides.
class HostedDuel : public Duel {
public:
	HostedDuel(Rival rival, bool facesRight, DuelTime time, const char *exitQuestion);

	void remain(DuelTime left); // updates the time left
	void finish(bool won, Call showResult) override;

protected:
	void fight() override { showTime(time.seconds, time.counts ? Count::down : Count::none); }

private:
	DuelTime time;
};
