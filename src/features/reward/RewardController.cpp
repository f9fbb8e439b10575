/*
 * Keeps the player's welfare data as the server last sent it, and sends the requests to take
 * gifts. start() registers the screens, the callbacks for the HUD and a handler for each reply. A
 * request for a gift is first noted as pending, which stops repeats. A refusal clears the note at
 * once, while a success requests the lists again, and their arrival clears it. VIP gifts and
 * missed sign-ins have pending lists of their own, which their direct replies clear.
 */
#include "features/reward/RewardController.h"
#include "config/tables/RewardCfg.h"
#include "core/Enums.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "features/activity/SlotLotteryController.h"
#include "features/reward/LoginRewardUI.h"
#include "features/reward/WelfareUI.h"
#include "features/role/RoleController.h"
#include "hud/MiscArea.h"
#include "hud/NoticeEvents.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/Replies.h"
#include "ui/Screens.h"

void RewardController::start()
{
	the<Screens>().registerScreen<WelfareUI>();
	the<Screens>().registerScreen<LoginRewardUI>();

	auto &functions = the<Functions>();
	functions.registerCallbacks(FunctionIDS::Reward, {.timesLeft = [this] { return getTotalRewardNum(); }});
	// Any one of the three is enough: an activity gift, a login draw or a lottery in state 1.
	const auto hasLiveEvent = [this] {
		return counts.off_act_num > 0 || counts.login_draw_num > 0 ||
			   the<SlotLotteryController>().getLottery().state == 1;
	};
	functions.registerCallbacks(FunctionIDS::Activities,
								{.timesLeft = [this] { return counts.off_act_num; }, .hasLiveEvent = hasLiveEvent});

	auto &socket = the<GameSocket>();
	socket.on<VipState>([this](const VipState &reply) { vip = reply; });
	socket.on<ClaimableRewardCounts>([this](const ClaimableRewardCounts &newCounts) {
		// Stored before the events go out, because the callbacks registered above read the counts
		// from here.
		counts = newCounts;
		the<Event>().Trigger(MAINUI_MISC_NUM_CHANGE, Misc_reward, getTotalRewardNum());
		the<Event>().Trigger(MAINUI_MISC_NUM_CHANGE, Misc_Activities, counts.off_act_num);
		the<Event>().Trigger(ON_CHECK_FUNCTION_NOTICE_UPDATE);
	});
	socket.on<WelfareGifts>([this](const WelfareGifts &reply) {
		// The arrival of the lists is what ends a successful gift request. Until then, the old
		// lists would still offer the gift.
		pendingGifts.takeAnsweredRequest();
		rewards = reply;
		timeToOnlineGift = TimeLeft(reply.remain_time);
	});

	socket.on<SevenDayOffer>([this](const SevenDayOffer &reply) {
		cclog("13035 %d", reply.ret);
		// Set before the event, so that listeners who ask isLoginRewardVisible() get the new
		// answer.
		offersSevenDays = reply.ret == 1;
		the<Event>().Trigger(ON_MAINUI_MISC_INFO_CHANGE);
	});

	socket.on<PrizeBoard>([this](const PrizeBoard &reply) { prizes = reply; });
	socket.on<VitalityState>([this](const VitalityState &reply) { vitality = reply; });
	socket.on<WeeklySignIns>([this](const WeeklySignIns &reply) { signInInfo = reply; });
	subscribeToTakenGifts();
}

// ---------------------------------------------------------------- available gifts

int RewardController::getTotalRewardNum() const
{
	// Activity gifts are left out, since they have a number of their own in the HUD.
	return counts.online_reward_num + counts.login_reward_num + counts.level_reward_num + counts.vip_reward_num +
		   counts.sign_in_num;
}

int RewardController::getRemainVipRewardNum() const
{
	// Assumes one gift for each level and no level twice in the list: level 5 with two gifts taken
	// leaves 3. std::ssize keeps the subtraction signed.
	return vip.effective_vip_lv - std::ssize(vip.take_reward_list);
}

