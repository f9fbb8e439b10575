/*
 * Plays the game through simulated input devices and checks how the hero responds. The `Hands`
 * given to a scenario turn steering and button changes into key, pad, touch or mouse input, and
 * the checks then read the hero, the scene and the controllers. Input is sent first and the game
 * ticked afterwards, since a press shows its effect only when frames run. `HandsTest` runs a
 * scenario with four devices in the same scene, so a scenario has to release its buttons and tidy
 * up before it returns.
 */
#include "battle/BattleEvent.h"
#include "battle/skill/SkillMove.h"
#include "features/skill/SkillController.h"
#include "scene/BrawlHeroTest.h"
#include "scene/Hands.h"
#include "scene/ObjMgr.h"
#include "scene/SceneController.h"
#include "scene/actors/AssistNPC.h"
#include "scene/actors/DropItem.h"
#include "scene/actors/Mount.h"

// Plays like a person: walks up to the nearest enemy and attacks it.
class ByHandTest : public GameTest {
protected:
	ByHandTest(Settings settings = {}) : GameTest(nullptr, std::move(settings)) {}

	bool defeatsThreeEnemies(Hands &&hands)
	{
		constexpr int GOAL = 3;
		int defeatedEnemies = 0;
		// A defeat is a hit by the hero that leaves the target without health. The handler writes
		// to a local counter, so it must not outlive this function.
		const auto subscription =
			the<Event>().Register(OBJ_BE_ATTACKED, [&](const Obj &attacker, const Obj &target, double) {
				if(attacker.getType() == ObjType::eMainRole && target.attr.hp <= 0)
					defeatedEnemies++;
			});

		bool isAttacking = false;
		// Steers, updates the attack button and returns the stop condition for `wait`.
		const auto playOneFrame = [&] {
			const MainRole &hero = *the<Game>().getMainRole();
			const Obj *enemy = hero.getNearestObj(the<Scene>().enemiesOf(hero));
			// Without an enemy the hero heads right: {100, 0} exceeds the threshold of 20 in
			// `Keys` and gives `Fingers` a full deflection of 80.
			const Vec2 distance = enemy ? enemy->position() - hero.position() : Vec2{100, 0};
			hands.steer(distance);

			// The reach is wide but flat: an enemy at {140, -20} is attacked, one at {140, 40} is
			// only approached.
			const bool isInReach = enemy && std::abs(distance.x) < 150 && std::abs(distance.y) < 30;
			// The button changes only when reach is gained or lost. In between it stays held,
			// which carries the combo on.
			if(isInReach != isAttacking)
				hands.setButtonHeld(EventType::eAttack, isInReach);
			isAttacking = isInReach;
			return defeatedEnemies >= GOAL;
		};
		return wait(playOneFrame, 300);
	}
};

class BrawlByHandTest : public ByHandTest {
protected:
	BrawlByHandTest() : ByHandTest(Settings{{"testScene", "brawl"}}) {}
};

TEST_F(BrawlByHandTest, ThreeBanditsCanBeBeatenWithTouchInput)
{
	EXPECT_TRUE(defeatsThreeEnemies(Fingers()));
}

TEST_F(ByHandTest, ThreeBanditsCanBeBeatenWithTheKeyboard)
{
	enterGame();
	enterBarrier(41000201);
	EXPECT_TRUE(defeatsThreeEnemies(Keys(false)));
}

using enum EventType::Value;

// `withEachDevice` repeats a test with keyboard, gamepad, fingers and mouse.
class HandsTest : public BrawlHeroTest {
protected:
	// With this much force no skill has to wait for it, so only cooldowns and running moves can
	// hold a press back.
	HandsTest() { hero().attr.force = hero().attr.forceLim = 1e6; }
	template <class Play> void withEachDevice(Play play)
	{
		// Each device object lives through its whole scenario because it remembers which controls
		// it holds.
		const struct {
			const char *name;
			std::shared_ptr<Hands> hands;
		} devices[] = {{"keyboard", std::make_shared<Keys>(false)},
					   {"gamepad", std::make_shared<Keys>(true)},
					   {"fingers", std::make_shared<Fingers>()},
					   {"mouse", std::make_shared<Fingers>(true)}};
		for(auto &device : devices) {
			SCOPED_TRACE(device.name);
			play(*device.hands);

			// Prepare the hero for the next device.
			tick(2);
			hero().setPosition(500, 80);
			// Clears the cooldowns, so that skills used with one device are ready for the next.
			// The loop relies on consecutive values for the four slots.
			for(int slot = eAtkSkill1; slot <= eAtkSkill4; slot++)
				hero().updateSkillCD(slot, 0);
			tick(0.1);
		}
	}
	// Returns 0 outside a skill. The state is checked first because `skillMove` can still hold the
	// last move after it has ended.
	int currentSkillId() const { return hero().getState() == ObjState::eSKILL ? hero().skillMove->row.skill_id : 0; }
	int skillIdInSlot(int slot) const { return hero().getSkillInfoFromSlot(slot)->id; }
};

