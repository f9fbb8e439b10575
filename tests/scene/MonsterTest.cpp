/*
 * Checks how monsters join a fight, choose their moves, guard captives, rage, die, drop loot and
 * come back. banditRow describes a plain monster of which a test alters a few fields; addMonster
 * places it, applies the map properties and starts its brain. Then run lets time pass, and the
 * test looks at health, states or events. Monsters and heroes start with 10000 health, so a lower
 * value shows that somebody was hurt.
 */
#include "scene/actors/Monster.h"
#include "battle/BattleEvent.h"
#include "battle/FightTest.h"
#include "battle/fighter/Acts.h"
#include "battle/show/BattleShow.h"
#include "config/tables/MonsterCfg.h"
#include "engine/Audio.h"
#include "scene/actors/InBattleNPC.h"
#include "scene/actors/MonsterEvents.h"
#include "scene/brains/MonsterBrain.h"

using enum SkillEffectType::Value;
using enum ObjState::Value;

// Monsters with their own brains against a hero who just stands there. Skill 1 reaches 200 units ahead.
class MonsterTest : public FightTest {
protected:
	MonsterTest() { makeSkillMove({{.actType = aWGAttack, .actValue2 = "0.1", .time = 0.2}}); }

	static MonsterRow banditRow()
	{
		MonsterRow row;
		// Replaces just the BattleAttr part of the row; the fields below are added to it.
		static_cast<BattleAttr &>(row) = plainAttributes();
		row.id = 42000001;
		row.monsterType = MonsterType::eNormal;
		row.res_id = BODY;
		row.walkSpeed = 200;
		row.vision = 600;
		// At 100 neither attacking nor following is left to chance. The tests that need a passive
		// monster set these to 0.
		row.atkProbality = row.followProbality = 100;
		row.atkPeriod = row.actionPeriod = 0.5;
		row.patrolLength = 200;
		row.beAtkRangeX = 60;
		row.beAtkRangeY = 70;
		row.skill = {{1, 100}};
		// The sum of the weights in skill, here the 100 of the single skill 1.
		row.skillTotalP = 100;
		return row;
	}

	Monster &addMonster(const MonsterRow &row, Vec2 at, SceneConfig config = {})
	{
		the<ArmCache>().addResourceId(BODY);
		// The monster gets the copy in rows, not the caller's row, so a test can alter its row for
		// the next monster without changing this one.
		const auto monster = std::make_shared<Monster>(rows.emplace_back(row));
		monster->loadAnimate();
		monster->setPosition(at);
		monster->actArea = AREA;
		monster->turnLeft();
		monster->initSceneConfig(std::move(config));
		scene.objJoinScene(monster);
		// Comes last: by now the monster has its place, its area and its configuration, and it is
		// in the scene.
		monster->brain->start();
		return *monster;
	}

	static constexpr Rect AREA{0, 0, 1000, 150};
	static SkillBuffRow burning(double seconds) // takes 100 health, spread over this time
	{
		SkillBuffRow buff;
		buff.buffTargetAttrStr = "Hp";
		buff.attrValue = -100;
		buff.duration = seconds;
		buff.affectType = 1;
		return buff;
	}

	// A deque leaves its elements where they are when more are added at the end, so a reference to
	// an earlier row stays valid.
	std::deque<MonsterRow> rows;
};

