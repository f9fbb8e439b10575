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
#include "ui/Replies.h"
#include "ui/ScreenLock.h"
#include "ui/Turns.h"
#include <utility>

namespace {
DemonFight *currentFight()
{
	return the<SceneFeatures>().getCurrentBout<DemonFight>();
}

int demonColor(const Demon &demon)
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
		const Demon *demon = findDemon(foughtDemon);
		return std::make_shared<DemonFight>(admission, demon ? demon->hp : 0);
	});
	features.reopenOnReturnToTown(ReturnTo::demonResult, [this] { check_pending_demon_result(); });
	subscribeToDemonMessages();
	subscribeToMeritMessages();
	subscribeToFightMessages();
}

void DemonController::subscribeToDemonMessages()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD13320>([](const SCMD13320 &) { onDemonFound(); });
	socket.on<SCMD13321>([this](const SCMD13321 &told) {
		if(!reportResult(told))
			return;
		demons.clear();
		for(auto *list : {&told.my_demon_infos, &told.shared_demon_infos})
			for(auto &it : *list)
				storeDemon(it);
		cards = told.hero_card_num;
		nextCard = TimeLeft(told.hero_card_recover_left_time);
		contribution = told.contribution;
		the<Event>().Trigger(ON_DEMON_INFO_UPDATE);
	});
	socket.on<SCMD13322>([this](const SCMD13322 &told) {
		storeDemon(told.demon_info);
		the<GameSocket>().send(CCMD13338{});
		the<Event>().Trigger(ON_DEMON_INFO_UPDATE);
	});
	socket.on<SCMD13325>([](const SCMD13325 &reply) {
		if(reply.ret == 0)
			showMsg(text("demon.share_success"));
	});
	socket.on<SCMD13336>([](const SCMD13336 &reply) {
		if(reportResult(reply))
			showMsg(text("demon.call_demon_ret_0"));
		the<Event>().Trigger(ON_DEMON_CALL_RESULT, reply.ret);
	});
	socket.on<SCMD13337>([this](const SCMD13337 &told) {
		const auto it = demons.find(told.demon_id);
		if(it == demons.end())
			return;
		it->second.cur_fighter_id = told.fighter_id;
		it->second.cur_fighter_name = told.fighter_name;
		it->second.fightTimeLeft = TimeLeft(told.fight_left_time);
	});
	socket.on<SCMD13338>([this](const SCMD13338 &told) {
		activeDemons = told.demon_num;
		the<Event>().Trigger(ON_CHECK_FUNCTION_NOTICE_UPDATE);
	});
	socket.on<SCMD13340>([this](const SCMD13340 &told) { closedTime = told.time; });
}

void DemonController::subscribeToMeritMessages()
{
	auto &socket = the<GameSocket>();
	const auto storeStates = [this](const std::vector<DATA_DEMON_CONTRIBUTION_REWARD_STATE> &states) {
		rewardStates.clear();
		for(auto &it : states)
			rewardStates[it.id] = it.state;
	};
	socket.on<SCMD13331>([this](const SCMD13331 &told) {
		ranking = told;
		std::ranges::sort(ranking.rank_players, {}, &DATA_RANK_PLAYER::rank);
	});
	socket.on<SCMD13332>([this](const SCMD13332 &told) {
		rankRewards = told.rewards;
		std::ranges::sort(rankRewards, {}, &DATA_DEMON_RANK_REWARD::id);
	});
	socket.on<SCMD13333>([=](const SCMD13333 &told) { storeStates(told.states); });
	socket.on<SCMD13334>([=](const SCMD13334 &reply) {
		if(!reportResult(reply))
			return;
		showMsg(text("demon.take_contribution_reward_ret_0"));
		storeStates(reply.states);
	});
	socket.on<SCMD13335>([](const SCMD13335 &reply) {
		if(reportResult(reply))
			showRewardMsg(reply.rewards);
	});
	socket.on<SCMD13341>([this](const SCMD13341 &told) { yesterday = told.rank_players; });
}

void DemonController::subscribeToFightMessages()
{
	auto &socket = the<GameSocket>();
	socket.on<SCMD13323>([this](const SCMD13323 &reply) {
		the<ScreenLock>().unlockScreen();
		if(!reportResult(reply))
			return;
		DemonUI::closeDlg();
		admission = reply;
		cards = reply.hero_card_num;
	});
	socket.on<SCMD13324>([this](const SCMD13324 &told) { onFightResult(told); });
	socket.on<SCMD13328>([this](const SCMD13328 &reply) {
		if(!reportResult(reply))
			return;
		cards = reply.hero_card_num;
		showMsg(text("demon.buy_hero_card_ret_0"));
	});
	socket.on<SCMD13329>([this](const SCMD13329 &told) {
		constexpr int COMES_EACH = 3600; // seconds until the player gets the next hero card
		cards = told.hero_card_num;
		nextCard = TimeLeft(COMES_EACH);
	});
	socket.on<SCMD13330>([](const SCMD13330 &) {
		if(currentFight())
			currentFight()->onStoppedByServer();
	});
	socket.on<SCMD13339>([](const SCMD13339 &told) {
		if(currentFight())
			currentFight()->setSecondsLeft(told.time);
	});
}

