/*
 * Sends requests to give or take stamina and applies the server's replies to the flags in
 * `contacts` and to the list in `gifts`. Nothing changes when a request is sent; flags, list and
 * counters change when a reply arrives, and a refused request leaves them as they are. Successful
 * replies then trigger an event that makes an open screen redraw. `contacts` must be filled before
 * the replies with receivers and gifts arrive, as both are matched against it.
 */
#include "core/MultiLang.h"
#include "features/friend/FriendController.h"
#include "features/friend/FriendEvents.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"

// The gifts of stamina that friends send each other.

void FriendController::subscribeToGifts()
{
	subscribeToSentGifts();
	subscribeToReceivedGifts();
}

// ---------------------------------------------------------------- sending

void FriendController::requestSendPSFriendList()
{
	send(RequestStaminaGiftReceivers{});
}
void FriendController::sendPStoOne(ObjId player)
{
	if(sentGifts.addUnlessRepeated(player))
		send(SendStaminaGift{player});
}
void FriendController::sendPSAll()
{
	the<GameSocket>().sendUnlessRepeated(SendAllStaminaGifts{});
}

int FriendController::getCanSendPSNum() const
{
	int count = 0;
	for(auto &[id, card] : contacts)
		if(card.bCanSendPS)
			count++;
	return count;
}

void FriendController::subscribeToSentGifts()
{
	auto &socket = the<GameSocket>();
	socket.on<StaminaGiftReceivers>([this](const StaminaGiftReceivers &reply) {
		// Overwrites the flag of each known contact, so one that is missing from the reply loses
		// it. Ids without a contact are ignored.
		for(auto &[id, card] : contacts)
			card.bCanSendPS = std::ranges::count(reply.receiver_list, id) > 0;
	});
	socket.on<StaminaGiftSent>([this](const StaminaGiftSent &reply) {
		// Taken before the result is checked, so that a refused gift doesn't stay among the
		// pending ones.
		sentGifts.takeAnsweredRequest();
		if(!reportResult(reply))
			return;
		showMsg(text("friend.send_ps_success"));
		// Looked up with `find`, because `[]` would add an empty contact if the receiver has left
		// the list meanwhile.
		const auto card = contacts.find(reply.receiver_id);
		if(card != contacts.end())
			card->second.bCanSendPS = false;
		the<Event>().Trigger(ON_FRIEND_LIST_UPDATE);
	});
	socket.on<AllStaminaGiftsSent>([this](const AllStaminaGiftsSent &reply) {
		if(!reportResult(reply))
			return;
		showMsg(text("friend.send_ps_success"));
		for(auto &[id, card] : contacts)
			card.bCanSendPS = false;
		the<Event>().Trigger(ON_FRIEND_LIST_UPDATE);
	});
}

// ---------------------------------------------------------------- receiving

void FriendController::requestPSInfoList()
{
	send(RequestStaminaGifts{});
}
void FriendController::getPSOne(ObjId sender, int sendTime)
{
	if(requestedGifts.addUnlessRepeated({sender, sendTime}))
		send(ClaimStaminaGift{sender, sendTime});
}
void FriendController::getPSAll()
{
	the<GameSocket>().sendUnlessRepeated(ClaimAllStaminaGifts{});
}

void FriendController::subscribeToReceivedGifts()
{
	auto &socket = the<GameSocket>();
	socket.on<StaminaGiftList>([this](const StaminaGiftList &reply) { onGiftList(reply); });
	socket.on<StaminaGiftClaimed>([this](const StaminaGiftClaimed &reply) {
		requestedGifts.takeAnsweredRequest();
		if(!reportResult(reply))
			return;
		// Sender and time together identify a gift; the sender alone would also remove his other
		// gifts.
		const auto isTaken = [&](const StaminaGift &gift) {
			return gift.sender_id == reply.sender_id && gift.send_time == reply.send_time;
		};
		std::erase_if(gifts, isTaken);
		onGiftsTaken(1, reply.remain_times);
	});
	socket.on<AllStaminaGiftsClaimed>([this](const AllStaminaGiftsClaimed &reply) {
		if(!reportResult(reply))
			return;
		// The clamp keeps the erased range inside the list: with 3 gifts here and 5 in the reply,
		// 3 are erased.
		const int takenGifts = std::clamp<int>(reply.add_ps, 0, gifts.size()); // the server takes the first ones
		gifts.erase(gifts.begin(), gifts.begin() + takenGifts);
		onGiftsTaken(reply.add_ps, reply.remain_times);
	});
	socket.on<ClaimableGiftStamina>([this](const ClaimableGiftStamina &update) {
		// `onGiftsTaken` doesn't touch this limit, so after a claim it changes through this
		// message.
		maxAddPS = update.can_get_ps;
		the<Event>().Trigger(ON_GET_PS_LIST_UPDATE);
	});
}

void FriendController::onGiftList(const StaminaGiftList &reply)
{
	remainTimes = reply.remain_times;
	maxAddPS = reply.max_add_ps;
	gifts.clear();
	// A gift whose sender isn't in `contacts` is left out, since its row needs his name, level and
	// presence.
	for(auto &gift : reply.info)
		if(const FriendCard *sender = findPlayer(gift.sender_id))
			gifts.push_back({gift, sender->name, sender->lv, sender->online_flag, sender->offline_days});
}

void FriendController::onGiftsTaken(int count, int timesLeft)
{
	showMsg(text("friend.get_ps_success", count));
	remainTimes = timesLeft;
	the<Event>().Trigger(ON_GET_PS_LIST_UPDATE);
}
