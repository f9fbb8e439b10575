/*
 * Watches fighters perform their skills for 13500 frames. An event handler gathers the skills that
 * hit somebody, while each frame is searched for idle fighters in a wrong state. The gathered
 * skills must then equal the attack skills found in the tables, with none missing and none extra.
 */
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
	std::set<int> skillsThatHit;
	const auto subscription = the<Event>().Register(OBJ_BE_ATTACKED, [&](const Obj &attacker, const Obj &, double) {
		skillsThatHit.insert(attacker.skillMove->row.skill_id);
	});
	std::set<std::string> strayFighters; // idle fighters that don't stand visibly on the ground
	for(int frame = 0; frame < 450 * 30; frame++) {
		tick();
		for(const Obj *obj : the<Scene>().getObjs()) {
			// Fighters that are loading, acting or defeated may look different, so they are
			// skipped.
			if(!obj->isFightingObj() || !obj->isResLoaded() || obj->currentAct() || obj->attr.hp <= 0)
				continue;
			const bool isHidden = !obj->visible() || !obj->getArmature() || !obj->getArmature()->visible();
			if(isHidden || obj->getCurrentFloatingHeight() != 0 || obj->currentAnimation() != "stand")
				strayFighters.insert(std::to_string(obj->mRes.mId) + " " + obj->currentAnimation() +
									 (isHidden ? " hidden" : ""));
		}
	}
	EXPECT_EQ(strayFighters, std::set<std::string>());

	std::set<int> attackSkills;
	// The steps of a skill are numbered from 1, and the first missing one ends the loop. One
	// attack effect in any step is enough.
	for(auto &performer : listSkillPerformers())
		for(int id : performer.skills)
			for(int step = 1; const auto *move = the<SkillCfg>().getSkillMoveLevel(id, 1, step); step++)
				for(auto &effect : the<SkillCfg>().getEffects(*move))
					if(effect.actType == SkillEffectType::aWGAttack)
						attackSkills.insert(id);
	// Two empty sets would be equal too, so this makes sure that attack skills were found.
	EXPECT_GT(attackSkills.size(), 30u);
	EXPECT_EQ(skillsThatHit, attackSkills);
}
