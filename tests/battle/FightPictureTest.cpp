#include "battle/FightPictureTest.h"

TEST_F(FightPictureTest, TwoHeroesAndFourBandits)
{
	constexpr int UPTURN = 30103, SWORD_LIGHT = 30202, BANDIT = 42000001;
	auto &spear = fighter(ObjType::eRole, 1, {330, 150}), &sword = fighter(ObjType::eRole, 4, {150, 110});
	auto &thrown = fighter(ObjType::eMonster, BANDIT, {440, 155});
	auto &struck = fighter(ObjType::eMonster, BANDIT, {620, 112});
	auto &dying = fighter(ObjType::eMonster, BANDIT, {520, 60});
	fighter(ObjType::eMonster, BANDIT, {860, 160}).turnLeft();
	for(Obj *bandit : {&thrown, &struck, &dying})
		bandit->turnLeft();
	const auto skill = [](int id) { return the<SkillCfg>().getSkillMoveLevel(id, 1, 1); };
	fight(0.35);
	ASSERT_TRUE(sword.launchSkillMove(*skill(SWORD_LIGHT)));
	fight(0.15);
	dying.forceDeath();
	ASSERT_TRUE(spear.launchSkillMove(*skill(UPTURN)));
	for(int i = 0; i < 120 && struck.getState() != ObjState::eHITTED; i++)
		fight(1.0 / 60);
	fight(0.05);
	look();
	keep("fight");
	EXPECT_EQ(thrown.getState(), ObjState::eFLOAT);
	EXPECT_EQ(struck.getState(), ObjState::eHITTED);
}