bool RewardController::hasNewLoginGift() const
{
	const auto isClaimable = [](const DATA_LOGIN_REWARD &gift) {
		return GiftState(gift.state) == GiftState::claimable || GiftState(gift.vip3_state) == GiftState::claimable;
	};
	// A row counts once even if both of its parts are claimable. With a server count of 2 and one
	// claimable row the lists are out of date, with a count of 1 they aren't. Before the first
	// lists, any count above 0 is news.
	return counts.login_reward_num > std::ranges::count_if(rewards.login_rewards, isClaimable);
}

bool RewardController::isLoginRewardVisible() const
{
	return offersSevenDays && the<RoleController>().is_function_open(FunctionIDS::LoginReward);
}

bool RewardController::shouldShowPage(Page page) const
{
	const auto isLeft = [](uint8_t state) { return GiftState(state) != GiftState::taken; };
	const auto hasUntouchedRow = [&](auto &rows) {
		// A row only counts while neither part is taken. If the regular part is taken and the VIP
		// part isn't, the row no longer keeps the page visible.
		return std::ranges::any_of(rows, [&](auto &row) { return isLeft(row.state) && isLeft(row.vip3_state); });
	};
	switch(page) {
	// Empty lists contain nothing to take, so the first three pages are hidden until the lists
	// have arrived.
	case ONLINE: return std::ranges::any_of(rewards.online_rewards, isLeft, &DATA_ONLINE_REWARD::state);
	case DAILY: return hasUntouchedRow(rewards.login_rewards);
	case LEVEL: return hasUntouchedRow(rewards.level_rewards);
	default: return true;
	}
}

// ---------------------------------------------------------------- taking gifts

// Doesn't request the same gift again before the updated lists have arrived: the server would refuse it. Other gifts
// can be requested at once.
template <ClientMessage M> void RewardController::sendGiftRequestOnce(const M &request, int giftNumber)
{
	// The command is part of the key, because numbers of different kinds can coincide: the gift
	// for 10 minutes mustn't block the one for level 10.
	if(pendingGifts.addUnlessRepeated({M::command.number, giftNumber}))
		the<GameSocket>().send(request);
}

void RewardController::requestRewardStates()
{
	the<GameSocket>().send(RequestWelfareGifts{});
}

void RewardController::requestVipGiftStates()
{
	the<GameSocket>().send(RequestVipState{});
}

void RewardController::takeOnlineGift(int minute)
{
	sendGiftRequestOnce(ClaimOnlineGift{int16_t(minute)}, minute);
}

void RewardController::takeLoginGift(int day)
{
	sendGiftRequestOnce(ClaimLoginGift{uint8_t(day)}, day);
}

void RewardController::takeAllLoginGifts()
{
	// This request has no number, so 0 fills the key. A second one is held back while the first is
	// pending.
	sendGiftRequestOnce(ClaimAllLoginGifts{}, 0);
}

void RewardController::takeLevelGift(int level)
{
	sendGiftRequestOnce(ClaimLevelGift{int16_t(level)}, level);
}

void RewardController::takeSevenDayGift(int day)
{
	sendGiftRequestOnce(ClaimSevenDayGift{uint8_t(day)}, day);
}

void RewardController::redeemCode(const std::string &code)
{
	the<GameSocket>().sendUnlessRepeated(RedeemGiftCode{code});
}

void RewardController::signIn()
{
	the<GameSocket>().sendUnlessRepeated(SignInToday{});
}

void RewardController::makeUpSignIn(int weekday)
{
	// The weekday is the key, so several missed days can be requested in a row, but each only once
	// until its reply.
	if(pendingMakeUps.addUnlessRepeated(weekday))
		the<GameSocket>().send(SignInMissedDay{uint8_t(weekday)});
}

void RewardController::takeVipGift(int level)
{
	if(pendingVipGifts.addUnlessRepeated(level))
		the<GameSocket>().send(ClaimVipGift{uint8_t(level)});
}

// Tells the player about a refusal, and returns whether he got the gift. After a refusal, the request is no longer
// pending, because no updated lists will arrive.
template <class Taken> bool RewardController::reportGiftResult(const Taken &reply)
{
	if(reportResult(reply))
		return true;
	pendingGifts.takeAnsweredRequest();
	return false;
}

