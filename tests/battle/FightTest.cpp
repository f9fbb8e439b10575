/*
 * Checks the fight itself, from a single damage roll up to whole battles. The first tests launch
 * one skill move made of timed acts and look at health, position and state around the moment at
 * which an act is due. The later ones let fighters with a Brawler as their brain fight on their
 * own, and compare complete records or two scenes frame by frame. Random numbers come from
 * GameRandom, so setting its seed makes a fight repeatable.
 */
#include "battle/FightTest.h"
#include "battle/BattleAuthority.h"
#include "battle/BattleEvent.h"
#include "battle/fighter/Acts.h"
#include "battle/show/BattleShow.h"
#include "battle/skill/Damage.h"
#include "battle/skill/Targets.h"
#include "harness/Brawler.h"

using enum SkillEffectType::Value;
using enum ObjState::Value;

TEST_F(FightTest, DamageDependsOnTheFightersAttributes)
{
	struct Case {
		const char *reason;
		// A pointer to a member, so that one loop can change a different attribute in each case.
		double BattleAttr::*attribute; // the target has another value of this attribute than the attacker
		double value;
		HitType::Value type;
		double minDamage, maxDamage;
	};
	const AttackPower power{.flat = 20, .factor = 1.5, .level = 3};
	// The first case sets hp, which has no influence, and so shows the plain formula: 600 x 1.5 x
	// 1.025 + 60 = 982.5, from 884 to 1080. Blessing and block halve only the part before the flat
	// damage: 922.5 / 2 + 60 = 521.25, from 469 to 574. A blessing of 5000 takes half, so 20000
	// would take twice the damage, and the result is raised to 1.
	const Case cases[] = {
		{"(1000 - 400) x 1.5 x (1 + 3/120) + 20 x 3, a tenth up or down", &BattleAttr::hp, 1, HitType::eNormal, 884,
		 1080},
		{"more than it pierces: 1000 / 6", &BattleAttr::total_defence, 900, HitType::eNormal, 284, 348},
		{"half is blessed away", &BattleAttr::blessing, 5000, HitType::eNormal, 469, 574},
		{"dodged for sure", &BattleAttr::dodge, 82000, HitType::eDodge, 0, 0},
		{"blocked for sure: half", &BattleAttr::block, 82000, HitType::eBlock, 469, 574},
		{"never less than 1", &BattleAttr::blessing, 20000, HitType::eNormal, 1, 1},
	};
	// 50 seeds try out the random spread, and the seed is set anew for each roll, so that a
	// failure can be repeated.
	for(const Case &expected : cases)
		for(int seed = 1; seed <= 50; seed++) {
			BattleAttr target = plainAttributes();
			target.*expected.attribute = expected.value;
			the<GameRandom>().seed(seed);
			const Hit hit = rollHit(plainAttributes(), target, power, the<GameRandom>());
			EXPECT_EQ(hit.type, expected.type) << expected.reason;
			EXPECT_GE(hit.damage, expected.minDamage) << expected.reason;
			EXPECT_LE(hit.damage, expected.maxDamage) << expected.reason;
		}
}

TEST_F(FightTest, StrikeHurtsOnlyEnemiesInReach)
{
	auto &hero = addFighter(ObjType::eRole, {100, 0});
	auto &enemyInReach = addFighter(ObjType::eMonster, {250, 0});
	auto &enemyBehind = addFighter(ObjType::eMonster, {20, 0});
	// Stands exactly where the enemy does, so only his side protects him.
	auto &friendInReach = addFighter(ObjType::eRole, {250, 0});

	ASSERT_TRUE(hero.launchSkillMove(makeSkillMove({{.actType = aWGAttack, .actValue2 = "1", .time = 0.2}})));
	// The strike is due at 0.2 s: nothing may happen at 0.1 s, and the damage must be there at 0.3
	// s.
	run(0.1);
	EXPECT_EQ(enemyInReach.attr.hp, 10000);
	run(0.2);
	EXPECT_NEAR(enemyInReach.attr.hp, 10000 - 605, 61); // 600 x (1 + 1/120)
	EXPECT_EQ(enemyInReach.getState(), eHITTED);
	EXPECT_EQ(enemyBehind.attr.hp, 10000);
	EXPECT_EQ(friendInReach.attr.hp, 10000);

	run(1);
	EXPECT_EQ(enemyInReach.getState(), eIDLE);
	EXPECT_EQ(hero.getState(), eIDLE);
}

