/*
 * Shows three pages of tasks, each with a list, the details of the selected entry and a button.
 * initUI() builds the pages first and picks the tab last, because that choice reads the filled
 * lists. Selecting a row runs a handler that fills the details and stores the selection, and the
 * page's button later acts on what is stored. The daily page is filled anew when its list arrives,
 * and refresh() updates the growth targets, while the tasks of NPCs are read just once, in
 * initUI(). Positions in the lists count from 1.
 */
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
#include "ui/UnwantedTaps.h"
#include "ui/widgets/Palette.h"
#include "ui/widgets/RewardSlots.h"

namespace {
using enum TaskStatus::Value;
constexpr int VISIBLE_TASKS = 5;

struct RowLook {
	const char *badge;
	std::string icon, name, status;
	Rgb statusColor;
	bool isMarked;
};

void renderRow(ListItem &cell, const RowLook &look)
{
	constexpr float ICON_SIZE = 60;
	constexpr const char *DEFAULT_ICON = "images/taskIcons/43010102.png";
	Layout &form = cell.load("ui/renwu_item");

	// A sprite without a frame means that the task's own picture couldn't be loaded, so the
	// default one takes its place.
	auto icon = std::make_shared<Sprite>("images/taskIcons/" + look.icon + ".png");
	if(!icon->frame())
		icon = std::make_shared<Sprite>(DEFAULT_ICON);
	// Scales by the width alone, which keeps the proportions: a picture 120 wide gets the scale
	// 0.5.
	icon->setScale(ICON_SIZE / icon->size().width);
	form.node("nodeIcon").add(icon);

	form.node<Sprite>("sprBadge").setFrame(look.badge);
	form.node<Label>("ttfName").setText(look.name);
	form.node<Label>("ttfStatus").setText("（" + look.status + "）");
	form.node<Label>("ttfStatus").setColor(colorOnDarkBackground(look.statusColor));
	form.node("sprNote").setVisible(look.isMarked);
}

void renderNpcTask(ListItem &cell, const DATA_TASK_ITEM &task)
{
	// Indexed by the task's status, so the order of the entries must match the values of
	// TaskStatus.
	constexpr std::pair<const char *, Rgb> STATES[] = {{"task.status.acceptable", Color::GREEN},
													   {"task.status.accepted", Color::GOLDEN},
													   {"task.status.deliverable", Color::GOLDEN},
													   {"task.status.delivered", Color::GOLDEN}};
	// The row exists because initNpcTasks() lists only tasks that have one.
	const TaskRow &row = *the<TaskCfg>().get(task.id);
	RowLook look{.badge = row.type == TaskType::eMainTask ? "renwu_zhuxian.png" : "renwu_zhixian.png",
				 .icon = row.icon,
				 .name = row.name,
				 .isMarked = task.status <= eDeliverable};
	// The table covers the statuses 0 to 3. A status of 4 or more has no entry, and the row shows
	// the required level in red instead.
	const bool isLevelTooLow = task.status >= std::size(STATES);
	if(isLevelTooLow) {
		look.status = text("task.accept_lv", row.minLv);
		look.statusColor = Color::RED;
	} else {
		look.status = text(STATES[task.status].first);
		look.statusColor = STATES[task.status].second;
	}
	renderRow(cell, look);
}

void renderEverydayTask(ListItem &cell, const DATA_EVERYDAY_TASK_ITEM &task)
{
	// isListed() has already dropped the tasks without a row, so the pointer can be dereferenced.
	const EverydayTaskRow &row = *the<TaskCfg>().getEverydayTaskById(task.id);
	const bool isFinished = task.reward_state == EverydayTaskState::FINISHED;
	renderRow(cell, {.badge = "renwu_richang.png",
					 .icon = std::to_string(row.icon),
					 .name = row.name,
					 .status = text(isFinished ? "task.status.finished" : "task.status.unfinished"),
					 .statusColor = Color::GOLDEN,
					 .isMarked = true});
}

// A page has two parts: its content, and a note that is visible instead if the list is empty.
void showContentOrNote(Node &page, bool hasEntries)
{
	enum ChildTag { CONTENT = 1, EMPTY_NOTE };
	page.requireChild(CONTENT).setVisible(hasEntries);
	page.requireChild(EMPTY_NOTE).setVisible(!hasEntries);
}

// Main tasks come before branch tasks. Within a type, tasks that can be handed in come first, and tasks that require
// better equipment last. Tasks that can't be accepted yet are at the end of the list.
bool isListedBefore(const DATA_TASK_ITEM &a, const DATA_TASK_ITEM &b)
{
	// Tuples compare from left to right, and false sorts before true. The status is negated so
	// that a higher one comes first: 2 gives -2 and precedes 1, which gives -1. The 1 for
	// equipment tasks is greater than any negated status, so they end up last within their type,
	// even when they can be handed in.
	const auto getSortKey = [](const DATA_TASK_ITEM &task) {
		const TaskRow &row = *the<TaskCfg>().get(task.id);
		const bool requiresEquipment = row.content.kind == "equip_level";
		return std::make_tuple(task.status == eUnacceptable, row.type, requiresEquipment ? 1 : -task.status);
	};
	return getSortKey(a) < getSortKey(b);
}

bool isListed(const DATA_EVERYDAY_TASK_ITEM &task)
{
	// A task is hidden if it has no row, if its row names no function, or if its reward has been
	// claimed. A function id below 1 needs no unlocking, so such a task is listed without asking
	// Functions.
	const EverydayTaskRow *row = the<TaskCfg>().getEverydayTaskById(task.id);
	if(!row || !row->function_id || task.reward_state == EverydayTaskState::DELIVERED)
		return false;
	const bool needsFunction = *row->function_id >= 1;
	return !needsFunction || the<Functions>().isOpen(*row->function_id);
}
}

