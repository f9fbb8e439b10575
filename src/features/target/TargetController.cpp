/*
 * Keeps the server's latest list of growth targets and joins it with the rows of TargetCfg on
 * demand. A claim is checked against that joined list before it is sent, and a successful reply
 * updates the list and requests a new one.
 */
#include "features/target/TargetController.h"
#include "config/tables/TargetCfg.h"
#include "features/target/TargetUI.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"

void TargetController::start()
{
	the<Screens>().registerScreen<TargetUI>();
	auto &socket = the<GameSocket>();
	socket.on<GrowthTargets>([this](const GrowthTargets &reply) { targetInfo = reply.targets; });
	socket.on<GrowthTargetRewardClaimed>([this](const GrowthTargetRewardClaimed &reply) {
		if(!reportResult(reply))
			return;
		// Zero isn't CLAIMABLE, so take_target_reward turns down a second tap before the new list
		// arrives.
		const auto target = std::ranges::find(targetInfo, reply.type, &DATA_TARGET::type);
		if(target != targetInfo.end())
			target->reward_state = {};
		query_info();
		showRewardMsg(reply.rewards);
	});
}

void TargetController::query_info()
{
	the<GameSocket>().send(RequestGrowthTargets{});
}

void TargetController::take_target_reward(const TargetRow &target)
{
	// Rows are compared by address, so `target` must be the row in TargetCfg itself, not a copy.
	const auto isClaimable = [&](const Target &it) { return it.row == &target && it.isClaimable(); };
	if(!std::ranges::any_of(listTargets(), isClaimable))
		return; // The reward has just been claimed, and the new list is on its way.
	the<GameSocket>().sendUnlessRepeated(ClaimGrowthTargetReward{uint8_t(target.typeNumber())});
}

std::vector<Target> TargetController::listTargets() const
{
	std::vector<Target> targets;
	for(auto &[id, row] : the<TargetCfg>().getTargets())
		for(const DATA_TARGET &info : targetInfo) {
			// An entry of type 3 in phase 2 matches only the row with both numbers. Type 0 matches
			// nothing.
			const bool isCurrentPhase = info.type && info.type == row.typeNumber() && info.phase == row.phase;
			if(isCurrentPhase) {
				targets.push_back({&row, info.reward_state});
				break;
			}
		}
	return targets;
}
