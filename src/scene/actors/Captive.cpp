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
constexpr double HESITATES = 2; // seconds until the captive runs away
}

std::unique_ptr<Captive> Captive::seize(Monster &guard, const std::string &param)
{
	std::vector<int> numbers = parseIntegers(param);
	if(numbers.empty()) {
		if(!param.empty())
			ccwarn("bad initStateParam:%s", param.c_str());
		return nullptr;
	}
	numbers.resize(5);
	const auto npc = std::static_pointer_cast<InBattleNPC>(the<ObjMgr>().create(ObjType::eInBattleNPC, numbers[0]));
	const bool left = guard.isFaceLeft();
	npc->setOrient(left ? ObjOrientation::eRight : ObjOrientation::eLeft);
	npc->setPosition(guard.position() + Vec2{left ? -IN_FRONT : IN_FRONT, 0});
	npc->actArea = guard.actArea;
	npc->escapeLine = numbers[4];
	std::unique_ptr<Captive> made(new Captive(guard, npc));
	made->whenStriking = numbers[1];
	made->answer = numbers[2];
	made->whenFreed = numbers[3];
	return made;
}

Captive::Captive(Monster &guard, std::shared_ptr<InBattleNPC> npc) : guard(guard), arrives(std::move(npc))
{
	guard.side.enemyType = ObjType::eInBattleNPC;
	guard.fixTarget = true;
}

InBattleNPC *Captive::held() const
{
	return dynamic_cast<InBattleNPC *>(guard.getTarget());
}

void Captive::arrive()
{
	if(!arrives || !guard.scene())
		return;
	guard.scene()->objJoinScene(arrives);
	guard.setTarget(arrives.get());
	arrives = nullptr;
}

void Captive::step()
{
	arrive();
	if(talk == idle || Deadline::now() <= until)
		return;
	const bool answers = talk == guardSpoke;
	talk = idle;
	if(InBattleNPC *npc = held(); npc && answers)
		if(const double seconds = sayLine(*npc, answer); seconds > 0) {
			talk = captiveSpoke;
			until = Deadline::now() + seconds;
		}
}

void Captive::struck()
{
	if(talk != idle || !held())
		return;
	if(const double seconds = sayLine(guard, whenStriking); seconds > 0) {
		talk = guardSpoke;
		until = Deadline::now() + seconds;
	}
}

void Captive::free()
{
	arrive(); // a bullet may hit the guard before the captive has joined the scene
	InBattleNPC *npc = held();
	guard.setTarget(nullptr);
	guard.fixTarget = false;
	guard.side.enemyType.reset();
	if(npc) {
		npc->delayRushOut(HESITATES);
		sayLine(*npc, npc->escapeLine);
		the<Event>().Trigger(INBATTLENPC_BE_RESCUED);
	}
	sayLine(guard, whenFreed);
}