void DemonController::query_info()
{
	the<GameSocket>().send(CCMD13321{});
}
void DemonController::query_cur_active_demon()
{
	the<GameSocket>().send(CCMD13338{});
}
void DemonController::fight_demon(ObjId demon, int cards, bool buyMissingCards)
{
	foughtDemon = demon;
	the<GameSocket>().send(CCMD13323{demon, uint8_t(cards), buyMissingCards});
}
void DemonController::share_demon(ObjId demon)
{
	the<GameSocket>().send(CCMD13325{demon});
}
void DemonController::buy_hero_card()
{
	the<GameSocket>().sendUnlessRepeated(CCMD13328{});
}
void DemonController::query_rank_info()
{
	the<GameSocket>().send(CCMD13331{});
}
void DemonController::query_rank_yesterday()
{
	the<GameSocket>().send(CCMD13341{});
}
void DemonController::query_rank_rewards()
{
	the<GameSocket>().send(CCMD13332{});
}
void DemonController::query_contribution_reward_states()
{
	the<GameSocket>().send(CCMD13333{});
}
void DemonController::take_contribution_rewards()
{
	the<GameSocket>().sendUnlessRepeated(CCMD13334{});
}
void DemonController::take_found_rewards(ObjId demon)
{
	the<GameSocket>().sendUnlessRepeated(CCMD13335{demon});
}
void DemonController::call_demon(int color)
{
	the<GameSocket>().sendUnlessReplyPending(CCMD13336{uint8_t(color)});
}

void DemonController::storeDemon(const DATA_DEMON_INFO &info)
{
	demons[info.demon_id] = {info, TimeLeft(info.fight_left_time), TimeLeft(info.left_time)};
}

const Demon *DemonController::findDemon(ObjId demon) const
{
	const auto it = demons.find(demon);
	return it == demons.end() ? nullptr : &it->second;
}

std::vector<Demon> DemonController::get_demon_info() const
{
	constexpr int WAITS = 1;
	std::vector<Demon> all;
	for(auto &[id, demon] : demons)
		if(demonColor(demon) && (!demon.isSlain() || demon.reward_state == WAITS)) {
			all.push_back(demon);
			all.back().left_time = demon.fleeTimeLeft.seconds(); // the server's value is outdated by now
		}
	std::ranges::sort(all, {}, [](const Demon &it) { return std::pair(-demonColor(it), it.left_time); });
	return all;
}

int DemonController::get_contribution_reward_state(int id) const
{
	const auto it = rewardStates.find(id);
	return it == rewardStates.end() ? EARLY : it->second;
}

int DemonController::countClaimableRewards() const
{
	return std::ranges::count_if(rewardStates, [](auto &it) { return it.second == READY; });
}

bool DemonController::is_function_open() const
{
	return !isHuntClosed() && the<RoleController>().is_function_open(FunctionIDS::Demon);
}

// ---------------------------------------------------------------- a demon appears

// If the player is looking at the campaign's map or sweeping a barrier, the demon is shown after that screen closes.
void DemonController::onDemonFound()
{
	const auto isOnTheRoad = [] {
		return std::ranges::any_of(std::array{DungeonEntryUI::NAME, DungeonSeriesUI::NAME, DungeonSweepUI::NAME},
								   [](auto *screen) { return the<Screens>().findScreen(screen); });
	};
	the<Turns>().enqueue(
		Turns::demon,
		[] {
			playFoundEffect();
			DemonUI::showDlg();
		},
		std::not_fn(isOnTheRoad));
}

void DemonController::check_pending_demon_result()
{
	if(result)
		DemonUI::showDlg({.record = *std::exchange(result, {})});
}

void DemonController::playFoundEffect()
{
	constexpr int APPEARS = 601; // effect id
	const Size window = the<Theatre>().visibleSize();
	const auto effect = SceneEffect::create(APPEARS);
	effect->setPosition(window.width / 2, window.height / 2);
	the<Theatre>().stage()->add(effect, LayerOrder::eULTips);
}

// Shows the result of a fight, in town if the player has already left the scene. `contribution` doesn't include this
// fight yet.
void DemonController::onFightResult(const SCMD13324 &told)
{
	if(told.ret != 0)
		return currentFight() ? currentFight()->onResultRefused() : void();
	result = DemonFightResult{told, told.contribution + contribution};
	if(!currentFight())
		return the<Game>().isTown() ? check_pending_demon_result() : void();
	const auto show = [account = *result] { DemonAccountUI::showDlg(account); };
	told.demon_hp <= 0 ? currentFight()->win(show) : currentFight()->finish(show);
}
