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
		const char *why;
		double BattleAttr::*value;
		double to; // the target's value; the attacker keeps the usual one
		HitType::Value type;
		double least, most;
	};
	const AttackPower power{.flat = 20, .factor = 1.5, .level = 3};
	const Case cases[] = {
		{"(1000 - 400) x 1.5 x (1 + 3/120) + 20 x 3, a tenth up or down", &BattleAttr::hp, 1, HitType::eNormal, 884,
		 1080},
		{"more than it pierces: 1000 / 6", &BattleAttr::total_defence, 900, HitType::eNormal, 284, 348},
		{"half is blessed away", &BattleAttr::blessing, 5000, HitType::eNormal, 469, 574},
		{"dodged for sure", &BattleAttr::dodge, 82000, HitType::eDodge, 0, 0},
		{"blocked for sure: half", &BattleAttr::block, 82000, HitType::eBlock, 469, 574},
		{"never less than 1", &BattleAttr::blessing, 20000, HitType::eNormal, 1, 1},
	};
	for(auto &it : cases)
		for(int seed = 1; seed <= 50; seed++) {
			BattleAttr target = plainAttributes();
			target.*it.value = it.to;
			the<GameRandom>().seed(seed);
			const Hit hit = rollHit(plainAttributes(), target, power, the<GameRandom>());
			EXPECT_EQ(hit.type, it.type) << it.why;
			EXPECT_GE(hit.damage, it.least) << it.why;
			EXPECT_LE(hit.damage, it.most) << it.why;
		}
}

TEST_F(FightTest, StrikeHurtsOnlyEnemiesInReach)
{
	auto &hero = addFighter(ObjType::eRole, {100, 0}), &near = addFighter(ObjType::eMonster, {250, 0});
	auto &behind = addFighter(ObjType::eMonster, {20, 0}), &friendly = addFighter(ObjType::eRole, {250, 0});
	ASSERT_TRUE(hero.launchSkillMove(makeSkillMove({{.actType = aWGAttack, .actValue2 = "1", .time = 0.2}})));
	run(0.1);
	EXPECT_EQ(near.attr.hp, 10000);
	run(0.2);
	EXPECT_NEAR(near.attr.hp, 10000 - 605, 61); // 600 x (1 + 1/120)
	EXPECT_EQ(near.getState(), eHITTED);
	EXPECT_EQ(behind.attr.hp, 10000);
	EXPECT_EQ(friendly.attr.hp, 10000);
	run(1);
	EXPECT_EQ(near.getState(), eIDLE);
	EXPECT_EQ(hero.getState(), eIDLE);
}

TEST_F(FightTest, BulletHitsOnlyTheFirstTargetAndPushesIt)
{
	auto &hero = addFighter(ObjType::eRole, {100, 0}), &first = addFighter(ObjType::eMonster, {400, 0});
	auto &second = addFighter(ObjType::eMonster, {600, 0});
	hero.launchSkillMove(makeSkillMove({{.actType = aBeginBulletEffect, .actValue1 = "800"},
										{.actType = aSetBulletSize, .actValue1 = "40", .actValue2 = "20,0"},
										{.actType = aSetBulletHSpeed, .actValue1 = "900"},
										{.actType = aWGAttack, .actValue2 = "1"},
										{.actType = aTargetMove, .actValue1 = "60,0", .actValue2 = "0.2"},
										{.actType = aLaunchBullet, .actValue1 = "1", .actValue2 = "1", .time = 0.1}}));
	run(0.2);
	EXPECT_EQ(scene.findObjsByType(ObjType::eFlyEffect).size(), 1u);
	EXPECT_EQ(first.attr.hp, 10000);
	run(0.5);
	EXPECT_LT(first.attr.hp, 9500);
	EXPECT_FLOAT_EQ(first.position().x, 460);
	EXPECT_EQ(second.attr.hp, 10000);
	run(0.5);
	EXPECT_TRUE(scene.findObjsByType(ObjType::eFlyEffect).empty());
}

