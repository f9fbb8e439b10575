/*
 * Stages fights with the real figures and saves a picture of a chosen moment for people to look
 * at. Each test places its fighters, starts actions at set times with runFight in between, then
 * draws the stage and saves it. The checks confirm that the fighters are in the states the picture
 * is meant to show. The seconds between the steps decide what is visible, so changing one of them
 * changes the picture.
 */
#include "battle/FightPictureTest.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/Mount.h"

TEST_F(FightPictureTest, TwoHeroesAndFourBandits)
{
	constexpr int UPTURN = 30103, SWORD_LIGHT = 30202, BANDIT = 42000001;
	auto &spear = addFighter(ObjType::eRole, 1, {330, 150}), &sword = addFighter(ObjType::eRole, 4, {150, 110});
	auto &thrownBandit = addFighter(ObjType::eMonster, BANDIT, {440, 155});
	auto &hitBandit = addFighter(ObjType::eMonster, BANDIT, {620, 112});
	auto &dyingBandit = addFighter(ObjType::eMonster, BANDIT, {520, 60});
	addFighter(ObjType::eMonster, BANDIT, {860, 160}).turnLeft();
	for(Obj *bandit : {&thrownBandit, &hitBandit, &dyingBandit})
		bandit->turnLeft();

	const auto skill = [](int id) { return the<SkillCfg>().getSkillMoveLevel(id, 1, 1); };

	// The sword starts 0.15 s before the spear, so that both skills are under way in the same
	// picture.
	runFight(0.35);
	ASSERT_TRUE(sword.launchSkillMove(*skill(SWORD_LIGHT)));
	runFight(0.15);

	dyingBandit.forceDeath();
	ASSERT_TRUE(spear.launchSkillMove(*skill(UPTURN)));
	// Waits frame by frame, for 2 s at most, until the blow lands, and then 0.05 s more. The
	// picture thus catches the bandit in mid-hit without relying on the exact time of the blow.
	for(int i = 0; i < 120 && hitBandit.getState() != ObjState::eHITTED; i++)
		runFight(1.0 / 60);
	runFight(0.05);

	drawStage();
	savePicture("fight");

	EXPECT_EQ(thrownBandit.getState(), ObjState::eFLOAT);
	EXPECT_EQ(hitBandit.getState(), ObjState::eHITTED);
}

// Of four riders one stands, one gallops, one is hit and one has just been thrown off.
TEST_F(FightPictureTest, Riders)
{
	constexpr int HORSE = 42000803, LION = 42000804;
	// The mount is a fighter of its own at the same place as the hero. The cast to Mount isn't
	// checked, so the id must belong to a mount.
	const auto addRider = [&](int id, int mount, Vec2 at) -> Obj & {
		auto &hero = addFighter(ObjType::eRole, id, at);
		hero.riding.onMount(std::static_pointer_cast<Mount>(addFighter(ObjType::eMount, mount, at).shared_from_this()));
		return hero;
	};
	addRider(1, HORSE, {150, 170});
	auto &gallopingRider = addRider(2, LION, {250, 60});
	auto &hitRider = addRider(3, HORSE, {540, 180});
	auto &thrownRider = addRider(4, HORSE, {900, 60});
	auto &bandit = addFighter(ObjType::eMonster, 42000001, {950, 60});
	bandit.turnLeft();

	runFight(0.3);
	gallopingRider.walkTo({900, 60});
	// 1000 is the whole health of a hero and throws him off, while the 10 below only make the
	// other rider flinch. The strong hit comes 0.45 s before the picture, to catch the fall, and
	// the weak one 0.1 s.
	thrownRider.beAtk({bandit, HitType::eNormal, 1000});
	runFight(0.35);
	hitRider.beAtk({bandit, HitType::eNormal, 10});
	runFight(0.1);

	drawStage();
	savePicture("riders");

	EXPECT_EQ(thrownRider.getState(), ObjState::eFLOAT);
	EXPECT_EQ(gallopingRider.currentAnimation(), "runRide");
	EXPECT_EQ(hitRider.currentAnimation(), "hurtRide");
}

// The general's name, career, health bar and remaining seconds stand above him.
TEST_F(FightPictureTest, SummonedGeneral)
{
	auto &hero = addFighter(ObjType::eRole, 2, {300, 120});
	auto &general = static_cast<AssistNPC &>(addFighter(ObjType::eAssistNPC, 42000051, {500, 120}));
	general.setName("猴精", Color::PURPLE);
	general.setCareerIcon("common_roudun.png");
	// Longer than the 3 s of the fight, so that the general is still there in the picture.
	general.setDuration(12);
	// Half health, so that both the full and the empty part of the bar can be seen.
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
	const auto addBuff = [&](Obj &fighter, int id) {
		const SkillBuffRow &buff = *the<SkillCfg>().getSkillBuff(id);
		// A buff without an effect would leave its fighter unchanged in the picture, and nobody
		// might notice.
		EXPECT_GT(buff.effectResId, 0) << id;
		fighter.buffs.add({}, buff, hero);
	};

	addBuff(hero, 1);
	addBuff(addFighter(ObjType::eRole, 4, {280, 60}), 2);
	addBuff(addFighter(ObjType::eMonster, 42000001, {460, 120}), 3);
	addBuff(addFighter(ObjType::eMonster, 42000003, {640, 60}), 4);
	addBuff(addFighter(ObjType::eMonster, 42000001, {820, 120}), 5);
	addBuff(addFighter(ObjType::eMonster, 42000101, {980, 60}), 3);

	runFight(0.9);
	drawStage();
	savePicture("states");
}
