#pragma once
#include "engine/Timers.h"
#include "scene/Bout.h"
#include "ui/widgets/CountDown.h"

class HurtRank;
class Layout;
class Obj;
struct SCMD40305;

// The player's fight against the savages, from the first wave not yet beaten to the last one. A defeated hero stays
// down until the server revives him. Then the fight continues with the same wave.
class SavageAssaultFight : public Bout {
public:
	void addHudPanels(Hud &hud) override;
	void onHeroEntered() override;
	void onHeroDied() override;
	bool askToLeave() override { return true; } // Does nothing: the player can't leave before the end.

	bool hasEntered() const { return here; } // Before that, messages of the server only update the controller's `run`.
	void startGame(); // starts the waves
	void awaitRevival(int seconds);
	void revive();
	void showRanking(const SCMD40305 &told);
	void isOver();

private:
	void awaitNews(double seconds);
	void startNextWave();
	void startReviveTimer(double seconds, Call then = {});
	void stopReviveTimer();
	void harden(Obj &monster) const;
	void hurt(double damage);
	void write(const char *label, const std::string &words);
	void showWave(int wave);

	std::shared_ptr<Layout> info, timer;
	std::weak_ptr<HurtRank> ranking;
	CountDown reviveClock;
	Call afterRevival; // starts the wave; set only if the player entered with a defeated hero
	Timer patience;
	bool here = false;
	bool comes = false; // startGame() has already started the waves, or is about to
};
