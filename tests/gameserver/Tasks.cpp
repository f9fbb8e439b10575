/*
 * Keeps the progress of a player's tasks and rewards finished ones. Main and branch tasks go from
 * accepted to delivered by request, and a delivered task can open those that name it as prev; the
 * full list is pushed again after such changes. Daily tasks need no accepting: they count progress
 * by function id and are claimed once, with their state held in the player's daily data. Other
 * game code reports what the player did through the two count functions, and calls sendNewTasks
 * after a level-up.
 */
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

// A task id is in at most one of the two: canFollow keeps both accepted and delivered tasks from
// being accepted, and delivering moves the id from one to the other.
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

// ---------------------------------------------------------------- main and branch tasks

int requiredCount(const TaskRow &row)
{
	// A task whose row asks for 0 still needs one, so that the client never gets a required count
	// of 0.
	return std::max(1, row.content.b);
}

// A task with an empty kind has nothing to count and can be delivered as soon as it is accepted.
bool isUnfinished(const TaskRow &row, int done)
{
	return !row.content.kind.empty() && done < requiredCount(row);
}

// Leaves out the level on purpose of its callers: makeTaskList also needs tasks that only the
// level holds back, to announce the next main task. A prev of 0 means that no other task has to
// come first.
bool canFollow(const Tasks &tasks, const TaskRow &row)
{
	return !tasks.accepted.contains(row.id) && !tasks.delivered.contains(row.id) &&
		   (!row.prev || tasks.delivered.contains(row.prev));
}

DATA_TASK_ITEM makeTaskItem(const TaskRow &row, uint8_t status, int done = 0)
{
	// Progress may run past the goal, since counting doesn't stop there. A deliverable task is
	// shown as exactly complete: 7 of 5 becomes 5 of 5.
	const int finishCount = status == eDeliverable ? requiredCount(row) : done;
	return {row.id, status, int16_t(requiredCount(row)), int16_t(finishCount)};
}

PlayerTasks makeTaskList(Player &player)
{
	const auto &tasks = player.data<Tasks>();
	PlayerTasks list;
	// Sorts each row into one of three places: accepted, acceptable now, or a main task that waits
	// for the level. Rows that fit none are left out, such as delivered tasks. If several main
	// tasks wait, the last in table order is kept.
	for(auto &[id, row] : table<TaskCfg>().all()) {
		const auto accepted = tasks.accepted.find(id);
		if(accepted != tasks.accepted.end()) {
			const int done = accepted->second;
			const uint8_t status = isUnfinished(row, done) ? eAccepted : eDeliverable;
			list.accepted_tasks.push_back(makeTaskItem(row, status, done));
		} else if(canFollow(tasks, row) && player.role.ga.lv >= row.minLv)
			list.acceptable_tasks.push_back(makeTaskItem(row, eAcceptable));
		else if(canFollow(tasks, row) && row.type == TaskType::eMainTask)
			list.next_main_task = makeTaskItem(row, eUnacceptable);
	}
	return list;
}

void acceptTask(Player &player, const AcceptTask &request)
{
	enum Refusal : uint8_t { NOT_AVAILABLE = 1 };
	auto &tasks = player.data<Tasks>();
	const TaskRow *row = table<TaskCfg>().get(request.id);
	// Checks the same conditions by which the list offers tasks, so a request can't skip a
	// predecessor or the level.
	if(!row || !canFollow(tasks, *row) || player.role.ga.lv < row->minLv) {
		player.push(TaskAccepted{NOT_AVAILABLE, request.id});
		return;
	}

	// Progress starts at 0 here. What the player did before accepting doesn't count, because
	// countTaskProgress looks at accepted tasks only.
	tasks.accepted[request.id] = 0;
	player.push(TaskAccepted{.id = request.id});
	player.push(makeTaskList(player));
}