// Names of the layout's nodes that show the selected task. Each page has its own nodes.
struct TaskUI::DetailNodes {
	const char *name, *desc, *requirement, *count, *button, *rewards;
};
constexpr TaskUI::DetailNodes TaskUI::TASK_NODES{"ttfTaskName",	 "ttfTaskDesc", "ttfTaskRequirement",
												 "ttfTaskCount", "ttfFindPath", "nodeTaskReward"},
	TaskUI::EVERYDAY_NODES{"ttfEverydayTaskName",  "ttfEverydayTaskDesc",	  "ttfEverydayTaskRequirement",
						   "ttfEverydayTaskCount", "ttfEverydayTaskFindPath", "nodeEverydayTaskReward"};

std::vector<int> TaskUI::onPullData()
{
	the<TaskController>().queryEverydayTaskInfo();
	the<TargetController>().query_info();
	return replyCommandNumbers<EverydayTaskList, GrowthTargets>();
}

void TaskUI::initUI()
{
	onButton("onClose", [this] { hideDlg(); });
	tabs = Tab({.items = nodes<MenuItem>({"btnTask", "btnEverydayTask", "btnTarget"}),
				.labels = nodes<Label>({"ttfTask", "ttfEverydayTask", "ttfTarget"}),
				.views = nodes({"nodeTask", "nodeEverydayTask", "nodeTarget"})});

	// The order matters: fillEverydayTasks() needs the list that initEverydayTasks() creates, and
	// defaultSelectTab() needs both lists and the targets.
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
		// The id is copied and the screen isn't captured, so the delayed call doesn't depend on
		// this screen, which is closed by then.
		the<Scheduler>().delayCall([id = selectedTask] { the<TaskController>().findPathByTask(id); },
								   TaskController::SCREEN_CLOSE_SECONDS);
	});

	tasks = &List<DATA_TASK_ITEM>::createIn(node("nodeTaskList"),
											{.repeat_y = VISIBLE_TASKS, .direction = DIRECTION_VERTICAL});
	tasks->renderItemHandler = renderNpcTask;
	tasks->clickItemHandler = [this](const DATA_TASK_ITEM &task, ListTap tap) {
		// The sound belongs to the player's taps; a selection made by code stays silent.
		if(!tap.byCode)
			the<SoundManager>().playTabClickEffect();
		showTask(task);
	};

	std::vector<DATA_TASK_ITEM> listedTasks;
	// Tasks without a row are left out because sorting, rendering and showTask() all dereference
	// it.
	for(auto &[id, task] : the<TaskController>().getCurrentTasks())
		if(the<TaskCfg>().get(id))
			listedTasks.push_back(task);
	// The tasks arrive ordered by id, and the stable sort keeps that order among equal keys.
	std::stable_sort(listedTasks.begin(), listedTasks.end(), isListedBefore);

	const bool hasTasks = !listedTasks.empty();
	// Tasks that can't be accepted yet are sorted to the end, so the first entry tells whether
	// there is any other.
	const bool hasAvailableTask = hasTasks && listedTasks[0].status != eUnacceptable;
	showContentOrNote(node("nodeTask"), hasTasks);
	node("sprNoteTask").setVisible(hasAvailableTask);
	// Nothing else fills these nodes if the list is empty. Otherwise showTask() overwrites them
	// once the first task is selected.
	clearDetails(TASK_NODES);
	tasks->set_data(std::move(listedTasks));
	tasks->click_item(1);
}

