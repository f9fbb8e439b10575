/*
 * Tests how the hero turns into a monster for some seconds and back, and what must be reset on
 * victory or when he leaves a scene. changeBody() puts another object in the place of the one that
 * hero() returns, while the original body lives on and comes back later. State therefore has to be
 * carried over in both directions, and the tests change it on one body and check it on the other.
 * They let time pass after changeBody() before they look at hero(). The last two tests use a whole
 * game with town and barrier instead of the brawl scene.
 */
#include "GameTest.h"
#include "app/GameMgr.h"
#include "battle/fighter/Acts.h"
#include "battle/show/SkillEffect.h"
#include "battle/skill/SkillMove.h"
#include "config/tables/MonsterCfg.h"
#include "config/tables/WingCfg.h"
#include "features/role/RoleController.h"
#include "gameserver/Town.h"
#include "hud/HudTimers.h"
#include "net/GameSocket.h"
#include "net/messages/pt_12.h"
#include "net/messages/pt_15.h"
#include "scene/BrawlHeroTest.h"
#include "scene/SceneController.h"
#include "scene/SceneEntry.h"

namespace {
constexpr int BOSS = 42000101;
}

TEST_F(BrawlHeroTest, TransformsIntoAMonsterAndBack)
{
	// This reference stays with the original body while hero() follows the current one, so
	// comparing addresses shows which body is in play.
	MainRole &originalBody = hero();
	the<WingCfg>().load();
	the<RoleController>().getRoleInfo().wing_id = 1;
	const ObjId id = originalBody.getInstID();
	const Vec2 position = originalBody.position();

	originalBody.changeBody(1, 2); // there is no such monster
	tick(0.1);
	EXPECT_EQ(&hero(), &originalBody);

	// He transforms in the middle of an attack. The attack must not still be going on when he gets
	// his own body back.
	pressPadButton("buttonB");
	ASSERT_EQ(originalBody.getState(), ObjState::eSKILL);
	originalBody.subArea = Rect{0, 0, 5000, 600}; // an obstacle limits his way

	originalBody.changeBody(BOSS, 2);
	tick(0.1);
	ASSERT_NE(&hero(), &originalBody);
	EXPECT_EQ(hero().subArea, originalBody.subArea);
	// Only the monster's body is changed here. The original body still has its Rect, so the check
	// for nullopt below proves that the value is copied back when he returns.
	hero().subArea.reset(); // the obstacle is destroyed

	EXPECT_TRUE(hero().isBodyChanged());
	EXPECT_EQ(hero().getInstID(), id);
	EXPECT_EQ(hero().position(), position);
	EXPECT_EQ(hero().followers, originalBody.followers);
	const MonsterRow &row = *the<MonsterCfg>().get(BOSS);
	EXPECT_EQ(hero().attr.hp, row.hpLim);
	EXPECT_EQ(hero().getNormalAttackId(), row.skillUnsort[0].id);

	// If this call counted, its 9 seconds would keep him transformed beyond the tick(3) below. The
	// 2 seconds of the first call still apply.
	hero().changeBody(42000001, 9); // no effect: he is already transformed
	pressPadButton("buttonB"); // attacks with the skill of the monster's body
	ASSERT_TRUE(hero().skillMove);
	EXPECT_EQ(hero().skillMove->row.skill_id, row.skillUnsort[0].id);

	tick(3);
	EXPECT_EQ(&hero(), &originalBody);
	EXPECT_EQ(originalBody.subArea, std::nullopt);
	EXPECT_EQ(originalBody.getState(), ObjState::eIDLE); // the attack from before is over
	EXPECT_TRUE(wait([&] { return originalBody.getArmature()->attachedNode("chibang_duiwei"); })); // the wings are back

	originalBody.unchangeBody(); // no effect: this is his own body
	tick(0.1);
	EXPECT_EQ(&hero(), &originalBody);
}

