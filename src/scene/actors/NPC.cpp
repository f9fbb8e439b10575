#include "scene/actors/NPC.h"
#include "config/tables/NpcCfg.h"
#include "config/tables/TaskCfg.h"
#include "core/SoundManager.h"
#include "features/guide/GuideManager.h"
#include "features/task/NpcDialog.h"
#include "features/task/TaskController.h"
#include "hud/Conversation.h"
#include "scene/Scene.h"
#include "scene/actors/MainRole.h"

namespace {
// Resource ids of the signs above an NPC's head, by TaskStatus: available, in progress, ready to be handed in.
constexpr std::array TASK_SIGNS{31, 33, 32};
constexpr float SIGN_ABOVE_HEAD = 30;
}

std::shared_ptr<NPC> NPC::create(int id)
{
	const NpcRow *row = the<NpcCfg>().get(id);
	return std::make_shared<NPC>(id, row ? row->res_id : 0);
}

NPC::NPC(int id, int resId) : Obj(resId, ObjType::eNPC), id(id)
{
	mTpltID = id;
}

void NPC::initAfterResLoaded()
{
	Obj::initAfterResLoaded();
	for(size_t i = 0; i < marks.size(); i++) {
		const auto mark = std::make_shared<Graph>(TASK_SIGNS[i]);
		mark->setPosition(0, getResourceHeight() + SIGN_ABOVE_HEAD);
		mark->setDepth(1);
		mark->loadAnimate();
		mark->runDefaultAnimation();
		add(mark);
		marks[i] = mark;
	}
	taskSubscription = the<Event>().Register(ON_TASK_STATUS_CHANGE, [this] { updateNpcTaskState(); });
	updateNpcTaskState();
}

void NPC::onLeaveScene()
{
	taskSubscription = {};
	if(heroHere)
		hideConversation(); // the button would stay on the HUD when the hero goes to another town
	Obj::onLeaveScene();
}

// Returns the main task of the NPC, or any other task if there is none.
const DATA_TASK_ITEM *NPC::getCurTask() const
{
	const DATA_TASK_ITEM *firstTask = nullptr;
	for(const DATA_TASK_ITEM *task : the<TaskController>().getTasksByNpc(id)) {
		if(the<TaskCfg>().get(task->id)->type == TaskType::eMainTask)
			return task;
		if(!firstTask)
			firstTask = task;
	}
	return firstTask;
}

void NPC::updateNpcTaskState()
{
	const DATA_TASK_ITEM *task = getCurTask();
	for(size_t i = 0; i < marks.size(); i++)
		if(marks[i])
			marks[i]->setVisible(task && task->status == i);
}

void NPC::setMainRoleFindingPath(bool comes)
{
	heroComes = comes;
	if(comes)
		heroHere = false;
}

// If the player walks up to the NPC himself, a button offers a conversation. If a task has sent the hero, the dialog
// opens at once.
void NPC::step(double dt)
{
	if(!visible())
		return;
	Obj::step(dt);

	const MainRole *hero = scene() ? scene()->hero() : nullptr;
	const bool isHeroHere = hero && isPointPickNPC(hero->position());
	if(isHeroHere == heroHere)
		return;
	if(isHeroHere && heroComes && NpcDialog::isClosing())
		return; // wait until the previous dialog has closed

	heroHere = isHeroHere;
	if(!isHeroHere) {
		NpcDialog::hideDlg();
		hideConversation();
	} else if(heroComes) {
		heroComes = false;
		showNpcDlg();
	} else
		showConversationButton();
}

void NPC::showConversationButton()
{
	playNpcSound();
	showConversation([id = id] {
		hideConversation();
		if(!the<GuideManager>().isTeachingFeature())
			NpcDialog::showDlg(id);
	});
}

void NPC::showNpcDlg()
{
	hideConversation();
	NpcDialog::showDlg(id);
}

void NPC::playNpcSound() const
{
	const NpcRow *row = the<NpcCfg>().get(id);
	if(!row)
		return;
	the<SoundManager>().stopAllEffect();
	the<SoundManager>().playEffect("sound/npc/" + std::to_string(row->res_id) + ".mp3");
}

bool NPC::IsContainPoint(Vec2 point) const
{
	if(Graph::IsContainPoint(point))
		return true;
	const Vec2 localPoint = point - position() + Vec2{0, SIGN_ABOVE_HEAD};
	for(auto &mark : marks)
		if(mark && mark->visible() && static_cast<Graph &>(*mark).IsContainPoint(localPoint))
			return true;
	return false;
}
