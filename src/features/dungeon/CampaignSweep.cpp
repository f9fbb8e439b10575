/*
 * Tracks a sweep that runs on the server. startSweep() sends the request, BarrierSweepStarted sets
 * the flag, and each BarrierSweepProgress updates the counts and rewards until no runs are left. A
 * stop reply or a lost connection also ends the sweep. Rewards add up, even across sweeps, until
 * clearSweepReward() is called.
 */
#include "features/dungeon/CampaignSweep.h"
#include "core/Log.h"
#include "features/dungeon/SweepBoard.h"
#include "features/login/LoginEvents.h"
#include "net/GameSocket.h"
#include "net/messages/pt_12.h"
#include "ui/Replies.h"

void CampaignSweep::start()
{
	auto &socket = the<GameSocket>();
	socket.on<SweepTokenCount>([this](const SweepTokenCount &reply) { tickets = reply.tools_num; });

	socket.on<BarrierSweepStarted>([this](const BarrierSweepStarted &reply) {
		if(!reportResult(reply)) {
			// If barrier 7 is being swept and a sweep of barrier 8 is refused, this brings back 7.
			sweptBarrier = previousBarrier;
			return;
		}
		sweeping = true;
		the<Event>().Trigger(ON_DUNGEON_SWEEP_SUC);
	});
	socket.on<BarrierSweepProgress>([this](const BarrierSweepProgress &run) { onRunEnded(run); });
	socket.on<BarrierSweepStopped>([this](const BarrierSweepStopped &reply) {
		if(reply.ret != 0)
			// Harmless: either no sweep was running, or the next run will show that the sweep continues.
			cclog("cancel sweep: ret %d", reply.ret);
		endSweep();
	});
	disconnectSubscription = the<Event>().Register(ON_SOCKET_DISCONNECTED, [this] { endSweep(); });
}

void CampaignSweep::startSweepInfo()
{
	the<GameSocket>().send(RequestSweepTokenCount{});
}

void CampaignSweep::startSweep(int barrier, int times, bool drawCards)
{
	// Nothing may change unless the request is sent: a second call would otherwise overwrite
	// previousBarrier while the first reply is pending.
	if(!the<GameSocket>().sendUnlessReplyPending(StartBarrierSweep{barrier, int16_t(times), drawCards}))
		return;
	previousBarrier = sweptBarrier;
	sweptBarrier = barrier;
	runsLeft = times;
}

void CampaignSweep::cancelSweep()
{
	if(!sweeping)
		return;
	runsLeft = 0;
	the<GameSocket>().send(StopBarrierSweep{});
}

void CampaignSweep::onRunEnded(const BarrierSweepProgress &run)
{
	runsLeft = run.remain_num;
	tickets = run.remain_tools;
	// The last run ends the sweep without a stop message.
	sweeping = runsLeft > 0;

	std::map<int, RewardItem> goodsOfThisRun;
	const RewardItems rewards = run.reward_items;
	for(auto &reward : rewards) {
		SweepBoard::addToSums(totalRewards, reward);
		if(reward.goods_id)
			SweepBoard::addToSums(goodsOfThisRun, reward);
	}
	the<Event>().Trigger(ON_SWEEP_REWARD_UPDATE, goodsOfThisRun, rewards);
}

void CampaignSweep::endSweep()
{
	sweeping = false;
	the<Event>().Trigger(ON_CANCEL_DUNGEON_SWEEP_SUC);
}
