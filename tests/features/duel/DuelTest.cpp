/*
 * Checks the outcome of a duel, the digits of its timer and the moments at which its result opens.
 * startDuel registers a TestDuel for the ring's scene and then pushes the entry into that scene;
 * TestDuel writes each outcome into the fixture's list. The later tests push the messages of a
 * friendly duel by hand, so that they can arrive while the scene loads or after the winner has
 * left.
 */
#include "features/duel/Duel.h"
#include "GameTest.h"
#include "Shown.h"
#include "app/GameMgr.h"
#include "engine/Sprite.h"
#include "features/duel/DuelUI.h"
#include "features/qiecuo/QiecuoUI.h"
#include "features/role/RoleController.h"
#include "hud/Huds.h"
#include "net/messages/pt_23.h"
#include "net/messages/pt_58.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "ui/ScreenLock.h"

namespace {
const Shown strip([] { the<GameMgr>().getGameScene()->addNew<DuelUI>(); });
constexpr int64_t RING = 5000005;

// A duel between the player and the given rival.
class TestDuel : public CopyDuel {
public:
	// The list is kept by reference and must outlive the duel. It belongs to the fixture.
	TestDuel(Rival rival, std::vector<bool> &reports)
		: CopyDuel(std::move(rival), 2, "ring.exit_confirm"), reports(reports)
	{
	}
	using Bout::Count, Bout::setDisplayedTime;

private:
	void sendResult(bool won) override { reports.push_back(won); }
	std::vector<bool> &reports;
};

class DuelTest : public GameTest {
protected:
	DuelTest() { enterGame(); }
	// The mode must be registered before the scene entry is pushed, because the duel is created
	// from it. The factory holds its own copy of `rival`, since it can run after the caller's
	// temporary is gone.
	void startDuel(const Rival &rival)
	{
		the<SceneFeatures>().registerMode({SceneType::stRing},
										  [=, this] { return std::make_shared<TestDuel>(rival, reports); });
		server().onlinePlayers()[0]->push(SceneEntered{.scene = ObjId(RING), .self = DATA_SCENE_SELF{400, 90}});
		ASSERT_TRUE(wait([this] { return duel() && duel()->opponent() && duel()->opponent()->isAIActive(); }));
	}
	TestDuel *duel() { return the<SceneFeatures>().getCurrentBout<TestDuel>(); }
	// Reads the timer back from its pictures by comparing each sprite's frame with the ten digit
	// frames. Three minutes give "0300". A sprite that matches no digit adds nothing, so a wrong
	// picture makes the string shorter.
	std::string shownTimerDigits()
	{
		tick();
		const auto parts = the<Huds>().get<DuelUI>()->node("nodeTime").children()[0]->children();
		std::string time;
		for(size_t i = 1; i < parts.size(); i++) // The first child is the colon.
			for(char digit = '0'; digit <= '9'; digit++)
				if(dynamic_cast<Sprite &>(*parts[i]).frame() ==
				   the<Frames>().find(std::string("common_num_yellow_") + digit + ".png"))
					time += digit;
		return time;
	}
	std::vector<bool> reports;
};
}

TEST_F(DuelTest, PlayerCanFightACopyOfHisOwnHero)
{
	const DATA_MARS_DEFENDER ownData{.id = the<RoleController>().getRoleID(),
									 .career = 1,
									 .gender = 1,
									 .lv = 7,
									 .battle_attr = {.hp = 500, .hpLim = 9000, .total_attack = 50},
									 .skill_infos = {{.id = 30101, .level = 1, .activated = 1, .seq = 1}},
									 .x = 900};
	startDuel(createRival(ownData));
	Role &copy = *duel()->opponent();
	MainRole &hero = *the<Scene>().hero();
	// The rival has the player's own ID, yet must be a separate object.
	EXPECT_NE(&copy, static_cast<Role *>(&hero));
	EXPECT_EQ(copy.mLvl, 7);
	// Both values are 1000, twice the 500 of `hp`. The limit of 9000 isn't taken over.
	EXPECT_EQ(copy.attr.hp, 1000);
	EXPECT_EQ(copy.attr.hpLim, 1000);
	EXPECT_TRUE(copy.getSkillInfoFromSlot(EventType::eAtkSkill1));

	hero.AIStart();
	ASSERT_TRUE(wait([this] { return !reports.empty(); }, 300));
	// A second report would have time to arrive here. The comparison therefore checks the count
	// too: exactly one entry, which is true if the hero survived.
	tick(5);
	EXPECT_EQ(reports, std::vector{hero.attr.hp > 0});
}

