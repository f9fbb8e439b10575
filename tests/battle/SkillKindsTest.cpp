/*
 * Performs skills whose effects are buffs, teleports, damage to all enemies or summons, and checks
 * the attributes, positions and fighters that result. Most tests go through perform, which
 * launches a move built from a list of effects and runs the scene for 0.6 s. Expected values
 * therefore describe the state after that time, and further calls of run add to it.
 */
#include "battle/BattleAuthority.h"
#include "battle/FightTest.h"
#include "battle/show/BattleShow.h"
#include "config/tables/MonsterCfg.h"
#include "scene/actors/Monster.h"

using enum SkillEffectType::Value;

// The kinds of skill effects that aren't hits.
class SkillKindsTest : public FightTest {
protected:
	// A monster and a role, so that the two are enemies by default.
	Obj &user = addFighter(ObjType::eMonster, {500, 50}), &target = addFighter(ObjType::eRole, {600, 50});
	void perform(const std::vector<Effect> &effects)
	{
		user.launchSkillMove(makeSkillMove(effects));
		run(0.6);
	}
};

TEST_F(SkillKindsTest, BuffCanDependOnAnAttributeOfEitherFighter)
{
	// "s" is the user of the skill and "t" its target. Half of the second one's hit point limit is
	// added to the first one's attack of 1000: "t", "s" gives the target 1000 + 4000 / 2 = 3000,
	// and "t", "t" gives him 1000 + 2400 / 2 = 2200.
	struct {
		const char *changes, *after;
		double users, targets; // the attack of both after the skill
	} cases[] = {{"t", "s", 1000, 3000}, {"t", "t", 1000, 2200}, {"s", "t", 2200, 1000}, {"s", "s", 3000, 1000}};
	user.attr.hpLim = 4000;
	target.attr.hpLim = 2400;
	for(auto &it : cases) {
		files.write("ini/skillBuff.ini", std::string("[1]\nattrOut=") + it.changes + "Attack\nattrIn=" + it.after +
											 "HpLim\nattrRate=50\nduration=1\n");
		perform({{.actType = aBuffStart, .actValue1 = "1", .actValue2 = "10001"}});
		EXPECT_EQ(user.attr.total_attack, it.users) << it.changes << it.after;
		EXPECT_EQ(target.attr.total_attack, it.targets) << it.changes << it.after;
		// Together with the 0.6 s in perform this outlasts the buff's duration of 1, so the next
		// case starts from 1000 again.
		run(1);
	}
	EXPECT_EQ(user.attr.total_attack, 1000);
}

TEST_F(SkillKindsTest, TeleportEndsInsideTheArea)
{
	scene.areas.current = Rect{0, 0, 700, 100};
	perform({{.actType = aSpaceMove, .actValue1 = "120"}});
	EXPECT_EQ(user.position().x, 620);
	// Another 120 would lead to 740, beyond the edge at 700.
	perform({{.actType = aSpaceMove, .actValue1 = "120"}});
	EXPECT_EQ(user.position().x, 664); // the whole body stays inside
	user.turnLeft();
	perform({{.actType = aSpaceMove, .actValue1 = "120"}});
	// Nothing is in the way to the left, so the full distance counts: 664 - 120.
	EXPECT_EQ(user.position().x, 544);
}

TEST_F(SkillKindsTest, LeapEndsBesideTheTarget)
{
	const auto leap =
		std::make_shared<SkillMove>(makeSkillMove({{.actType = aSpaceMove, .actValue1 = "90", .actValue2 = "1"}}));
	leap->aiTarget = target.getInstID();
	user.launchSkillMove(leap);
	run(0.2);
	EXPECT_TRUE(user.invulnerable.isRunning());
	EXPECT_TRUE(user.isVanished);
	// The target moves while the user is out of sight. The landing must follow him: 700 - 90 =
	// 610, at his new height.
	target.setPosition(700, 20);
	run(0.3);
	EXPECT_FALSE(user.isVanished);
	EXPECT_EQ(user.position(), (Vec2{610, 20}));
	EXPECT_FALSE(user.isFaceLeft());
}

