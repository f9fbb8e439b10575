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
		double until = 0; // when the bot stops or sets out again
		int speed = 0;
	};
	void turn(Passer &passer);
	int freeStop(); // x position of a stop where no bot stands, and to which no bot is walking
	int upTo(int most) { return std::uniform_int_distribution(1, most)(chance); }

	std::vector<Passer> passers;
	std::minstd_rand chance;
	double time = 0, speaksAt = 2;
};
