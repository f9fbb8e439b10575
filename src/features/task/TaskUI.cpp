#include "features/task/TaskUI.h"
#include "config/tables/TargetCfg.h"
#include "config/tables/TaskCfg.h"
#include "core/MultiLang.h"
#include "core/Scheduler.h"
#include "core/SoundManager.h"
#include "engine/Controls.h"
#include "features/role/RoleController.h"
#include "features/role/RoleEvents.h"
#include "features/task/TaskController.h"
#include "ui/Dialog.h"
#include "ui/Functions.h"
#include "ui/Navigation.h"
#include "ui/NodeTools.h"
#include "ui/widgets/Palette.h"
#include "ui/widgets/RewardSlots.h"

namespace {
using enum TaskStatus::Value;
constexpr int ROWS = 5;
constexpr float ICON = 60;
constexpr const char *ANY_ICON = "43010102";

struct RowLook {
	const char *badge;
	std::string icon, name, status;
	Rgb color;
	bool mark;
};

void renderRow(ListItem &cell, const RowLook &look)
{
	Layout &form = cell.load("ui/renwu_item");
	auto icon = std::make_shared<Sprite>("images/taskIcons/" + look.icon + ".png");
	if(!icon->frame())
		icon = std::make_shared<Sprite>("images/taskIcons/" + std::string(ANY_ICON) + ".png");
	icon->setScale(ICON / icon->size().width);
	form.node("nodeIcon").add(icon);
	form.node<Sprite>("sprBadge").setFrame(look.badge);
	form.node<Label>("ttfName").setText(look.name);
	form.node<Label>("ttfStatus").setText("（" + look.status + "）");
	form.node<Label>("ttfStatus").setColor(colorOnDarkBackground(look.color));
	form.node("sprNote").setVisible(look.mark);
}

// Main tasks come before branch tasks. Within a type, tasks that can be handed in come first, and tasks that require
// better equipment last. Tasks that can't be accepted yet are at the end of the list.
bool isListedBefore(const DATA_TASK_ITEM &a, const DATA_TASK_ITEM &b)
{
	const auto rank = [](const DATA_TASK_ITEM &it) {
		const TaskRow &row = *the<TaskCfg>().get(it.id);
		return std::make_tuple(it.status == eUnacceptable, row.type,
							   row.content.kind == "equip_level" ? 1 : -it.status);
	};
	return rank(a) < rank(b);
}

bool isListed(const DATA_EVERYDAY_TASK_ITEM &it)
{
	const EverydayTaskRow *row = the<TaskCfg>().getEverydayTaskById(it.id);
	return row && row->function_id && it.reward_state != EverydayTaskState::DELIVERED &&
		   (*row->function_id < 1 || the<Functions>().isOpen(*row->function_id));
}
}

// Names of the layout's nodes that show the selected task. Each page has its own nodes.
struct TaskUI::DetailNodes {
	const char *name, *desc, *requirement, *count, *button, *rewards;
};
constexpr TaskUI::DetailNodes TaskUI::TASK{"ttfTaskName",  "ttfTaskDesc", "ttfTaskRequirement",
										   "ttfTaskCount", "ttfFindPath", "nodeTaskReward"},
	TaskUI::DAILY{"ttfEverydayTaskName",  "ttfEverydayTaskDesc",	 "ttfEverydayTaskRequirement",
				  "ttfEverydayTaskCount", "ttfEverydayTaskFindPath", "nodeEverydayTaskReward"};

std::vector<int> TaskUI::onPullData()
{
	the<TaskController>().queryEverydayTaskInfo();
	the<TargetController>().query_info();
	return replyCommandNumbers<SCMD13233, SCMD13994>();
}

void TaskUI::initUI()
{
	onButton("onClose", [this] { hideDlg(); });
	tabs = Tab({.items = nodes<MenuItem>({"btnTask", "btnEverydayTask", "btnTarget"}),
				.labels = nodes<Label>({"ttfTask", "ttfEverydayTask", "ttfTarget"}),
				.views = nodes({"nodeTask", "nodeEverydayTask", "nodeTarget"})});
	initNpcTasks();
	initEverydayTasks();
	fillEverydayTasks();
	initTargets();
	keepSubscription(the<Event>().Register(ON_REQUEST_EVERYDAY_TASK_LIST, [this] { fillEverydayTasks(); }));
	keepSubscription(the<Event>().Register(ON_ROLE_LEVEL_UP, [this](auto &&...) { hideDlg(true); }));
	defaultSelectTab();
}

// ---------------------------------------------------------------- tasks of NPCs