// The move also starts if the button is released within the same frame.
TEST_F(HandsTest, PressedButtonStartsItsSkillInTheNextFrame)
{
	withEachDevice([&](Hands &hands) {
		for(auto button : {eAttack, eAtkSkill1, eAtkSkill2, eAtkSkill3, eAtkSkill4})
			for(bool releasesAtOnce : {false, true}) {
				SCOPED_TRACE(button);
				// The same skill is used twice in a row, so its cooldown from the first pass must
				// go.
				hero().updateSkillCD(button, 0);

				hands.setButtonHeld(button, true);
				if(releasesAtOnce)
					hands.setButtonHeld(button, false);
				tick();
				// After one tick nothing has started yet; the move begins in the second.
				EXPECT_EQ(currentSkillId(), 0);
				tick();
				EXPECT_EQ(currentSkillId(), skillIdInSlot(button)) << releasesAtOnce;

				// Does nothing if the button was already released, as `Hands` ignore an unchanged
				// state.
				hands.setButtonHeld(button, false);
				// The hero is ready only when no move runs, no further step is pending and the
				// attack lock is over.
				wait([&] { return !currentSkillId() && !hero().hasNextSkillStep() && !hero().attackLock.isRunning(); });
				tick(0.3); // so that the next press starts a new combo
			}

		hands.steer({-90, 0});
		tick();
		tick();
		EXPECT_EQ(hero().getState(), ObjState::eWALK);

		hands.steer({});
		tick();
		tick();
		EXPECT_EQ(hero().getState(), ObjState::eIDLE);
	});
}

// The skill starts in the first frame that allows it. If the button is released earlier, the press is lost.
TEST_F(HandsTest, SkillPressedDuringAnAttackWaitsWhileTheButtonIsHeld)
{
	withEachDevice([&](Hands &hands) {
		const auto startAttack = [&] {
			hands.setButtonHeld(eAttack, true);
			tick(0.1);
			hands.setButtonHeld(eAttack, false);
			tick();
			ASSERT_EQ(currentSkillId(), skillIdInSlot(eAttack));
		};

		startAttack();
		hands.setButtonHeld(eAtkSkill2, true);
		tick();

		// Overwritten in each pass, so in the end it describes the frame just before the skill
		// began. A single idle frame before the start would leave it false and fail the test.
		bool hadToWait = false;
		for(int frame = 0; frame < 90 && currentSkillId() != skillIdInSlot(eAtkSkill2); frame++) {
			hadToWait = currentSkillId() || hero().attackLock.isRunning();
			tick();
		}
		EXPECT_EQ(currentSkillId(), skillIdInSlot(eAtkSkill2));
		EXPECT_TRUE(hadToWait);

		hands.setButtonHeld(eAtkSkill2, false);
		tick(3);

		startAttack();
		hands.setButtonHeld(eAtkSkill1, true);
		tick();
		hands.setButtonHeld(eAtkSkill1, false);
		tick(2);

		// Two seconds later the attack is still the latest move. `skillMove` is read directly
		// because `currentSkillId` gives 0 once the attack is over.
		EXPECT_EQ(hero().skillMove->row.skill_id, skillIdInSlot(eAttack));
	});
}

