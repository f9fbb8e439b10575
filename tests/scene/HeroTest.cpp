#include "scene/HeroTest.h"
#include "battle/BattleEvent.h"
#include "battle/fighter/Acts.h"
#include "config/tables/ChangeWeaponCfg.h"
#include "scene/actors/DropItem.h"

using enum EventType::Value;
using enum ObjState::Value;

namespace {
int stepOf(const Obj &obj)
{
	return the<SkillCfg>().skillMoveLevelInfoToIdLevelIndex(&obj.skillMove->row).step;
}
}

class ComboTest : public HeroTest {
protected:
	std::string stepsDuring(double seconds) // the combo steps that begin within this time
	{
		std::string steps;
		const SkillMove *lastMove = role->skillMove.get();
		for(double secondsLeft = seconds; secondsLeft > 0; secondsLeft -= 1 / 30.0) {
			run(1 / 30.0);
			const SkillMove *move = role->skillMove.get();
			if(move != lastMove)
				steps += std::to_string(stepOf(*role));
			lastMove = move;
		}
		return steps;
	}
	MainRole *role = nullptr;
};

// The combo starts again after its last step or after too long a pause.
TEST_F(ComboTest, HeldButtonContinuesTheCombo)
{
	defineSkills({{.steps = 4}});
	role = &addHero();

	pressButton(eAttack);
	EXPECT_EQ(stepsDuring(2.4), "12341");

	releaseButton(eAttack);
	EXPECT_EQ(stepsDuring(0.2), "");
	pressButton(eAttack);
	EXPECT_EQ(stepsDuring(0.2), "2"); // the pause was short enough

	releaseButton(eAttack);
	stepsDuring(1);
	pressButton(eAttack);
	EXPECT_EQ(stepsDuring(0.2), "1");
}

TEST_F(ComboTest, ComboRestartsIfTheNextAttackIsAllowedTooLate)
{
	defineSkills({{.steps = 4, .oaTime = 0.3}});
	role = &addHero();
	pressButton(eAttack);
	EXPECT_EQ(stepsDuring(2), "111");
}

// A fighter who is hit between two steps doesn't resume the combo after recovering.
TEST_F(HeroTest, AutomaticComboEndsWhenTheFighterIsHit)
{
	defineSkills({{.steps = 3, .oneKey = true}});
	auto &bandit = addFighter(ObjType::eMonster, {900, 0});
	const auto startCombo = [&] { bandit.launchSkillMove(*the<SkillCfg>().getSkillMoveLevel(1, 1, 1)); };

	startCombo();
	run(2);
	EXPECT_EQ(stepOf(bandit), 3);

	startCombo();
	while(!bandit.hasNextSkillStep())
		run(0.04);
	bandit.flinch({}, {}, 0);
	run(2);
	EXPECT_EQ(stepOf(bandit), 1);
	EXPECT_FALSE(bandit.hasNextSkillStep());
}

TEST_F(HeroTest, LastPressedButtonDecidesTheNextSkill)
{
	defineSkills({{}, {.id = 5, .cd = 4}});
	putSkillIntoSlot(5, 2);
	auto &role = addHero();
	std::vector<double> coolDowns; // in seconds
	const auto subscription = controls.addListener([&](const JsEvent &event) {
		if(event.type == eAtkSkill2FB)
			coolDowns.push_back(event.value);
	});
	const auto currentSkill = [&] { return role.skillMove->row.skill_id; };

	pressButton(eAttack);
	run(0.1);
	pressButton(eAtkSkill2); // the skill waits until the attack is over
	run(0.1);
	EXPECT_EQ(currentSkill(), 1);
	run(0.5);
	EXPECT_EQ(currentSkill(), 5);
	EXPECT_EQ(role.getState(), eSKILL);

	run(0.6);
	EXPECT_EQ(currentSkill(), 1); // the attack button is still held
	ASSERT_EQ(coolDowns.size(), 1);
	EXPECT_EQ(coolDowns[0], 4);

	releaseButton(eAttack);

	run(1);
	pressButton(eAtkSkill4); // an empty slot
	run(0.5);
	EXPECT_EQ(role.getState(), eIDLE);

	pressButton(eAttack);
	run(0.1);
	pressButton(eAtkSkill2);
	run(0.1);
	releaseButton(eAtkSkill2); // before the attack is over, so the press is lost
	run(0.5);
	EXPECT_EQ(currentSkill(), 1);
}

TEST_F(HeroTest, HeroWalksWhereTheJoystickPoints)
{
	defineSkills({{}});
	auto &role = addHero({500, 300});
	const auto walkedSteps = [&](Vec2 stick) { // in steps of 20 units
		moveStick(stick);
		run(1 / 30.0);
		const Vec2 start = role.position();
		run(0.5);
		const Vec2 distance = role.position() - start;
		return Vec2{std::round(distance.x / 20), std::round(distance.y / 20)};
	};
	EXPECT_EQ(walkedSteps({90, 0}), (Vec2{11, 0})); // 440 units a second
	EXPECT_EQ(walkedSteps({-60, 60}), (Vec2{-11, 6}));
	EXPECT_EQ(walkedSteps({0, -90}), (Vec2{0, -6}));
	EXPECT_EQ(walkedSteps({}), (Vec2{}));
	EXPECT_EQ(role.getState(), eIDLE);

	role.mIgnoreJs = true;
	EXPECT_EQ(walkedSteps({90, 0}), (Vec2{}));
	role.mIgnoreJs = false;
	EXPECT_EQ(walkedSteps({90, 0}), (Vec2{11, 0})); // the stick works again
	EXPECT_FALSE(role.isFaceLeft());

	moveStick({-90, 0});
	pressButton(eAttack); // an attack goes where the stick points
	run(0.1);
	EXPECT_EQ(role.getState(), eSKILL);
	EXPECT_TRUE(role.isFaceLeft());
	releaseButton(eAttack);

	const float attackX = role.position().x;
	run(0.7);
	EXPECT_LT(role.position().x, attackX - 30); // after the attack he walks on

	role.moveLock.ensureSecondsLeft(1);
	run(0.5);
	EXPECT_EQ(role.getState(), eIDLE);
}

