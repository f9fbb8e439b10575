#pragma once
#include "GameTest.h"
#include "core/Enums.h"
#include "gameserver/Bag.h"
#include "gameserver/Progress.h"

// A player with a level, a full purse and every function open, in town.
template <class Test> class Grown : public Test {
protected:
	template <class... Args>
	explicit Grown(int level = 30, int coins = 5000000, const Args &...args) : Test(args...), level(level)
	{
		this->enterGame();
		grow(coins);
	}
	Player &player() { return *this->server().players()[0]; }

	void grow(int coins)
	{
		auto &role = player().role.ga;
		role.lv = level;
		role.coin = coins;
		role.gold = role.experience = role.strategy = 100000;
		constexpr int LEVEL = 36;
		player().push(SCMD13018{{{LEVEL, level}}});
		for(int purse : {RewardType::eCoin, RewardType::eGold, RewardType::eExperience, RewardType::eVitality})
			tellPurse(player(), purse);
		std::vector<int16_t> all;
		for(int function = FunctionIDS::Pack; function <= FunctionIDS::DrawGolden2; function++)
			all.push_back(function);
		player().push(SCMD13019{1, all});
		this->tick(2); // it is celebrated
	}

private:
	const int level;
};
