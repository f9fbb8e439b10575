/*
 * Keeps the client's state of the demon hunt and exchanges its messages with the server. Requests
 * are sent by small methods, and the replies arrive in the handlers that start() subscribes, which
 * update the stored state and trigger events for the screens. A fight runs from fight_demon
 * through DemonFightStarted, whose reply is kept in `admission`, to reportFight and then
 * onFightResult. The result waits in `result` until it can be shown in town. The demons' times are
 * stored as running countdowns, so lists can be built later without asking again.
 */
#include "features/demon/DemonController.h"
#include "battle/show/SceneEffect.h"
#include "config/tables/DemonCfg.h"
#include "core/MultiLang.h"
#include "engine/Theatre.h"
#include "features/demon/DemonAccountUI.h"
#include "features/demon/DemonFight.h"
#include "features/demon/DemonUI.h"
#include "features/dungeon/DungeonEntryUI.h"
#include "features/dungeon/DungeonSeriesUI.h"
#include "features/dungeon/DungeonSweepUI.h"
#include "features/role/RoleController.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "ui/FloatingMsg.h"
#include "ui/Functions.h"
#include "ui/NodeTools.h"
#include "ui/Replies.h"
#include "ui/ScreenLock.h"
#include "ui/Turns.h"
#include <utility>

namespace {
// Null when the current bout isn't a demon fight, so callers have to check it.
DemonFight *currentFight()
{
	return the<SceneFeatures>().getCurrentBout<DemonFight>();
}

int getDemonColor(const Demon &demon) // 0 for an unknown demon
{
	const DemonRow *row = the<DemonCfg>().get(demon.demon_base_id);
	return row ? row->color : 0;
}
}

void DemonController::start()
{
	the<Screens>().registerScreen<DemonUI>();
	the<Functions>().registerCallbacks(FunctionIDS::Demon, {.timesLeft = [this] { return activeDemons; },
															.isOpen = [this] { return is_function_open(); }});

	auto &features = the<SceneFeatures>();
	features.registerMode({SceneType::stDemon}, [this] { // also called after a reconnect during the fight
		// `foughtDemon` and `admission` outlive the fight object, so it can be built again from
		// them. If the demon is no longer stored, its life is passed as 0.
		const Demon *demon = findDemon(foughtDemon);
		return std::make_shared<DemonFight>(admission.power_times, demon ? demon->hp : 0);
	});
	features.reopenOnReturnToTown(ReturnTo::demonResult, [this] { check_pending_demon_result(); });

	subscribeToDemonMessages();
	subscribeToMeritMessages();
	subscribeToFightMessages();
}

void DemonController::subscribeToDemonMessages()
{
	auto &socket = the<GameSocket>();

	socket.on<DemonFound>([](const DemonFound &) { onDemonFound(); });

	// All demons that the player can fight, and the player's cards and merit
	socket.on<DemonHuntState>([this](const DemonHuntState &reply) {
		if(!reportResult(reply))
			return;
		// The reply holds the complete lists, so demons that it doesn't mention are dropped. A
		// refused reply leaves the old state as it was.
		demons.clear();
		for(auto &demon : reply.my_demon_infos)
			storeDemon(demon);
		for(auto &demon : reply.shared_demon_infos)
			storeDemon(demon);
		cards = reply.hero_card_num;
		nextCard = TimeLeft(reply.hero_card_recover_left_time);
		contribution = reply.contribution;
		the<Event>().Trigger(ON_DEMON_INFO_UPDATE);
	});

	socket.on<DemonState>([this](const DemonState &message) {
		storeDemon(message.demon_info);
		// The new state may change how many demons are active. That number comes in a message of
		// its own.
		the<GameSocket>().send(RequestActiveDemonCount{});
		the<Event>().Trigger(ON_DEMON_INFO_UPDATE);
	});

	socket.on<DemonShared>([](const DemonShared &reply) {
		if(reply.ret == 0)
			showMsg(text("demon.share_success"));
	});

	socket.on<DemonSummoned>([](const DemonSummoned &reply) {
		if(reportResult(reply))
			showMsg(text("demon.call_demon_ret_0"));
		// Triggered after a refusal too, because DemonCallSelectionUI waits for it to enable its
		// buttons again.
		the<Event>().Trigger(ON_DEMON_CALL_RESULT, reply.ret);
	});

	socket.on<DemonFighterChanged>([this](const DemonFighterChanged &message) {
		const auto it = demons.find(message.demon_id);
		// The message carries just the fighter, not the whole demon, so there is nothing to store
		// for an unknown one.
		if(it == demons.end())
			return;
		Demon &demon = it->second;
		demon.cur_fighter_id = message.fighter_id;
		demon.cur_fighter_name = message.fighter_name;
		demon.fightTimeLeft = TimeLeft(message.fight_left_time);
	});

	socket.on<ActiveDemonCount>([this](const ActiveDemonCount &message) {
		activeDemons = message.demon_num;
		// The demon function's `timesLeft` callback returns this number, so its notice has to be
		// checked again.
		the<Event>().Trigger(ON_CHECK_FUNCTION_NOTICE_UPDATE);
	});

	// A time of 0 means that the hunt is open.
	socket.on<DemonHuntAvailability>([this](const DemonHuntAvailability &message) { isClosed = message.time != 0; });
}