TEST_F(FightTest, BulletHitsOnlyTheFirstTargetAndPushesIt)
{
	auto &hero = addFighter(ObjType::eRole, {100, 0}), &first = addFighter(ObjType::eMonster, {400, 0});
	auto &second = addFighter(ObjType::eMonster, {600, 0});

	// The acts between the beginning of the bullet and its launch describe the bullet and what it
	// does when it hits. They don't strike from where the hero stands. Only the last act, at 0.1
	// s, lets it fly.
	hero.launchSkillMove(makeSkillMove({{.actType = aBeginBulletEffect, .actValue1 = "800"},
										{.actType = aSetBulletSize, .actValue1 = "40", .actValue2 = "20,0"},
										{.actType = aSetBulletHSpeed, .actValue1 = "900"},
										{.actType = aWGAttack, .actValue2 = "1"},
										{.actType = aTargetMove, .actValue1 = "60,0", .actValue2 = "0.2"},
										{.actType = aLaunchBullet, .actValue1 = "1", .actValue2 = "1", .time = 0.1}}));

	// The bullet has flown for 0.1 s at a speed of 900, about 90, and is still far from the target
	// 300 away.
	run(0.2);
	EXPECT_EQ(scene.findObjsByType(ObjType::eFlyEffect).size(), 1u);
	EXPECT_EQ(first.attr.hp, 10000);

	run(0.5);
	EXPECT_LT(first.attr.hp, 9500);
	// Pushed by exactly 60, from 400 to 460.
	EXPECT_FLOAT_EQ(first.position().x, 460);
	EXPECT_EQ(second.attr.hp, 10000);

	run(0.5);
	EXPECT_TRUE(scene.findObjsByType(ObjType::eFlyEffect).empty());
}

TEST_F(FightTest, BulletsCannotBeAttackedAndVanishWhenCancelled)
{
	// Fails the test if a bullet is reported as stopped.
	struct StopListener : BattleAuthority {
		void onStop(const Obj &obj) override
		{
			EXPECT_NE(obj.getType(), ObjType::eFlyEffect) << "a bullet that stops isn't reported";
		}
	};
	scene.authority = std::make_shared<StopListener>();

	auto &hero = addFighter(ObjType::eRole, {100, 0}), &rival = addFighter(ObjType::eRole, {500, 0});
	// Both are of the same type, so it takes two camps to make them enemies.
	hero.side.camp = 1;
	rival.side.camp = 2;

	// The bullet is cancelled after 0.3 s and about 270 of the 400 to the rival. Without the
	// cancellation it would reach him within the time the test runs.
	hero.launchSkillMove(makeSkillMove({{.actType = aBeginBulletEffect, .actValue1 = "800"},
										{.actType = aSetBulletSize, .actValue1 = "40", .actValue2 = "20"},
										{.actType = aSetBulletHSpeed, .actValue1 = "900"},
										{.actType = aWGAttack, .actValue2 = "1"},
										{.actType = aLaunchBullet, .actValue1 = "1", .actValue2 = "1"},
										{.actType = aCancelAllBullet, .time = 0.3}}));
	run(0.2);
	const auto bullets = scene.findObjsByType(ObjType::eFlyEffect);
	ASSERT_EQ(bullets.size(), 1u);

	TargetFilters enemies;
	enemies.add('A');
	// The bullet belongs to an enemy, yet it is no valid target.
	EXPECT_FALSE(checkTargetFilter(rival, *bullets[0], enemies));
	EXPECT_EQ(scene.enemiesOf(rival), std::vector{&hero}); // leaps and the AI choose their targets from these

	run(0.2);
	EXPECT_TRUE(scene.findObjsByType(ObjType::eFlyEffect).empty());
	run(1);
	EXPECT_EQ(rival.attr.hp, 10000);
}