TEST_F(HeroTest, SkillsCostForceWhichRegenerates)
{
	defineSkills({{}, {.id = 5, .cost = 30}});
	putSkillIntoSlot(5, 1);
	auto &role = addHero();
	int eventCount = 0;
	double shownForce = 0;
	const auto subscription = controls.addListener([&](const JsEvent &event) {
		if(event.type == eRoleForceUpdate) {
			shownForce = role.attr.force;
			eventCount++;
		}
	});

	pressButton(eAtkSkill1);
	run(1 / 30.0);
	EXPECT_EQ(role.attr.force, 70);
	EXPECT_EQ(eventCount, 1);

	run(1);
	role.attr.force = 20;
	pressButton(eAtkSkill1); // a held skill waits until there is enough force
	run(1);
	EXPECT_EQ(role.getState(), eIDLE);
	EXPECT_LT(role.attr.force, 30);
	releaseButton(eAtkSkill1);

	const auto gainedForce = [&](double seconds) {
		const double oldForce = role.attr.force;
		run(seconds, 0.05); // force regenerates every three of these frames, as a tick lasts more than 0.1 s
		return role.attr.force - oldForce;
	};
	EXPECT_NEAR(gainedForce(6), 12, 1); // 0.3 points a tick
	role.attr.force = 99.5;
	gainedForce(3);
	EXPECT_EQ(role.attr.force, 100);

	for(int i = 0; i < 3; i++) { // the fraction of a point that was left over doesn't matter
		role.attr.force = shownForce = 99;
		gainedForce(2);
		EXPECT_EQ(shownForce, 100);
	}
}

TEST_F(HeroTest, PickedUpWeaponWearsOut)
{
	files.write("ini/change_weapon.ini", "[41]\nskill_id=6\ndurability=2\n[42]\nskill_id=6\ndurability=9\n");
	the<ChangeWeaponCfg>().load();
	defineSkills({{}, {.id = 5}, {.id = 6}});
	putSkillIntoSlot(5, 1);
	auto &role = addHero();

	struct WeaponEvent {
		double usesLeft;
		int attackSkill; // shown on the attack button
		bool operator==(const WeaponEvent &) const = default;
	};
	std::vector<WeaponEvent> weaponEvents;
	const auto subscription = scene.events.connect([&](const BattleEvent &event) {
		if(event.type == eChangeWeapon)
			weaponEvents.push_back({event.value, event.skill});
	});

	role.changeWeapon(41, 0);
	EXPECT_FALSE(role.getSkillInfoFromSlot(eAtkSkill1));

	pressButton(eAttack);
	run(0.3);
	EXPECT_EQ(role.skillMove->row.skill_id, 6);

	run(1);
	releaseButton(eAttack);
	EXPECT_EQ(role.skillMove->row.skill_id, 1);
	EXPECT_TRUE(role.getSkillInfoFromSlot(eAtkSkill1));
	EXPECT_EQ(weaponEvents, (std::vector<WeaponEvent>{{2, 6}, {1, 0}, {0, 1}}));

	run(1);
	role.changeWeapon(41, 0);
	role.changeWeapon(42, 0);
	pressButton(eDropWeapon);
	run(0.1);

	std::string droppedWeapons;
	for(Obj *item : scene.findObjsByType(ObjType::eDropItem)) {
		const PickUp reward = dynamic_cast<DropItem *>(item)->getRewardItem();
		droppedWeapons += std::to_string(reward.goods_id) + "x" + std::to_string(reward.param) + " ";
	}
	EXPECT_EQ(droppedWeapons, "41x2 42x9 ");
	EXPECT_EQ(role.getNormalAttackId(), 1);
}

TEST_F(HeroTest, VictoryPoseIgnoresOtherInput)
{
	addFigureResource(2,
					  {{"stand", 0}, {"run", 0}, {"victoryPose", 1}, {"collapse", 0.5}, {"hurt", 0.2}, {"hit1", 0.5}});
	the<ArmCache>().addResourceId(2);
	defineSkills({{}});
	auto &role = addRole(std::make_shared<MainRole>(2), {100, 0});
	role.listenJoystick(controls);

	int endCount = 0;
	role.victory([&] { endCount++; });
	pressButton(eAttack);
	moveStick({90, 0});
	run(0.5);
	role.interruptAndStand(); // restarts the pose
	run(0.8);
	EXPECT_EQ(endCount, 0);

	EXPECT_EQ(role.currentAnimation(), "victoryPose");
	run(0.3);
	EXPECT_EQ(endCount, 1);
	EXPECT_EQ(role.getState(), eSKILL);

	for(int number : {1, 2})
		role.victory([&, number] { endCount = number; });
	role.clearVictoryCB(); // as on the return to town
	run(2);
	EXPECT_EQ(endCount, 1);
}
