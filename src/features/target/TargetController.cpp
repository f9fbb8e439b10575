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
	socket.on<SCMD13994>([this](const SCMD13994 &reply) { targetInfo = reply.targets; });
	socket.on<SCMD13995>([this](const SCMD13995 &reply) {
		if(!reportResult(reply))
			return;
		if(const auto it = std::ranges::find(targetInfo, reply.type, &DATA_TARGET::type); it != targetInfo.end())
			it->reward_state = {};
		query_info();
		showRewardMsg(reply.rewards);
	});
}

void TargetController::query_info()
{
	the<GameSocket>().send(CCMD13994{});
}

void TargetController::take_target_reward(const TargetRow &target)
{
	const auto open = listTargets();
	const auto waits = [&](const Target &it) { return it.row == &target && it.isClaimable(); };
	if(std::ranges::any_of(open, waits)) // Otherwise the reward has just been claimed, and the new list is on its way.
		the<GameSocket>().sendUnlessRepeated(CCMD13995{uint8_t(target.typeNumber())});
}

std::vector<Target> TargetController::listTargets() const
{
	std::vector<Target> all;
	for(auto &[id, row] : the<TargetCfg>().getTargets()) {
		const auto it = std::find_if(targetInfo.begin(), targetInfo.end(), [&row = row](const DATA_TARGET &target) {
			return target.type && target.type == row.typeNumber() && target.phase == row.phase;
		});
		if(it != targetInfo.end())
			all.push_back({&row, it->reward_state});
	}
	return all;
}