TEST_F(MonsterTest, MonsterEntersTheFightAsConfiguredInTheMap)
{
	using namespace MonsterInitState;
	struct Case {
		MonsterInitState::Value state;
		const char *param;
		bool isHidden; // until the monster enters the fight
		double secondsUntilHit; // the monster attacks within this time; 0 if it waits until it is hit
	};
	// The parameter can change the behaviour: an inactive monster without one wakes up by itself,
	// but with "1" it sleeps until it is hit.
	const Case cases[] = {{eNormal, "", false, 5},	  {eInactive, "", false, 5},
						  {eInactive, "1", false, 0}, {eOutOfView, "", true, 8},
						  {eOutOfView, "1", true, 8}, {eOutOfViewWalkIn, "", false, 10},
						  {eStand, "", false, 0},	  {eShowUp, "", false, 5},
						  {eFallIn, "0", true, 8},	  {eJumpFromUpsideArea, "", true, 8}};
	scene.areas.current = AREA;
	for(const Case &expected : cases) {
		SCOPED_TRACE(expected.state);
		auto &hero = addFighter(ObjType::eRole, {300, 70});
		auto &monster = addMonster(banditRow(), {600, 70},
								   {{"initState", std::to_string(expected.state)}, {"initStateParam", expected.param}});
		EXPECT_EQ(monster.visible(), !expected.isHidden);

		const auto isHeroHurt = [&] { return hero.attr.hp < 10000; };
		// Stops at the first hit. With a limit of 0 the loop doesn't run at all, and the part
		// below tests the waiting.
		for(double seconds = 0; seconds < expected.secondsUntilHit && !isHeroHurt(); seconds += 0.1) {
			run(0.1);
			EXPECT_EQ(scene.areaMonsterNum(), 1); // it counts even before it has landed, so the fight isn't over
		}
		EXPECT_EQ(isHeroHurt(), expected.secondsUntilHit > 0);
		EXPECT_TRUE(monster.visible());
		EXPECT_TRUE(AREA.contains(monster.position()));
		// By the time it has hurt the hero, the monster must have landed.
		EXPECT_EQ(monster.getCurrentFloatingHeight(), 0);

		const bool waitsForAHit = expected.secondsUntilHit == 0;
		if(waitsForAHit) {
			// First 3 s without an attack show that the monster really waits; then a hit of a
			// single point has to wake it.
			run(3);
			EXPECT_FALSE(isHeroHurt());
			monster.beAtk({hero, HitType::eNormal, 1});
			run(6);
			EXPECT_TRUE(isHeroHurt());
		}
		// Removes both fighters, so the next case starts with an empty scene. hero and monster
		// must not be used after this.
		scene.clear();
	}
}

TEST_F(MonsterTest, CannotBeHitWhileFallingIn)
{
	scene.areas.current = AREA;
	const auto &hero = addFighter(ObjType::eRole, {500, 70});
	const auto &monster =
		addMonster(banditRow(), {600, 70}, {{"initState", std::to_string(MonsterInitState::eFallIn)}});

	// The monster is invisible at first. The check belongs to the moment when it can be seen but
	// is still in the air.
	while(!monster.visible())
		run(0.1);
	EXPECT_GT(monster.getCurrentFloatingHeight(), 0);
	EXPECT_TRUE(scene.enemiesOf(hero).empty());

	run(2);
	EXPECT_EQ(scene.enemiesOf(hero).size(), 1u);
}

// A captive can't die. The first hit that hurts his guard frees him, and the guard then attacks the hero.
TEST_F(MonsterTest, HurtingTheGuardFreesHisCaptive)
{
	scene.areas.current = AREA;
	int rescued = 0;
	const auto subscription = the<Event>().Register(INBATTLENPC_BE_RESCUED, [&] { rescued++; });
	auto &hero = addFighter(ObjType::eRole, {200, 70});
	// The captive is made from this table row; its id is the first number in initStateParam.
	files.write("ini/monster.ini",
				"[42030001]\nres_id=1\nbe_atk_range_x=60\nbe_atk_range_y=70\nmon_drop=100#[{2,0,10,1}]\n");
	the<MonsterCfg>().load();

	auto &guard = addMonster(banditRow(), {600, 70}, {{"initState", "3"}, {"initStateParam", "42030001,11,12,13,14"}});
	run(4);
	const auto captives = scene.findObjsByType(ObjType::eInBattleNPC);
	ASSERT_EQ(captives.size(), 1u);
	// The captive stands 150 units in front of the guard, who looks to the left: 600 - 150 = 450.
	EXPECT_EQ(captives[0]->position(), (Vec2{450, 70}));
	EXPECT_EQ(captives[0]->attr.hp, 1);
	EXPECT_EQ(hero.attr.hp, 10000);
	EXPECT_EQ(guard.getTarget(), captives[0]);

	const SkillBuffRow burn = burning(2);
	// The burn would take 100 health from a captive who has 1, yet he must survive this as well as
	// the guard's blows.
	captives[0]->buffs.add(guard.getInstID(), burn, guard);
	run(4);
	EXPECT_NEAR(captives[0]->attr.hp, 1, 0.001);

	// A dodged attack doesn't hurt the guard, so it frees nobody.
	guard.beAtk({hero, HitType::eDodge, 0});
	EXPECT_EQ(rescued, 0);
	guard.beAtk({hero, HitType::eNormal, 10});
	EXPECT_EQ(rescued, 1);

	run(8);
	EXPECT_TRUE(scene.findObjsByType(ObjType::eInBattleNPC).empty());
	EXPECT_LT(hero.attr.hp, 10000);

	auto &otherGuard = addMonster(banditRow(), {600, 70}, {{"initState", "3"}, {"initStateParam", "42030001"}});
	// No time passes between adding this guard and hitting him: the rescue must work even then,
	// and without the other parameters.
	otherGuard.beAtk({hero, HitType::eNormal, 10});
	EXPECT_EQ(rescued, 2);
}

