/*
 * Mirrors the server's list of everyday tasks and its separate flag for unfinished ones, and
 * announces each update with an event. A claim goes out through claimReward; its reply marks the
 * task locally, requests a fresh list and shows the rewards.
 */
#include "features/task/EverydayTasks.h"
#include "config/tables/TaskCfg.h"
#include "core/Enums.h"
#include "features/role/RoleController.h"
#include "features/task/TaskController.h"
#include "hud/NoticeEvents.h"
#include "net/GameSocket.h"
#include "ui/FloatingMsg.h"
#include "ui/Replies.h"

namespace {
// The rewards are worked out from the config row and the player's current level, not taken from
// the reply. A row without base_exp counts as 0, and experience is added only if the result is
// positive.
void showEverydayRewards(const EverydayTaskRow &row)
{
	RewardItems rewards = rewardsStrToRewardItems(row.rewards);
	const int exp = calcExp(row.base_exp.value_or(0), the<RoleController>().get_lv());
	if(exp > 0)
		rewards.emplace_back(RewardType::eExp, exp);
	showRewardMsg(rewards);
}
}

void EverydayTasks::start()
{
	auto &socket = the<GameSocket>();
	socket.on<EverydayTaskList>([this](const EverydayTaskList &list) {
		tasks = list.everyday_task_info;
		the<Event>().Trigger(ON_REQUEST_EVERYDAY_TASK_LIST);
	});
	socket.on<EverydayTasksLeft>([this](const EverydayTasksLeft &state) {
		hasUnfinishedTask = state.flag == 1;
		the<Event>().Trigger(ON_CHECK_FUNCTION_NOTICE_UPDATE);
	});
	socket.on<EverydayTaskRewardClaimed>([this](const EverydayTaskRewardClaimed &reply) { onRewardClaimed(reply); });
}

void EverydayTasks::requestList()
{
	the<GameSocket>().send(RequestEverydayTasks{});
}

void EverydayTasks::requestUnfinishedState()
{
	the<GameSocket>().send(RequestEverydayTasksLeft{});
}

void EverydayTasks::claimReward(int id)
{
	// An id that isn't in the list is still sent, so the server decides about it.
	const auto it = std::ranges::find(tasks, id, &DATA_EVERYDAY_TASK_ITEM::id);
	const bool isClaimed = it != tasks.end() && it->reward_state == EverydayTaskState::DELIVERED;
	if(!isClaimed) // a claimed task stays in the list until the server has sent the new one
		the<GameSocket>().sendUnlessRepeated(ClaimEverydayTaskReward{id});
}

void EverydayTasks::onRewardClaimed(const EverydayTaskRewardClaimed &reply)
{
	if(!reportResult(reply))
		return;
	// Marked before the new list is requested, so that claimReward blocks another claim in the
	// meantime.
	const auto it = std::ranges::find(tasks, reply.id, &DATA_EVERYDAY_TASK_ITEM::id);
	if(it != tasks.end())
		it->reward_state = EverydayTaskState::DELIVERED;
	requestList();

	// Without a row the claim still counts, but no rewards are shown.
	if(const EverydayTaskRow *row = the<TaskCfg>().getEverydayTaskById(reply.id))
		showEverydayRewards(*row);
}