void TaskUI::showTask(const DATA_TASK_ITEM &task)
{
	const TaskRow &row = *the<TaskCfg>().get(task.id);
	showDetails(TASK_NODES, row.name, row.desc, task.finish_count, task.required_count);
	// For a completed equipment task, the button leads to walkToTask(), which delivers the task
	// right away before the hero walks to the NPC. Hence the different text.
	const bool isHandedInHere = task.status == eDeliverable && row.content.kind == "equip_level";
	node<Label>(TASK_NODES.button).setText(text(isHandedInHere ? "task.status.to_deliver" : "task.status.taskfind"));
	showRewardSlots(
		node(TASK_NODES.rewards),
		{{RewardType::eExp, row.exp}, {RewardType::eCoin, row.coin}, {RewardType::eExperience, row.experience}});
	selectedTask = task.id;
}

// ---------------------------------------------------------------- daily tasks

void TaskUI::initEverydayTasks()
{
	onButton("onEverydayTaskMenuItem", [this] { onEverydayTaskMenuItem(); });
	everyday = &List<DATA_EVERYDAY_TASK_ITEM>::createIn(node("nodeEverydayTaskList"),
														{.repeat_y = VISIBLE_TASKS, .direction = DIRECTION_VERTICAL});
	everyday->renderItemHandler = renderEverydayTask;
	everyday->clickItemHandler = [this](const DATA_EVERYDAY_TASK_ITEM &task, ListTap tap) {
		if(!tap.byCode)
			the<SoundManager>().playTabClickEffect();
		showEverydayTask(task);
	};
}

void TaskUI::fillEverydayTasks()
{
	std::vector<DATA_EVERYDAY_TASK_ITEM> listedTasks;
	for(auto &task : the<TaskController>().getEverydayTaskInfo())
		if(isListed(task))
			listedTasks.push_back(task);
	// Claimed tasks are already filtered out. Equal states are ordered by id, and the first entry
	// then tells whether any task is finished.
	std::sort(listedTasks.begin(), listedTasks.end(), [](auto &a, auto &b) { // finished tasks come first
		return std::make_pair(-a.reward_state, a.id) < std::make_pair(-b.reward_state, b.id);
	});

	const bool hasTasks = !listedTasks.empty();
	const bool hasFinishedTask = hasTasks && listedTasks[0].reward_state == EverydayTaskState::FINISHED;
	showContentOrNote(node("nodeEverydayTask"), hasTasks);
	node("sprNoteEverydayTask").setVisible(hasFinishedTask);

	// This has to be read before the selection is reset below. On the first fill nothing is
	// selected yet, so no tap is ignored.
	const bool hadFinishedTask =
		selectedEverydayTask && selectedEverydayTask->reward_state == EverydayTaskState::FINISHED;
	if(hadFinishedTask && !hasFinishedTask)
		ignoreImpatientTap(*dialog()); // Ignore a tap meant for the last reward: the button now opens another screen.

	// If the new list is empty, the selection stays empty and the button does nothing. Otherwise
	// the click on the first row below sets it again.
	selectedEverydayTask = {};
	clearDetails(EVERYDAY_NODES);
	everyday->set_selected_item(0);
	everyday->set_data(std::move(listedTasks));
	everyday->refresh();
	everyday->click_item(1);
}

void TaskUI::showEverydayTask(const DATA_EVERYDAY_TASK_ITEM &task)
{
	const EverydayTaskRow &row = *the<TaskCfg>().getEverydayTaskById(task.id);
	showDetails(EVERYDAY_NODES, row.name, row.desc, task.times, row.condition);
	const bool isFinished = task.reward_state == EverydayTaskState::FINISHED;
	node<Label>(EVERYDAY_NODES.button)
		.setText(text(isFinished ? "task.status.can_get_reward" : "task.status.taskfind"));

	RewardItems rewards = rewardsStrToRewardItems(row.rewards);
	// The experience depends on the hero's level, so it isn't part of the reward string. A row
	// without base_exp counts as 0, and a result of 0 adds no slot; any other goes in front of the
	// remaining rewards.
	const int exp = calcExp(row.base_exp.value_or(0), the<RoleController>().get_lv());
	if(exp > 0)
		rewards.insert(rewards.begin(), RewardItem{RewardType::eExp, exp});
	showRewardSlots(node(EVERYDAY_NODES.rewards), rewards);
	selectedEverydayTask = task;
}

