#pragma once
#include "engine/Signal.h"
#include <vector>

struct Area;
struct MonsterRow;

// Plays the voice of a boss a moment after he was announced, and stops it when he dies.
class BossVoice {
public:
	void announceBoss(const Area &area, std::vector<const MonsterRow *> bosses);

private:
	void playVoice(int oneForAll, std::vector<const MonsterRow *> bosses);

	Subscription killed;
	int soundEffect = 0, bossId = 0;
};
