#include "AlertHand.h"
#include "Shown.h"
#include "engine/Controls.h"
#include "features/GrownTest.h"
#include "features/arena/ArenaController.h"
#include "features/arena/ArenaDuel.h"
#include "features/arena/ArenaResultUI.h"
#include "features/arena/ArenaReward.h"
#include "features/arena/ArenaUI.h"
#include "features/arena/ArenaWorship.h"
#include "features/login/LoginEvents.h"
#include "features/role/RoleController.h"
#include "features/system/SystemUI.h"
#include "gameserver/Ladders.h"
#include "hud/Joystick.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "scene/map/MapView.h"
#include "ui/ScreenLock.h"
#include "ui/UIMgr.h"

namespace {
const Shown won([] {
	ArenaResultUI::showDlg(true, 50, 20, RewardItems{{RewardType::eCoin, 3000}, {RewardType::eArenaPoint, 60}});
});

class ArenaTest : public Grown<GameTest> {
protected:
	void open()
	{
		ArenaUI::showDlg();
		ASSERT_TRUE(wait([] { return ArenaUI::standing(); }));
		tick(0.5);
	}
	void challenge() // the first of the list, as far as his scene
	{
		tap(*ArenaUI::standing()->pointAt(""));
		ASSERT_TRUE(wait([this] { return duel() && duel()->opponent(); }));
	}
	void fight()
	{
		challenge();
		ASSERT_TRUE(wait([this] { return duel()->opponent()->isAIActive(); }, 20));
	}
	ArenaDuel *duel() { return the<SceneFeatures>().current<ArenaDuel>(); }
	MainRole &hero() { return *the<Game>().getMainRole(); }
	// The server places him there, as after every new login.
	void backInTown()
	{
		player().push(SCMD12002{.scene = ObjId(int64_t(40010001)), .self = DATA_SCENE_SELF{480, 120}});
		ASSERT_TRUE(wait([] { return the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }));
		ASSERT_TRUE(wait([] { return ArenaUI::standing(); }));
		ArenaUI::closeDlg();
		tick(0.5);
	}
	void expectClean()
	{
		EXPECT_FALSE(duel());
		EXPECT_FALSE(the<ScreenLock>().locked());
		EXPECT_FALSE(hero().superBodyOverride);
		EXPECT_FALSE(hero().isAIActive());
		EXPECT_FALSE(hero().mIgnoreJs);
		EXPECT_EQ(the<MapView>().getMapMode(), MapMode::eNormal);
		hero().step(1 / 30.0);
		EXPECT_TRUE(the<Huds>().getJoystick());
		the<Huds>().getJoystick()->post({.type = EventType::eJoystick, .stick = {-60, 0}});
		tick(0.2);
		EXPECT_EQ(hero().getState(), ObjState::eWALK) << "he heeds the player's hand";
	}
};
}

TEST_F(ArenaTest, TheyRideInFightByThemselvesAndTheLadderOpensAgain)
{
	open();
	const int before = the<ArenaController>().getArenaInfo().rank;
	challenge();
	EXPECT_EQ(server().last<CCMD23001>()->rank, before - 5);
	const double life = duel()->opponent()->attr.hpLim;
	EXPECT_EQ(life, 3 * Ladder(player(), FunctionIDS::Arena).strengthOf(before - 5).hp);
	ASSERT_TRUE(wait([this] { return hero().riding.mount() && duel()->opponent()->riding.mount(); }));
	ASSERT_TRUE(wait([this] { return duel()->opponent()->isAIActive(); }, 20));
	EXPECT_FALSE(hero().riding.mount());
	EXPECT_TRUE(hero().isAIActive());
	EXPECT_NEAR(duel()->opponent()->position().x - hero().position().x, 568, 60);
	EXPECT_TRUE(duel()->askToLeave()) << "there is no way out";
	duel()->opponent()->forceDeath();
	ASSERT_TRUE(wait([] { return ArenaResultUI::standing(); }, 20));
	EXPECT_EQ(label("labelRank"), std::to_string(before - 5));
	EXPECT_EQ(label("ttfCoin"), "+3000");
	tap(ArenaResultUI::standing()->node("btnExit"));
	ASSERT_TRUE(wait([] { return ArenaUI::standing(); }));
	tick(0.5);
	EXPECT_EQ(label("ttfMyRank"), std::to_string(before - 5));
	EXPECT_EQ(label("ttfLeftTimes"), "4");
	EXPECT_TRUE(label("ttfCD").starts_with("04:5")) << label("ttfCD");
	ArenaUI::closeDlg();
	tick(0.5);
	expectClean();
}

