/*
 * Keeps the state of the trials as the server reports it, and sends the player's requests to
 * enter, sweep or end a cooldown. Requests leave the stored trial data alone; the reply handlers
 * in start() update it. To enter a dungeon, its row is remembered when the request is sent and the
 * reply is kept when it arrives; the scene's factory builds the fight from both. Runner games take
 * a second request through the parkour controller. Screens read the state through the getters.
 */
#include "features/trial/TrialBarrierController.h"
#include "config/tables/TrialBarrierCfg.h"
#include "core/MultiLang.h"
#include "features/parkour/ParkourController.h"
#include "features/role/RoleController.h"
#include "features/trial/TrialBarrierOneKeyUI.h"
#include "features/trial/TrialBarrierUI.h"
#include "features/trial/TrialDungeonUI.h"
#include "features/trial/TrialFight.h"
#include "net/GameSocket.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"
#include <cmath>

namespace {
// Adds a note about the player's VIP bonus to the reward that it has increased.
RewardMsg createRewardMsg(int trial)
{
	const TrialVipWelfareRow *row = getTrialVipBonus(trial);
	if(!row)
		return {};

	const TrialBonus &bonus = row->params;
	if(row->type == TrialBonusType::higherAmount) {
		// Rounds because binary fractions are inexact: as a double, 0.29 * 100 is slightly below
		// 29 and would be cut to 28.
		const int percent = std::lround(bonus.percentage * 100);
		const std::string note = text("trialBarrier.vip_Extra_add_per", row->vip_req, percent);
		return {.suffix = colorByQuality(1, note), .suffixFor = bonus.rewardType};
	}

	// The note is attached to the first extra reward only. Without this check, rewards[0] would be
	// read from an empty list.
	if(bonus.rewards.empty())
		return {};
	const std::string note = text("trialBarrier.vip_Extra_add", row->vip_req);
	return {.suffix = colorByQuality(1, note), .suffixFor = bonus.rewards[0].goods_id};
}
}

int getCooldownPrice(const TimeLeft &cooldown)
{
	constexpr int GOLD = 10, SECONDS = 180; // 10 gold for every 180 seconds that are left, rounded up
	// Parts of a second count as a full one, so 180.2 seconds are priced as 181.
	const int secondsLeft = std::ceil(cooldown.seconds());
	// Adding SECONDS - 1 makes the integer division round up. 180 seconds cost 1979 / 180 = 10
	// gold, 181 seconds cost 1989 / 180 = 11, and 0 seconds cost nothing.
	return (GOLD * secondsLeft + SECONDS - 1) / SECONDS;
}

const TrialVipWelfareRow *getTrialVipBonus(int trial)
{
	const TrialVipWelfareRow *row = the<TrialBarrierCfg>().getBarrierVipWelfare(trial);
	const bool isUnlocked = row && the<RoleController>().get_vip() >= row->vip_req;
	return isUnlocked ? row : nullptr;
}

void TrialBarrierController::start()
{
	the<Screens>().registerScreen<TrialBarrierUI>();
	the<SceneFeatures>().registerMode({SceneType::stTrialDungeon}, [this]() -> std::shared_ptr<SceneFeature> {
		// Without a requested dungeon there is nothing to build a fight from, so the scene gets no
		// feature.
		return currentDungeon ? std::make_shared<TrialFight>(*currentDungeon, enterReply) : nullptr;
	});
	the<SceneFeatures>().reopenOnReturnToTown(ReturnTo::trial, {SceneType::stTrialDungeon, SceneType::stParkour},
											  [] { TrialBarrierUI::showDlg(); });

	auto &socket = the<GameSocket>();
	socket.on<TrialList>([this](const TrialList &reply) {
		// The reply replaces the whole list. A trial that is no longer in it counts as closed from
		// then on.
		trials.clear();
		for(auto &info : reply.trial_barriers)
			trials[info.type] = {info, TimeLeft(info.cd)};
	});
	socket.on<TrialDungeonEntered>([this](const TrialDungeonEntered &reply) {
		if(reportResult(reply))
			onEnterReply(reply);
	});
	socket.on<TrialResultAccepted>([this](const TrialResultAccepted &reply) {
		if(reply.ret != 0)
			return;
		const bool won = reply.result == TrialFight::RESULT_WIN;
		// Only a victory sets a new cooldown; after a defeat the stored one stays.
		if(won)
			trials[reply.type].cooldown = TimeLeft(reply.cd);
		// The current scene may hold no trial fight when the reply arrives, hence the check for
		// null.
		if(auto *fight = the<SceneFeatures>().getCurrentBout<TrialFight>())
			fight->showCampaignResult(won);
	});
	socket.on<TrialCooldownCleared>([this](const TrialCooldownCleared &reply) {
		if(reportResult(reply))
			trials[reply.type].cooldown = {};
	});

	socket.on<TrialSweepPrice>([this](const TrialSweepPrice &reply) { sweepInfo = reply; });
	socket.on<TrialSwept>([this](const TrialSwept &reply) {
		if(!reportResult(reply))
			return;
		showRewardMsg(reply.rewards, createRewardMsg(reply.type));
		// A sweep uses up all attempts that are left, so the count is set to 0 here without
		// requesting the list again.
		trials[reply.type].info.enter_times = 0;
		TrialBarrierOneKeyUI::closeDlg();
	});
}