TEST_F(MonsterTest, MonsterThatBurnsToDeathAlsoCriesAndDropsLoot)
{
	// Lives on the stack, so scene.show must be reset before the test ends.
	BattleShow show(stage(), stage());
	scene.show = &show;
	std::vector<std::string> sounds;
	the<Audio>().onPlay = [&](const std::string &file) { sounds.push_back(file); };

	MonsterRow row = banditRow();
	row.dead_audio = 232;
	row.monDrop[0] = {{{.type = RewardType::eCoin, .num = 10, .prob = 1}}, 1};
	Monster &monster = addMonster(row, {600, 70});
	monster.attr.hp = 30;

	const SkillBuffRow burn = burning(4);
	// No attacker is named here, so the cry and the loot can't depend on who killed the monster.
	monster.buffs.add({}, burn, monster);
	// 100 health in 4 s is 25 per second, so the monster's 30 are gone after 1.2 s. The rest of
	// the time lets a second cry or drop show up, if there were one.
	run(2.5);
	EXPECT_EQ(monster.attr.hp, 0);
	EXPECT_EQ(sounds, std::vector<std::string>{"sound/monster/232.wav"});

	EXPECT_EQ(scene.findObjsByType(ObjType::eDropItem).size(), 1u);
	scene.show = nullptr;
}

TEST_F(MonsterTest, RagesAtLowHealthAndAgainAfterACooldown)
{
	MonsterRow row = banditRow();
	row.rampageHp = 5000;
	row.rampageDuration = 3;
	row.rampageCD = 4;
	auto &monster = addMonster(row, {600, 70});
	const auto &brain = static_cast<MonsterBrain &>(*monster.brain);
	std::string rages; // 'R' for each second of rage, '.' for the others
	const auto watch = [&](double seconds) {
		for(int i = 0; i < seconds; i++) {
			run(1);
			rages += brain.isInRampage() ? 'R' : '.';
		}
	};

	watch(1);
	// Exactly rampageHp is low enough. The next ten letters are 3 s of rage, 4 s of cooldown and 3
	// s of rage, so the cooldown starts when the rage ends.
	monster.setHp(5000);
	watch(10);
	monster.setHp(5001); // healed: it calms down at once
	watch(1);
	EXPECT_EQ(rages, ".RRR....RRR.");
}

