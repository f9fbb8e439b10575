#pragma once
#include "features/duel/Rival.h"
#include "scene/Bout.h"

class Obj;

// One against one, under the strip that shows both. They stand face to face, a sign begins the fight, and when it is
// decided the winner takes his pose before the result shows.
//
// A mode derives from one of the two below, and says what is its own.
class Duel : public Bout {
public:
	Duel(Rival rival, bool facesRight, const char *exitQuestion);

	Rival rival; // as he was announced; what he wears is seen once he is there
	Role *opponent() const; // null while he isn't there
	virtual bool showsLife() const { return true; } // also in numbers

	void preload(ObjMgr &preloads) override;
	void entered() override;
	virtual void finish(bool won, Call showResult);

protected:
	virtual void comeIn(Call then) { then(); } // before the sign: they ride in, or wait for each other
	virtual void fight() = 0; // it is over

	int refloats = 0; // how often one who flies can be thrown up again

private:
	void joined(Obj &role);
	void ready(Obj &fighter, bool right) const;

	const bool facesRight; // the player
	ObjId opponentId;
	Subscription roles;
};

// Against a copy of another player, which this client lets fight. The first to fall has lost, and so has who leaves;
// the server is told, and answers with the result.
class CopyDuel : public Duel {
public:
	CopyDuel(Rival rival, double lives, const char *exitQuestion); // so many times his life

	void entered() override;

protected:
	virtual void report(bool won) = 0; // once
	void fight() override;
	void giveUp() override;

private:
	void fell(const Role &who);
};

// What the server has said last about the time of a duel, perhaps before the player is there.
struct DuelTime {
	int seconds = 0;
	bool counts = false; // it has begun to run
};

// The server runs the fight and says how it ends.
class HostedDuel : public Duel {
public:
	HostedDuel(Rival rival, bool facesRight, DuelTime time, const char *exitQuestion);

	void remain(DuelTime left); // from now on
	void finish(bool won, Call showResult) override;

protected:
	void fight() override { showTime(time.seconds, time.counts ? Count::down : Count::none); }

private:
	DuelTime time;
};
