#pragma once
#include "GameTest.h"
#include "core/Enums.h"
#include "gameserver/Bag.h"
#include "gameserver/Progress.h"

void makeAdvanced(Player &player, int level, int coins);

// Starts in town with a player of the given level who has plenty of money and every function unlocked.
template <class Test> class Grown : public Test {
protected:
	template <class... Args>
	explicit Grown(int level = 30, int coins = 5000000, const Args &...args) : Test(args...), level(level)
	{
		this->enterGame();
		levelUpPlayer(coins);
	}
	Player &player() { return *this->server().onlinePlayers()[0]; }

	void levelUpPlayer(int coins)
	{
		makeAdvanced(player(), level, coins);
		this->tick(2); // until the level-up effects are over
	}

private:
	const int level;
};

// Starts in town with a new player.
class NewcomerTest : public GameTest {
protected:
	NewcomerTest()
	{
		enterGame();
		player = server().onlinePlayers()[0];
	}
	template <ServerMessage M> void sendToClient(const M &message)
	{
		player->push(message);
		tick(0.1);
	}
	std::shared_ptr<Player> player;
};
