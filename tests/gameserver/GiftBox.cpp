#include "core/Enums.h"
#include "gameserver/Bag.h"
#include "gameserver/Progress.h"
#include "gameserver/Recharge.h"
#include "net/messages/pt_15.h"

// The red box, which players can open once they have bought enough gold.
namespace {
enum Refusal : uint8_t { NO_BOX = 1, FULL = 4, LOCKED };
constexpr int RED_BOX = 85050001, GOLD_NEEDED = 300;
const std::vector<DATA_REWARD_ITEM> INSIDE = {
	{RewardType::eGold, 30}, {RewardType::eGoods, 10, 91170001}, {RewardType::eGoods, 2, 82140201}};

struct Told {
	bool opens = false;
};

bool mayOpen(Player &player)
{
	return player.its<Account>().gold >= GOLD_NEEDED;
}

uint8_t open(Player &player)
{
	auto &bag = player.its<Bag>();
	if(!mayOpen(player))
		return LOCKED;
	if(std::ssize(bag.goods) + std::ssize(INSIDE) > bag.cells)
		return FULL;
	if(!takeFromBag(player, RED_BOX, 1))
		return NO_BOX;
	give(player, INSIDE);
	return 0;
}

const Feature giftBox([](GameServer &server) {
	server.greet([](Player &player) { player.its<Told>() = {}; });
	server.go([](Player &player) {
		if(bool &reported = player.its<Told>().opens; reported != mayOpen(player)) {
			reported = true;
			player.push(SCMD15062{{RED_BOX}});
		}
	});
	server.answer<CCMD15060>([](Player &player, const CCMD15060 &asked) {
		if(asked.gift_base_id != RED_BOX)
			return SCMD15060{NO_BOX};
		return SCMD15060{0, GOLD_NEEDED, INSIDE, player.its<Account>().gold};
	});
	server.answer<CCMD15061>([](Player &player, const CCMD15061 &asked) {
		const uint8_t refused = asked.gift_base_id == RED_BOX ? open(player) : uint8_t(NO_BOX);
		return SCMD15061{refused, refused ? std::vector<DATA_REWARD_ITEM>() : INSIDE};
	});
});
}
