/*
 * Checks how buffs change a fighter's attributes and how they end. A test makes rows with
 * makeBuff, gives them to a fighter together with the id of a caster and the fighter whose
 * attribute is the reference, and lets the fight run to just before and just after the expected
 * moment. The fighters start with an attack of 1000, a defence of 400 and a health of 10000.
 */
#include "battle/BattleEvent.h"
#include "battle/FightTest.h"
#include "battle/fighter/Act.h"
#include <list>

using enum ObjState::Value;

class BuffTest : public FightTest {
protected:
	// Makes a row as in skillBuff.ini, for example "Attack" plus 100 for 5 s.
	SkillBuffRow &makeBuff(const std::string &attr, double value, double duration, int affectType = 0)
	{
		SkillBuffRow &row = rows.emplace_back();
		// Ids count up from 1, so two calls make two different buffs even if their values are
		// equal.
		row.id = rows.size();
		row.buffTargetAttrStr = row.buffRefAttrStr = attr;
		row.attrValue = value;
		row.duration = duration;
		row.affectType = affectType;
		return row;
	}
	Obj &hero = addFighter(ObjType::eRole, {100, 0}), &target = addFighter(ObjType::eMonster, {300, 0});
	const ObjId firstCaster{1}, secondCaster{2};
	// A list, because makeBuff returns references that must stay valid when more rows are added.
	std::list<SkillBuffRow> rows;
};

TEST_F(BuffTest, SameBuffRestartsWhileDifferentBuffsAddUp)
{
	const auto &attackBuff = makeBuff("Attack", 100, 5);
	hero.buffs.add(firstCaster, attackBuff, hero);
	run(3);
	hero.buffs.add(firstCaster, attackBuff, hero);
	EXPECT_EQ(hero.attr.total_attack, 1100);

	// The same row from another caster counts as a different buff: 1000 + 100 + 100.
	hero.buffs.add(secondCaster, attackBuff, hero);
	EXPECT_EQ(hero.attr.total_attack, 1200);

	// Both buffs began at 3 s, the first by its restart, and last until 8 s. At 7.9 s both still
	// work, at 8.1 s both are over.
	run(4.9);
	EXPECT_EQ(hero.attr.total_attack, 1200);
	run(0.2);
	EXPECT_EQ(hero.attr.total_attack, 1000);
	EXPECT_TRUE(hero.buffs.activeBuffs().empty());
}

// A debuff can't push a value below 0. Still the original value must be back once all buffs have ended.
TEST_F(BuffTest, AttackIsRestoredAfterADebuffThatReducedItToZero)
{
	hero.attr.total_attack = 60;
	const auto &attackBuff = makeBuff("Attack", 100, 1), &attackDebuff = makeBuff("Attack", -130, 2);
	hero.buffs.add(firstCaster, attackBuff, hero);
	hero.buffs.add(firstCaster, attackDebuff, hero);
	EXPECT_EQ(hero.attr.total_attack, 30);

	// Without the buff the sum is 60 - 130 = -70, shown as 0. If the debuff's end simply added 130
	// to the shown 0, the attack would end at 130 instead of 60.
	run(1.1);
	EXPECT_EQ(hero.attr.total_attack, 0);
	run(1);
	EXPECT_EQ(hero.attr.total_attack, 60);
}

TEST_F(BuffTest, BuffBasedOnAnotherAttributeIsRoundedUp)
{
	hero.attr.total_attack = 1234;
	auto &row = makeBuff("Defence", 0, 5);
	row.buffRefAttrStr = "Attack";
	row.attrRate = 10;
	// The reference is the attack of hero, not of target: 10 percent of 1234 is 123.4, rounded up
	// to 124.
	target.buffs.add(firstCaster, row, hero);
	EXPECT_EQ(target.attr.total_defence, 400 + 124);
}

TEST_F(BuffTest, HealingOverTimeStopsAtFullHealth)
{
	hero.attr.hp = 9000;
	const auto &healing = makeBuff("Hp", 50, 5, 1);
	hero.buffs.add(firstCaster, healing, hero);

	// 50 over 5 s is 10 for each second, and the first portion comes only after a full second.
	// Four portions make 9040.
	run(1);
	EXPECT_EQ(hero.attr.hp, 9000);
	run(0.2);
	EXPECT_NEAR(hero.attr.hp, 9010, 1);
	run(5);
	EXPECT_NEAR(hero.attr.hp, 9040, 2); // a buff doesn't heal in its last second

	// Only 5 health are missing, so the first portion of 10 is cut off at the limit.
	hero.attr.hp = 9995;
	hero.buffs.add(firstCaster, healing, hero);
	run(6);
	EXPECT_EQ(hero.attr.hp, 10000);
}

TEST_F(BuffTest, PoisonCanKillAndDeathEndsAllBuffs)
{
	target.attr.hp = 30;
	const auto &poison = makeBuff("Hp", -100, 4, 1), &attackBuff = makeBuff("Attack", 100, 60);
	std::vector<double> shownHealth; // health at each hit, as on the health bar
	const auto subscription = scene.events.connect([&](const BattleEvent &event) {
		if(event.type == EventType::eBattleHit && event.obj == &target)
			shownHealth.push_back(target.attr.hp);
	});
	target.buffs.add(firstCaster, attackBuff, hero);
	target.buffs.add(firstCaster, poison, hero);
	// Poison takes 100 / 4 = 25 a second. The first hit leaves about 5 of 30 and the second one
	// kills, so there are two hits although the poison would last 4 s.
	run(2.5);

	ASSERT_EQ(shownHealth.size(), 2u);
	EXPECT_NEAR(shownHealth[0], 4, 2);
	EXPECT_EQ(shownHealth[1], 0);
	EXPECT_EQ(target.attr.hp, 0);
	EXPECT_EQ(target.getState(), eCOLLAPSE);
	EXPECT_EQ(target.attr.total_attack, 1000); // the buff has ended, also for a later revival
	EXPECT_TRUE(target.buffs.activeBuffs().empty());
}

TEST_F(BuffTest, StunPreventsMovingAndAttacking)
{
	target.buffs.add(firstCaster, makeBuff("Stun", 0, 3), hero);
	run(2.9);
	EXPECT_TRUE(target.moveLock.isRunning() && target.attackLock.isRunning());
	run(0.2);
	EXPECT_FALSE(target.moveLock.isRunning() || target.attackLock.isRunning());
}