void TaskUI::initNpcTasks()
{
	onButton("onTaskMenuItem", [this] {
		if(!selectedTask)
			return;
		hideDlg();
		the<Scheduler>().delayCall([id = selectedTask] { the<TaskController>().findPathByTask(id); },
								   TaskController::SCREEN_CLOSE_SECONDS);
	});
	tasks = &List<DATA_TASK_ITEM>::createIn(node("nodeTaskList"), {.repeat_y = ROWS, .direction = DIRECTION_VERTICAL});
	tasks->renderItemHandler = [](ListItem &cell, const DATA_TASK_ITEM &it) {
		const TaskRow &row = *the<TaskCfg>().get(it.id);
		constexpr std::pair<const char *, Rgb> STATES[] = {{"task.status.acceptable", Color::GREEN},
														   {"task.status.accepted", Color::GOLDEN},
														   {"task.status.deliverable", Color::GOLDEN},
														   {"task.status.delivered", Color::GOLDEN}};
		const bool early = it.status >= std::size(STATES);
		renderRow(cell, {row.type == TaskType::eMainTask ? "renwu_zhuxian.png" : "renwu_zhixian.png", row.icon,
						 row.name, early ? text("task.accept_lv", row.minLv) : text(STATES[it.status].first),
						 early ? Color::RED : STATES[it.status].second, it.status <= eDeliverable});
	};
	tasks->clickItemHandler = [this](const DATA_TASK_ITEM &it, ListTap tap) {
		if(!tap.byCode)
			the<SoundManager>().playTabClickEffect();
		showTask(it);
	};
	std::vector<DATA_TASK_ITEM> listed;
	for(auto &[id, it] : the<TaskController>().getCurrentTasks())
		if(the<TaskCfg>().get(id))
			listed.push_back(it);
	std::stable_sort(listed.begin(), listed.end(), isListedBefore);
	const bool some = !listed.empty(), canDo = some && listed[0].status != eUnacceptable;
	node("nodeTask").requireChild(1).setVisible(some);
	node("nodeTask").requireChild(2).setVisible(!some);
	node("sprNoteTask").setVisible(canDo);
	clearDetails(TASK);
	tasks->set_data(std::move(listed));
	tasks->click_item(1);
}

void TaskUI::showTask(const DATA_TASK_ITEM &it)
{
	const TaskRow &row = *the<TaskCfg>().get(it.id);
	const bool hands = it.status == eDeliverable && row.content.kind == "equip_level";
	showDetails(TASK, row.name, row.desc, it.finish_count, it.required_count);
	node<Label>(TASK.button).setText(text(hands ? "task.status.to_deliver" : "task.status.taskfind"));
	showRewardSlots(
		node(TASK.rewards),
		{{RewardType::eExp, row.exp}, {RewardType::eCoin, row.coin}, {RewardType::eExperience, row.experience}});
	selectedTask = it.id;
}

// ---------------------------------------------------------------- daily tasks

void TaskUI::initEverydayTasks()
{
	onButton("onEverydayTaskMenuItem", [this] { onEverydayTaskMenuItem(); });
	everyday = &List<DATA_EVERYDAY_TASK_ITEM>::createIn(node("nodeEverydayTaskList"),
														{.repeat_y = ROWS, .direction = DIRECTION_VERTICAL});
	everyday->renderItemHandler = [](ListItem &cell, const DATA_EVERYDAY_TASK_ITEM &it) {
		const EverydayTaskRow &row = *the<TaskCfg>().getEverydayTaskById(it.id);
		const bool done = it.reward_state == EverydayTaskState::FINISHED;
		renderRow(cell, {"renwu_richang.png", std::to_string(row.icon), row.name,
						 text(done ? "task.status.finished" : "task.status.unfinished"), Color::GOLDEN, true});
	};
	everyday->clickItemHandler = [this](const DATA_EVERYDAY_TASK_ITEM &it, ListTap tap) {
		if(!tap.byCode)
			the<SoundManager>().playTabClickEffect();
		showEverydayTask(it);
	};
}

void TaskUI::fillEverydayTasks()
{
	std::vector<DATA_EVERYDAY_TASK_ITEM> listed;
	for(auto &it : the<TaskController>().getEverydayTaskInfo())
		if(isListed(it))
			listed.push_back(it);
	std::sort(listed.begin(), listed.end(), [](auto &a, auto &b) {
		return std::make_pair(-a.reward_state, a.id) < std::make_pair(-b.reward_state, b.id);
	});
	const bool some = !listed.empty(), anyDone = some && listed[0].reward_state == EverydayTaskState::FINISHED;
	node("nodeEverydayTask").requireChild(1).setVisible(some);
	node("nodeEverydayTask").requireChild(2).setVisible(!some);
	node("sprNoteEverydayTask").setVisible(anyDone);
	if(selectedEverydayTask && selectedEverydayTask->reward_state == EverydayTaskState::FINISHED && !anyDone)
		ignoreTapAfterReply(*dialog()); // Ignore a tap meant for the last reward: the button now opens another screen.
	selectedEverydayTask = {};
	clearDetails(DAILY);
	everyday->set_selected_item(0);
	everyday->set_data(std::move(listed));
	everyday->refresh();
	everyday->click_item(1);
}