// A boss's hostility rises over time. Each attack halves it, even one that the boss's state refuses; a hit resets it.
TEST_F(MonsterTest, BossAttacksFromAnywhereAfterTenSecondsWithoutAHit)
{
	scene.areas.current = AREA;
	MonsterRow row = banditRow();
	row.monsterType = MonsterType::eBoss;
	row.atkProbality = row.followProbality = 0; // no random attacks
	// The hero is 500 units away and the skill reaches 200. At this speed the boss can't come
	// closer in time, so the attack must come from afar.
	row.walkSpeed = 1;
	auto &boss = addMonster(row, {900, 70});
	addFighter(ObjType::eRole, {400, 70});
	const auto &brain = static_cast<MonsterBrain &>(*boss.brain);

	// Just before ten seconds there is no attack; 1.2 s later, at 10.6 s, there is one.
	run(9.4);
	EXPECT_EQ(boss.skillMove, nullptr);
	run(1.2);
	EXPECT_NE(boss.skillMove, nullptr);

	// The hostility has reached about 100 after ten seconds, and the attack has halved it.
	EXPECT_NEAR(brain.getHostility(), 50, 6);
	const double oldHostility = brain.getHostility();
	EXPECT_FALSE(boss.launchSkillMove(boss.skillMove->row)); // the last attack is still in progress
	EXPECT_EQ(brain.getHostility(), oldHostility / 2);
}

TEST_F(MonsterTest, MonsterAttacksRegularlyIfTheHeroIsInReach)
{
	scene.areas.current = AREA;
	MonsterRow row = banditRow();
	row.atkPeriod = 3;
	row.walkSpeed = 0; // a monster that can't walk attacks at any distance
	auto &hero = addFighter(ObjType::eRole, {500, 70});
	auto &slowMonster = addMonster(row, {600, 70});
	run(30);
	// Each hit takes 60 health. The monster attacks every 3.5 s: at every seventh decision.
	EXPECT_NEAR((10000 - hero.attr.hp) / 60, 30 / 3.5, 2.5);
	// Otherwise its attacks would go on hurting the hero during the second part.
	slowMonster.removeSelf();

	row.walkSpeed = 200;
	hero.setHp(10000);
	// 400 units from the hero and thus out of reach, so this monster has to walk before its first
	// attack.
	auto &walkingMonster = addMonster(row, {900, 70});
	while(!walkingMonster.skillMove)
		run(0.1);
	// At the moment the attack starts, its area must already touch the hero.
	EXPECT_TRUE(walkingMonster.getActualAffectRect(*walkingMonster.skillMove).intersects(hero.calcBeAtkRect()));
}

TEST_F(MonsterTest, AttacksWhenItGetsUp)
{
	MonsterRow row = banditRow();
	// Rules out ordinary attacks, so the skill seen at the end must come from standup_skill.
	row.atkProbality = 0;
	row.standup_super_body_time = 2;
	row.standup_skill = {1};
	auto &monster = addMonster(row, {900, 70});
	addFighter(ObjType::eRole, {300, 70});

	monster.collapse({}, 1);
	while(monster.getState() != eIDLE)
		run(0.1);

	EXPECT_TRUE(monster.isSuperBody());
	EXPECT_EQ(monster.skillMove, nullptr);
	// Slightly more than the actionPeriod of 0.5 s, so the brain decides once more.
	run(0.6);
	EXPECT_EQ(monster.getState(), eSKILL);
}

// The monster respawns with full health, and its deaths aren't reported.
TEST_F(MonsterTest, MonsterIsHiddenUntilItRespawns)
{
	scene.areas.current = AREA;
	int deaths = 0;
	const auto subscription = scene.events.connect([&](const BattleEvent &event) {
		if(event.type == EventType::eMonsterDeath)
			deaths++;
	});
	auto &monster = addMonster(banditRow(), {600, 70}, {{"reviveDuration", "3"}, {"reviveGroupID", "7"}});

	monster.forceDeath();
	while(!monster.isPendingRevive())
		run(0.1);
	EXPECT_FALSE(monster.visible());

	// The loop above notices the death up to 0.1 s late, so 2.9 s is the longest wait that surely
	// ends before the 3 s are over. After 0.3 s more they are past.
	run(2.9);
	EXPECT_TRUE(monster.isPendingRevive());
	run(0.3);
	EXPECT_FALSE(monster.isPendingRevive());
	EXPECT_EQ(monster.attr.hp, 10000);
	EXPECT_TRUE(monster.visible());

	// Wherever the monster reappears, it must have come back into the area by now.
	run(6);
	EXPECT_TRUE(AREA.contains(monster.position()));
	EXPECT_EQ(deaths, 0);

	monster.forceDeath();
	while(!monster.isPendingRevive())
		run(0.1);
	monster.freeze(); // as when its area is cleared
	run(0.1);
	EXPECT_TRUE(scene.findObjsByType(ObjType::eMonster).empty());

	// Without reviveDuration the death is final and is reported. This also proves that the counter
	// above works.
	addMonster(banditRow(), {600, 70}).forceDeath();
	run(5);
	EXPECT_EQ(deaths, 1);

	const std::string asleep = std::to_string(MonsterInitState::eInactive);
	auto &sleeper = addMonster(banditRow(), {600, 70}, {{"reviveDuration", "1"}, {"initState", asleep}});
	sleeper.forceDeath();
	run(12);
	EXPECT_TRUE(AREA.contains(sleeper.position())) << "a monster that died in its sleep comes back, too";
}

