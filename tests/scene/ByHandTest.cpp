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
		bool strikes = false;
		int defeated = 0;
		const auto subscription = the<Event>().Register(OBJ_BE_ATTACKED, [&](const Obj &by, const Obj &target, double) {
			defeated += by.getType() == ObjType::eMainRole && target.attr.hp <= 0;
		});
		const auto play = [&] {
			const MainRole &hero = *the<Game>().getMainRole();
			const Obj *nearest = hero.getNearestObj(the<Scene>().enemiesOf(hero));
			const Vec2 way = nearest ? nearest->position() - hero.position() : Vec2{100, 0};
			hands.steer(way);
			const bool near = nearest && std::abs(way.x) < 150 && std::abs(way.y) < 30;
			if(near != std::exchange(strikes, near))
				hands.setButtonHeld(EventType::eAttack, near);
			return defeated >= 3;
		};
		return wait(play, 300);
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
	HandsTest() { hero().attr.force = hero().attr.forceLim = 1e6; }
	template <class Play> void withEachDevice(Play play)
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
	int currentSkillId() const { return hero().getState() == ObjState::eSKILL ? hero().skillMove->row.skill_id : 0; }
	int skillIdInSlot(int slot) const { return hero().getSkillInfoFromSlot(slot)->id; }
};

// The move also starts if the button is released within the same frame.
TEST_F(HandsTest, PressedButtonStartsItsSkillInTheNextFrame)
{
	withEachDevice([&](Hands &hands) {
		for(auto button : {eAttack, eAtkSkill1, eAtkSkill2, eAtkSkill3, eAtkSkill4})
			for(bool shortly : {false, true}) {
				SCOPED_TRACE(button);
				hero().updateSkillCD(button, 0);
				hands.setButtonHeld(button, true);
				if(shortly)
					hands.setButtonHeld(button, false);
				tick();
				EXPECT_EQ(currentSkillId(), 0);
				tick();
				EXPECT_EQ(currentSkillId(), skillIdInSlot(button)) << shortly;
				hands.setButtonHeld(button, false);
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
		const auto strike = [&] {
			hands.setButtonHeld(eAttack, true);
			tick(0.1);
			hands.setButtonHeld(eAttack, false);
			tick();
			ASSERT_EQ(currentSkillId(), skillIdInSlot(eAttack));
		};
		strike();
		hands.setButtonHeld(eAtkSkill2, true);
		tick();
		bool busy = false;
		for(int frame = 0; frame < 90 && currentSkillId() != skillIdInSlot(eAtkSkill2); frame++) {
			busy = currentSkillId() || hero().attackLock.isRunning();
			tick();
		}
		EXPECT_EQ(currentSkillId(), skillIdInSlot(eAtkSkill2));
		EXPECT_TRUE(busy);
		hands.setButtonHeld(eAtkSkill2, false);
		tick(3);
		strike();
		hands.setButtonHeld(eAtkSkill1, true);
		tick();
		hands.setButtonHeld(eAtkSkill1, false);
		tick(2);
		EXPECT_EQ(hero().skillMove->row.skill_id, skillIdInSlot(eAttack));
	});
}

TEST_F(HandsTest, HeldSkillButtonFiresAgainAfterTheCooldown)
{
	std::set<std::string> combos;
	withEachDevice([&](Hands &hands) {
		std::string steps;
		const SkillMove *last = hero().skillMove.get();
		hands.setButtonHeld(eAttack, true);
		for(int frame = 0; frame < 60; frame++) {
			tick();
			if(const SkillMove *now = hero().skillMove.get(); now != std::exchange(last, now))
				steps += std::to_string(the<SkillCfg>().skillMoveLevelInfoToIdLevelIndex(&now->row).step);
		}
		hands.setButtonHeld(eAttack, false);
		combos.insert(steps);
		tick(2);

		const double coolsDown = the<SkillCfg>().getSkillLevel(skillIdInSlot(eAtkSkill1), 1)->cd;
		hands.setButtonHeld(eAtkSkill1, true);
		tick(0.1);
		ASSERT_EQ(currentSkillId(), skillIdInSlot(eAtkSkill1));
		last = hero().skillMove.get();
		hands.setButtonHeld(eAtkSkill1, false);
		tick();
		hands.setButtonHeld(eAtkSkill1, true);
		tick(coolsDown - 0.4);
		EXPECT_EQ(hero().skillMove.get(), last);
		tick(0.4);
		EXPECT_NE(hero().skillMove.get(), last);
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
		const auto uses = [&] { return the<SkillController>().query_change_weapon(hero().getInstID()).durability; };
		const auto press = [&] {
			hands.setButtonHeld(eAttack, true);
			tick(0.1);
			hands.setButtonHeld(eAttack, false);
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
TEST_F(HandsTest, TouchAndMouseTriggerTheSkillOfAnAlly)
{
	const auto general = std::static_pointer_cast<AssistNPC>(the<ObjMgr>().create(ObjType::eAssistNPC, 42005001));
	general->setPosition(hero().position());
	the<Scene>().objJoinScene(general);
	hero().followers->addFollower(*general);
	general->setSpecialSkillInfo(skillIdInSlot(eAtkSkill1), 1);
	tick(0.5);
	for(bool mouse : {false, true}) {
		Fingers hands(mouse);
		hands.setButtonHeld(eAssistSpecialSkill, true);
		tick();
		tick();
		EXPECT_EQ(general->getState(), ObjState::eSKILL) << mouse;
		hands.setButtonHeld(eAssistSpecialSkill, false);
		tick(3);
		general->applySpecialSkillCD(0);
		tick(0.1);
	}
}
