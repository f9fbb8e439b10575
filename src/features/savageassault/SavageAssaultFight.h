#pragma once
#include "engine/Timers.h"
#include "scene/Bout.h"
#include "ui/widgets/CountDown.h"

class HurtRank;
class Layout;
class Obj;
using SavageAssaultRanking = struct SCMD40305;

// The player's fight against the savages, from the first wave not yet beaten to the last one. A defeated hero stays
// down until the server revives him. Then the fight continues with the same wave.
class SavageAssaultFight : public Bout {
public:
	void addHudPanels(Hud &hud) override;
	void onHeroEntered() override;
	void onHeroDied() override;
	bool askWhetherToLeave() override { return true; } // Does nothing: the player can't leave before the end.

	// Until the hero has entered the scene, the server's messages only update the controller's `run`.
	bool hasEntered() const { return hasHeroEntered; }
	void startGame(); // starts the waves
	void showReviveCountdown(int seconds);
	void reviveHero();
	void showRanking(const SavageAssaultRanking &message);
	void onFightEnded();

private:
	void startServerTimeout(double secondsToMessage);
	void startNextWave();
	void startReviveTimer(double seconds, Call onDone = {});
	void stopReviveTimer();
	void adjustMonsterStrength(Obj &monster) const;
	void addDamage(double damage);
	void setInfoText(const char *labelName, const std::string &newText);
	void showWaveNumber(int wave);

	std::shared_ptr<Layout> infoPanel, revivePanel;
	std::weak_ptr<HurtRank> ranking;
	CountDown reviveCountdown;
	Call afterRevival; // starts the wave; set only if the player entered with a defeated hero
	Timer serverTimeout;
	bool hasHeroEntered = false;
	bool areWavesStarted = false; // startGame() has already started the waves, or is about to
};