void TrialBarrierController::query_info()
{
	the<GameSocket>().send(RequestTrials{});
}

void TrialBarrierController::enter_trial_dungeon(const TrialDungeonRow &dungeon)
{
	auto &socket = the<GameSocket>();
	// Entering a runner game takes two requests. Don't start again while the second one is pending.
	if(socket.isReplyPending(RunnerCourseEntered::command))
		return;
	// The dungeon changes only if the request was really sent. Otherwise a second tap could
	// replace the dungeon whose reply is still awaited. Only a pointer is kept, so the row has to
	// stay alive.
	if(socket.sendUnlessReplyPending(EnterTrialDungeon{dungeon.id}))
		currentDungeon = &dungeon;
}

// The server sends the player into a fight by itself, but a runner game has to be requested, by the id of its course.
void TrialBarrierController::onEnterReply(const TrialDungeonEntered &reply)
{
	// Stored before the kind of dungeon is known, because the factory in start() hands this reply
	// to the fight.
	enterReply = reply;
	// The dungeon comes from the id in the reply, not from currentDungeon. An unknown id is
	// treated like a fight: no further request is sent.
	const TrialDungeonRow *dungeon = the<TrialBarrierCfg>().get_dungeon_by_id(reply.dungeon_id);
	const bool isRunnerGame = dungeon && dungeon->type == TrialType::PI_XIE;
	if(!isRunnerGame)
		return;
	the<ParkourController>().query_info();
	// For a runner game, the row's scene_id serves as the id of the course.
	the<ParkourController>().enter(dungeon->scene_id, dungeon);
}

void TrialBarrierController::clear_cd(int trial)
{
	// The price in the text is worked out when the alert opens and doesn't follow the cooldown.
	// Confirming sends only the trial; the cooldown ends here when TrialCooldownCleared reports
	// success.
	showAlert(AlertOKCancel{
		.content = text("trialBarrier.clear_cd", getCooldownPrice(getCooldown(trial))),
		.okCallback = [trial] { the<GameSocket>().sendUnlessRepeated(ClearTrialCooldown{TrialType::Value(trial)}); }});
}

void TrialBarrierController::query_onekey_info(int trial)
{
	the<GameSocket>().send(RequestTrialSweepPrice{TrialType::Value(trial)});
}

void TrialBarrierController::onekey_trial(int trial)
{
	the<GameSocket>().sendUnlessRepeated(SweepTrial{TrialType::Value(trial)});
}

const DATA_TRIAL_BARRIER_INFO &TrialBarrierController::get_trial_barrier_info(int trial) const
{
	// Static, because the method returns a reference that has to stay valid when the trial isn't
	// in the map.
	static const DATA_TRIAL_BARRIER_INFO CLOSED;
	const auto it = trials.find(trial);
	return it == trials.end() ? CLOSED : it->second.info;
}

bool TrialBarrierController::isOpen(int trial) const
{
	return get_trial_barrier_info(trial).state == 1;
}

TimeLeft TrialBarrierController::getCooldown(int trial) const
{
	const auto it = trials.find(trial);
	// An unknown trial gets the same empty TimeLeft that is stored when a cooldown has been
	// cleared.
	return it == trials.end() ? TimeLeft() : it->second.cooldown;
}