TEST_F(HandsTest, HeldSkillButtonFiresAgainAfterTheCooldown)
{
	// Holds one string of combo steps per device. Equal strings merge, so a size of 1 means that
	// all devices agree.
	std::set<std::string> combos;
	withEachDevice([&](Hands &hands) {
		std::string steps;
		const SkillMove *lastMove = hero().skillMove.get();
		hands.setButtonHeld(eAttack, true);
		for(int frame = 0; frame < 60; frame++) {
			tick();
			const SkillMove *move = hero().skillMove.get();
			// A new pointer means a new move; steps 1, 2 and 3 add up to "123".
			if(move != lastMove)
				steps += std::to_string(the<SkillCfg>().skillMoveLevelInfoToIdLevelIndex(&move->row).step);
			lastMove = move;
		}
		hands.setButtonHeld(eAttack, false);
		combos.insert(steps);
		tick(2);

		const double coolDown = the<SkillCfg>().getSkillLevel(skillIdInSlot(eAtkSkill1), 1)->cd;
		hands.setButtonHeld(eAtkSkill1, true);
		tick(0.1);
		ASSERT_EQ(currentSkillId(), skillIdInSlot(eAtkSkill1));
		const SkillMove *firstMove = hero().skillMove.get();

		// Releasing for one frame makes the next press a new one, which is then held until the
		// cooldown ends.
		hands.setButtonHeld(eAtkSkill1, false);
		tick();
		hands.setButtonHeld(eAtkSkill1, true);

		// With a cooldown of 5 s, the first check comes about 4.7 s after the first press and the
		// second about 5.1 s after it.
		tick(coolDown - 0.4);
		EXPECT_EQ(hero().skillMove.get(), firstMove);
		tick(0.4);
		EXPECT_NE(hero().skillMove.get(), firstMove);
		hands.setButtonHeld(eAtkSkill1, false);
	});
	ASSERT_EQ(combos.size(), 1u); // all devices gave the same combo
	EXPECT_TRUE(combos.begin()->starts_with("123")) << *combos.begin();
}

TEST_F(HandsTest, HeroPicksUpAWeaponAndRides)
{
	constexpr int CLUB = 47000001, HORSE = 42000803;
	withEachDevice([&](Hands &hands) {
		const auto club = DropItem::create({{RewardType::eChangeWeapon, 1, CLUB}, 5});
		club->setPosition(500, 80);
		the<Scene>().objJoinScene(club);
		tick(0.5);
		hero().setPosition(club->position());
		tick(0.1);

		const auto usesLeft = [&] { return the<SkillController>().query_change_weapon(hero().getInstID()).durability; };
		const auto attack = [&] {
			hands.setButtonHeld(eAttack, true);
			tick(0.1);
			hands.setButtonHeld(eAttack, false);
			tick(1.5);
		};
		// The first press only picks up the club, so all 5 uses remain. The second one strikes and
		// costs a use.
		attack();
		EXPECT_EQ(usesLeft(), 5);
		attack();
		EXPECT_EQ(usesLeft(), 4);
		hero().dropWeapon();

		the<SceneController>().load_mount(hero(), HORSE);
		tick(0.5);
		ASSERT_TRUE(hero().riding.mount());

		hands.steer({-90, 0});
		// The start of the ride is left out of the measurement, so that the distance matches the
		// mount's full speed.
		tick(0.1);
		const float startX = hero().position().x;
		tick(0.4);
		EXPECT_NEAR(startX - hero().position().x, hero().riding.mount()->mSpeed * 0.4, 20);

		hands.steer({});
		tick(0.1);
		the<SceneController>().load_mount(hero(), 0);
		// Clears away dropped items, so that the next device finds only its own club.
		for(Obj *drop : the<Scene>().findObjsByType(ObjType::eDropItem))
			drop->removeSelf();
		tick(0.1);
	});
}

// Keyboard and gamepad have no button for the general's skill.
TEST_F(HandsTest, TouchAndMouseTriggerTheSkillOfAnAlly)
{
	const auto general = std::static_pointer_cast<AssistNPC>(the<ObjMgr>().create(ObjType::eAssistNPC, 42005001));
	general->setPosition(hero().position());
	the<Scene>().objJoinScene(general);
	hero().followers->addFollower(*general);
	// The general borrows the skill from the hero's first slot.
	general->setSpecialSkillInfo(skillIdInSlot(eAtkSkill1), 1);
	tick(0.5);

	for(bool isMouse : {false, true}) {
		Fingers hands(isMouse);
		hands.setButtonHeld(eAssistSpecialSkill, true);
		tick();
		tick();
		EXPECT_EQ(general->getState(), ObjState::eSKILL) << isMouse;
		hands.setButtonHeld(eAssistSpecialSkill, false);
		tick(3);
		// Without this the mouse would meet the cooldown left by the finger.
		general->applySpecialSkillCD(0);
		tick(0.1);
	}
}
