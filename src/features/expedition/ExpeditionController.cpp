/*
 * Keeps the client's copy of the expedition's progress and turns the player's actions into
 * requests. The request methods change nothing themselves; the handlers in subscribeToReplies
 * update info once the server has answered. A progress reply replaces the whole record, while the
 * other handlers adjust single fields. An accepted challenge waits in accepted, from which the
 * expedition scene gets its ExpeditionFight. start must run before any of this works.
 */
#include "features/expedition/ExpeditionController.h"
#include "config/tables/MonsterCfg.h"
#include "core/MultiLang.h"
#include "features/expedition/ExpeditionAboutUI.h"
#include "features/expedition/ExpeditionFight.h"
#include "features/expedition/ExpeditionFightingUI.h"
#include "features/expedition/ExpeditionUI.h"
#include "hud/Huds.h"
#include "net/GameSocket.h"
#include "scene/SceneEvents.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"

void ExpeditionController::start()
{
	the<Screens>().registerScreen<ExpeditionUI>();
	the<Screens>().registerScreen<ExpeditionAboutUI>();

	the<Huds>().registerHud<ExpeditionFightingUI>();
	the<SceneFeatures>().registerMode<ExpeditionFight>({SceneType::stExpedition}, accepted);
	the<SceneFeatures>().reopenOnReturnToTown(ReturnTo::expedition, {SceneType::stExpedition},
											  [] { ExpeditionUI::showDlg(); });

	// A challenge only counts for the next scene. If that is its fight, the fight has been created by now.
	sceneEntries = the<Event>().Register(ON_ENTER_SCENE_PREPARE, [this](int64_t) { accepted.reset(); });
	subscribeToReplies();
}

void ExpeditionController::subscribeToReplies()
{
	auto &socket = the<GameSocket>();
	socket.on<ExpeditionProgress>([this](const ExpeditionProgress &reply) { info = reply; });

	socket.on<ExpeditionReset>([this](const ExpeditionReset &reply) {
		if(!reportResult(reply))
			return;
		showMsg(text("expedition.reset_ret_0"));
		// Counted down here, so that get_reset_times is right even before the answer to query_info
		// arrives. The check keeps it from going below zero.
		if(info.reset_times > 0)
			info.reset_times--;
		info.max_sweep_barrier = reply.max_sweep_barrier;
		query_info(); // all fighters have full life again
	});

	socket.on<ExpeditionBarrierChallenged>([this](const ExpeditionBarrierChallenged &reply) {
		if(reportResult(reply))
			accepted = reply; // kept until the server starts the scene
	});

	socket.on<ExpeditionBoxClaimed>([this](const ExpeditionBoxClaimed &reply) {
		if(!reportResult(reply))
			return;
		// The stored record is changed before the event is triggered, so listeners that ask the
		// controller already see the box as claimed.
		for(auto &barrier : info.barrier_info)
			if(barrier.barrier_id == reply.barrier_id) {
				barrier.reward_state = ExpeditionReward::REWARD_STATE_REWARD_TOKEN;
				barrier.first_pass_reward_taken = 1;
			}
		the<Event>().Trigger(ON_EXPEDITION_BOX_REWARD_TAKEN, reply.barrier_id, reply.rewards);
	});

	socket.on<ExpeditionSwept>([this](const ExpeditionSwept &reply) {
		if(!reportResult(reply))
			return;
		showFailMsg(text("expedition.scmd_12585_ret_ok"));
		// Cleared at once, so that nothing is left to sweep while the new progress is on its way.
		info.max_sweep_barrier = 0;
		query_info();
	});
}

void ExpeditionController::query_info()
{
	the<GameSocket>().send(RequestExpeditionProgress{});
}

void ExpeditionController::reset()
{
	the<GameSocket>().sendUnlessRepeated(ResetExpedition{});
}

void ExpeditionController::sweep()
{
	the<GameSocket>().sendUnlessRepeated(SweepExpedition{});
}

void ExpeditionController::challenge(int barrier, const std::vector<int> &generals)
{
	the<GameSocket>().sendUnlessReplyPending(ChallengeExpeditionBarrier{barrier, generals});
}

void ExpeditionController::take_barrier_reward(int barrier)
{
	// Only one box at a time: its rewards are shown before the next box can be opened.
	the<GameSocket>().sendUnlessReplyPending(ClaimExpeditionBox{barrier});
}

// Counts the passed barriers and adds one, which relies on their being passed in order from 1.
// With barriers 1 to 3 passed the result is 4, and with an empty list 1. A barrier whose box has
// been claimed still counts as passed.
int ExpeditionController::getCurrentBarrier() const
{
	const auto isPassed = [](auto &it) { return it.reward_state != ExpeditionReward::REWARD_STATE_NO_REWARD; };
	return std::ranges::count_if(info.barrier_info, isPassed) + 1;
}

// The result refers to the stored record, which the next progress reply overwrites. Use it at once
// and don't keep it.
const DATA_EXPEDITION_BARRIER_INFO &ExpeditionController::get_barrier_info(int barrier) const
{
	static const DATA_EXPEDITION_BARRIER_INFO UNKNOWN;
	const auto it = std::ranges::find(info.barrier_info, barrier, &DATA_EXPEDITION_BARRIER_INFO::barrier_id);
	return it == info.barrier_info.end() ? UNKNOWN : *it;
}

int64_t ExpeditionController::get_barrier_mon_hp(int barrier, int monster) const
{
	const auto &defenders = get_barrier_info(barrier).defender_hp_info;
	const auto it = std::ranges::find(defenders, monster, &DATA_EXPEDITION_HP_INFO::id);
	if(it != defenders.end())
		return it->hp;

	// Not listed means not hurt yet, so the full life comes from the monster table. A monster
	// without a row there counts as having no life.
	const MonsterRow *row = the<MonsterCfg>().get(monster);
	return row ? row->hpLim : 0;
}

int64_t ExpeditionController::get_general_hp(int general) const
{
	const auto it = std::ranges::find(info.general_hp_info, general, &DATA_EXPEDITION_HP_INFO::id);
	return it == info.general_hp_info.end() ? 0 : it->hp;
}

ExpeditionController &expedition()
{
	return the<ExpeditionController>();
}