TEST_F(FightTest, BulletsCannotBeAttackedAndVanishWhenCancelled)
{
	struct Ear : BattleAuthority {
		void onStop(const Obj &obj) override
		{
			EXPECT_NE(obj.getType(), ObjType::eFlyEffect) << "a bullet that stops isn't reported";
		}
	};
	scene.authority = std::make_shared<Ear>();
	auto &hero = addFighter(ObjType::eRole, {100, 0}), &rival = addFighter(ObjType::eRole, {500, 0});
	hero.side.camp = 1;
	rival.side.camp = 2;
	hero.launchSkillMove(makeSkillMove({{.actType = aBeginBulletEffect, .actValue1 = "800"},
										{.actType = aSetBulletSize, .actValue1 = "40", .actValue2 = "20"},
										{.actType = aSetBulletHSpeed, .actValue1 = "900"},
										{.actType = aWGAttack, .actValue2 = "1"},
										{.actType = aLaunchBullet, .actValue1 = "1", .actValue2 = "1"},
										{.actType = aCancelAllBullet, .time = 0.3}}));
	run(0.2);
	const auto shots = scene.findObjsByType(ObjType::eFlyEffect);
	ASSERT_EQ(shots.size(), 1u);
	TargetFilters enemies;
	enemies.add('A');
	EXPECT_FALSE(checkTargetFilter(rival, *shots[0], enemies));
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
	for(const double hp : {10000, 700}) {
		auto &hero = addFighter(ObjType::eRole, {100, 0}),
			 &target = addFighter(ObjType::eMonster, {200, 0}, plainAttributes(hp));
		hero.launchSkillMove(throwUp);
		std::vector<ObjState::Value> states;
		double highest = 0;
		const auto held = target.shared_from_this();
		const ObjId id = target.getInstID();
		for(int i = 0; i < 150 && scene.findObj(id); i++) {
			run(1 / 30.0);
			if(states.empty() || states.back() != target.getState())
				states.push_back(target.getState());
			highest = std::max(highest, target.getCurrentFloatingHeight());
			if(states.back() == eLAY)
				target.attr.hp = hp > 1000 ? hp : 0; // killed while lying on the ground
		}
		EXPECT_NEAR(highest, 100, 5);
		if(hp > 1000)
			EXPECT_EQ(states, (std::vector{eHITTED, eFLOAT, eLAY, eRECOVER, eIDLE}));
		else
			EXPECT_EQ(states, (std::vector{eHITTED, eFLOAT, eLAY}));
		EXPECT_EQ(scene.findObj(id) == nullptr, hp < 1000);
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
	EXPECT_EQ(ends, (std::vector{Ended::done, Ended::refused}));
	hero.interruptAndStand();
	EXPECT_EQ(ends, (std::vector{Ended::done, Ended::refused, Ended::broken}));
	hero.jump(200, {}, onEnd);
	hero.callLater(0.1, [&] { ends.push_back(Ended::done); });
	hero.callLater(0.3, [&] { ADD_FAILURE() << "a callback runs after its fighter has left the scene"; });
	run(0.2);
	EXPECT_EQ(ends.size(), 4u);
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
	const auto fight = [&](int seed, bool seen) {
		the<GameRandom>().seed(seed);
		scene.show = seen ? &show : nullptr;
		for(int i = 0; i < 6; i++) {
			auto &obj =
				addFighter(i % 2 ? ObjType::eMonster : ObjType::eRole, {100.f + 100 * i, 0}, plainAttributes(3000));
			obj.setInstID(ObjId(i + 1));
			obj.brain = std::make_unique<Brawler>(obj, std::vector{&blow});
		}
		const std::string text = recordFight(scene, [&] {
			run(1 / 30.0);
			if(seen)
				tick(1 / 30.0);
		});
		EXPECT_EQ(scene.findObjsByType(ObjType::eMonster).size() * scene.findObjsByType(ObjType::eRole).size(), 0u);
		scene.clear();
		return text;
	};
	const std::string first = fight(7, false);
	EXPECT_EQ(fight(7, false), first);
	EXPECT_EQ(fight(7, true), first);
	EXPECT_NE(fight(8, false), first);
}

namespace {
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
	void onLifeChanged(const Obj &obj) override
	{
		syncedCopyOf(obj).setHp(obj.attr.hp);
		if(obj.attr.hp <= 0)
			syncedCopyOf(obj).forceDeath();
	}

private:
	Obj &syncedCopyOf(const Obj &obj)
	{
		Obj &it = *client.findObj(obj.getInstID());
		it.setPosition(obj.position());
		it.setOrient(obj.isFaceLeft() ? ObjOrientation::eLeft : ObjOrientation::eRight);
		return it;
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
	const auto enter = [&](Scene &into) {
		for(int i = 0; i < 2; i++) {
			auto &obj = addFighter(i ? ObjType::eMonster : ObjType::eRole, {100.f + 300 * i, 0}, plainAttributes(4000));
			const auto held = std::static_pointer_cast<Obj>(obj.shared_from_this());
			scene.objLeaveScene(obj);
			obj.setInstID(ObjId(i + 1));
			obj.interruptAndStand();
			into.objJoinScene(held);
		}
	};
	enter(client);
	client.findObj(ObjId(1))->launchSkillMove(blow);
	enter(scene);
	scene.authority = std::make_shared<Host>(client);
	Obj &hero = *scene.findObj(ObjId(1));
	hero.brain = std::make_unique<Brawler>(hero, std::vector{&blow});
	int floats = 0;
	for(int i = 0; i < 900 && scene.findObj(ObjId(2)); i++) {
		run(1 / 30.0);
		client.step(1 / 30.0);
		if(const Obj *clientObj = client.findObj(ObjId(2)); clientObj && scene.findObj(ObjId(2))) {
			EXPECT_EQ(clientObj->attr.hp, scene.findObj(ObjId(2))->attr.hp);
			floats += clientObj->getState() == eFLOAT;
		}
	}
	for(int i = 0; i < 90; i++)
		client.step(1 / 30.0);
	EXPECT_GT(floats, 5);
	EXPECT_EQ(scene.findObj(ObjId(2)), nullptr);
	EXPECT_EQ(client.findObj(ObjId(2)), nullptr);
}
