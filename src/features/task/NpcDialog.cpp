#include "features/task/NpcDialog.h"
#include "config/tables/BarrierCfg.h"
#include "config/tables/ChapterCfg.h"
#include "config/tables/NpcCfg.h"
#include "config/tables/TaskCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "engine/Action.h"
#include "engine/Controls.h"
#include "features/dungeon/Campaign.h"
#include "features/guide/GuideManager.h"
#include "features/role/RoleController.h"
#include "features/task/TaskController.h"
#include "hud/OpenFunction.h"
#include "ui/Dialog.h"
#include "ui/Portraits.h"

namespace {
using enum TaskStatus::Value;

// Texts and button for each status of a task.
constexpr struct {
	uint8_t status;
	const char *statusText, *buttonText, *button;
	std::string TaskRow::*talk;
} TASK_STATES[] = {
	{eAcceptable, "task.status.acceptable", "task.btn.status.acceptable", "menuItemAccept", &TaskRow::start_talk},
	{eAccepted, "task.status.accepted", "task.btn.status.accepted", "menuItemContinue", &TaskRow::unfinished_talk},
	{eDeliverable, "task.status.deliverable", "task.btn.status.deliverable", "menuItemDeliver", &TaskRow::end_talk},
};

int getUrgency(const DATA_TASK_ITEM &task)
{
	const TaskRow *row = the<TaskCfg>().get(task.id);
	if(!row)
		return 0;
	// A task is more urgent the nearer it is to its end, but main tasks always come first.
	const int typeUrgency = row->type == TaskType::eMainTask ? 7 : 4;
	return typeUrgency + task.status;
}
}

void NpcDialog::showDlg(int npcId)
{
	if(the<Screens>().findScreen("DemonUI"))
		return the<TaskController>().markWalkInterrupted();
	if(!the<OpenFunction>().getNewlyOpenFunctionsNum())
		Screen::showDlg(npcId);
}

void NpcDialog::initUI()
{
	on("menuItemClose", [] { hideDlg(); });
	on("menuItemAcceptTask", [this] { acceptTask(); });
	on("menuItemDeliverTask", [this] { deliverTask(); });
	on("menuItemContinueTask", [this] { continueTask(); });

	const NpcRow *row = the<NpcCfg>().get(npcId);
	if(!row)
		return DialogUI::hideDlg();
	const std::string pictureFile = getHeadAndHalf(ObjType::eNPC, npcId).half;
	auto picture = std::make_shared<Sprite>(pictureFile);
	if(!picture->frame())
		ccerr("npc half res %s not found", pictureFile);
	picture->setAnchor({0.5f, 0});
	picture->setScale(-1, 1); // mirrored, so that the NPC looks at the text
	node("nodeNpc").add(picture);
	node<Label>("ttfNpcName").setText(row->name);
	dialog()->coversTown = true;

	taskId = findTaskToShow();
	the<TaskController>().setCurFindingPathTask(0);
	showTask();
	keepSubscription(
		the<Event>().Register(ON_TASK_ACCEPTED, [this](const DATA_TASK_ITEM &task) { onTaskAccepted(task); }));
	keepSubscription(the<Event>().Register(ON_TASK_STATUS_CHANGE, [this] { replaceOutdatedTask(); }));
	playSlide(true, [this] { node("nodeButtons").setVisible(true); });
}

// The NPC slides in from the side and the text from below, while the scene gets darker.
void NpcDialog::playSlide(bool isOpening, std::function<void()> onDone)
{
	constexpr double SECONDS = 0.1;
	constexpr float NPC_DISTANCE = 330; // half the width of an NPC's picture
	constexpr int VEIL_OPACITY = 102, LAMP_OPACITY = 255;
	Node &npc = node("nodeNpc"), &content = node("nodeContent"), &veil = node("sprVeil"), &lamp = node("sprLamp");
	const Vec2 npcWayOut{-NPC_DISTANCE * npc.scaleX(), 0};
	const Vec2 contentBelowScreen{0, -node("bg").size().height};

	if(isOpening) {
		npc.setPosition(npc.position() + npcWayOut);
		content.setPosition(contentBelowScreen);
		veil.setOpacity(0);
		lamp.setOpacity(0);
	}
	for(Node *part : {&npc, &content, &veil, &lamp})
		part->stopActions();
	npc.run(moveBy(SECONDS, isOpening ? -npcWayOut : npcWayOut));
	veil.run(fadeTo(SECONDS, isOpening ? VEIL_OPACITY : 0));
	lamp.run(fadeTo(SECONDS, isOpening ? LAMP_OPACITY : 0));
	content.run(sequence(moveTo(SECONDS, isOpening ? Vec2() : contentBelowScreen), call(std::move(onDone))));
}

