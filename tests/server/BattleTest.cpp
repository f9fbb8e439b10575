/*
 * Runs a battle on the test server for two clients, and checks that one client sees what the other
 * does. startBattle() lets both heroes join and waits until both clients have loaded the scene.
 * After that a test steers the current client's hero by stick, tap, skill or AI, lets time pass
 * for both clients in turn, and asks the other client what it shows. Since the<...>() refers to
 * whichever client is current, a switch has to be undone before the test goes on.
 */
#include "gameserver/Battle.h"
#include "config/tables/SkillCfg.h"
#include "features/chat/TwoClients.h"
#include "hud/Huds.h"
#include "hud/Joystick.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "server/Lives.h"

// Two clients in a battle that the server runs for them.
namespace {
// A positive x steers to the left and a negative x to the right.
constexpr Vec2 STICK_LEFT{90, 0}, STICK_RIGHT{-90, 0}, STICK_RELEASED;

class BattleTest : public TwoClientsTest {
protected:
	static constexpr ObjId TEAM_DUNGEON{5005001}, DUEL{5000013};

	// Lets time pass for both clients, frame by frame.
	void tickFrames(double seconds) { tickAlternately(seconds, FRAME); }
	bool waitAlternately(const std::function<bool()> &condition, double seconds = 20)
	{
		// The condition is checked before each frame, so no time passes if it already holds, and
		// once more at the end, so the last frame counts too.
		for(double passed = 0; passed < seconds && !condition(); passed += FRAME)
			tickFrames(FRAME);
		return condition();
	}
	// Calls the function while `the<...>()` returns the objects of the other client.
	template <class Question> auto askOtherClient(Question question)
	{
		switchClient();
		const auto answer = question();
		switchClient();
		return answer;
	}

	std::shared_ptr<Battle> startBattle(ObjId scene)
	{
		constexpr double UNTIL_THE_HEROES_STAND = 1;
		const auto battle = std::make_shared<Battle>(server(), scene);
		for(auto &player : server().onlinePlayers())
			battle->join(*player, {.x = 300, .y = 60, .lifeFactor = 1000}); // nobody is defeated
		const auto hasEntered = [=] {
			return the<Game>().getSceneID() == scene.value() && the<SceneEntry>().isEnterSceneCompleted();
		};
		// Not ASSERT_TRUE, which GoogleTest allows only in functions that return void.
		EXPECT_TRUE(waitAlternately([&] { return hasEntered() && askOtherClient(hasEntered); }));
		tickFrames(UNTIL_THE_HEROES_STAND);
		return battle;
	}

	void setAutoFightForBoth(bool on)
	{
		// Two switches lead back to the client that was current before.
		for(int client = 0; client < 2; client++) {
			if(on)
				hero().AIStart();
			else
				hero().AIStop();
			switchClient();
		}
	}

	static MainRole &hero() { return *the<Game>().getMainRole(); }
	void moveStick(Vec2 stick) { the<Huds>().getJoystick()->post({.type = EventType::eJoystick, .stick = stick}); }
	bool otherPlayerSeesHeroFacingLeft()
	{
		// The id is read before the switch. Inside the question, hero() would return the other
		// client's own hero.
		return askOtherClient([id = hero().getInstID()] { return the<Scene>().findObj(id)->isFaceLeft(); });
	}
	void turnLeft()
	{
		moveStick(STICK_LEFT);
		// ASSERT_TRUE leaves only this function, so a caller wraps the call in
		// ASSERT_NO_FATAL_FAILURE to stop as well.
		ASSERT_TRUE(waitAlternately([this] { return otherPlayerSeesHeroFacingLeft(); }, 1));
		moveStick(STICK_RELEASED);
		tickFrames(0.5);
		ASSERT_TRUE(otherPlayerSeesHeroFacingLeft());
	}
};
}

TEST_F(BattleTest, EachPlayerSeesTheOther)
{
	startBattle(TEAM_DUNGEON);
	const auto countOtherHeroes = [] { return the<Scene>().findObjsByType(ObjType::eRole).size(); };
	EXPECT_EQ(countOtherHeroes(), 1u);
	EXPECT_EQ(askOtherClient(countOtherHeroes), 1u);
}