void DemonController::subscribeToMeritMessages()
{
	auto &socket = the<GameSocket>();
	// The handlers below capture this lambda by copy, since they run long after this method has
	// returned.
	const auto storeStates = [this](const std::vector<DATA_DEMON_CONTRIBUTION_REWARD_STATE> &states) {
		rewardStates.clear();
		for(auto &reward : states)
			rewardStates[reward.id] = reward.state;
	};

	socket.on<DemonRanking>([this](const DemonRanking &reply) {
		ranking = reply;
		std::ranges::sort(ranking.rank_players, {}, &DATA_RANK_PLAYER::rank);
	});

	socket.on<DemonRankRewards>([this](const DemonRankRewards &reply) {
		rankRewards = reply.rewards;
		std::ranges::sort(rankRewards, {}, &DATA_DEMON_RANK_REWARD::id);
	});

	socket.on<DemonMeritRewards>([=](const DemonMeritRewards &reply) { storeStates(reply.states); });

	socket.on<DemonMeritRewardsClaimed>([=](const DemonMeritRewardsClaimed &reply) {
		if(!reportResult(reply))
			return;
		showMsg(text("demon.take_contribution_reward_ret_0"));
		storeStates(reply.states);
	});

	socket.on<DemonRewardClaimed>([](const DemonRewardClaimed &reply) {
		if(reportResult(reply))
			showRewardMsg(reply.rewards);
	});

	socket.on<YesterdaysDemonRanking>([this](const YesterdaysDemonRanking &reply) { yesterday = reply.rank_players; });
}

void DemonController::subscribeToFightMessages()
{
	auto &socket = the<GameSocket>();

	socket.on<DemonFightStarted>([this](const DemonFightStarted &reply) {
		// Unlock before looking at the result, or a refused fight would leave the screen locked.
		the<ScreenLock>().unlockScreen();
		if(!reportResult(reply))
			return;
		DemonUI::closeDlg();
		// The fight mode registered in start() reads `power_times` from here, and reportFight
		// takes the key.
		admission = reply;
		cards = reply.hero_card_num;
	});

	socket.on<DemonFightReported>([this](const DemonFightReported &reply) { onFightResult(reply); });

	socket.on<HeroCardBought>([this](const HeroCardBought &reply) {
		if(!reportResult(reply))
			return;
		cards = reply.hero_card_num;
		showMsg(text("demon.buy_hero_card_ret_0"));
	});

	socket.on<HeroCardRegained>([this](const HeroCardRegained &message) {
		constexpr int HOUR = 3600;
		cards = message.hero_card_num;
		// The message brings no time for the next card, so the countdown starts again at one hour.
		nextCard = TimeLeft(HOUR);
	});

	socket.on<DemonFightStopped>([](const DemonFightStopped &) {
		if(currentFight())
			currentFight()->onStoppedByServer();
	});

	socket.on<DemonFightTimeSet>([](const DemonFightTimeSet &reply) {
		if(currentFight())
			currentFight()->setSecondsLeft(reply.time);
	});
}

void DemonController::query_info()
{
	the<GameSocket>().send(RequestDemonHuntState{});
}
void DemonController::query_cur_active_demon()
{
	the<GameSocket>().send(RequestActiveDemonCount{});
}
void DemonController::fight_demon(ObjId demon, int cards, bool buyMissingCards)
{
	// Remembered here because the fight mode needs the demon's id later to look up its life.
	foughtDemon = demon;
	the<GameSocket>().send(StartDemonFight{demon, uint8_t(cards), buyMissingCards});
}
void DemonController::share_demon(ObjId demon)
{
	the<GameSocket>().send(ShareDemon{demon});
}
void DemonController::buy_hero_card()
{
	the<GameSocket>().sendUnlessRepeated(BuyHeroCard{});
}
void DemonController::query_rank_info()
{
	the<GameSocket>().send(RequestDemonRanking{});
}
void DemonController::query_rank_yesterday()
{
	the<GameSocket>().send(RequestYesterdaysDemonRanking{});
}
void DemonController::query_rank_rewards()
{
	the<GameSocket>().send(RequestDemonRankRewards{});
}
void DemonController::query_contribution_reward_states()
{
	the<GameSocket>().send(RequestDemonMeritRewards{});
}
void DemonController::take_contribution_rewards()
{
	the<GameSocket>().sendUnlessRepeated(ClaimDemonMeritRewards{});
}
void DemonController::take_found_rewards(ObjId demon)
{
	the<GameSocket>().sendUnlessRepeated(ClaimDemonReward{demon});
}
void DemonController::call_demon(int color)
{
	the<GameSocket>().sendUnlessReplyPending(SummonDemon{uint8_t(color)});
}