TEST_F(FightTest, FighterThrownUpLandsAndThenGetsUpOrDies)
{
	const auto &throwUp = makeSkillMove({{.actType = aWGAttack, .actValue2 = "1"},
										 {.actType = aUpturn, .actValue1 = "100,30", .actValue2 = "0.2", .time = 0.1}});
	// A blow takes at most 666, so the fighter with 700 survives it and is thrown up alive like
	// the other one. His death comes later, on the ground.
	for(const double hp : {10000, 700}) {
		const bool diesOnTheGround = hp < 1000;
		auto &hero = addFighter(ObjType::eRole, {100, 0});
		auto &target = addFighter(ObjType::eMonster, {200, 0}, plainAttributes(hp));
		const auto keepAlive = target.shared_from_this(); // the scene removes dead fighters
		const ObjId id = target.getInstID();

		hero.launchSkillMove(throwUp);
		std::vector<ObjState::Value> states;
		double greatestHeight = 0;
		// Runs for 5 s at most and ends early when the scene has removed the target.
		for(int i = 0; i < 150 && scene.findObj(id); i++) {
			run(1 / 30.0);
			// Notes a state only when it changes, so the list shows the order of the states and
			// not how long they last.
			if(states.empty() || states.back() != target.getState())
				states.push_back(target.getState());
			greatestHeight = std::max(greatestHeight, target.getCurrentFloatingHeight());
			// Decides the fate while he lies there: with 0 health he must not get up again,
			// otherwise he gets his full health back.
			if(states.back() == eLAY)
				target.attr.hp = diesOnTheGround ? 0 : hp;
		}

		EXPECT_NEAR(greatestHeight, 100, 5);
		// A fighter who dies on the ground goes from lying straight out of the scene, without
		// another state.
		if(diesOnTheGround)
			EXPECT_EQ(states, (std::vector{eHITTED, eFLOAT, eLAY}));
		else
			EXPECT_EQ(states, (std::vector{eHITTED, eFLOAT, eLAY, eRECOVER, eIDLE}));
		EXPECT_EQ(scene.findObj(id) == nullptr, diesOnTheGround);
		scene.clear();
	}
}

TEST_F(FightTest, EndOfAJumpIsReportedOnce)
{
	std::vector<Ended> ends;
	const auto onEnd = [&](Ended how) { ends.push_back(how); };
	auto &hero = addFighter(ObjType::eRole, {100, 0});

	hero.jump(200, Vec2{300, 0}, onEnd);
	run(2);
	EXPECT_EQ(hero.position(), (Vec2{300, 0}));
	EXPECT_EQ(ends, (std::vector{Ended::done}));

	hero.jump(200, {}, onEnd);
	run(0.1);
	hero.jump(200, {}, onEnd); // refused, as he is still in the air
	// The refusal is reported at once and leaves the first jump alone, which is still open for the
	// interruption below.
	EXPECT_EQ(ends, (std::vector{Ended::done, Ended::refused}));

	hero.interruptAndStand();
	EXPECT_EQ(ends, (std::vector{Ended::done, Ended::refused, Ended::broken}));

	hero.jump(200, {}, onEnd);
	// Here the entry only marks that the callback ran. The jump is still going on, so there are
	// four entries after 0.2 s.
	hero.callLater(0.1, [&] { ends.push_back(Ended::done); });
	hero.callLater(0.3, [&] { ADD_FAILURE() << "a callback runs after its fighter has left the scene"; });
	run(0.2);
	EXPECT_EQ(ends.size(), 4u);

	// Leaving ends the open jump, the fifth entry. The run afterwards goes past 0.3 s, when the
	// other callback would have been due.
	scene.objLeaveScene(hero);
	EXPECT_EQ(ends.size(), 5u);
	run(0.2);
}

