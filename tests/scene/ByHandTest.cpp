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

	bool beatsThree(Hands &&hands)
	{
		bool strikes = false;
		int beaten = 0;
		const auto hear = the<Event>().Register(OBJ_BE_ATTACKED, [&](const Obj &by, const Obj &target, double) {
			beaten += by.getType() == ObjType::eMainRole && target.attr.hp <= 0;
		});
		const auto play = [&] {
			const MainRole &hero = *the<Game>().getMainRole();
			const Obj *nearest = hero.getNearestObj(the<Scene>().enemiesOf(hero));
			const Vec2 way = nearest ? nearest->position() - hero.position() : Vec2{100, 0};
			hands.steer(way);
			const bool near = nearest && std::abs(way.x) < 150 && std::abs(way.y) < 30;
			if(near != std::exchange(strikes, near))
				hands.hold(EventType::eAttack, near);
			return beaten >= 3;
		};
		return wait(play, 300);
	}
};

class BrawlByHandTest : public ByHandTest {
protected:
	BrawlByHandTest() : ByHandTest(Settings{{"testScene", "brawl"}}) {}
};

TEST_F(BrawlByHandTest, TouchInputBeatsThreeBandits)
{
	EXPECT_TRUE(beatsThree(Fingers()));
}

TEST_F(ByHandTest, KeyboardBeatsThreeBanditsInTheFirstBarrier)
{
	enterGame();
	enterBarrier(41000201);
	EXPECT_TRUE(beatsThree(Keys(false)));
}

using enum EventType::Value;

// `byAll` repeats a test with keyboard, gamepad, fingers and mouse.
class HandsTest : public BrawlHeroTest {
protected:
	HandsTest() { hero().attr.force = hero().attr.forceLim = 1e6; }
	template <class Play> void byAll(Play play)
	{
		const std::pair<const char *, std::shared_ptr<Hands>> ALL[] = {{"keyboard", std::make_shared<Keys>(false)},
																	   {"gamepad", std::make_shared<Keys>(true)},
																	   {"fingers", std::make_shared<Fingers>()},
																	   {"mouse", std::make_shared<Fingers>(true)}};
		for(auto &[name, hands] : ALL) {
			SCOPED_TRACE(name);
			play(*hands);
			tick(2);
			hero().setPosition(500, 80);
			for(int slot = eAtkSkill1; slot <= eAtkSkill4; slot++)
				hero().updateSkillCD(slot, 0);
			tick(0.1);
		}
	}
	int strikes() const { return hero().getState() == ObjState::eSKILL ? hero().skillMove->row.skill_id : 0; }
	int skillOf(int slot) const { return hero().getSkillInfoFromSlot(slot)->id; }
};