TEST_F(MonsterTest, DeadMonsterDoesNotRespawnInAClearedArea)
{
	scene.areas.current = AREA;
	auto &monster = addMonster(banditRow(), {600, 70}, {{"reviveDuration", "3"}});
	monster.forceDeath();
	while(!monster.isPendingRevive())
		run(0.1);

	// The area is named by its left edge. The wait of 4 s is longer than the 3 s after which the
	// monster would return.
	scene.clearAllReviveMons(AREA.x);
	run(4);
	EXPECT_TRUE(scene.findObjsByType(ObjType::eMonster).empty());
}

// Otherwise the death of the last monster wouldn't clear the area.
TEST_F(MonsterTest, RemovedMonsterIsNoLongerCounted)
{
	scene.areas.current = AREA;
	for(const bool isDead : {false, true}) {
		auto &monster = addMonster(banditRow(), {600, 70});
		monster.walkTo({900, 70});
		if(isDead) // the monster died outside the screen
			monster.forceDeath();

		// Starts at 1, so the test also fails if the event doesn't come. The number is read inside
		// the handler, because the monster must be out of the count before others hear of its
		// death.
		int remainingMonsters = 1;
		const auto subscription = the<Event>().Register(ON_MONSTER_REAL_DEATH,
														[&](Monster &) { remainingMonsters = scene.areaMonsterNum(); });
		monster.realDeath();
		EXPECT_EQ(remainingMonsters, 0) << isDead;
		run(0.1);
	}
}

// A dashing monster runs onto the screen, attacks once and runs out again.
TEST_F(MonsterTest, DashingAndPassingMonstersLeaveAgain)
{
	scene.areas.current = AREA;
	auto &hero = addFighter(ObjType::eRole, {500, 70});
	MonsterRow row = banditRow();
	row.walkSpeed = 800;
	row.monsterType = MonsterType::eDashingOnce;
	auto &dasher = addMonster(row, {900, 70});
	EXPECT_FALSE(dasher.visible());

	// Lies to the right of every position expected here, so the first step replaces it.
	double leftmostX = 2000;
	int deaths = 0;
	const auto subscription = the<Event>().Register(ON_MONSTER_REAL_DEATH, [&](Monster &) { deaths++; });

	// Waits at most 100 * 0.1 = 10 s for the monster to leave.
	for(int i = 0; i < 100 && !deaths; i++) {
		run(0.1);
		leftmostX = std::min<double>(leftmostX, dasher.position().x);
	}
	// The dasher comes 200 units into the screen, as far as its skill reaches, and then turns
	// back.
	EXPECT_NEAR(leftmostX, scene.visibleRect.right() - 200, 10);
	// Leaving the screen counts as a real death, so an area doesn't wait for monsters that have
	// run away.
	EXPECT_EQ(deaths, 1);

	hero.setHp(10000);
	row.monsterType = MonsterType::ePassBy;
	// initOrient sets the direction in which the passing monster crosses the screen.
	addMonster(row, {900, 70}, {{"initOrient", "left"}});
	run(8);
	EXPECT_EQ(deaths, 2);
}
