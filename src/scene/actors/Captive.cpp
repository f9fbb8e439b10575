#include "scene/actors/Captive.h"
#include "battle/show/BattleLines.h"
#include "config/Notations.h"
#include "core/Log.h"
#include "scene/ObjMgr.h"
#include "scene/Scene.h"
#include "scene/actors/InBattleNPC.h"
#include "scene/actors/Monster.h"
#include "scene/actors/MonsterEvents.h"

namespace {
constexpr float IN_FRONT = 150;
constexpr double HESITATES = 2; // seconds from the captive's release until he runs away
}

std::unique_ptr<Captive> Captive::create(Monster &guard, const std::string &initParam)
{
	std::vector<int> numbers = parseIntegers(initParam);
	if(numbers.empty()) {
		if(!initParam.empty())
			ccwarn("bad initStateParam:%s", initParam.c_str());
		return nullptr;
	}
	numbers.resize(5);
	const auto npc = std::static_pointer_cast<InBattleNPC>(the<ObjMgr>().create(ObjType::eInBattleNPC, numbers[0]));
	const bool left = guard.isFaceLeft();
	npc->setOrient(left ? ObjOrientation::eRight : ObjOrientation::eLeft);
	npc->setPosition(guard.position() + Vec2{left ? -IN_FRONT : IN_FRONT, 0});
	npc->actArea = guard.actArea;
	npc->escapeLineId = numbers[4];
	std::unique_ptr<Captive> made(new Captive(guard, npc));
	made->whenStriking = numbers[1];
	made->answer = numbers[2];
	made->whenFreed = numbers[3];
	return made;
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
	const bool answers = talk == guardSpoke;
	talk = idle;
	if(InBattleNPC *npc = getNpc(); npc && answers)
		if(const double seconds = sayLine(*npc, answer); seconds > 0) {
			talk = captiveSpoke;
			lineEndTime = Deadline::now() + seconds;
		}
}

void Captive::startBeatingDialog()
{
	if(talk != idle || !getNpc())
		return;
	if(const double seconds = sayLine(guard, whenStriking); seconds > 0) {
		talk = guardSpoke;
		lineEndTime = Deadline::now() + seconds;
	}
}

void Captive::release()
{
	joinScene(); // a bullet may hit the guard before the captive has joined the scene
	InBattleNPC *npc = getNpc();
	guard.setTarget(nullptr);
	guard.fixTarget = false;
	guard.side.enemyType.reset();
	if(npc) {
		npc->delayRushOut(HESITATES);
		sayLine(*npc, npc->escapeLineId);
		the<Event>().Trigger(INBATTLENPC_BE_RESCUED);
	}
	sayLine(guard, whenFreed);
}