// The move also starts if the button is released within the same frame.
TEST_F(HandsTest, PressStartsItsMoveInTheNextFrame)
{
	byAll([&](Hands &hands) {
		for(auto button : {eAttack, eAtkSkill1, eAtkSkill2, eAtkSkill3, eAtkSkill4})
			for(bool shortly : {false, true}) {
				SCOPED_TRACE(button);
				hero().updateSkillCD(button, 0);
				hands.hold(button, true);
				if(shortly)
					hands.hold(button, false);
				tick();
				EXPECT_EQ(strikes(), 0);
				tick();
				EXPECT_EQ(strikes(), skillOf(button)) << shortly;
				hands.hold(button, false);
				wait([&] { return !strikes() && !hero().hasNextSkillStep() && !hero().attackLock.isRunning(); });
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
TEST_F(HandsTest, PressDuringAMoveWaitsWhileTheButtonIsHeld)
{
	byAll([&](Hands &hands) {
		const auto strike = [&] {
			hands.hold(eAttack, true);
			tick(0.1);
			hands.hold(eAttack, false);
			tick();
			ASSERT_EQ(strikes(), skillOf(eAttack));
		};
		strike();
		hands.hold(eAtkSkill2, true);
		tick();
		bool busy = false;
		for(int frame = 0; frame < 90 && strikes() != skillOf(eAtkSkill2); frame++) {
			busy = strikes() || hero().attackLock.isRunning();
			tick();
		}
		EXPECT_EQ(strikes(), skillOf(eAtkSkill2));
		EXPECT_TRUE(busy);
		hands.hold(eAtkSkill2, false);
		tick(3);
		strike();
		hands.hold(eAtkSkill1, true);
		tick();
		hands.hold(eAtkSkill1, false);
		tick(2);
		EXPECT_EQ(hero().skillMove->row.skill_id, skillOf(eAttack));
	});
}

TEST_F(HandsTest, HeldButtonsRepeatTheAttackAndAwaitTheCooldown)
{
	std::set<std::string> combos;
	byAll([&](Hands &hands) {
		std::string steps;
		const SkillMove *last = hero().skillMove.get();
		hands.hold(eAttack, true);
		for(int frame = 0; frame < 60; frame++) {
			tick();
			if(const SkillMove *now = hero().skillMove.get(); now != std::exchange(last, now))
				steps += std::to_string(the<SkillCfg>().skillMoveLevelInfoToIdLevelIndex(&now->row).step);
		}
		hands.hold(eAttack, false);
		combos.insert(steps);
		tick(2);

		const double coolsDown = the<SkillCfg>().getSkillLevel(skillOf(eAtkSkill1), 1)->cd;
		hands.hold(eAtkSkill1, true);
		tick(0.1);
		ASSERT_EQ(strikes(), skillOf(eAtkSkill1));
		last = hero().skillMove.get();
		hands.hold(eAtkSkill1, false);
		tick();
		hands.hold(eAtkSkill1, true);
		tick(coolsDown - 0.4);
		EXPECT_EQ(hero().skillMove.get(), last);
		tick(0.4);
		EXPECT_NE(hero().skillMove.get(), last);
		hands.hold(eAtkSkill1, false);
	});
	ASSERT_EQ(combos.size(), 1u); // all devices gave the same combo
	EXPECT_TRUE(combos.begin()->starts_with("123")) << *combos.begin();
}

TEST_F(HandsTest, HeroPicksUpAWeaponAndRides)
{
	constexpr int CLUB = 47000001, HORSE = 42000803;
	byAll([&](Hands &hands) {
		const auto club = DropItem::create({{RewardType::eChangeWeapon, 1, CLUB}, 5});
		club->setPosition(500, 80);
		the<Scene>().objJoinScene(club);
		tick(0.5);
		hero().setPosition(club->position());
		tick(0.1);
		const auto uses = [&] { return the<SkillController>().query_change_weapon(hero().getInstID()).durability; };
		const auto press = [&] {
			hands.hold(eAttack, true);
			tick(0.1);
			hands.hold(eAttack, false);
			tick(1.5);
		};
		press();
		EXPECT_EQ(uses(), 5);
		press();
		EXPECT_EQ(uses(), 4);
		hero().dropWeapon();

		the<SceneController>().load_mount(hero(), HORSE);
		tick(0.5);
		ASSERT_TRUE(hero().riding.mount());
		hands.steer({-90, 0});
		tick(0.1);
		const float from = hero().position().x;
		tick(0.4);
		EXPECT_NEAR(from - hero().position().x, hero().riding.mount()->mSpeed * 0.4, 20);
		hands.steer({});
		tick(0.1);
		the<SceneController>().load_mount(hero(), 0);
		for(Obj *drop : the<Scene>().findObjsByType(ObjType::eDropItem))
			drop->removeSelf();
		tick(0.1);
	});
}

// Keyboard and gamepad have no button for the general's skill.
TEST_F(HandsTest, TouchAndMouseFireTheGeneralsSkill)
{
	const auto general = std::static_pointer_cast<AssistNPC>(the<ObjMgr>().create(ObjType::eAssistNPC, 42005001));
	general->setPosition(hero().position());
	the<Scene>().objJoinScene(general);
	hero().followers->addFollower(*general);
	general->setSpecialSkillInfo(skillOf(eAtkSkill1), 1);
	tick(0.5);
	for(bool mouse : {false, true}) {
		Fingers hands(mouse);
		hands.hold(eAssistSpecialSkill, true);
		tick();
		tick();
		EXPECT_EQ(general->getState(), ObjState::eSKILL) << mouse;
		hands.hold(eAssistSpecialSkill, false);
		tick(3);
		general->applySpecialSkillCD(0);
		tick(0.1);
	}
}