// ---------------------------------------------------------------- whole fights

namespace {
// Runs 600 frames and writes down the id, state, position and health of all fighters after each.
std::string recordFight(const Scene &scene, const std::function<void()> &runFrame)
{
	std::string text;
	for(int i = 0; i < 600; i++) {
		runFrame();
		// The order of the fighters and the moment of a removal are part of the record too, so two
		// fights are equal only if these agree as well.
		for(const Obj *obj : scene.getObjs())
			text += std::to_string(obj->getInstID().value()) + " " + std::to_string(obj->getState()) + " " +
					std::to_string(obj->position().x) + " " + std::to_string(obj->attr.hp) + "\n";
	}
	return text;
}
}

TEST_F(FightTest, SameSeedGivesTheSameFightWithOrWithoutDisplay)
{
	const auto &blow = makeSkillMove({{.actType = aWGAttack, .actValue2 = "1", .time = 0.1},
									  {.actType = aTargetEffect, .actValue1 = "1", .time = 0.1},
									  {.actType = aKnockDown, .actValue1 = "1", .actValue2 = "80", .time = 0.3}});
	BattleShow show(stage(), stage());
	const auto fight = [&](int seed, bool isDisplayed) {
		// Set before the fighters are added, so that random numbers used while adding them are
		// covered too.
		the<GameRandom>().seed(seed);
		scene.show = isDisplayed ? &show : nullptr;
		for(int i = 0; i < 6; i++) {
			// Three against three, alternating in a row from x = 100 to 600.
			const ObjType::Value type = i % 2 ? ObjType::eMonster : ObjType::eRole;
			auto &obj = addFighter(type, {100.f + 100 * i, 0}, plainAttributes(3000));
			obj.setInstID(ObjId(i + 1));
			obj.brain = std::make_unique<Brawler>(obj, std::vector{&blow});
		}

		const std::string record = recordFight(scene, [&] {
			// The engine ticks only when the fight is displayed. If an animation or an effect
			// influenced the fight or used up its random numbers, the records would differ.
			run(1 / 30.0);
			if(isDisplayed)
				tick(1 / 30.0);
		});
		// Makes sure that the 600 frames cover a fight to its end, deaths included, and not just
		// its opening.
		const bool hasEnded =
			scene.findObjsByType(ObjType::eMonster).empty() || scene.findObjsByType(ObjType::eRole).empty();
		EXPECT_TRUE(hasEnded);
		scene.clear();
		return record;
	};

	const std::string record = fight(7, false);
	EXPECT_EQ(fight(7, false), record);
	EXPECT_EQ(fight(7, true), record);
	// Another seed must give another fight. Otherwise the equal records above would prove nothing,
	// as chance might play no part at all.
	EXPECT_NE(fight(8, false), record);
}

