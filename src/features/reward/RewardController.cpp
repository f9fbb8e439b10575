#include "features/reward/RewardController.h"
#include "config/tables/RewardCfg.h"
#include "core/Enums.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "features/activity/ActivityController.h"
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
	const auto hasLiveEvent = [this] {
		return counts.off_act_num > 0 || counts.login_draw_num > 0 ||
			   the<ActivityController>().latestReply<SlotLottery>().state == 1;
	};
	functions.registerCallbacks(FunctionIDS::Activities,
								{.timesLeft = [this] { return counts.off_act_num; }, .hasLiveEvent = hasLiveEvent});

	auto &socket = the<GameSocket>();
	socket.on<SCMD13020>([this](const SCMD13020 &reply) { vip = reply; });
	socket.on<SCMD13028>([this](const SCMD13028 &newCounts) {
		counts = newCounts;
		the<Event>().Trigger(MAINUI_MISC_NUM_CHANGE, Misc_reward, getTotalRewardNum());
		the<Event>().Trigger(MAINUI_MISC_NUM_CHANGE, Misc_Activities, counts.off_act_num);
		the<Event>().Trigger(ON_CHECK_FUNCTION_NOTICE_UPDATE);
	});
	socket.on<SCMD13029>([this](const SCMD13029 &reply) {
		pendingGifts.takeAnsweredRequest();
		rewards = reply;
		timeToOnlineGift = TimeLeft(reply.remain_time);
	});

	socket.on<SCMD13035>([this](const SCMD13035 &reply) {
		cclog("13035 %d", reply.ret);
		offersSevenDays = reply.ret == 1;
		the<Event>().Trigger(ON_MAINUI_MISC_INFO_CHANGE);
	});

	socket.on<SCMD13050>([this](const SCMD13050 &reply) { prizes = reply; });
	socket.on<SCMD13231>([this](const SCMD13231 &reply) { vitality = reply; });
	socket.on<SCMD13260>([this](const SCMD13260 &reply) { signInInfo = reply; });
	subscribeToTakenGifts();
}

// ---------------------------------------------------------------- available gifts

int RewardController::getTotalRewardNum() const
{
	return counts.online_reward_num + counts.login_reward_num + counts.level_reward_num + counts.vip_reward_num +
		   counts.sign_in_num;
}

int RewardController::getRemainVipRewardNum() const
{
	return vip.effective_vip_lv - std::ssize(vip.take_reward_list);
}

bool RewardController::hasNewLoginGift() const
{
	const auto isClaimable = [](const DATA_LOGIN_REWARD &gift) {
		return GiftState(gift.state) == GiftState::claimable || GiftState(gift.vip3_state) == GiftState::claimable;
	};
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
		return std::ranges::any_of(rows, [&](auto &row) { return isLeft(row.state) && isLeft(row.vip3_state); });
	};
	switch(page) {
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
	if(pendingGifts.addUnlessRepeated({M::command.number, giftNumber}))
		the<GameSocket>().send(request);
}

void RewardController::requestRewardStates()
{
	the<GameSocket>().send(CCMD13029{});
}

void RewardController::requestVipGiftStates()
{
	the<GameSocket>().send(CCMD13020{});
}

void RewardController::takeOnlineGift(int minute)
{
	sendGiftRequestOnce(CCMD13030{int16_t(minute)}, minute);
}

void RewardController::takeLoginGift(int day)
{
	sendGiftRequestOnce(CCMD13031{uint8_t(day)}, day);
}

void RewardController::takeAllLoginGifts()
{
	sendGiftRequestOnce(CCMD13034{}, 0);
}

void RewardController::takeLevelGift(int level)
{
	sendGiftRequestOnce(CCMD13032{int16_t(level)}, level);
}

void RewardController::takeSevenDayGift(int day)
{
	sendGiftRequestOnce(CCMD13037{uint8_t(day)}, day);
}