TEST_F(SkillKindsTest, DamageToAllEnemiesKillsAllButABoss)
{
	MonsterRow row;
	row.monsterType = MonsterType::eBoss;
	row.hpLim = 400000;
	const auto boss = std::make_shared<Monster>(row);
	boss->attr.hp = 50000;
	boss->setPosition(800, 50);
	boss->loadAnimate();
	scene.objJoinScene(boss);
	target.launchSkillMove(makeSkillMove({{.actType = aDamageAllEnemies}}));
	run(0.1);
	EXPECT_EQ(user.attr.hp, 0);
	// The boss loses 40000, a tenth of his limit of 400000, instead of dying.
	EXPECT_EQ(boss->attr.hp, 10000);
	// The scene belongs to the fixture and outlives the local row the boss was made from, so he is
	// taken out first.
	scene.objLeaveScene(*boss);
}

TEST_F(SkillKindsTest, OnlyTheHostOfAFightSummonsMonsters)
{
	the<MonsterCfg>().load();
	scene.areas.current = Rect{0, 0, 900, 60};
	const auto call = [&] { perform({{.actType = aMonsterSummon, .actValue1 = "42000001", .actValue2 = "160,30"}}); };
	call();
	auto monsters = scene.findObjsByType(ObjType::eMonster);
	ASSERT_EQ(monsters.size(), 2u);
	// Counted from the user at {500, 50}, the offset leads to {660, 80}. The area ends at 60,
	// which limits the height.
	EXPECT_LT(monsters[1]->position().distance({660, 60}), 20); // the monster may have started to walk
	struct Mirror : BattleAuthority {
		// A client that doesn't decide the battle must not add monsters by itself, so the second
		// call leaves the number at 2.
		bool isBattleDecidedHere() const override { return false; }
	};
	scene.authority = std::make_shared<Mirror>();
	call();
	EXPECT_EQ(scene.findObjsByType(ObjType::eMonster).size(), 2u);
}

// On the host of a duel, every player is an enemy of all others.
TEST_F(SkillKindsTest, SummonedGeneralHasTheEnemiesOfHisSummoner)
{
	files.write("ini/monster.ini", "[7]\nres_id=1\nhp=100\n");
	the<MonsterCfg>().load();
	Obj &caller = addFighter(ObjType::eRole, {700, 50});
	caller.side.enemyType = target.side.enemyType = ObjType::eRole;
	caller.launchSkillMove(makeSkillMove({{.actType = aAssistNPCSummon, .actValue1 = "7,5,0", .actValue2 = "0,90,0"}}));
	run(0.1);
	const auto generals = scene.findObjsByType(ObjType::eAssistNPC);
	ASSERT_EQ(generals.size(), 1u);
	// The caller is a role as well, but he isn't among the enemies of his own general.
	EXPECT_EQ(scene.enemiesOf(*generals[0]), (std::vector{&user, &target}));
	// The general has no fixed side of his own: the change reaches him through his summoner, and
	// only the monster remains an enemy.
	caller.side.enemyType.reset(); // the round is over
	run(0.1);
	EXPECT_EQ(scene.enemiesOf(*generals[0]), std::vector{&user});
}

// Runs with a display, since there the general's figure has to load first.
TEST_F(SkillKindsTest, SummonedGeneralLeavesWhenHisTimeIsUp)
{
	files.write("ini/monster.ini", "[7]\nres_id=1\nhp=100\nwalk_speed=100\n");
	the<MonsterCfg>().load();
	the<ArmCache>().addResourceId(BODY);
	BattleShow show(stage(), stage());
	scene.show = &show;
	perform({{.actType = aAssistNPCSummon, .actValue1 = "7,2,0", .actValue2 = "0,90,0"}});
	const auto generals = scene.findObjsByType(ObjType::eAssistNPC);
	ASSERT_EQ(generals.size(), 1u);
	EXPECT_TRUE(generals[0]->isResLoaded());
	run(4);
	EXPECT_TRUE(scene.findObjsByType(ObjType::eAssistNPC).empty());
}