template <class Taken> void RewardController::subscribeToGiftReply()
{
	the<GameSocket>().on<Taken>([this](const Taken &reply) {
		if(!reportGiftResult(reply))
			return;
		// The gift stays pending here on purpose: the lists requested now will clear it when they
		// arrive.
		requestRewardStates();
		showRewardMsg(reply.rewards);
	});
}

void RewardController::subscribeToTakenGifts()
{
	subscribeToGiftReply<OnlineGiftClaimed>();
	subscribeToGiftReply<LoginGiftClaimed>();
	subscribeToGiftReply<LevelGiftClaimed>();
	subscribeToGiftReply<AllLoginGiftsClaimed>();

	auto &socket = the<GameSocket>();
	socket.on<VipGiftClaimed>([this](const VipGiftClaimed &reply) { onVipGiftTaken(reply); });
	socket.on<GiftCodeRedeemed>([](const GiftCodeRedeemed &reply) {
		if(reportResult(reply))
			showMsg(text("reward.use_active_suc"));
	});

	socket.on<VitalityRewardClaimed>([](const VitalityRewardClaimed &reply) {
		if(!reportResult(reply))
			return;
		// The reply isn't used to update the stored state, so that is requested anew.
		the<GameSocket>().send(RequestVitalityState{});
		showMsg(text("reward.get_vitality_reward_success"));
	});
	socket.on<SevenDayGiftClaimed>([this](const SevenDayGiftClaimed &reply) {
		// Has its own handler because it also has to ask whether the offer still stands.
		if(reportGiftResult(reply))
			onSevenDayGiftTaken(reply);
	});

	socket.on<PrizeDrawn>([this](const PrizeDrawn &reply) {
		if(!reportResult(reply))
			return;
		// Only these two values change with a draw. The rest of the board stays as it was
		// received.
		prizes.total_draw = reply.total_draw;
		prizes.state = reply.state;
	});

	socket.on<SignedInToday>([this](const SignedInToday &reply) {
		// The day comes from the stored sign-in data, as this request was for today.
		if(reportResult(reply))
			onSignedIn(signInInfo.day_of_week, reply.rewards);
	});
	socket.on<MissedDaySignedIn>([this](const MissedDaySignedIn &reply) {
		// Comes before the check of the result, so that a refused day can be requested again.
		pendingMakeUps.takeAnsweredRequest();
		if(reportResult(reply))
			onSignedIn(reply.day_of_week, reply.rewards);
	});
}

void RewardController::onVipGiftTaken(const VipGiftClaimed &reply)
{
	// Taken off the list even after a refusal. Otherwise this level would stay blocked, and a
	// later reply could be matched with it.
	const auto level = pendingVipGifts.takeAnsweredRequest();
	// reportResult comes first, so the player hears of a refusal even if no level is pending.
	if(!reportResult(reply) || !level)
		return;
	auto &takenLevels = vip.take_reward_list;
	// A level listed twice would make getRemainVipRewardNum() one too low.
	const bool isKnown = std::ranges::find(takenLevels, *level) != takenLevels.end();
	if(!isKnown)
		takenLevels.push_back(*level);
	showRewardMsg(reply.rewards);
}

void RewardController::onSevenDayGiftTaken(const SevenDayGiftClaimed &reply)
{
	requestRewardStates();
	// The answer sets offersSevenDays again, and with it whether the entry to these gifts is
	// visible.
	the<GameSocket>().send(RequestSevenDayOffer{});
	const auto &gifts = the<RewardCfg>().getSevenLoginReward();
	// The message is built from the table by the day in the reply. If the table lacks that day, no
	// message appears, but the requests above are sent all the same.
	const auto gift = gifts.find(reply.day);
	if(gift != gifts.end())
		showRewardMsg(rewardsStrToRewardItems(gift->second.rewards));
}

void RewardController::onSignedIn(size_t weekday, const RewardItems &gifts)
{
	auto &signedDays = signInInfo.sign_in_info;
	// Weekdays count from 1, so day 3 is at index 2. Day 0 or a day beyond the list marks nothing,
	// which also covers the time before the sign-in data has arrived. The gifts are shown in
	// either case.
	if(weekday >= 1 && weekday <= signedDays.size())
		signedDays[weekday - 1] = 1;
	showRewardMsg(gifts);
}