TEST_F(DuelTest, TimerShowsMinutesAndSeconds)
{
	setLatency(0); // The test counts exact seconds.
	using enum TestDuel::Count;
	startDuel(
		createRival(DATA_MARS_DEFENDER{.id = ObjId(77), .career = 2, .gender = 2, .battle_attr = {.hp = 1000000}}));
	// Counting up, 5998 seconds are 99:58, and two seconds later the minutes wrap to 00:00.
	// Counting down, 3725 seconds are 1 hour, 2 minutes and 5 seconds, of which the hour is
	// dropped. A negative time shows zero and, like an expired one, stays there.
	struct {
		double seconds;
		TestDuel::Count count;
		const char *digits, *digitsAfterTwoSeconds;
	} cases[] = {{0, up, "0000", "0002"},	  {5998, up, "9958", "0000"}, {75, none, "0115", "0115"},
				 {180, down, "0300", "0258"}, {1, down, "0001", "0000"},  {-3, down, "0000", "0000"},
				 {3725, down, "0205", "0203"}};
	for(auto &testCase : cases) {
		duel()->setDisplayedTime(testCase.seconds, testCase.count);
		EXPECT_EQ(shownTimerDigits(), testCase.digits) << testCase.seconds;
		tick(2);
		EXPECT_EQ(shownTimerDigits(), testCase.digitsAfterTwoSeconds) << testCase.seconds;
	}
}

// The server may send the remaining time before the duel's scene has loaded. The timer then starts with the start
// signal.
TEST_F(DuelTest, TimerIsCorrectIfTheTimeArrivesDuringLoading)
{
	constexpr ObjId YARD{5000013};
	Player &player = *server().onlinePlayers()[0];
	// Returns the timer two seconds after the start signal. The messages arrive before the scene has loaded.
	const auto startDuelAndReadTimer = [&](auto... messages) {
		player.push(FriendlyDuelStarted{.defender = {.id = ObjId(77), .career = 2, .gender = 2}, .remain_time = 180});
		(player.push(messages), ...);
		player.push(SceneEntered{.scene = YARD, .self = DATA_SCENE_SELF{400, 90}});
		// Both waits are needed. The first finds the loaded scene with the screen still locked,
		// the second the end of that lock. Waiting only for an unlocked screen could succeed
		// before the loading has begun.
		EXPECT_TRUE(wait([] { return the<ScreenLock>().isLocked() && the<SceneEntry>().isEnterSceneCompleted(); }));
		EXPECT_TRUE(wait([] { return !the<ScreenLock>().isLocked(); }));
		tick(2);
		return shownTimerDigits();
	};

	// Without a message about the time left, the timer stands still at the 180 seconds of the
	// start message. With 90 seconds left it runs from 01:30 and has reached 01:28 after two
	// seconds.
	EXPECT_EQ(startDuelAndReadTimer(), "0300");
	EXPECT_EQ(startDuelAndReadTimer(FriendlyDuelTimeLeft{90}), "0128");

	player.push(FriendlyDuelResult{});
	// If the ended duel still accepted this time, the timer would show a minute or less.
	player.push(FriendlyDuelTimeLeft{60});
	tick(2);
	EXPECT_EQ(shownTimerDigits(), "0128") << "the timer stays unchanged after the end";
	EXPECT_FALSE(QiecuoResultUI::getInstance()) << "no result opens if the opponent isn't in the scene";

	player.push(FriendlyDuelStarted{.defender = {.id = ObjId(77), .career = 2, .gender = 2}, .remain_time = 180});
	player.push(SceneEntered{.scene = YARD, .self = DATA_SCENE_SELF{400, 90}});
	player.push(FriendlyDuelResult{});
	EXPECT_TRUE(wait([] { return QiecuoResultUI::getInstance(); })) << "a defeat during loading shows the result";
}

TEST_F(DuelTest, LoserSeesTheResultIfTheWinnerLeavesEarly)
{
	constexpr ObjId YARD{5000013}, WINNER{77};
	Player &player = *server().onlinePlayers()[0];
	player.push(FriendlyDuelStarted{.defender = {.id = WINNER, .career = 2, .gender = 2}, .remain_time = 180});
	player.push(SceneEntered{.scene = YARD,
							 .self = DATA_SCENE_SELF{400, 90},
							 .roles = {{.player_id = WINNER, .career = 2, .gender = 2, .x = 900, .y = 90}}});
	const auto winner = [=] { return dynamic_cast<Role *>(the<Scene>().findObj(WINNER)); };
	ASSERT_TRUE(wait([&] { return winner() && the<SceneEntry>().isEnterSceneCompleted(); }));
	winner()->attr.hp = 1;
	player.push(FriendlyDuelResult{});
	ASSERT_TRUE(wait([&] { return winner()->isPlayingVictoryPose(); }));
	// The winner disappears in the middle of his pose, so the result must not depend on that pose
	// being finished.
	player.push(ObjectLeftScene{YARD, WINNER});
	EXPECT_TRUE(wait([] { return QiecuoResultUI::getBuiltInstance(); }, 3));
}
