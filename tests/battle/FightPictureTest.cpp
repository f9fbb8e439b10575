#include "battle/FightPictureTest.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/Mount.h"

TEST_F(FightPictureTest, TwoHeroesAndFourBandits)
{
	constexpr int UPTURN = 30103, SWORD_LIGHT = 30202, BANDIT = 42000001;
	auto &spear = addFighter(ObjType::eRole, 1, {330, 150}), &sword = addFighter(ObjType::eRole, 4, {150, 110});
	auto &thrown = addFighter(ObjType::eMonster, BANDIT, {440, 155});
	auto &struck = addFighter(ObjType::eMonster, BANDIT, {620, 112});
	auto &dying = addFighter(ObjType::eMonster, BANDIT, {520, 60});
	addFighter(ObjType::eMonster, BANDIT, {860, 160}).turnLeft();
	for(Obj *bandit : {&thrown, &struck, &dying})
		bandit->turnLeft();
	const auto skill = [](int id) { return the<SkillCfg>().getSkillMoveLevel(id, 1, 1); };
	runFight(0.35);
	ASSERT_TRUE(sword.launchSkillMove(*skill(SWORD_LIGHT)));
	runFight(0.15);
	dying.forceDeath();
	ASSERT_TRUE(spear.launchSkillMove(*skill(UPTURN)));
	for(int i = 0; i < 120 && struck.getState() != ObjState::eHITTED; i++)
		runFight(1.0 / 60);
	runFight(0.05);
	drawStage();
	savePicture("fight");
	EXPECT_EQ(thrown.getState(), ObjState::eFLOAT);
	EXPECT_EQ(struck.getState(), ObjState::eHITTED);
}

// Of four riders one stands, one gallops, one is hit and one has just been thrown off.
TEST_F(FightPictureTest, Riders)
{
	constexpr int HORSE = 42000803, LION = 42000804;
	const auto rider = [&](int id, int mount, Vec2 at) -> Obj & {
		auto &hero = addFighter(ObjType::eRole, id, at);
		hero.riding.onMount(std::static_pointer_cast<Mount>(addFighter(ObjType::eMount, mount, at).shared_from_this()));
		return hero;
	};
	rider(1, HORSE, {150, 170});
	auto &rides = rider(2, LION, {250, 60}), &struck = rider(3, HORSE, {540, 180}), &dying = rider(4, HORSE, {900, 60});
	auto &bandit = addFighter(ObjType::eMonster, 42000001, {950, 60});
	bandit.turnLeft();
	runFight(0.3);
	rides.walkTo({900, 60});
	dying.beAtk({bandit, HitType::eNormal, 1000});
	runFight(0.35);
	struck.beAtk({bandit, HitType::eNormal, 10});
	runFight(0.1);
	drawStage();
	savePicture("riders");
	EXPECT_EQ(dying.getState(), ObjState::eFLOAT);
	EXPECT_EQ(rides.currentAnimation(), "runRide");
	EXPECT_EQ(struck.currentAnimation(), "hurtRide");
}

// The general's name, career, health bar and remaining seconds stand above him.
TEST_F(FightPictureTest, SummonedGeneral)
{
	auto &hero = addFighter(ObjType::eRole, 2, {300, 120});
	auto &general = static_cast<AssistNPC &>(addFighter(ObjType::eAssistNPC, 42000051, {500, 120}));
	general.setName("猴精", Color::PURPLE);
	general.setCareerIcon("common_roudun.png");
	general.setDuration(12);
	general.attr.hp = general.attr.hpLim / 2;
	runFight(3);
	drawStage();
	savePicture("general");
	EXPECT_TRUE(hero.scene());
}

// Each fighter shows the effect of a buff.
TEST_F(FightPictureTest, BuffEffects)
{
	auto &hero = addFighter(ObjType::eRole, 1, {100, 120});
	const auto give = [&](Obj &to, int id) {
		const SkillBuffRow &buff = *the<SkillCfg>().getSkillBuff(id);
		EXPECT_GT(buff.effectResId, 0) << id;
		to.buffs.add({}, buff, hero);
	};
	give(hero, 1);
	give(addFighter(ObjType::eRole, 4, {280, 60}), 2);
	give(addFighter(ObjType::eMonster, 42000001, {460, 120}), 3);
	give(addFighter(ObjType::eMonster, 42000003, {640, 60}), 4);
	give(addFighter(ObjType::eMonster, 42000001, {820, 120}), 5);
	give(addFighter(ObjType::eMonster, 42000101, {980, 60}), 3);
	runFight(0.9);
	drawStage();
	savePicture("states");
}