// Returns 0, or the reason why the player can't deliver the task.
uint8_t refusalToDeliver(const Tasks &tasks, int id)
{
	enum Refusal : uint8_t { UNFINISHED = 1, ALREADY_DELIVERED, NOT_ACCEPTED = 4 };
	const TaskRow *row = table<TaskCfg>().get(id);
	const auto accepted = tasks.accepted.find(id);
	// An id that is in neither set, or has no row and wasn't delivered, counts as not accepted.
	if(!row || accepted == tasks.accepted.end())
		return tasks.delivered.contains(id) ? ALREADY_DELIVERED : NOT_ACCEPTED;
	return isUnfinished(*row, accepted->second) ? UNFINISHED : 0;
}

void deliverTask(Player &player, const DeliverTask &request)
{
	auto &tasks = player.data<Tasks>();
	const uint8_t refusal = refusalToDeliver(tasks, request.id);
	if(!refusal) {
		// Moving the id before giving the rewards makes a second request for the same task end in
		// ALREADY_DELIVERED.
		tasks.accepted.erase(request.id);
		tasks.delivered.insert(request.id);
	}
	player.push(TaskDelivered{refusal, request.id});
	if(refusal)
		return;

	// The row exists, because refusalToDeliver returns 0 only if it found one.
	const TaskRow &row = *table<TaskCfg>().get(request.id);
	giveRewards(player, {{RewardType::eExp, row.exp, 0},
						 {RewardType::eCoin, row.coin, 0},
						 {RewardType::eExperience, row.experience, 0}});
	player.push(makeTaskList(player));
}

// ---------------------------------------------------------------- daily tasks

EverydayTaskList makeDailyTaskList(Player &player)
{
	const auto &tasks = player.dailyData<EverydayTasks>();
	EverydayTaskList list;
	for(auto &[id, row] : table<TaskCfg>().getEverydayTasks()) {
		// Looks the id up with find, so that listing the tasks doesn't add an entry for each task
		// that wasn't begun.
		const auto progress = tasks.done.find(id);
		const int done = progress == tasks.done.end() ? 0 : progress->second;
		auto state = EverydayTaskState::UNFINISHED;
		if(tasks.rewarded.contains(id))
			state = EverydayTaskState::DELIVERED;
		else if(done >= row.condition)
			state = EverydayTaskState::FINISHED;
		list.everyday_task_info.push_back({id, done, state});
	}
	return list;
}

// Concerns the badge only. A task without a function id never lights it, while one whose function
// has no row counts as open at any level.
bool isDailyTaskOpen(const Player &player, const EverydayTaskRow &row)
{
	if(!row.function_id)
		return false;
	const OpenFunctionRow *function = table<OpenFunctionCfg>().get(*row.function_id);
	return !function || player.role.ga.lv >= function->open_lv;
}

bool hasUnclaimedDailyTask(Player &player)
{
	const auto &rewarded = player.dailyData<EverydayTasks>().rewarded;
	for(auto &[id, row] : table<TaskCfg>().getEverydayTasks())
		if(!rewarded.contains(id) && isDailyTaskOpen(player, row))
			return true;
	return false;
}

EverydayTasksLeft makeDailyTaskBadge(Player &player, const RequestEverydayTasksLeft &)
{
	const bool hasTask = hasUnclaimedDailyTask(player);
	// Remembering the answer also switches on the updates by tick, which stay off while reported
	// is empty.
	player.data<DailyTaskBadge>().reported = hasTask;
	return {hasTask};
}

// The town shows a badge while any daily task is left. Clients that have asked for it are told when it changes.
void updateDailyTaskBadge(Player &player)
{
	auto &reported = player.data<DailyTaskBadge>().reported;
	const bool hasTask = hasUnclaimedDailyTask(player);
	if(!reported || *reported == hasTask)
		return;
	reported = hasTask;
	player.push(EverydayTasksLeft{hasTask});
}

