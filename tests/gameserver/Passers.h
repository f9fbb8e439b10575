#pragma once
#include "gameserver/GameServer.h"
#include <random>

// Bots who walk around the town and chat. They exist only in the server program, not in tests.
class Passers {
public:
	static constexpr const char *ACCOUNT = "passers";
	explicit Passers(GameServer &server);
	void tick(double dt);

private:
	struct Passer {
		std::shared_ptr<Player> player;
		double nextChangeTime = 0; // when the bot stops or sets out again
		int speed = 0;
	};
	void startOrStopWalking(Passer &passer);
	int findFreeStop(); // x position of a stop that no bot occupies or walks to
	int randomUpTo(int max) { return std::uniform_int_distribution(1, max)(random); }

	std::vector<Passer> passers;
	std::minstd_rand random;
	double time = 0, nextChatTime = 2;
};
