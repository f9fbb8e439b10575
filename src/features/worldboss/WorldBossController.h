#pragma once
#include "core/TimeLeft.h"
#include "net/messages/pt_52.h"

// A grade of the world boss: who he is and when he comes.
struct WorldBoss : DATA_WORLDBOSS_UI_DATA {
	TimeLeft rest; // until the player may go to him again
};

// The world boss: at fixed hours whoever comes fights him, all together, in a battle that the server runs. They are
// ranked by the harm they did.
class WorldBossController {
public:
	void start();

	void queryWorldBossInfo();
	void queryRankInfo(int grade);
	void enter(int grade);
	void revive(); // for gold; the server does it later by itself
	int revivePrice() const;
	void exit();

	const std::vector<WorldBoss> &getWorldBossInfo() const { return bosses; }
	int bossOf(int grade) const; // a monster, or 0; for grade 0 the one that the player went to last
	const SCMD52006 &getBossRankInfo() const { return ranking; } // the best first
	bool isUp() const { return up; }

private:
	void hearFight();

	struct Admission {
		SCMD52002 told;
		double since = 0; // on the game clock
	};
	std::vector<WorldBoss> bosses;
	SCMD52006 ranking;
	Admission admission; // kept, since the player may be let in again
	int sought = 0; // the grade
	bool up = false;
};