// The server only accepts a report with the fight's key. Later reports of the same fight contain 0 instead.
void DemonController::reportFight(int64_t demonLife)
{
	// The first report sends the key and a second one sends 0, until the next DemonFightStarted
	// brings a new key.
	const int key = admission.cipher_key;
	admission.cipher_key = 0;
	the<GameSocket>().send(ReportDemonFight{key, demonLife});
}

void DemonController::storeDemon(const DATA_DEMON_INFO &info)
{
	// Replaces an entry with the same id. The seconds from the server become countdowns that start
	// now.
	demons[info.demon_id] = {info, TimeLeft(info.fight_left_time), TimeLeft(info.left_time)};
}

const Demon *DemonController::findDemon(ObjId demon) const
{
	const auto it = demons.find(demon);
	return it == demons.end() ? nullptr : &it->second;
}

std::vector<Demon> DemonController::get_demon_info() const
{
	std::vector<Demon> list;
	for(auto &[id, demon] : demons) {
		// A slain demon stays in the list while its reward can still be claimed.
		const bool isDone = demon.isSlain() && !demon.hasUnclaimedReward();
		if(isDone || !getDemonColor(demon))
			continue;
		list.push_back(demon);
		// Changes the copy in the list, not the stored demon.
		list.back().left_time = demon.fleeTimeLeft.seconds(); // the server's value is outdated by now
	}
	// Higher colours come first, and within a colour the demon that flees soonest. Colour 4 with
	// 100 seconds left gives (-4, 100) and precedes colour 3 with 10 seconds, (-3, 10).
	std::ranges::sort(list, {}, [](const Demon &demon) { return std::pair(-getDemonColor(demon), demon.left_time); });
	return list;
}

int DemonController::get_contribution_reward_state(int id) const
{
	const auto it = rewardStates.find(id);
	// A reward that the server hasn't listed counts as not reached yet.
	return it == rewardStates.end() ? EARLY : it->second;
}

int DemonController::countClaimableRewards() const
{
	return std::ranges::count_if(rewardStates, [](auto &entry) { return entry.second == READY; });
}

bool DemonController::is_function_open() const
{
	return !isHuntClosed() && the<RoleController>().is_function_open(FunctionIDS::Demon);
}

// ---------------------------------------------------------------- a demon appears

// If the player is looking at the campaign's map or sweeping a barrier, the demon is shown after that screen closes.
void DemonController::onDemonFound()
{
	const auto showDemons = [] {
		playFoundEffect();
		DemonUI::showDlg();
	};
	const auto isReady = [] {
		const auto &screens = the<Screens>();
		return !screens.findScreen(DungeonEntryUI::NAME) && !screens.findScreen(DungeonSeriesUI::NAME) &&
			   !screens.findScreen(DungeonSweepUI::NAME);
	};
	the<Turns>().enqueue(Turns::demon, showDemons, isReady);
}

void DemonController::check_pending_demon_result()
{
	if(!result)
		return;
	// Copied and cleared before the screen opens, so that a result is shown in town once.
	const DemonFightResult pendingResult = *result;
	result.reset();
	DemonUI::showDlg({.record = pendingResult});
}

void DemonController::playFoundEffect()
{
	constexpr int FOUND_EFFECT = 601;
	const auto effect = SceneEffect::create(FOUND_EFFECT);
	placeInMiddle(*effect);
	the<Theatre>().stage()->add(effect, LayerOrder::eULTips);
}

// Shows the result of a fight, in town if the player has already left the scene. `contribution` doesn't include this
// fight yet.
void DemonController::onFightResult(const DemonFightReported &reply)
{
	DemonFight *fight = currentFight();
	if(reply.ret != 0) {
		// The player may have left the fight before the reply came.
		if(fight)
			fight->onResultRefused();
		return;
	}

	// With 500 stored and 120 from this fight, the total shown is 620. `contribution` itself stays
	// at 500 until the next DemonHuntState.
	result = DemonFightResult{reply, reply.contribution + contribution};
	if(!fight) {
		// Outside the town the result stays stored, and the callback for the return to town shows
		// it.
		if(the<Game>().isTown())
			check_pending_demon_result();
		return;
	}

	// The lambda takes its own copy, because check_pending_demon_result may clear `result` before
	// the fight calls it.
	const auto showResult = [fightResult = *result] { DemonAccountUI::showDlg(fightResult); };
	const bool isDemonSlain = reply.demon_hp <= 0;
	if(isDemonSlain)
		fight->win(showResult);
	else
		fight->finish(showResult);
}