TEST_F(BrawlHeroTest, DoesNotTurnBackAfterDyingAsAMonster)
{
	hero().changeBody(BOSS, 1);
	tick(0.1);
	hero().forceDeath();
	// The transformation would have ended after 1 second, but a dead hero stays in the monster's
	// body.
	tick(3);
	EXPECT_TRUE(hero().isBodyChanged() && hero().attr.hp <= 0);
}

TEST_F(BrawlHeroTest, JoystickWorksAfterAStoryThatTransformsTheHero)
{
	MainRole &originalBody = hero();
	originalBody.mIgnoreJs = true; // the story begins
	originalBody.changeBody(BOSS, 1);
	tick(0.1);
	ASSERT_TRUE(hero().isBodyChanged());
	EXPECT_TRUE(hero().mIgnoreJs);

	// The original body's flag is still true from before the transformation. Unless turning back
	// takes over the current value, the joystick would stay dead after the story.
	hero().mIgnoreJs = false; // the story ends
	tick(2);
	ASSERT_EQ(&hero(), &originalBody);
	EXPECT_FALSE(originalBody.mIgnoreJs);
}

TEST_F(BrawlHeroTest, WalkContinuesWhenTheHeroTransforms)
{
	// The key is held during the whole change and not pressed again, so the new body has to pick
	// up the walk by itself. It must also notice the release, or he would walk on forever.
	the<Input>().padDown("left");
	tick(0.2);
	ASSERT_EQ(hero().getState(), ObjState::eWALK);
	hero().changeBody(BOSS, 2);
	tick(0.2);
	ASSERT_TRUE(hero().isBodyChanged());
	EXPECT_EQ(hero().getState(), ObjState::eWALK);
	the<Input>().padUp("left");
	tick(0.1);
	EXPECT_EQ(hero().getState(), ObjState::eIDLE);
}

TEST_F(BrawlHeroTest, TransformedHeroHasSeparateCooldowns)
{
	pressPadButton("buttonA");
	ASSERT_EQ(hero().getState(), ObjState::eSKILL);
	// Lets the hero's skill end, so that only its cooldown is left when he transforms.
	tick(1.5);
	hero().changeBody(BOSS, 2);

	tick(0.1);
	pressPadButton("buttonA");
	ASSERT_TRUE(hero().skillMove);

	// Button A uses the second entry of the monster's skills, as button B uses the first. That it
	// works at all shows that the hero's cooldown doesn't block the monster's body.
	EXPECT_EQ(hero().skillMove->row.skill_id, the<MonsterCfg>().get(BOSS)->skillUnsort[1].id);
	// Outlasts the 2 seconds of the transformation. At least 1.5 + 0.1 + 2.5 = 4.1 seconds have
	// then passed since the hero used his skill, so its cooldown must be longer than that for the
	// last check.
	tick(2.5);
	ASSERT_FALSE(hero().isBodyChanged());
	pressPadButton("buttonA");
	EXPECT_EQ(hero().getState(), ObjState::eIDLE); // the hero's own skill is still on cooldown
}

TEST_F(BrawlHeroTest, AttackContinuesWhenTheHeroTransforms)
{
	// The button stays down across the change, so the attack has to go on in the new body without
	// another press.
	the<Input>().padDown("buttonB");
	tick(0.2);
	ASSERT_EQ(hero().getState(), ObjState::eSKILL);
	hero().changeBody(BOSS, 9);
	tick(0.2);
	ASSERT_TRUE(hero().isBodyChanged());
	EXPECT_EQ(hero().getState(), ObjState::eSKILL);
	the<Input>().padUp("buttonB");
}

TEST_F(BrawlHeroTest, TransformedHeroKeepsTheAutomaticBattleSetting)
{
	hero().AIStart();
	hero().changeBody(BOSS, 2);
	tick(0.1);
	EXPECT_TRUE(hero().isAIActive());
	// Switched off on the monster's body, although it was on when he transformed. The latest
	// setting must win when he turns back.
	hero().AIStop();
	tick(3);
	EXPECT_FALSE(hero().isBodyChanged() || hero().isAIActive());
}

