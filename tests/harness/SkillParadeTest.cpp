#include "harness/SkillParade.h"
#include "GameTest.h"
#include "battle/BattleEvent.h"
#include "battle/fighter/Obj.h"
#include "battle/skill/SkillMove.h"
#include "config/tables/ResCfg.h"
#include "scene/Scene.h"
#include <set>

class SkillParadeTest : public GameTest {
protected:
	SkillParadeTest() : GameTest(nullptr, {{"testScene", "skills"}}) {}
};

TEST_F(SkillParadeTest, EveryAttackHitsADummyAndAllFightersStandUpAgain)
{
	std::set<int> reached;
	const auto subscription = the<Event>().Register(
		OBJ_BE_ATTACKED, [&](const Obj &by, const Obj &, double) { reached.insert(by.skillMove->row.skill_id); });
	std::set<std::string> odd; // idle fighters that don't stand visibly on the ground
	for(int frame = 0; frame < 450 * 30; frame++) {
		tick();
		for(const Obj *obj : the<Scene>().getObjs()) {
			if(!obj->isFightingObj() || !obj->isResLoaded() || obj->currentAct() || obj->attr.hp <= 0)
				continue;
			const bool hidden = !obj->visible() || !obj->getArmature() || !obj->getArmature()->visible();
			if(hidden || obj->getCurrentFloatingHeight() != 0 || obj->currentAnimation() != "stand")
				odd.insert(std::to_string(obj->mRes.mId) + " " + obj->currentAnimation() + (hidden ? " hidden" : ""));
		}
	}
	EXPECT_EQ(odd, std::set<std::string>());
	const std::set<int> striking = [] {
		std::set<int> all;
		for(auto &performer : listSkillPerformers())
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