namespace {
// Leaves the decisions of the battle to another side, so the scene that uses it depends on the
// host's reports for health and death.
struct Mirror : BattleAuthority {
	bool isBattleDecidedHere() const override { return false; }
};

// Applies what the host reports to the client's scene, as the server's messages do.
class Host : public BattleAuthority {
public:
	explicit Host(Scene &client) : client(client) {}
	void onWalk(const Obj &obj, Vec2 velocity) override { syncedCopyOf(obj).startWalk({.velocity = velocity}); }
	void onStop(const Obj &obj) override { syncedCopyOf(obj).interruptAndStand(); }
	void onSkillMoveLaunched(const Obj &obj, const SkillMoveLevelRow &row) override
	{
		syncedCopyOf(obj).launchSkillMove(row);
	}
	void onThrownUp(const Obj &obj, const Throw &how) override { syncedCopyOf(obj).floatFly(how); }
	// Health is passed on first. Death has to be passed on explicitly, as the client doesn't
	// decide on it.
	void onLifeChanged(const Obj &obj) override
	{
		syncedCopyOf(obj).setHp(obj.attr.hp);
		if(obj.attr.hp <= 0)
			syncedCopyOf(obj).forceDeath();
	}

private:
	// Finds the client's fighter with the same id and first puts him where the host's fighter is,
	// facing the same way. Small differences between the scenes are thus corrected with each
	// report before its action starts. The client must still have a fighter with this id.
	Obj &syncedCopyOf(const Obj &obj)
	{
		Obj &clientObj = *client.findObj(obj.getInstID());
		clientObj.setPosition(obj.position());
		clientObj.setOrient(obj.isFaceLeft() ? ObjOrientation::eLeft : ObjOrientation::eRight);
		return clientObj;
	}
	Scene &client;
};
}

TEST_F(FightTest, ClientShowsTheFightOfItsHost)
{
	const auto &blow = makeSkillMove({{.actType = aWGAttack, .actValue2 = "1", .time = 0.1},
									  {.actType = aUpturn, .actValue1 = "80,20", .actValue2 = "0.2", .time = 0.2}});
	Scene client;
	client.authority = std::make_shared<Mirror>();
	constexpr ObjId HERO{1}, MONSTER{2};
	// Puts a hero and a monster with fixed ids into the given scene. addFighter always joins them
	// to the fixture's scene, so they are taken out again, get their new id while they are in no
	// scene, and then join the target. The shared pointer keeps them alive in between.
	const auto addBothFighters = [&](Scene &target) {
		for(const ObjId id : {HERO, MONSTER}) {
			const bool isHero = id == HERO;
			auto &obj = addFighter(isHero ? ObjType::eRole : ObjType::eMonster, {isHero ? 100.f : 400.f, 0},
								   plainAttributes(4000));
			const auto fighter = std::static_pointer_cast<Obj>(obj.shared_from_this());
			scene.objLeaveScene(obj);
			obj.setInstID(id);
			obj.interruptAndStand();
			target.objJoinScene(fighter);
		}
	};
	addBothFighters(client);
	// The client's hero is already busy with a blow of his own when the host's fight begins, so
	// the reports also have to work on a fighter who isn't idle.
	client.findObj(HERO)->launchSkillMove(blow);
	addBothFighters(scene);
	// Set only now, because each report looks up its fighter in the client, and both scenes have
	// their fighters by this point.
	scene.authority = std::make_shared<Host>(client);
	Obj &hero = *scene.findObj(HERO);
	// Only the host's hero gets a brain. Apart from the blow above, what the client's fighters do
	// follows from the reports.
	hero.brain = std::make_unique<Brawler>(hero, std::vector{&blow});

	int floatingFrames = 0;
	for(int i = 0; i < 900 && scene.findObj(MONSTER); i++) {
		// The host goes first, so its reports have reached the client when both are compared at
		// the end of the same frame.
		run(1 / 30.0);
		client.step(1 / 30.0);
		const Obj *monster = scene.findObj(MONSTER), *clientMonster = client.findObj(MONSTER);
		// The monster may disappear in one scene before the other, and then there is nothing to
		// compare.
		if(!monster || !clientMonster)
			continue;
		EXPECT_EQ(clientMonster->attr.hp, monster->attr.hp);
		if(clientMonster->getState() == eFLOAT)
			floatingFrames++;
	}
	// Gives the client 3 s more to finish the monster's death and remove it by itself.
	for(int i = 0; i < 90; i++)
		client.step(1 / 30.0);

	// Shows that the client really played the throws as flights and didn't merely copy the health.
	EXPECT_GT(floatingFrames, 5);
	EXPECT_EQ(scene.findObj(MONSTER), nullptr);
	EXPECT_EQ(client.findObj(MONSTER), nullptr);
}
