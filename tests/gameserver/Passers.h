#pragma once
#include "gameserver/GameServer.h"
#include <random>

// For play: people who stroll through the town and talk. Tests are alone there.
class Passers {
public:
	static constexpr const char *ACCOUNT = "passers";
	explicit Passers(GameServer &server);
	void tick(double dt);

private:
	struct Passer {
		std::shared_ptr<Player> player;
		double until = 0; // when it stops or sets out again
		int speed = 0;
	};
	void turn(Passer &passer);
	int freeStop(); // where none of them stands or goes
	int upTo(int most) { return std::uniform_int_distribution(1, most)(chance); }

	std::vector<Passer> passers;
	std::minstd_rand chance;
	double time = 0, speaksAt = 2;
};
