#include "core/Enums.h"
#include "gameserver/Company.h"
#include "gameserver/Friends.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "gameserver/Tasks.h"

// Friends give each other stamina, once a day.
namespace {
constexpr int STAMINA_PER_GIFT = 5;
enum ClaimRefusal : uint8_t { NO_CLAIMS_LEFT = 1, NO_GIFT = 3 };

struct GiftsToday {
	std::set<ObjId> receivers; // friends who got a gift
	int remainingClaims = 10; // gifts that the player may still claim
	bool hasBotGifts = false; // friends who are bots have sent theirs
};

// Once a day friends who are bots send a gift, unless the player still has their last one.
void receiveBotGifts(Player &player)
{
	bool &hasBotGifts = player.dailyData<GiftsToday>().hasBotGifts;
	if(hasBotGifts)
		return;
	hasBotGifts = true;

	constexpr int GENEROUS_BOTS = 5;
	const auto allBots = bots(player.server);
	auto &friendships = friendshipsOf(player);
	for(int i = 0; i < GENEROUS_BOTS; i++) {
		const ObjId bot = allBots[i]->id;
		const bool hasLastGift = std::ranges::count(friendships.gifts, bot, &DATA_PS_INFO::sender_id) > 0;
		if(friendships.friends.contains(bot) && !hasLastGift)
			friendships.gifts.push_back({.sender_id = bot, .send_time = the<Days>().dayNumber()});
	}
	sendClaimableStamina(player);
}

// The stamina that the player can still get from friends' gifts today.
int claimableStamina(Player &player)
{
	const int gifts = friendshipsOf(player).gifts.size();
	return std::min(gifts, player.dailyData<GiftsToday>().remainingClaims) * STAMINA_PER_GIFT;
}

StaminaGiftList makeGiftList(Player &player)
{
	constexpr int FIRST_DAY = 10000; // smaller numbers are from older role files, whose gifts lack the day
	const int today = the<Days>().dayNumber();
	auto gifts = friendshipsOf(player).gifts;
	for(auto &gift : gifts)
		if(gift.send_time >= FIRST_DAY)
			gift.days = std::clamp(today - gift.send_time, 0, UINT8_MAX);
	return {gifts, player.dailyData<GiftsToday>().remainingClaims, claimableStamina(player)};
}

// The friends who haven't got a gift from this player today.
StaminaGiftReceivers makeReceiverList(Player &player)
{
	StaminaGiftReceivers reply;
	for(const ObjId id : friendshipsOf(player).friends)
		if(!player.dailyData<GiftsToday>().receivers.contains(id))
			reply.receiver_list.push_back(id);
	return reply;
}

// Has no effect if the friend already got a gift today.
void sendGift(Player &sender, ObjId receiverId)
{
	const auto receiver = findPlayerById(sender.server, receiverId);
	if(!receiver)
		return;
	const bool isFirstToday = sender.dailyData<GiftsToday>().receivers.insert(receiverId).second;
	if(!isFirstToday)
		return;

	friendshipsOf(*receiver).gifts.push_back({.sender_id = sender.id, .send_time = the<Days>().dayNumber()});
	receiver->push(makeGiftList(*receiver)); // updates the list of gifts, which may be open
	sendClaimableStamina(*receiver);
	countDailyTaskProgress(sender, FunctionIDS::Friend);
}

StaminaGiftSent sendGiftToFriend(Player &player, const SendStaminaGift &request)
{
	enum Refusal : uint8_t { NOT_A_FRIEND = 1 };

	// The friendship may have ended before the request arrived.
	if(!friendshipsOf(player).friends.contains(request.receiver_id))
		return {NOT_A_FRIEND, request.receiver_id};
	sendGift(player, request.receiver_id);
	return {0, request.receiver_id};
}

// Gives the player the stamina of so many gifts, or of fewer if today's limit is reached. Returns their number.
int claimStamina(Player &player, int giftCount)
{
	int &remainingClaims = player.dailyData<GiftsToday>().remainingClaims;
	const int claimed = std::min(giftCount, remainingClaims);
	remainingClaims -= claimed;
	giveRewards(player, {{.type = RewardType::ePs, .num = claimed * STAMINA_PER_GIFT}});
	return claimed;
}

StaminaGiftClaimed claimGift(Player &player, const ClaimStaminaGift &request)
{
	const int &remainingClaims = player.dailyData<GiftsToday>().remainingClaims;
	auto &gifts = friendshipsOf(player).gifts;
	const auto gift = std::find_if(gifts.begin(), gifts.end(), [&](auto &it) {
		return it.sender_id == request.sender_id && it.send_time == request.send_time;
	});
	if(gift == gifts.end())
		return {NO_GIFT, remainingClaims};
	if(!claimStamina(player, 1))
		return {NO_CLAIMS_LEFT, remainingClaims};

	gifts.erase(gift);
	sendClaimableStamina(player);
	return {0, remainingClaims, request.sender_id, request.send_time};
}

AllStaminaGiftsClaimed claimAllGifts(Player &player)
{
	const int &remainingClaims = player.dailyData<GiftsToday>().remainingClaims;
	auto &gifts = friendshipsOf(player).gifts;
	if(gifts.empty())
		return {NO_GIFT, remainingClaims};

	const int claimed = claimStamina(player, gifts.size());
	gifts.erase(gifts.begin(), gifts.begin() + claimed);
	sendClaimableStamina(player);
	const uint8_t result = claimed ? 0 : NO_CLAIMS_LEFT;
	return {result, remainingClaims, claimed}; // the client expects the number of gifts, not the stamina
}

const Kept keptGiftsToday(
	"giftsToday",
	serializeToday<GiftsToday, &GiftsToday::remainingClaims, &GiftsToday::receivers, &GiftsToday::hasBotGifts>);

const Feature gifts([](GameServer &server) {
	server.callOnPlayerEntered(receiveBotGifts);
	server.callOnPlayerEntered(sendClaimableStamina);
	server.callOnPlayerTick(receiveBotGifts); // at midnight
	answerAndUpdateDaily<RequestStaminaGiftReceivers>(server, makeReceiverList);
	answerAndUpdateDaily<RequestStaminaGifts>(server, makeGiftList);
	server.answer<SendStaminaGift>(sendGiftToFriend);
	server.answer<SendAllStaminaGifts>([](Player &player, const SendAllStaminaGifts &) {
		for(const ObjId id : friendshipsOf(player).friends)
			sendGift(player, id);
		return AllStaminaGiftsSent{};
	});
	server.answer<ClaimStaminaGift>(claimGift);
	server.answer<ClaimAllStaminaGifts>(
		[](Player &player, const ClaimAllStaminaGifts &) { return claimAllGifts(player); });
});
}

void sendClaimableStamina(Player &player)
{
	player.push(ClaimableGiftStamina{claimableStamina(player)});
}