void RewardController::redeemCode(const std::string &code)
{
	the<GameSocket>().sendUnlessRepeated(CCMD13033{code});
}

void RewardController::signIn()
{
	the<GameSocket>().sendUnlessRepeated(CCMD13261{});
}

void RewardController::makeUpSignIn(int weekday)
{
	if(pendingMakeUps.addUnlessRepeated(weekday))
		the<GameSocket>().send(CCMD13262{uint8_t(weekday)});
}

void RewardController::takeVipGift(int level)
{
	if(pendingVipGifts.addUnlessRepeated(level))
		the<GameSocket>().send(CCMD13021{uint8_t(level)});
}

// Returns whether the player got the gift. After a refusal, the request is no longer pending, because no updated lists
// will arrive.
template <class Taken> bool RewardController::checkGiftTaken(const Taken &reply)
{
	if(reportResult(reply))
		return true;
	pendingGifts.takeAnsweredRequest();
	return false;
}

template <class Taken> void RewardController::subscribeToGiftReply()
{
	the<GameSocket>().on<Taken>([this](const Taken &reply) {
		if(!checkGiftTaken(reply))
			return;
		requestRewardStates();
		showRewardMsg(reply.rewards);
	});
}

void RewardController::subscribeToTakenGifts()
{
	subscribeToGiftReply<SCMD13030>();
	subscribeToGiftReply<SCMD13031>();
	subscribeToGiftReply<SCMD13032>();
	subscribeToGiftReply<SCMD13034>();

	auto &socket = the<GameSocket>();
	socket.on<SCMD13021>([this](const SCMD13021 &reply) { onVipGiftTaken(reply); });
	socket.on<SCMD13033>([](const SCMD13033 &reply) {
		if(reportResult(reply))
			showMsg(text("reward.use_active_suc"));
	});

	socket.on<SCMD13232>([](const SCMD13232 &reply) {
		if(!reportResult(reply))
			return;
		the<GameSocket>().send(CCMD13231{});
		showMsg(text("reward.get_vitality_reward_success"));
	});
	socket.on<SCMD13037>([this](const SCMD13037 &reply) {
		if(checkGiftTaken(reply))
			onSevenDayGiftTaken(reply);
	});

	socket.on<SCMD13051>([this](const SCMD13051 &reply) {
		if(!reportResult(reply))
			return;
		prizes.total_draw = reply.total_draw;
		prizes.state = reply.state;
	});

	socket.on<SCMD13261>([this](const SCMD13261 &reply) {
		if(reportResult(reply))
			onSignedIn(signInInfo.day_of_week, reply.rewards);
	});
	socket.on<SCMD13262>([this](const SCMD13262 &reply) {
		pendingMakeUps.takeAnsweredRequest();
		if(reportResult(reply))
			onSignedIn(reply.day_of_week, reply.rewards);
	});
}

void RewardController::onVipGiftTaken(const SCMD13021 &reply)
{
	const auto level = pendingVipGifts.takeAnsweredRequest();
	if(!reportResult(reply) || !level)
		return;
	auto &takenLevels = vip.take_reward_list;
	const bool isKnown = std::ranges::find(takenLevels, *level) != takenLevels.end();
	if(!isKnown)
		takenLevels.push_back(*level);
	showRewardMsg(reply.rewards);
}

void RewardController::onSevenDayGiftTaken(const SCMD13037 &reply)
{
	requestRewardStates();
	the<GameSocket>().send(CCMD13035{});
	const auto &gifts = the<RewardCfg>().getSevenLoginReward();
	const auto gift = gifts.find(reply.day);
	if(gift != gifts.end())
		showRewardMsg(rewardsStrToRewardItems(gift->second.rewards));
}

void RewardController::onSignedIn(size_t weekday, const RewardItems &gifts)
{
	auto &signedDays = signInInfo.sign_in_info;
	if(weekday >= 1 && weekday <= signedDays.size())
		signedDays[weekday - 1] = 1;
	showRewardMsg(gifts);
}