TEST_F(BrawlHeroTest, VictoryInTheAirPutsTheHeroOnTheGround)
{
	hero().floatFly({.riseSeconds = 0.5, .height = 200});
	tick(0.3);
	ASSERT_GT(hero().getCurrentFloatingHeight(), 0);
	// No time passes before the next check, so victory() itself has to end the flight instead of
	// letting him sink.
	hero().victory({});
	EXPECT_EQ(hero().getCurrentFloatingHeight(), 0);
}

// The next scene reuses the hero's object, so nothing of an unfinished leap or blink may remain.
TEST_F(BrawlHeroTest, LeavingTheSceneRestoresTheHerosLook)
{
	MainRole &originalBody = hero();
	// Looks for the effect among the child nodes of the hero, where it would stay if leaving the
	// scene didn't remove it.
	const auto hasSkillEffect = [&] {
		return std::ranges::any_of(originalBody.children(),
								   [](Node *child) { return dynamic_cast<SkillEffect *>(child); });
	};

	ASSERT_TRUE(originalBody.launchSkillMove(*the<SkillCfg>().getSkillMoveLevel(30101, 1, 1)));
	ASSERT_TRUE(wait(hasSkillEffect, 1));

	originalBody.setOpacityBlink();
	originalBody.setAnimationVisible(false);
	tick(0.1);
	EXPECT_LT(originalBody.getArmature()->opacity(), 255);

	// The checks follow without a tick, so leaving has to undo the blink, the hidden animation and
	// the effect at once.
	the<Scene>().objLeaveScene(originalBody);
	EXPECT_EQ(originalBody.getArmature()->opacity(), 255);
	EXPECT_TRUE(originalBody.getArmature()->visible());
	EXPECT_FALSE(hasSkillEffect());
}

// A story may transform the hero before the fight.
TEST_F(GameTest, TransformedHeroStillGetsHisSacredWeapons)
{
	constexpr int BELL = 30901;
	enterGame();
	the<GameSocket>().dispatchMessage(
		SacredWeaponList{.sacred_weapons = {{.id = ObjId(1), .base_id = BELL, .slot = 1}}});
	the<Game>().getMainRole()->changeBody(BOSS, 60);
	tick(0.1);
	enterBarrier(41000201);
	MainRole &hero = *the<Game>().getMainRole();
	ASSERT_TRUE(hero.isBodyChanged());
	// Looks in the original body, because the game's main role is the monster's body at this
	// moment.
	EXPECT_TRUE(hero.getOriginalBody().getSkillInfoFromSlot(EventTypeSacredWeapon));
}

TEST_F(GameTest, TransformedHeroTurnsBackAndRidesInTown)
{
	enterGame();
	the<RoleController>().getRoleInfo().mount_id = 42000803;
	// There are two ways back to town while the 60 seconds are still running: an ordinary change
	// of scene, and a new game after a lost connection.
	for(const bool hasReconnected : {false, true}) {
		enterBarrier(41000201);
		the<Game>().getMainRole()->changeBody(BOSS, 60);
		tick(0.1);
		if(hasReconnected) { // the server sends the player's scene at once
			the<GameMgr>().createGame();
			the<GameSocket>().dispatchMessage(SceneEntered{.scene = TOWN});
		} else {
			the<SceneController>().enterScene(TOWN.value());
		}
		ASSERT_TRUE(wait([] { return the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }));
		EXPECT_FALSE(the<Game>().getMainRole()->isBodyChanged());
		EXPECT_TRUE(wait([] { return the<Game>().getMainRole()->riding.mount(); }, 3)) << hasReconnected;
		// The timer has to vanish together with the monster's body and not run on in town.
		EXPECT_FALSE(the<HudTimers>().getTimerUIByType(TimerType::eChangeBody));
	}
}
