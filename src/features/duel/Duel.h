#pragma once
#include "features/duel/Rival.h"
#include "scene/Bout.h"

class Obj;

// A fight of one against one. Both fighters are shown at the top of the screen. They stand face to face until a start
// sign has been shown. At the end the winner strikes a pose before the result appears.
//
// Modes derive from CopyDuel or HostedDuel below.
class Duel : public Bout {
public:
	// `exitQuestion` is a text key. It may be null if the mode overrides askWhetherToLeave.
	Duel(Rival rival, bool heroFacesRight, const char *exitQuestion);

	// The opponent, as described by the server before the fight. The appearance is updated once the opponent is in the
	// scene.
	Rival rival;
	Role *opponent() const; // null while the opponent isn't in the scene
	virtual bool showsLifeInNumbers() const { return true; }

	void preloadFighters(ObjMgr &preloads) override;
	void onHeroEntered() override;
	virtual void finish(bool won, Call showResult);

protected:
	// Called before the start sign, for example to let the fighters ride in or to wait for the other player.
	virtual void prepareFight(Call onReady) { onReady(); }
	virtual void startFight() = 0; // called after the start sign

	int maxRefloats = 0; // how many times a fighter who is in the air can be knocked up again

private:
	void onOpponentJoined(Obj &opponent);
	void setUpFighter(Obj &fighter, bool facesRight) const;

	const bool heroLooksRight;
	ObjId opponentId;
	Subscription roles;
};

// A duel against a copy of another player, which this client controls. The fighter who is defeated first loses. A
// player who leaves loses, too. The client reports the outcome, and the server replies with the result.
class CopyDuel : public Duel {
public:
	CopyDuel(Rival rival, double lifeFactor, const char *exitQuestion); // the factor applies to the copy's life

	void onHeroEntered() override;

protected:
	virtual void sendResult(bool won) = 0; // reports the outcome to the server; called once
	void startFight() override;
	void giveUp() override;

private:
	void onDefeated(const Role &fighter);
};

// The time left in a duel, as last sent by the server. The message may arrive before the player has entered the scene.
struct DuelTime {
	int seconds = 0;
	bool isCountingDown = false;
};

// A duel that the server runs and decides.
class HostedDuel : public Duel {
public:
	HostedDuel(Rival rival, bool heroFacesRight, DuelTime time, const char *exitQuestion);

	void setTimeLeft(DuelTime timeLeft);
	void finish(bool won, Call showResult) override;

protected:
	void startFight() override { setDisplayedTime(time.seconds, time.isCountingDown ? Count::down : Count::none); }

private:
	DuelTime time;
};
