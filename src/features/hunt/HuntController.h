#pragma once
#include "core/TimeLeft.h"
#include "net/messages/pt_13.h"

// Starts a hunt, counts the kills, and handles purchases during the hunt. At the end it sends the kills to the server.
class HuntController {
public:
	static constexpr int NET_PRICE = 10, TIME_PRICE = 20, COOLDOWN_PRICE = 20; // in gold

	void start();

	void query_info();
	void start_game(int groundId);
	void buy_net();
	void end_game();
	void buy_extra_time();
	void clean_cd();

	void add_kill(int animalId, int points);
	int get_round_points() const { return roundPoints; }
	int getGroundID() const { return ground; } // of the running hunt

	const HuntState &getTimesLeftAndHighScore() const { return info; }
	const TimeLeft &getCooldown() const { return cooldown; }
	double getFreezeSecondsLeft() const; // seconds until the last net stops freezing the animals
	bool areAnimalsFrozen() const { return getFreezeSecondsLeft() > 0; }

private:
	void subscribeToPurchases();

	HuntState info;
	TimeLeft cooldown;
	int ground = 0, roundPoints = 0, cipherKey = 0;
	std::vector<int> killed; // the id of each killed animal
	double freezeEndTime = 0; // when the net stops freezing the animals, in engine time
};
