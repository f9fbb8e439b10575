#include "scene/actors/InBattleNPC.h"
#include "battle/BattleAuthority.h"
#include "battle/fighter/Acts.h"
#include "battle/skill/SkillMove.h"
#include "config/tables/MonsterCfg.h"
#include "core/Log.h"
#include "scene/actors/DropItem.h"

std::shared_ptr<InBattleNPC> InBattleNPC::create(int monId)
{
	const MonsterRow *row = the<MonsterCfg>().get(monId);
	if(!row)
		ccwarn("InBattleNPC create with bad monId:%d", monId);
	const auto npc = std::make_shared<InBattleNPC>(row ? row->res_id : monId);
	if(row) {
		npc->drops = &row->monDrop;
		npc->beAtkRect = row->getHittableArea();
	}
	return npc;
}

InBattleNPC::InBattleNPC(int resId) : Obj(resId, ObjType::eInBattleNPC)
{
	attr.hp = 1;
}

// A blow only makes the captive flinch. He loses no life.
void InBattleNPC::takeBlow(const Blow &blow)
{
	const auto &move = blow.attacker.skillMove;
	const double flinchSeconds = move ? move->row.givenOCTime : 0;
	if(flinchSeconds < 0)
		return;
	const auto *hurt = currentActAs<Hurt>();
	const bool isAlreadyFlinching = hurt && hurt->isFlinching();
	flinch(blow.attacker.hits.hurtSuffix, isAlreadyFlinching ? hurt->push : Slide(), flinchSeconds);
}

void InBattleNPC::delayRushOut(double seconds)
{
	constexpr double RUN_SPEED = 300;
	callLater(seconds, [this] {
		mSpeed = RUN_SPEED;
		rushOut();
		dropRewards();
	});
}

// In the drop table, each group of rewards drops at a certain percentage of the maximum life. With a maximum of 0, all
// groups drop in a single call.
void InBattleNPC::dropRewards()
{
	if(!drops || !authority().isBattleDecidedHere())
		return;
	DropState nothingDropped;
	for(const DropRow &drop : calcDropItemWithHp(1, 0, 0, *drops, {}, nothingDropped, the<GameRandom>()))
		DropItem::dropFrom(*this, drop);
}
