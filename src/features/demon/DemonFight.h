#pragma once
#include "scene/Bout.h"

class Monster;

// A fight of one minute against a demon. The next fight continues with the life that the demon has left.
class DemonFight : public Bout {
public:
	// `power` multiplies the hero's values. `demonLife` is reported if the demon never appears.
	DemonFight(int power, int64_t demonLife);

	void adjustHeroAttributes(MainRole &hero) override;
	void addHudPanels(Hud &hud) override;
	void onHeroEntered() override;
	bool showsAdviceAfterDefeat() override { return false; }

	void setSecondsLeft(int seconds); // sets the time left, as reported by the server
	void onStoppedByServer();
	void endFight();
	void onResultRefused();
	Monster *demon() const { return enemy.lock().get(); } // null if it isn't in the scene

private:
	void giveUp() override { endFight(); }
	void startCountdown();
	void onMonsterKilled(const Monster &monster);

	std::weak_ptr<Monster> enemy;
	const int power;
	int64_t life;
	bool isDemonDefeated = false, endsAfterLoading = false;
};
