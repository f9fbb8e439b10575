#include "harness/SkillParade.h"
#include "GameTest.h"
#include "battle/BattleEvent.h"
#include "battle/fighter/Obj.h"
#include "battle/skill/SkillMove.h"
#include <set>

class SkillParadeTest : public GameTest {
protected:
	SkillParadeTest() : GameTest(nullptr, {{"testScene", "skills"}}) {}
};

TEST_F(SkillParadeTest, AllThatStrikesReachesADummy)
{
	std::set<int> reached;
	const auto hear = the<Event>().Register(
		OBJ_BE_ATTACKED, [&](const Obj &by, const Obj &, double) { reached.insert(by.skillMove->row.skill_id); });
	tick(260);
	const std::set<int> striking = [] {
		std::set<int> all;
		for(auto &performer : skillPerformers())
			for(int id : performer.skills)
				for(int step = 1; const auto *move = the<SkillCfg>().getSkillMoveLevel(id, 1, step); step++)
					for(auto &effect : the<SkillCfg>().getEffects(*move))
						if(effect.actType == SkillEffectType::aWGAttack)
							all.insert(id);
		return all;
	}();
	EXPECT_GT(striking.size(), 30u);
	EXPECT_EQ(reached, striking);
}