// Sends the reply before giving the reward. The client uses the level at that time to show how much experience the task
// gave.
void claimDailyTaskReward(Player &player, const ClaimEverydayTaskReward &request)
{
	enum Refusal : uint8_t { UNFINISHED = 1, ALREADY_CLAIMED };
	auto &tasks = player.dailyData<EverydayTasks>();
	const EverydayTaskRow *row = table<TaskCfg>().getEverydayTaskById(request.id);
	// The row is checked first, so an unknown id adds no entry to done. A known task without
	// progress gets one with 0.
	if(!row || tasks.done[request.id] < row->condition) {
		player.push(EverydayTaskRewardClaimed{request.id, UNFINISHED});
		return;
	}
	if(tasks.rewarded.contains(request.id)) {
		player.push(EverydayTaskRewardClaimed{request.id, ALREADY_CLAIMED});
		return;
	}

	// Marked before anything is given, so that the reward can't be claimed twice in a day.
	tasks.rewarded.insert(request.id);
	player.push(EverydayTaskRewardClaimed{request.id});
	countActivityProgress(player, ActivityKind::dailyTasks);
	auto rewards = rewardsForCareer(row->rewards, player.role.ga.career);
	// The experience depends on the player's level, so it is calculated before giveRewards can
	// raise that level. Rows without base_exp use 0 as the base.
	rewards.push_back({RewardType::eExp, calcExp(row->base_exp.value_or(0), player.role.ga.lv), 0});
	giveRewards(player, rewards);
}

// ---------------------------------------------------------------- registration

const Kept savedTasks("tasks", [](Player &player, Archive &archive) {
	auto &tasks = player.data<Tasks>();
	archive(tasks.accepted, tasks.delivered);
	// Runs after the archive has filled the map. countTaskProgress uses the row of each accepted
	// task without checking that it exists.
	forgetRemovedRows<TaskCfg>(tasks.accepted);
});

const Kept everyday("everydayTasks", serializeToday<EverydayTasks, &EverydayTasks::done, &EverydayTasks::rewarded>);

const Feature tasks([](GameServer &server) {
	server.answer<RequestPlayerTasks>([](Player &player, const RequestPlayerTasks &) { return makeTaskList(player); });
	server.answer<AcceptTask>(acceptTask);
	server.answer<DeliverTask>(deliverTask);
	answerAndUpdateDaily<RequestEverydayTasks>(server, makeDailyTaskList);
	server.callOnPlayerTick(updateDailyTaskBadge);
	server.answer<RequestEverydayTasksLeft>(makeDailyTaskBadge);
	server.answer<ClaimEverydayTaskReward>(claimDailyTaskReward);
});
}

void sendNewTasks(Player &player, int oldLevel)
{
	const auto &tasks = player.data<Tasks>();
	for(auto &[id, row] : table<TaskCfg>().all()) {
		// The old level is excluded and the new one included: going from 9 to 12 finds tasks with
		// minLv 10, 11 or 12. One new task is enough to send the list, which holds all of them.
		const bool isNew = row.minLv > oldLevel && row.minLv <= player.role.ga.lv;
		if(isNew && canFollow(tasks, row)) {
			player.push(makeTaskList(player));
			return;
		}
	}
}

void countTaskProgress(Player &player, const std::string &kind, int targetId, int times)
{
	bool changed = false;
	for(auto &[id, done] : player.data<Tasks>().accepted) {
		const auto &content = table<TaskCfg>().get(id)->content;
		// Both the kind and the target have to match, so a caller that leaves out targetId reaches
		// only tasks whose content.a is 0.
		if(content.kind == kind && content.a == targetId) {
			done += times;
			changed = true;
		}
	}
	if(changed)
		player.push(makeTaskList(player));
}

// Several daily tasks can share a function, and each of them advances. Nothing is pushed here.
void countDailyTaskProgress(Player &player, int functionId, int times)
{
	for(auto &[id, row] : table<TaskCfg>().getEverydayTasks())
		if(row.function_id == functionId)
			player.dailyData<EverydayTasks>().done[id] += times;
}