// Wherever his line is cut he stands in town afterwards, and the next fight is like the first.
TEST_F(ArenaTest, ALostLineLeavesNothingBehind)
{
	const struct {
		const char *when;
		bool decided; // the opponent has fallen
		std::function<bool()> reached;
	} moments[] = {
		{"entering", false, [this] { return duel() && duel()->opponent(); }},
		{"riding", false, [this] { return hero().riding.mount() && hero().getState() == ObjState::eWALK; }},
		{"leaping", false, [this] { return hero().getState() == ObjState::eJUMP; }},
		{"fighting", false, [this] { return hero().isAIActive(); }},
		{"in the winner's pose", true, [this] { return hero().isVictorious(); }},
		{"reading the result", true, [] { return ArenaResultUI::standing(); }},
	};
	for(auto &moment : moments) {
		SCOPED_TRACE(moment.when);
		open();
		if(moment.decided) {
			fight();
			duel()->opponent()->forceDeath();
		} else
			tap(*ArenaUI::standing()->pointAt(""));
		ASSERT_TRUE(wait(moment.reached, 20));
		const int results = server().count<CCMD23002>();
		the<Event>().Trigger(ON_SOCKET_DISCONNECTED);
		backInTown();
		EXPECT_EQ(server().count<CCMD23002>(), results);
		expectClean();
		Ladder(player(), FunctionIDS::Arena).calm();
		player().today<ModeTimes>() = {};
	}
}

TEST_F(ArenaTest, ARefusedChallengeCanBeTriedAgain)
{
	const auto refuse = [this](int code) {
		server().answer<CCMD23001>([code](Player &, const CCMD23001 &) { return SCMD23001{.ret = uint8_t(code)}; });
		tap(*ArenaUI::standing()->pointAt(""));
		tick(0.3);
		EXPECT_FALSE(the<ScreenLock>().locked());
		EXPECT_TRUE(dynamic_cast<MenuItem &>(*ArenaUI::standing()->pointAt("")).enabled());
	};
	open();
	refuse(3);
	refuse(2); // no fights left: he may buy one
	EXPECT_TRUE(askedByAlert().starts_with("花费20元宝增加一次挑战次数")) << askedByAlert();
	answerAlert("btnOk");
	tick(0.3);
	EXPECT_EQ(label("ttfLeftTimes"), "6");
	the<Scene>().hero()->forceDeath(); // means nothing to the arena
	tick(0.5);
	EXPECT_EQ(server().count<CCMD23002>(), 0);
}

TEST_F(ArenaTest, EachDayAPlaceEarnsItsRewardOnce)
{
	open();
	EXPECT_FALSE(the<ArenaController>().any_to_do() && the<ArenaController>().getNoticeInfo().reward_flag);
	the<WallClock>().advance(24 * 3600);
	tick(0.3);
	EXPECT_EQ(label("ttfRemainTime"), "可领取");
	const int gold = player().role.ga.gold;
	ArenaReward::showDlg();
	ASSERT_TRUE(wait([] { return ArenaReward::standing(); }));
	tick(0.5);
	EXPECT_EQ(label("ttfMyRank"), "13");
	tap("btnGet");
	tick(0.3);
	EXPECT_EQ(player().role.ga.gold, gold + 25);
	EXPECT_FALSE(enabled("btnGet"));
	EXPECT_EQ(label("ttfState"), "已领取");
	ArenaReward::closeDlg();
	tick(0.5);
	EXPECT_NE(label("ttfRemainTime"), "可领取");
}

TEST_F(ArenaTest, IncenseIsBurntForOneADay)
{
	ArenaWorship::showDlg();
	ASSERT_TRUE(wait([] { return ArenaWorship::standing(); }));
	tick(0.5);
	EXPECT_EQ(label("ttfMobyTimes2"), "膜拜次数：96");
	tap("menuItemMoby2");
	tick(0.3);
	EXPECT_EQ(label("ttfMobyTimes2"), "膜拜次数：97");
	EXPECT_EQ(label("ttfMoby1"), "已膜拜");
	for(const char *button : {"menuItemMoby1", "menuItemMoby2", "menuItemMoby3"})
		EXPECT_FALSE(enabled(button));
	EXPECT_FALSE(seen("nodeThanks")) << "nobody admires him";
}

// The board game sends the player here, and has him back when he is done.
TEST_F(ArenaTest, TheScreenHeCameFromOpensAgainAfterTheFight)
{
	the<ArenaController>().setReturnUI("SystemUI");
	open();
	fight();
	EXPECT_FALSE(SystemUI::getInstance());
	duel()->opponent()->forceDeath();
	ASSERT_TRUE(wait([] { return ArenaResultUI::standing(); }, 20));
	ArenaResultUI::closeDlg();
	ASSERT_TRUE(wait([] { return ArenaUI::standing(); }));
	tick(0.5);
	EXPECT_FALSE(SystemUI::getInstance());
	ArenaUI::closeDlg();
	ASSERT_TRUE(wait([] { return SystemUI::standing(); }));
	SystemUI::closeDlg();
	open();
	ArenaUI::closeDlg();
	tick(1);
	EXPECT_FALSE(SystemUI::getInstance());
}
