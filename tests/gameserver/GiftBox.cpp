#include "core/Enums.h"
#include "gameserver/Bag.h"
#include "gameserver/Progress.h"
#include "gameserver/Recharge.h"
#include "net/messages/pt_15.h"

// The red box, which players can open once they have bought enough gold.
namespace {
enum Refusal : uint8_t { NO_BOX = 1, FULL = 4, LOCKED };
constexpr int RED_BOX = 85050001, GOLD_NEEDED = 300;
const std::vector<DATA_REWARD_ITEM> BOX_CONTENT = {
	{RewardType::eGold, 30}, {RewardType::eGoods, 10, 91170001}, {RewardType::eGoods, 2, 82140201}};

struct ReportedBox {
	bool canOpen = false;
};

bool canOpenRedBox(Player &player)
{
	return player.data<Account>().boughtGold >= GOLD_NEEDED;
}

uint8_t openRedBox(Player &player)
{
	auto &bag = player.data<Bag>();
	if(!canOpenRedBox(player))
		return LOCKED;
	if(std::ssize(bag.goods) + std::ssize(BOX_CONTENT) > bag.cellCount)
		return FULL;
	if(!takeFromBag(player, RED_BOX, 1))
		return NO_BOX;
	giveRewards(player, BOX_CONTENT);
	return 0;
}

const Feature giftBox([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) { player.data<ReportedBox>() = {}; });
	server.callOnPlayerTick([](Player &player) {
		if(bool &reported = player.data<ReportedBox>().canOpen; reported != canOpenRedBox(player)) {
			reported = true;
			player.push(OpenableRechargeGiftBags{{RED_BOX}});
		}
	});
	server.answer<RequestRechargeGiftBag>([](Player &player, const RequestRechargeGiftBag &asked) {
		if(asked.gift_base_id != RED_BOX)
			return RechargeGiftBag{NO_BOX};
		return RechargeGiftBag{0, GOLD_NEEDED, BOX_CONTENT, player.data<Account>().boughtGold};
	});
	server.answer<OpenRechargeGiftBag>([](Player &player, const OpenRechargeGiftBag &asked) {
		const uint8_t refused = asked.gift_base_id == RED_BOX ? openRedBox(player) : uint8_t(NO_BOX);
		return RechargeGiftBagOpened{refused, refused ? std::vector<DATA_REWARD_ITEM>() : BOX_CONTENT};
	});
});
}