void TaskUI::onEverydayTaskMenuItem()
{
	// The selection is a copy of the task, so it remains valid when the controller receives a new
	// list.
	if(!selectedEverydayTask)
		return;
	const EverydayTaskRow *row = the<TaskCfg>().getEverydayTaskById(selectedEverydayTask->id);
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
	// While the function is closed, `targets` stays empty. That is what makes refresh() return
	// early and selectTab() pass over this page. The button is still registered, but without a
	// selected target it does nothing.
	const bool isOpen = the<RoleController>().is_function_open(FunctionIDS::Target);
	tabs.set_tab_visible(TARGETS, isOpen);
	if(isOpen)
		targets.emplace(node("nodeTargetList"), [this](const Target &target) { showTarget(target); });

	onButton("onTargetMenuItem", [this] {
		if(!selectedTarget)
			return;
		if(selectedTarget->isClaimable())
			the<TargetController>().take_target_reward(*selectedTarget->row);
		else
			goToFunction(selectedTarget->row->function_id);
	});
}

void TaskUI::refresh()
{
	if(!targets)
		return;

	// Must be evaluated before updateAndSelectTarget(), which can replace the selection through
	// showTarget().
	const bool hadClaimableTarget = selectedTarget && selectedTarget->isClaimable();
	if(hadClaimableTarget && !hasClaimableTarget())
		ignoreImpatientTap(*dialog()); // Ignore a tap meant for the last reward: the button now opens another screen.

	const bool hasTargets = targets->updateAndSelectTarget();
	showContentOrNote(node("nodeTarget"), hasTargets);
	node("sprNoteTarget").setVisible(hasClaimableTarget());
	// Without this, the button would still act on a target that is no longer listed.
	if(!hasTargets)
		selectedTarget = {};
}

void TaskUI::showTarget(const Target &target)
{
	selectedTarget = target;
	node<Label>("ttfTargetTitle").setText(target.row->title);
	node<Label>("ttfTargetDesc").setText(target.row->content);
	node<Label>("ttfTips").setText(target.row->tips);
	node("labelTargetBtnTitle1").setVisible(!target.isClaimable());
	node("labelTargetBtnTitle2").setVisible(target.isClaimable());
	showRewardSlots(node("nodeTargetReward"), rewardsStrToRewardItems(target.row->rewards));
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
	// The count is capped at the requirement: 7 of 5 is shown as 5/5 in green, 2 of 5 as 2/5 in
	// the ink colour.
	count.setText(fillPlaceholders("%d/%d", {std::min(finishedCount, requiredCount), requiredCount}));
	count.setColor(finishedCount < requiredCount ? INK : colorOnLightBackground(Color::GREEN));
}

void TaskUI::defaultSelectTab()
{
	const bool isOpenedByTracker = arg.recordAs<FindPathWish>();
	const DATA_TASK_ITEM *activeTask = isOpenedByTracker ? the<TaskController>().getCurrentActiveTask() : nullptr;
	// The tracker may also show a main task that can't be accepted yet. In that case, or if the
	// active task isn't in the list, the tab is chosen as for other callers.
	if(activeTask && activeTask->status != eUnacceptable) {
		const auto listedTasks = tasks->get_data();
		for(size_t i = 0; i < listedTasks.size(); i++)
			if(listedTasks[i].id == activeTask->id)
				return selectNpcTask(i + 1);
	}

	// A caller can ask for one of these two pages by number. No number, or a different one, leaves
	// the choice to selectTab().
	if(arg.number == TASKS || arg.number == EVERYDAY)
		tabs.set_cur_tab(*arg.number, true);
	else
		selectTab();
}

void TaskUI::selectNpcTask(int position)
{
	tabs.set_cur_tab(TASKS, true);
	// Rounds up to the page that contains the position: with 5 tasks per page, position 5 gives 9
	// / 5 = 1 and position 6 gives 10 / 5 = 2.
	tasks->set_page((position + VISIBLE_TASKS - 1) / VISIBLE_TASKS);
	tasks->click_item(position);
}

void TaskUI::selectTab()
{
	const auto npcTasks = tasks->get_data();
	if(std::any_of(npcTasks.begin(), npcTasks.end(), [](auto &it) { return it.status != eUnacceptable; }))
		return tabs.set_cur_tab(TASKS, true);

	// The daily page is only a preliminary choice here, as the check for targets below may still
	// replace it. If neither applies, the current tab stays as it is.
	const auto everydayTasks = everyday->get_data();
	if(!everydayTasks.empty())
		tabs.set_cur_tab(EVERYDAY, true);

	// A reward for a growth target is more important than a daily task that isn't finished.
	const bool hasFinishedTask = !everydayTasks.empty() && everydayTasks[0].reward_state == EverydayTaskState::FINISHED;
	if(!hasFinishedTask && targets && hasClaimableTarget())
		tabs.set_cur_tab(TARGETS, true);
}
