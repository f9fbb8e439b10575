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
constexpr double SLIDES = 0.1; // seconds in which the dialog slides in or out
constexpr float HALF_WIDTH = 330; // half the width of an NPC's picture

// Texts and button for each status of a task.
constexpr struct {
	uint8_t status;
	const char *word, *button, *control;
	std::string TaskRow::*talk;
} STATES[] = {
	{eAcceptable, "task.status.acceptable", "task.btn.status.acceptable", "menuItemAccept", &TaskRow::start_talk},
	{eAccepted, "task.status.accepted", "task.btn.status.accepted", "menuItemContinue", &TaskRow::unfinished_talk},
	{eDeliverable, "task.status.deliverable", "task.btn.status.deliverable", "menuItemDeliver", &TaskRow::end_talk},
};

int getUrgency(const DATA_TASK_ITEM &task)
{
	const TaskRow *row = the<TaskCfg>().get(task.id);
	return row ? (row->type == TaskType::eMainTask ? 7 : 4) + task.status : 0;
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
	const std::string half = getHeadAndHalf(ObjType::eNPC, npcId).half;
	auto picture = std::make_shared<Sprite>(half);
	if(!picture->frame())
		ccerr("npc half res %s not found", half);
	picture->setAnchor({0.5f, 0});
	picture->setScale(-1, 1); // mirrored, so that the NPC looks at the text
	node("nodeNpc").add(picture);
	node<Label>("ttfNpcName").setText(row->name);
	dialog()->coversTown = true;
	taskId = findTaskToShow();
	the<TaskController>().setCurFindingPathTask(0);
	showTask();
	keepSubscription(the<Event>().Register(ON_TASK_ACCEPTED, [this](const DATA_TASK_ITEM &it) { onTaskAccepted(it); }));
	keepSubscription(the<Event>().Register(ON_TASK_STATUS_CHANGE, [this] { replaceOutdatedTask(); }));
	playSlide(true, [this] { node("nodeButtons").setVisible(true); });
}

// The NPC slides in from the side and the text from below, while the scene gets darker.
void NpcDialog::playSlide(bool isOpening, std::function<void()> onDone)
{
	constexpr int VEIL = 102;
	Node &figure = node("nodeNpc"), &content = node("nodeContent"), &veil = node("sprVeil"), &lamp = node("sprLamp");
	const Vec2 aside{-HALF_WIDTH * figure.scaleX(), 0}, below{0, -node("bg").size().height};
	if(isOpening) {
		figure.setPosition(figure.position() + aside);
		content.setPosition(below);
		veil.setOpacity(0);
		lamp.setOpacity(0);
	}
	for(Node *it : {&figure, &content, &veil, &lamp})
		it->stopActions();
	figure.run(moveBy(SLIDES, isOpening ? -aside : aside));
	veil.run(fadeTo(SLIDES, isOpening ? VEIL : 0));
	lamp.run(fadeTo(SLIDES, isOpening ? 255 : 0));
	content.run(sequence(moveTo(SLIDES, isOpening ? Vec2() : below), call(std::move(onDone))));
}

// The task for which the player came, else the NPC's most urgent one.
int NpcDialog::findTaskToShow() const
{
	const auto npcTasks = the<TaskController>().getTasksByNpc(npcId);
	const int wanted = the<TaskController>().getCurFindingPathTask();
	int best = 0, rank = 0;
	for(const DATA_TASK_ITEM *it : npcTasks) {
		if(it->id == wanted)
			return wanted;
		if(getUrgency(*it) > rank) {
			best = it->id;
			rank = getUrgency(*it);
		}
	}
	return best;
}

void NpcDialog::showTask()
{
	const auto &tasks = the<TaskController>().getCurrentTasks();
	const auto it = tasks.find(taskId);
	const TaskRow *row = it == tasks.end() ? nullptr : the<TaskCfg>().get(taskId);
	for(auto &state : STATES) {
		const bool fits = row && it->second.status == state.status;
		node(state.control).setVisible(fits);
		if(!fits)
			continue;
		node<Label>("ttfTaskName").setText(row->name);
		node<Label>("ttfTaskStatus").setText("（" + text(state.word) + "）");
		node("ttfTaskStatus").setX(node("ttfTaskName").position().x + node("ttfTaskName").size().width + 8);
		node<Label>("ttfBtnName").setText(text(state.button));
		node<Label>("ttfTalk").setText(row->*state.talk);
	}
	for(const char *name : {"ttfTaskName", "ttfTaskStatus", "ttfBtnName"})
		node(name).setVisible(row != nullptr);
	shownStatus = row ? it->second.status : 0;
	if(const NpcRow *who = row ? nullptr : the<NpcCfg>().get(npcId))
		node<Label>("ttfTalk").setText(who->conversation);
}

// Chooses the NPC's task again if the shown one was handed in, or its status has changed, while the dialog is open.
void NpcDialog::replaceOutdatedTask()
{
	const auto npcTasks = the<TaskController>().getTasksByNpc(npcId);
	if(hasStartedClosing || std::any_of(npcTasks.begin(), npcTasks.end(),
										[this](auto *it) { return it->id == taskId && it->status == shownStatus; }))
		return;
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
void NpcDialog::onTaskAccepted(const DATA_TASK_ITEM &it)
{
	hideDlg();
	const TaskRow *row = the<TaskCfg>().get(it.id);
	const BarrierRow *barrier = row ? the<BarrierCfg>().get(row->content.a) : nullptr;
	const ChapterRow *chapter = barrier ? the<ChapterCfg>().get(barrier->chapter_id) : nullptr;
	if(the<GuideManager>().getCurGuideInfo().guide || !chapter)
		return;
	const auto *info = the<Campaign>().getBarrierInfo(barrier->id);
	if(chapter->type == DungeonType::eElite &&
	   (!info || info->evaluation || !the<RoleController>().is_function_open(FunctionIDS::EliteDungeon)))
		return;
	the<TaskController>().findPathByTask(it.id);
}

bool NpcDialog::isClosing()
{
	const NpcDialog *open = getBuiltInstance();
	return open && open->hasStartedClosing;
}

void NpcDialog::hideDlg()
{
	NpcDialog *open = getBuiltInstance();
	if(!open || std::exchange(open->hasStartedClosing, true))
		return;
	open->node("nodeButtons").setVisible(false);
	open->playSlide(false, [open] { open->DialogUI::hideDlg(); });
}
