#include "gameserver/Tasks.h"
#include "config/tables/OpenFunctionCfg.h"
#include "config/tables/TaskCfg.h"
#include "core/Enums.h"
#include "gameserver/Activities.h"
#include "gameserver/Kept.h"
#include "gameserver/NewDay.h"
#include "gameserver/Progress.h"
#include "net/messages/pt_30.h"
#include <set>

// A player's tasks: main tasks one after the other, branch tasks by level, and daily tasks.
namespace {
using namespace TaskStatus;
enum Refusal : uint8_t { NOT_DONE = 1, TAKEN = 2, NOT_TAKEN = 4 };

struct Tasks {
	std::map<int, int> accepted; // progress by task id
	std::set<int> delivered;
};

struct EverydayTasks {
	std::map<int, int> done; // progress by task id
	std::set<int> rewarded;
};

// Whether any daily task is left today, as the client was last told.
struct DailyTaskBadge {
	std::optional<bool> reported;
};

bool isUnfinished(const TaskRow &row, int done)
{
	return !row.content.kind.empty() && done < std::max(1, row.content.b);
}

bool canFollow(const Tasks &tasks, const TaskRow &row)
{
	return !tasks.accepted.contains(row.id) && !tasks.delivered.contains(row.id) &&
		   (!row.prev || tasks.delivered.contains(row.prev));
}

DATA_TASK_ITEM makeTaskItem(const TaskRow &row, uint8_t status, int done = 0)
{
	const int16_t required = std::max(1, row.content.b);
	return {row.id, status, required, status == eDeliverable ? required : int16_t(done)};
}

PlayerTasks makeTaskList(Player &player)
{
	const auto &tasks = player.data<Tasks>();
	PlayerTasks list;
	for(auto &[id, row] : table<TaskCfg>().all()) {
		if(const auto it = tasks.accepted.find(id); it != tasks.accepted.end())
			list.accepted_tasks.push_back(
				makeTaskItem(row, isUnfinished(row, it->second) ? eAccepted : eDeliverable, it->second));
		else if(canFollow(tasks, row) && player.role.ga.lv >= row.minLv)
			list.acceptable_tasks.push_back(makeTaskItem(row, eAcceptable));
		else if(canFollow(tasks, row) && row.type == TaskType::eMainTask)
			list.next_main_task = makeTaskItem(row, eUnacceptable);
	}
	return list;
}

TaskAccepted acceptTask(Player &player, const AcceptTask &asked)
{
	auto &tasks = player.data<Tasks>();
	const TaskRow *row = table<TaskCfg>().get(asked.id);
	if(!row || !canFollow(tasks, *row) || player.role.ga.lv < row->minLv)
		return {NOT_DONE, asked.id};
	tasks.accepted[asked.id] = 0;
	player.push(TaskAccepted{0, asked.id});
	player.push(makeTaskList(player));
	return {0, asked.id};
}

uint8_t deliverTask(Player &player, int id)
{
	auto &tasks = player.data<Tasks>();
	const TaskRow *row = table<TaskCfg>().get(id);
	const auto it = tasks.accepted.find(id);
	if(!row || it == tasks.accepted.end())
		return tasks.delivered.contains(id) ? TAKEN : NOT_TAKEN;
	if(isUnfinished(*row, it->second))
		return NOT_DONE;
	tasks.accepted.erase(it);
	tasks.delivered.insert(id);
	return 0;
}

EverydayTaskList makeDailyTaskList(Player &player)
{
	const auto &tasks = player.dailyData<EverydayTasks>();
	EverydayTaskList list;
	for(auto &[id, row] : table<TaskCfg>().getEverydayTasks()) {
		const auto it = tasks.done.find(id);
		const int times = it == tasks.done.end() ? 0 : it->second;
		list.everyday_task_info.push_back({id, times,
										   tasks.rewarded.contains(id) ? EverydayTaskState::DELIVERED
										   : times >= row.condition	   ? EverydayTaskState::FINISHED
																	   : EverydayTaskState::UNFINISHED});
	}
	return list;
}

bool isDailyTaskOpen(const Player &player, const EverydayTaskRow &row)
{
	const OpenFunctionRow *opens = table<OpenFunctionCfg>().get(row.function_id.value_or(0));
	return row.function_id && (!opens || player.role.ga.lv >= opens->open_lv);
}

bool hasUnclaimedDailyTask(Player &player)
{
	const auto &rewarded = player.dailyData<EverydayTasks>().rewarded;
	const auto &all = table<TaskCfg>().getEverydayTasks();
	return std::any_of(all.begin(), all.end(),
					   [&](auto &it) { return !rewarded.contains(it.first) && isDailyTaskOpen(player, it.second); });
}

// The town shows a badge while any daily task is left.
void updateDailyTaskBadge(Player &player)
{
	auto &reported = player.data<DailyTaskBadge>().reported;
	if(const bool any = hasUnclaimedDailyTask(player); reported && *reported != any)
		player.push(EverydayTasksLeft{*(reported = any)});
}

// Sends the reply before giving the reward. The client uses the level at that time to show how much experience the task
// gave.
void claimDailyTaskReward(Player &player, const ClaimEverydayTaskReward &asked)
{
	auto &tasks = player.dailyData<EverydayTasks>();
	const EverydayTaskRow *row = table<TaskCfg>().getEverydayTaskById(asked.id);
	if(!row || tasks.done[asked.id] < row->condition)
		return player.push(EverydayTaskRewardClaimed{asked.id, NOT_DONE});
	if(!tasks.rewarded.insert(asked.id).second)
		return player.push(EverydayTaskRewardClaimed{asked.id, TAKEN});
	player.push(EverydayTaskRewardClaimed{asked.id});
	countActivityProgress(player, ActivityKind::dailyTasks);
	auto rewards = rewardsForCareer(row->rewards, player.role.ga.career);
	rewards.push_back({RewardType::eExp, calcExp(row->base_exp.value_or(0), player.role.ga.lv), 0});
	giveRewards(player, rewards);
}

const Kept savedTasks("tasks", [](Player &player, Archive &chest) {
	auto &its = player.data<Tasks>();
	chest(its.accepted, its.delivered);
});

const Kept everyday("everydayTasks", serializeToday<EverydayTasks, &EverydayTasks::done, &EverydayTasks::rewarded>);

const Feature tasks([](GameServer &server) {
	server.answer<RequestPlayerTasks>([](Player &player, const RequestPlayerTasks &) { return makeTaskList(player); });
	server.answer<AcceptTask>([](Player &player, const AcceptTask &asked) {
		const TaskAccepted reply = acceptTask(player, asked);
		// A success was already sent by acceptTask(), before the new list of tasks.
		return reply.ret ? std::optional(reply) : std::nullopt;
	});
	server.answer<DeliverTask>([](Player &player, const DeliverTask &asked) {
		const uint8_t refused = deliverTask(player, asked.id);
		player.push(TaskDelivered{refused, asked.id});
		if(refused)
			return;
		const TaskRow &row = *table<TaskCfg>().get(asked.id);
		giveRewards(player, {{RewardType::eExp, row.exp, 0},
							 {RewardType::eCoin, row.coin, 0},
							 {RewardType::eExperience, row.experience, 0}});
		player.push(makeTaskList(player));
	});
	answerAndUpdateDaily<RequestEverydayTasks>(server, makeDailyTaskList);
	server.callOnPlayerTick(updateDailyTaskBadge);
	server.answer<RequestEverydayTasksLeft>([](Player &player, const RequestEverydayTasksLeft &) {
		return EverydayTasksLeft{*(player.data<DailyTaskBadge>().reported = hasUnclaimedDailyTask(player))};
	});
	server.answer<ClaimEverydayTaskReward>(claimDailyTaskReward);
});
}

void sendNewTasks(Player &player, int oldLevel)
{
	const auto &tasks = player.data<Tasks>();
	const int level = player.role.ga.lv;
	if(std::ranges::any_of(table<TaskCfg>().all(), [&](auto &it) {
		   return it.second.minLv > oldLevel && it.second.minLv <= level && canFollow(tasks, it.second);
	   }))
		player.push(makeTaskList(player));
}

void countTaskProgress(Player &player, const std::string &kind, int targetId, int times)
{
	bool changed = false;
	for(auto &[id, done] : player.data<Tasks>().accepted)
		if(const TaskRow &row = *table<TaskCfg>().get(id); row.content.kind == kind && row.content.a == targetId) {
			done += times;
			changed = true;
		}
	if(changed)
		player.push(makeTaskList(player));
}

void countDailyTaskProgress(Player &player, int functionId, int times)
{
	for(auto &[id, row] : table<TaskCfg>().getEverydayTasks())
		if(row.function_id == functionId)
			player.dailyData<EverydayTasks>().done[id] += times;
}