// The task for which the player came, else the NPC's most urgent one.
int NpcDialog::findTaskToShow() const
{
	const int followedTask = the<TaskController>().getCurFindingPathTask();
	int mostUrgentTask = 0, highestUrgency = 0;
	for(const DATA_TASK_ITEM *task : the<TaskController>().getTasksByNpc(npcId)) {
		if(task->id == followedTask)
			return followedTask;
		const int urgency = getUrgency(*task);
		if(urgency > highestUrgency) {
			mostUrgentTask = task->id;
			highestUrgency = urgency;
		}
	}
	return mostUrgentTask;
}

void NpcDialog::showTask()
{
	const auto &tasks = the<TaskController>().getCurrentTasks();
	const auto it = tasks.find(taskId);
	const TaskRow *row = it == tasks.end() ? nullptr : the<TaskCfg>().get(taskId);
	const bool hasTask = row != nullptr;
	shownStatus = hasTask ? it->second.status : 0;

	for(auto &state : TASK_STATES) {
		const bool isCurrentState = hasTask && state.status == shownStatus;
		node(state.button).setVisible(isCurrentState);
		if(!isCurrentState)
			continue;
		node<Label>("ttfTaskName").setText(row->name);
		node<Label>("ttfTaskStatus").setText("（" + text(state.statusText) + "）");
		node("ttfTaskStatus").setX(node("ttfTaskName").position().x + node("ttfTaskName").size().width + 8);
		node<Label>("ttfBtnName").setText(text(state.buttonText));
		node<Label>("ttfTalk").setText(row->*state.talk);
	}
	for(const char *name : {"ttfTaskName", "ttfTaskStatus", "ttfBtnName"})
		node(name).setVisible(hasTask);

	if(hasTask)
		return;
	if(const NpcRow *npc = the<NpcCfg>().get(npcId))
		node<Label>("ttfTalk").setText(npc->conversation);
}

// Chooses the NPC's task again if the shown one was handed in, or its status has changed, while the dialog is open.
void NpcDialog::replaceOutdatedTask()
{
	if(hasStartedClosing)
		return;
	for(const DATA_TASK_ITEM *task : the<TaskController>().getTasksByNpc(npcId)) {
		const bool isUpToDate = task->id == taskId && task->status == shownStatus;
		if(isUpToDate)
			return;
	}
	taskId = findTaskToShow();
	showTask();
}

// ---------------------------------------------------------------- the player's answers

void NpcDialog::acceptTask()
{
	if(taskId)
		the<TaskController>().acceptTask(taskId);
}

void NpcDialog::deliverTask()
{
	if(taskId)
		the<TaskController>().deliverTask(taskId);
	hideDlg();
}

void NpcDialog::continueTask()
{
	if(hasStartedClosing) // A second tap would hand the task in again.
		return;
	const auto &tasks = the<TaskController>().getCurrentTasks();
	const auto it = tasks.find(taskId);
	if(it == tasks.end())
		return hideDlg();
	if(it->second.status == eAcceptable)
		return acceptTask();
	if(it->second.status == eDeliverable)
		return deliverTask();

	hideDlg();
	the<TaskController>().findPathByTask(taskId);
}

// After taking a task the hero walks to its barrier. Exceptions: a tutorial is running, or the barrier is an elite one
// that has been won already or isn't available yet.
void NpcDialog::onTaskAccepted(const DATA_TASK_ITEM &task)
{
	hideDlg();

	const TaskRow *row = the<TaskCfg>().get(task.id);
	const BarrierRow *barrier = row ? the<BarrierCfg>().get(row->content.a) : nullptr;
	const ChapterRow *chapter = barrier ? the<ChapterCfg>().get(barrier->chapter_id) : nullptr;
	if(the<GuideManager>().getCurGuideInfo().guide || !chapter)
		return;

	if(chapter->type == DungeonType::eElite) {
		const auto *info = the<Campaign>().getBarrierInfo(barrier->id);
		const bool isAvailable = info && the<RoleController>().is_function_open(FunctionIDS::EliteDungeon);
		const bool isWon = info && info->evaluation != 0;
		if(!isAvailable || isWon)
			return;
	}
	the<TaskController>().findPathByTask(task.id);
}

bool NpcDialog::isClosing()
{
	const NpcDialog *openDialog = getBuiltInstance();
	return openDialog && openDialog->hasStartedClosing;
}

void NpcDialog::hideDlg()
{
	NpcDialog *openDialog = getBuiltInstance();
	if(!openDialog || openDialog->hasStartedClosing)
		return;
	openDialog->hasStartedClosing = true;
	openDialog->node("nodeButtons").setVisible(false);
	constexpr bool KEEP_TEXTURES = true; // the player often goes straight on to the next screen
	openDialog->playSlide(false, [openDialog] { openDialog->DialogUI::hideDlg(KEEP_TEXTURES); });
}
