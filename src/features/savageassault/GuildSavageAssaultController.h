#pragma once
#include "core/TimeLeft.h"
#include <cstdint>

// The savage assault that the guilds hold off together: each member fights wave after wave by himself, and the guilds
// are ranked by the harm that all theirs did.
class GuildSavageAssaultController {
public:
	static constexpr int WAVES = 12;

	void start();
	bool isOpen() const;
	void enterSavageAssault();

	// What the server keeps of the player's run, so that he goes on where he was.
	struct Run {
		int token = 0;
		int coeff = 100; // the monsters' strength in percent
		int finish_wave = 0;
		TimeLeft prepares, lies, plays; // until it begins, until he gets up, until it is over
		int64_t hurt = 0; // since the assault began
	};
	Run run;
	int level = 0; // of the assault; 0 until it is told

private:
	int state = 0;
};
