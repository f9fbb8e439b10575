#include "core/Enums.h"
#include "gameserver/Bag.h"
#include "gameserver/Progress.h"
#include "gameserver/Recharge.h"
#include "net/messages/pt_15.h"

// The red box, which players can open once they have bought enough gold.
namespace {
enum Refusal : uint8_t { NO_BOX = 1, BAG_FULL = 4, NOT_ENOUGH_RECHARGED };
constexpr int RED_BOX = 85050001; // goods id
constexpr int REQUIRED_GOLD = 300; // gold that the player must have bought
const std::vector<DATA_REWARD_ITEM> BOX_CONTENT = {
	{RewardType::eGold, 30}, {RewardType::eGoods, 10, 91170001}, {RewardType::eGoods, 2, 82140201}};

struct ReportedBox {
	bool canOpen = false; // what the client was last told
};

bool canOpenRedBox(Player &player)
{
	return player.data<Account>().boughtGold >= REQUIRED_GOLD;
}

// Tells the client once that the player can open the box.
void reportOpenableBox(Player &player)
{
	bool &isReported = player.data<ReportedBox>().canOpen;
	if(isReported || !canOpenRedBox(player))
		return;
	isReported = true;
	player.push(OpenableRechargeGiftBags{{RED_BOX}});
}

RechargeGiftBag describeBox(Player &player, const RequestRechargeGiftBag &request)
{
	if(request.gift_base_id != RED_BOX)
		return {NO_BOX};
	return {0, REQUIRED_GOLD, BOX_CONTENT, player.data<Account>().boughtGold};
}

RechargeGiftBagOpened openBox(Player &player, const OpenRechargeGiftBag &request)
{
	if(request.gift_base_id != RED_BOX)
		return {NO_BOX};
	if(!canOpenRedBox(player))
		return {NOT_ENOUGH_RECHARGED};
	if(!hasRoomInBag(player, BOX_CONTENT))
		return {BAG_FULL};
	if(!takeFromBag(player, RED_BOX, 1))
		return {NO_BOX};
	giveRewards(player, BOX_CONTENT);
	return {0, BOX_CONTENT};
}

const Feature giftBox([](GameServer &server) {
	server.callOnPlayerEntered([](Player &player) { player.data<ReportedBox>() = {}; });
	server.callOnPlayerTick(reportOpenableBox);
	server.answer<RequestRechargeGiftBag>(describeBox);
	server.answer<OpenRechargeGiftBag>(openBox);
});
}
