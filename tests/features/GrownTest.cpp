/*
 * Changes a player's level and money directly on the server, then pushes the new values, because
 * the client wouldn't notice them otherwise.
 */
#include "features/GrownTest.h"
#include "net/messages/pt_13.h"

void makeAdvanced(Player &player, int level, int coins)
{
	auto &role = player.role.ga;
	role.lv = level;
	role.coin = coins;
	role.gold = role.experience = role.strategy = 100000;
	constexpr int LEVEL = 36;
	player.push(HeroAttributesChanged{{{LEVEL, level}}});
	for(int purse : {RewardType::eCoin, RewardType::eGold, RewardType::eExperience, RewardType::eVitality})
		sendCurrencyAmount(player, purse);
	std::vector<int16_t> functionIds;
	// Opens the whole range of ids, both ends included.
	for(int function = FunctionIDS::Pack; function <= FunctionIDS::DrawGolden2; function++)
		functionIds.push_back(function);
	player.push(FunctionsOpened{1, functionIds});
}