void TaskUI::showEverydayTask(const DATA_EVERYDAY_TASK_ITEM &it)
{
	const EverydayTaskRow &row = *the<TaskCfg>().getEverydayTaskById(it.id);
	showDetails(DAILY, row.name, row.desc, it.times, row.condition);
	node<Label>(DAILY.button)
		.setText(text(it.reward_state == EverydayTaskState::FINISHED ? "task.status.can_get_reward"
																	 : "task.status.taskfind"));
	RewardItems rewards = rewardsStrToRewardItems(row.rewards);
	if(const int exp = calcExp(row.base_exp.value_or(0), the<RoleController>().get_lv()); exp > 0)
		rewards.insert(rewards.begin(), RewardItem{RewardType::eExp, exp});
	showRewardSlots(node(DAILY.rewards), rewards);
	selectedEverydayTask = it;
}

void TaskUI::onEverydayTaskMenuItem()
{
	const EverydayTaskRow *row =
		selectedEverydayTask ? the<TaskCfg>().getEverydayTaskById(selectedEverydayTask->id) : nullptr;
	if(!row)
		return;
	if(selectedEverydayTask->reward_state == EverydayTaskState::FINISHED)
		the<TaskController>().getEverydayTaskReward(selectedEverydayTask->id);
	else
		goToFunction(row->function_id);
}

// ---------------------------------------------------------------- growth targets

void TaskUI::initTargets()
{
	const bool open = the<RoleController>().is_function_open(FunctionIDS::Target);
	tabs.set_tab_visible(TARGETS, open);
	if(open)
		targets.emplace(node("nodeTargetList"), [this](const Target &it) { showTarget(it); });
	onButton("onTargetMenuItem", [this] {
		if(selectedTarget && selectedTarget->isClaimable())
			the<TargetController>().take_target_reward(*selectedTarget->row);
		else if(selectedTarget)
			goToFunction(selectedTarget->row->function_id);
	});
}

void TaskUI::refresh()
{
	if(!targets)
		return;
	if(selectedTarget && selectedTarget->isClaimable() && !hasClaimableTarget())
		ignoreTapAfterReply(*dialog()); // Ignore a tap meant for the last reward: the button now opens another screen.
	const bool some = targets->updateAndSelectTarget();
	node("nodeTarget").requireChild(1).setVisible(some);
	node("nodeTarget").requireChild(2).setVisible(!some);
	node("sprNoteTarget").setVisible(hasClaimableTarget());
	if(!some)
		selectedTarget = {};
}

void TaskUI::showTarget(const Target &it)
{
	selectedTarget = it;
	node<Label>("ttfTargetTitle").setText(it.row->title);
	node<Label>("ttfTargetDesc").setText(it.row->content);
	node<Label>("ttfTips").setText(it.row->tips);
	node("labelTargetBtnTitle1").setVisible(!it.isClaimable());
	node("labelTargetBtnTitle2").setVisible(it.isClaimable());
	showRewardSlots(node("nodeTargetReward"), rewardsStrToRewardItems(it.row->rewards));
}

// ---------------------------------------------------------------- shared by the pages

void TaskUI::clearDetails(const DetailNodes &detailNodes)
{
	for(const char *name : {detailNodes.name, detailNodes.desc, detailNodes.requirement, detailNodes.count})
		node<Label>(name).setText("");
	node(detailNodes.rewards).removeChildren();
}

void TaskUI::showDetails(const DetailNodes &detailNodes, const std::string &name, const std::string &desc,
						 int finishedCount, int requiredCount)
{
	node<Label>(detailNodes.name).setText(name);
	node<Label>(detailNodes.desc).setText(desc);
	node<Label>(detailNodes.requirement).setText(desc);
	auto &count = node<Label>(detailNodes.count);
	count.setText(fillPlaceholders("%d/%d", {std::min(finishedCount, requiredCount), requiredCount}));
	count.setColor(finishedCount < requiredCount ? INK : colorOnLightBackground(Color::GREEN));
}

void TaskUI::defaultSelectTab()
{
	const DATA_TASK_ITEM *active =
		arg.recordAs<FindPathWish>() ? the<TaskController>().getCurrentActiveTask() : nullptr;
	const auto listed = tasks->get_data();
	const auto it =
		std::find_if(listed.begin(), listed.end(), [&](auto &one) { return active && one.id == active->id; });
	if(it != listed.end() && active->status != eUnacceptable) {
		tabs.set_cur_tab(TASKS, true);
		const int row = it - listed.begin() + 1;
		tasks->set_page((row + ROWS - 1) / ROWS);
		tasks->click_item(row);
	} else if(arg.number == TASKS || arg.number == EVERYDAY)
		tabs.set_cur_tab(*arg.number, true);
	else
		selectTab();
}

void TaskUI::selectTab()
{
	const auto listed = tasks->get_data();
	const auto daily = everyday->get_data();
	if(std::any_of(listed.begin(), listed.end(), [](auto &it) { return it.status != eUnacceptable; }))
		return tabs.set_cur_tab(TASKS, true);
	if(!daily.empty())
		tabs.set_cur_tab(EVERYDAY, true);
	const bool done = !daily.empty() && daily[0].reward_state == EverydayTaskState::FINISHED;
	if(!done && targets && hasClaimableTarget())
		tabs.set_cur_tab(TARGETS, true);
}
