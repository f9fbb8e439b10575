/*
 * Binds an NPC to the monster that guards him, from his creation out of a parameter string to his
 * release. Until he joins the scene, pendingNpc holds him; afterwards he is found only as the
 * guard's target, so that target has to stay fixed until release(). The dialog starts when the
 * guard strikes, and step() moves it on whenever the current line has ended.
 */
#include "scene/actors/Captive.h"
#include "battle/show/BattleLines.h"
#include "config/Notations.h"
#include "core/Log.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/actors/InBattleNPC.h"
#include "scene/actors/Monster.h"
#include "scene/actors/MonsterEvents.h"

std::unique_ptr<Captive> Captive::create(Monster &guard, const std::string &initParam)
{
	constexpr float DISTANCE_FROM_GUARD = 150;
	std::vector<int> numbers = parseIntegers(initParam);
	if(numbers.empty()) {
		if(!initParam.empty())
			ccwarn("bad initStateParam:%s", initParam.c_str());
		return nullptr;
	}
	// Missing numbers become 0 and surplus ones are dropped: 7 and 12 alone turn into 7, 12, 0, 0,
	// 0.
	numbers.resize(5);

	const auto npc = std::static_pointer_cast<InBattleNPC>(the<ObjMgr>().create(ObjType::eInBattleNPC, numbers[0]));
	const bool isToTheLeft = guard.isFaceLeft();
	// The captive stands on the side that the guard faces, and looks back at him.
	npc->setOrient(isToTheLeft ? ObjOrientation::eRight : ObjOrientation::eLeft);
	npc->setPosition(guard.position() + Vec2{isToTheLeft ? -DISTANCE_FROM_GUARD : DISTANCE_FROM_GUARD, 0});
	npc->actArea = guard.actArea;
	npc->escapeLineId = numbers[4];

	std::unique_ptr<Captive> captive(new Captive(guard, npc));
	captive->whenStriking = numbers[1];
	captive->answer = numbers[2];
	captive->whenFreed = numbers[3];
	return captive;
}

Captive::Captive(Monster &guard, std::shared_ptr<InBattleNPC> npc) : guard(guard), pendingNpc(std::move(npc))
{
	guard.side.enemyType = ObjType::eInBattleNPC;
	guard.fixTarget = true;
}

InBattleNPC *Captive::getNpc() const
{
	return dynamic_cast<InBattleNPC *>(guard.getTarget());
}

void Captive::joinScene()
{
	if(!pendingNpc || !guard.scene())
		return;
	guard.scene()->objJoinScene(pendingNpc);
	guard.setTarget(pendingNpc.get());
	pendingNpc = nullptr;
}

void Captive::step()
{
	joinScene();
	if(talk == idle || Deadline::now() <= lineEndTime)
		return;

	const bool isAnswerDue = talk == guardSpoke;
	// Reset before the answer, because sayDialogLine leaves the state alone if a line takes no
	// time. The dialog is then over, and the next strike can start a new one.
	talk = idle;
	InBattleNPC *npc = getNpc();
	if(npc && isAnswerDue)
		sayDialogLine(*npc, answer, captiveSpoke);
}

void Captive::sayDialogLine(Obj &speaker, int lineId, Talk newTalk)
{
	const double seconds = sayLine(speaker, lineId);
	if(seconds <= 0)
		return;
	talk = newTalk;
	lineEndTime = Deadline::now() + seconds;
}

void Captive::startBeatingDialog()
{
	if(talk == idle && getNpc())
		sayDialogLine(guard, whenStriking, guardSpoke);
}

void Captive::release()
{
	constexpr double RUN_DELAY_SECONDS = 2;
	joinScene(); // a bullet may hit the guard before the captive has joined the scene
	// Fetched before the target is cleared, since getNpc() reads it from there.
	InBattleNPC *npc = getNpc();
	guard.setTarget(nullptr);
	guard.fixTarget = false;
	guard.side.enemyType.reset();

	if(npc) {
		npc->delayRushOut(RUN_DELAY_SECONDS);
		sayLine(*npc, npc->escapeLineId);
		the<Event>().Trigger(INBATTLENPC_BE_RESCUED);
	}
	sayLine(guard, whenFreed);
}
