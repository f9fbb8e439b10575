#pragma once
#include "core/TimeLeft.h"
#include <cstdint>

// The savage assault, an event for guilds. Every member fights its waves alone; the guilds are ranked by the total
// damage of their members.
class GuildSavageAssaultController {
public:
	static constexpr int WAVES = 12;

	void start();
	bool isOpen() const;
	void enterSavageAssault();

	// The player's progress in the current assault. A player who leaves and returns continues with it.
	struct Run {
		int token = 0;
		int coeff = 100; // the monsters' strength in percent
		int finish_wave = 0;
		TimeLeft timeToStart, timeToRevival, timeToEnd;
		int64_t damageDealt = 0; // damage dealt since the assault began
	};
	Run run;
	int level = 0; // level of the assault; 0 until the server sends it

private:
	int openState = 0;
};