TEST_F(BattleTest, BothPlayersHurtTheSameMonsters)
{
	const auto battle = startBattle(TEAM_DUNGEON);
	const auto damageByPlayer = std::make_shared<std::map<ObjId, int64_t>>(); // the battle may outlive this test
	battle->on<MonsterHurt>([=](const MonsterHurt &hit) { (*damageByPlayer)[hit.player_id] += hit.hurt; });
	const auto lifeAtStart = monsterHealth();
	ASSERT_FALSE(lifeAtStart.empty());
	ASSERT_EQ(askOtherClient(monsterHealth), lifeAtStart);

	setAutoFightForBoth(true);
	const auto haveBothHit = [&] {
		// A player without a hit gets the value 0 from operator[], so he counts as not having hit
		// yet.
		return std::ranges::all_of(server().onlinePlayers(),
								   [&](auto &player) { return (*damageByPlayer)[player->id] > 0; });
	};
	const auto isMonsterDefeated = [&] { return monsterHealth().size() < lifeAtStart.size(); };
	EXPECT_TRUE(waitAlternately([&] { return haveBothHit() && isMonsterDefeated(); }, 60));

	// While the fight goes on, one client may know of hits that the other has yet to learn of, so
	// the health values are compared only after it stops.
	setAutoFightForBoth(false);
	tickFrames(1); // until both clients know of the last hits
	EXPECT_EQ(askOtherClient(monsterHealth), monsterHealth());
}

// ---------------------------------------------------------------- what the other player sees

TEST_F(BattleTest, OtherPlayerSeesASkillThatGrowsWithTaps)
{
	constexpr int MACE = 30902;
	setLatency(0);
	startBattle(DUEL);
	const auto hasBullets = [] { return !the<Scene>().findObjsByType(ObjType::eFlyEffect).empty(); };
	hero().launchSkillMove(*the<SkillCfg>().getSkillMoveLevel(MACE, 1, 1));
	tickFrames(0.3);
	ASSERT_FALSE(askOtherClient(hasBullets)) << "the skill has no bullets without taps";

	const Size screen = the<Theatre>().visibleSize();
	for(int i = 0; i < 3; i++)
		tap(Vec2{screen.width - 100, screen.height / 2});
	EXPECT_TRUE(waitAlternately([&] { return askOtherClient(hasBullets); }, 0.5));
}

TEST_F(BattleTest, OtherPlayerSeesAHeroTurnOnAShortWalk)
{
	setLatency(0);
	startBattle(DUEL);
	for(int frames : {10, 11, 12}) { // the other client learns of each move a few frames later
		SCOPED_TRACE(frames);
		// Starts each round facing left, so a turn seen in the previous round cannot make this one
		// pass.
		ASSERT_NO_FATAL_FAILURE(turnLeft());
		moveStick(STICK_RIGHT);
		tickFrames(frames * FRAME);
		moveStick(STICK_RELEASED);
		tickFrames(0.5);
		EXPECT_FALSE(otherPlayerSeesHeroFacingLeft());
	}
}

TEST_F(BattleTest, OtherPlayerSeesAHeroTurnWhenHeAttacksInTheSameFrame)
{
	setLatency(0);
	startBattle(DUEL);
	moveStick(STICK_RIGHT);
	tickFrames(0.3);
	moveStick(STICK_RELEASED);
	tickFrames(0.5);
	ASSERT_FALSE(otherPlayerSeesHeroFacingLeft());

	// No time passes between the two events, so the turn and the attack fall into the same frame.
	moveStick(STICK_LEFT);
	the<Huds>().getJoystick()->post({.type = EventType::eAttack, .value = the<GameClock>().timeSinceAppStart()});
	EXPECT_TRUE(waitAlternately([this] { return otherPlayerSeesHeroFacingLeft(); }, 0.2));
}

TEST_F(BattleTest, OtherPlayerSeesWhereAHeroSteersDuringASkill)
{
	constexpr int WHIRL = 30203;
	constexpr float WAY = 150, TOLERANCE = 80;
	setLatency(0);
	startBattle(DUEL);
	const float startX = hero().position().x;
	moveStick(STICK_RIGHT);
	hero().launchSkillMove(*the<SkillCfg>().getSkillMoveLevel(WHIRL, 1, 1));
	ASSERT_TRUE(waitAlternately([=] { return hero().position().x > startX + WAY; }, 1));
	// The hero is still in the skill, so he was steered this far during it and did not walk there
	// afterwards.
	ASSERT_EQ(hero().getState(), ObjState::eSKILL);

	const auto getSeenX = [id = hero().getInstID()] { return the<Scene>().findObj(id)->position().x; };
	EXPECT_NEAR(askOtherClient(getSeenX), hero().position().x, TOLERANCE);
}
