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
	const auto made = std::make_shared<InBattleNPC>(row ? row->res_id : monId);
	if(row) {
		made->drops = &row->monDrop;
		made->beAtkRect = row->getHittableArea();
	}
	return made;
}

InBattleNPC::InBattleNPC(int resId) : Obj(resId, ObjType::eInBattleNPC)
{
	attr.hp = 1;
}

// A blow only makes the captive flinch. He loses no life.
void InBattleNPC::takeBlow(const Blow &blow)
{
	const auto &move = blow.attacker.skillMove;
	const double hold = move ? move->row.givenOCTime : 0;
	const auto *hurt = currentActAs<Hurt>();
	if(hold >= 0)
		flinch(blow.attacker.hits.hurtSuffix, hurt && hurt->isFlinching() ? hurt->push : Slide(), hold);
}

void InBattleNPC::delayRushOut(double seconds)
{
	constexpr double RUNS = 300;
	callLater(seconds, [this] {
		mSpeed = RUNS;
		rushOut();
		dropRewards();
	});
}

// In the drop table, each group of rewards drops at a certain percentage of the maximum life. With a maximum of 0, all
// groups drop in a single call.
void InBattleNPC::dropRewards()
{
	DropState fresh;
	if(drops && authority().isBattleDecidedHere())
		for(const DropRow &drop : calcDropItemWithHp(1, 0, 0, *drops, {}, fresh, the<GameRandom>()))
			DropItem::dropFrom(*this, drop);
}
