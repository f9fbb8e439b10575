#pragma once
#include "core/TimeLeft.h"
#include "net/messages/pt_52.h"

// A grade of the world boss: which monster it is and when it appears.
struct WorldBoss : DATA_WORLDBOSS_UI_DATA {
	TimeLeft cooldown; // until the player can enter again
};

// The world boss appears at fixed hours. Everybody who enters fights it together, in a battle that the server runs, and
// the players are ranked by their damage.
class WorldBossController {
public:
	void start();

	void queryWorldBossInfo();
	void queryRankInfo(int grade);
	void enter(int grade);
	void revive(); // revives the hero at once, for gold; otherwise the server does so later
	int getRevivePrice() const;
	void exit();

	const std::vector<WorldBoss> &getWorldBossInfo() const { return bosses; }
	// These return 0 if the boss is unknown.
	int bossIdForGrade(int grade) const;
	int getLastEnteredBossId() const { return bossIdForGrade(lastEnteredGrade); }
	const WorldBossResult &getBossRankInfo() const { return ranking; } // the best player first
	bool isBossActive() const { return bossActive; }

private:
	void subscribeToFight();
	void onBossStateChanged(int newState);

	struct Admission {
		WorldBossFightEntered reply;
		double time = 0; // when the player was admitted, on the game clock
	};
	std::vector<WorldBoss> bosses;
	WorldBossResult ranking;
	Admission admission; // kept for a reconnect
	int lastEnteredGrade = 0;
	bool bossActive = false;
};
