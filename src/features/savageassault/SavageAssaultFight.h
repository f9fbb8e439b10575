#pragma once
#include "engine/Timers.h"
#include "scene/Bout.h"
#include "ui/widgets/CountDown.h"

class HurtRank;
class Layout;
class Obj;
struct SCMD40305;

// The player's stand against the savages, from the wave that he has reached to the last one. He lies until the server
// raises him, and goes on where he fell.
class SavageAssaultFight : public Bout {
public:
	void addPanels(Hud &hud) override;
	void entered() override;
	void heroDied() override;
	bool askToLeave() override { return true; } // it has no way out but its end

	bool hasEntered() const { return here; } // until then the run keeps what comes
	void startGame(); // the savages come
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
	Call afterRevival; // of who came back lying
	Timer patience;
	bool here = false;
	bool comes = false; // the next wave, once the sign is over
};
