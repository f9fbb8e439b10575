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
struct EverydayMark {
	std::optional<bool> told;
};

bool wants(const TaskRow &row, int done)
{
	return !row.content.kind.empty() && done < std::max(1, row.content.b);
}

bool isNext(const Tasks &tasks, const TaskRow &row)
{
	return !tasks.accepted.contains(row.id) && !tasks.delivered.contains(row.id) &&
		   (!row.prev || tasks.delivered.contains(row.prev));
}

DATA_TASK_ITEM itemOf(const TaskRow &row, uint8_t status, int done = 0)
{
	const int16_t required = std::max(1, row.content.b);
	return {row.id, status, required, status == eDeliverable ? required : int16_t(done)};
}

SCMD30000 tasksOf(Player &player)
{
	const auto &tasks = player.its<Tasks>();
	SCMD30000 told;
	for(auto &[id, row] : table<TaskCfg>().all()) {
		if(const auto it = tasks.accepted.find(id); it != tasks.accepted.end())
			told.accepted_tasks.push_back(itemOf(row, wants(row, it->second) ? eAccepted : eDeliverable, it->second));
		else if(isNext(tasks, row) && player.role.ga.lv >= row.minLv)
			told.acceptable_tasks.push_back(itemOf(row, eAcceptable));
		else if(isNext(tasks, row) && row.type == TaskType::eMainTask)
			told.next_main_task = itemOf(row, eUnacceptable);
	}
	return told;
}

SCMD30001 accept(Player &player, const CCMD30001 &asked)
{
	auto &tasks = player.its<Tasks>();
	const TaskRow *row = table<TaskCfg>().get(asked.id);
	if(!row || !isNext(tasks, *row) || player.role.ga.lv < row->minLv)
		return {NOT_DONE, asked.id};
	tasks.accepted[asked.id] = 0;
	player.push(SCMD30001{0, asked.id});
	player.push(tasksOf(player));
	return {0, asked.id};
}

uint8_t deliver(Player &player, int id)
{
	auto &tasks = player.its<Tasks>();
	const TaskRow *row = table<TaskCfg>().get(id);
	const auto it = tasks.accepted.find(id);
	if(!row || it == tasks.accepted.end())
		return tasks.delivered.contains(id) ? TAKEN : NOT_TAKEN;
	if(wants(*row, it->second))
		return NOT_DONE;
	tasks.accepted.erase(it);
	tasks.delivered.insert(id);
	return 0;
}

SCMD13233 everydayOf(Player &player)
{
	const auto &tasks = player.today<EverydayTasks>();
	SCMD13233 told;
	for(auto &[id, row] : table<TaskCfg>().getEverydayTasks()) {
		const auto it = tasks.done.find(id);
		const int times = it == tasks.done.end() ? 0 : it->second;
		told.everyday_task_info.push_back({id, times,
										   tasks.rewarded.contains(id) ? EverydayTaskState::DELIVERED
										   : times >= row.condition	   ? EverydayTaskState::FINISHED
																	   : EverydayTaskState::UNFINISHED});
	}
	return told;
}

bool isOpen(const Player &player, const EverydayTaskRow &row)
{
	const OpenFunctionRow *opens = table<OpenFunctionCfg>().get(row.function_id.value_or(0));
	return row.function_id && (!opens || player.role.ga.lv >= opens->open_lv);
}

bool isAnyLeft(Player &player)
{
	const auto &rewarded = player.today<EverydayTasks>().rewarded;
	const auto &all = table<TaskCfg>().getEverydayTasks();
	return std::any_of(all.begin(), all.end(), [&](auto &it) {
		return !rewarded.contains(it.first) && isOpen(player, it.second);
	});
}

// The town shows a badge while any daily task is left.
void tellMark(Player &player)
{
	auto &told = player.its<EverydayMark>().told;
	if(const bool any = isAnyLeft(player); told && *told != any)
		player.push(SCMD13234{*(told = any)});
}

// Sends the reply before giving the reward. The client uses the level at that time to show how much experience the task
// gave.
void rewardEveryday(Player &player, const CCMD13235 &asked)
{
	auto &tasks = player.today<EverydayTasks>();
	const EverydayTaskRow *row = table<TaskCfg>().getEverydayTaskById(asked.id);
	if(!row || tasks.done[asked.id] < row->condition)
		return player.push(SCMD13235{asked.id, NOT_DONE});
	if(!tasks.rewarded.insert(asked.id).second)
		return player.push(SCMD13235{asked.id, TAKEN});
	player.push(SCMD13235{asked.id});
	countForActivities(player, ActivityKind::dailyTasks);
	auto rewards = rewardsOf(row->rewards, player.role.ga.career);
	rewards.push_back({RewardType::eExp, calcExp(row->base_exp.value_or(0), player.role.ga.lv), 0});
	give(player, rewards);
}

const Kept his("tasks", [](Player &player, Chest &chest) {
	auto &its = player.its<Tasks>();
	chest(its.accepted, its.delivered);
});

const Kept everyday("everydayTasks", keepToday<EverydayTasks, &EverydayTasks::done, &EverydayTasks::rewarded>);

const Feature tasks([](GameServer &server) {
	server.answer<CCMD30000>([](Player &player, const CCMD30000 &) { return tasksOf(player); });
	server.answer<CCMD30001>([](Player &player, const CCMD30001 &asked) {
		const SCMD30001 reply = accept(player, asked);
		// A success was already sent by accept(), before the new list of tasks.
		return reply.ret ? std::optional(reply) : std::nullopt;
	});
	server.answer<CCMD30002>([](Player &player, const CCMD30002 &asked) {
		const uint8_t refused = deliver(player, asked.id);
		player.push(SCMD30002{refused, asked.id});
		if(refused)
			return;
		const TaskRow &row = *table<TaskCfg>().get(asked.id);
		give(player, {{RewardType::eExp, row.exp, 0},
					  {RewardType::eCoin, row.coin, 0},
					  {RewardType::eExperience, row.experience, 0}});
		player.push(tasksOf(player));
	});
	answerByDay<CCMD13233>(server, everydayOf);
	server.go(tellMark);
	server.answer<CCMD13234>([](Player &player, const CCMD13234 &) {
		return SCMD13234{*(player.its<EverydayMark>().told = isAnyLeft(player))};
	});
	server.answer<CCMD13235>(rewardEveryday);
});
}

void tellNewTasks(Player &player, int from)
{
	const auto &tasks = player.its<Tasks>();
	const int level = player.role.ga.lv;
	if(std::ranges::any_of(table<TaskCfg>().all(), [&](auto &it) {
		   return it.second.minLv > from && it.second.minLv <= level && isNext(tasks, it.second);
	   }))
		player.push(tasksOf(player));
}

void taskDone(Player &player, const std::string &kind, int what, int times)
{
	bool any = false;
	for(auto &[id, done] : player.its<Tasks>().accepted)
		if(const TaskRow &row = *table<TaskCfg>().get(id); row.content.kind == kind && row.content.a == what) {
			done += times;
			any = true;
		}
	if(any)
		player.push(tasksOf(player));
}

void everydayTaskDone(Player &player, int function, int times)
{
	for(auto &[id, row] : table<TaskCfg>().getEverydayTasks())
		if(row.function_id == function)
			player.today<EverydayTasks>().done[id] += times;
}
