#include "app/GameMgr.h"
#include "config/GameCfg.h"
#include "features/GrownTest.h"
#include "features/guide/GuideManager.h"
#include "features/hunt/HuntScene.h"
#include "features/login/LoginEvents.h"
#include "features/mail/MailUI.h"
#include "features/multicopy/MultiCopyController.h"
#include "features/multicopy/MultiCopyUI.h"
#include "features/pvp/PvpController.h"
#include "features/pvp/PvpEntry.h"
#include "features/qiecuo/QiecuoUI.h"
#include "features/sacredweapon/SacredWeaponController.h"
#include "features/sacredweapon/SacredWeaponUI.h"
#include "features/sacredweapon/SacredWeaponUpgradeUI.h"
#include "features/task/TaskController.h"
#include "gameserver/Demons.h"
#include "gameserver/Town.h"
#include "gameserver/Wardrobe.h"
#include "hud/OpenFunction.h"
#include "net/GameSocket.h"
#include "net/messages/pt_13.h"
#include "net/messages/pt_28.h"
#include "net/messages/pt_30.h"
#include "scene/Game.h"
#include "scene/SceneEntry.h"
#include "scene/SceneEvents.h"
#include "scene/TownArrival.h"
#include "scene/actors/MainRole.h"
#include "ui/ScreenLock.h"
#include "ui/Screens.h"
#include "ui/UIMgr.h"

namespace {
using Seen = std::map<std::string, int>; // how often each kind of news has appeared

// Everything that starts by itself. It has appeared when the screen of this name is open, this guide is shown, or the
// hero starts to walk.
constexpr struct News {
	const char *what;
	void (*happens)(Player &);
	int guide = 0;
} ALL[] = {
	{"newEquip",
	 [](Player &player) {
		 constexpr int COAT = 81310404, HAT = 81200202; // both better than the hero's equipment
		 putIntoBag(player, player.data<Wardrobe>().wornItemAt(EquipSubtype::eCloth) ? HAT : COAT, 1);
	 },
	 GuideId::GUIDE_GET_EQUIP},
	{"lesson", // the guide to a new function, after the effect that introduces it
	 [](Player &player) {
		 player.push(SCMD13019{2, {FunctionIDS::Union}});
	 },
	 GuideId::GUIDE_UNION},
	{"DemonUI", [](Player &player) { discoverDemon(player, 3); }},
	{"GetSpecialShowUI", [](Player &player) { putIntoBag(player, 87010001, 99); }}, // spirits of a general
	{"TriedWingUI", [](Player &player) { player.push(SCMD28006{}); }},
	{"walk",
	 [](Player &player) {
		 player.push(SCMD30000{.acceptable_tasks = {{43000120, TaskStatus::eAcceptable}}});
	 }},
};

using Happens = std::function<void()>;

class TurnsTest : public Grown<GameTest> {
public:
	// The situations in which the news arrives. After each of them the player is in town with nothing open.
	void inTown(const Happens &it) { it(); }
	void whileHeReads(const Happens &it)
	{
		MailUI::showDlg();
		ASSERT_TRUE(wait([] { return MailUI::getBuiltInstance(); }));
		it();
		live(1);
	}
	void asAScreenOpens(const Happens &it) // while the screen waits for its reply
	{
		slowLine(0.2);
		MailUI::showDlg();
		it();
		ASSERT_TRUE(wait([] { return !the<ScreenLock>().isLocked(); }));
		slowLine(weather().line / 2);
		live(1);
	}
	void inFight(const Happens &it)
	{
		callIntoFight();
		it();
		comeBack();
	}
	void asHeIsCalledIntoFight(const Happens &it)
	{
		it();
		pass(0.1);
		callIntoFight();
		comeBack();
	}
	void asHeComesBack(const Happens &it)
	{
		callIntoFight();
		the<GameMgr>().returnToMainScene();
		ASSERT_TRUE(wait([] { return the<Game>().isTown(); }));
		ASSERT_FALSE(the<SceneEntry>().isInTown());
		it();
	}
	void amongHisTeam(const Happens &it)
	{
		the<MultiCopyController>().createRoom(41030101);
		ASSERT_TRUE(wait([] { return MultiCopyUI::getBuiltInstance() && the<MultiCopyController>().getIsInRoom(); }));
		it();
		staysThere(MultiCopyUI::NAME);
	}
	void asHeIsChallenged(const Happens &it)
	{
		QiecuoInviteeUI::showDlg("阿九", ObjId(7));
		ASSERT_TRUE(wait([] { return QiecuoInviteeUI::getBuiltInstance(); }));
		it();
		staysThere(QiecuoInviteeUI::NAME);
	}
	// The player fights for a material that a sacred weapon lacks, and returns to the weapon.
	void atASlot(const Happens &it)
	{
		constexpr int BELL = 30901, ITS_SOUL = 89020001;
		auto &weapons = the<SacredWeaponController>();
		if(!weapons.get_sacred_weapon_info(BELL)) {
			putIntoBag(player(), ITS_SOUL, 10);
			tick(0.5);
			weapons.up_star(BELL);
			tick(0.5);
			the<UIMgr>().closeAllDlg();
			came.clear();
		}
		SacredWeaponUpgradeUI::showDlg(BELL);
		ASSERT_TRUE(wait([this] { return SacredWeaponUpgradeUI::getBuiltInstance() && seen("missing"); }));
		tick(0.5);
		tap("missing");
		weapons.save_return_info();
		callIntoFight();
		it();
		comeBack();
		staysThere(SacredWeaponUI::NAME);
	}

protected:
	static constexpr int BARRIER = 41000201;

	TurnsTest() { the<GameCfg>().tutorial = true; }

	// Unlike `tick`, this doesn't wait longer on a slow connection: news could appear and end unnoticed.
	void pass(double seconds)
	{
		wait([] { return false; }, seconds);
	}
	// Plays for this time: counts all news that appears, and closes it after a moment.
	void live(double seconds)
	{
		constexpr double READS = 1.5, STEP = 0.1;
		for(double passed = 0; passed < seconds; passed += STEP) {
			pass(STEP);
			const int led = the<GuideManager>().teachesFeature() ? guide() : 0;
			if(led && std::ranges::count(ALL, led, &News::guide) == 0)
				the<GuideManager>().close_cur_guide(); // guides for new players that these tests don't count
			for(auto &it : ALL) {
				const bool comes = shows(it);
				EXPECT_TRUE(!comes || the<SceneEntry>().isInTown()) << it.what << " appears during a fight";
				double &since = standing[it.what];
				if(comes && since == 0)
					came[it.what]++;
				since = comes ? since + STEP : 0;
				if(since > READS)
					goOn(it);
			}
		}
	}
	void callIntoFight(int scene = BARRIER)
	{
		enterScene(player(), ObjId(scene));
		ASSERT_TRUE(wait([] { return !the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }));
	}
	void comeBack()
	{
		live(1);
		the<GameMgr>().returnToMainScene();
		ASSERT_TRUE(wait([] { return the<SceneEntry>().isInTown(); }));
	}
	void comeByAnotherLine()
	{
		player().line->disconnect();
		tick();
		the<Event>().Trigger(ON_SOCKET_DISCONNECTED);
		tick(8);
		the<GameSocket>().connect();
		ASSERT_TRUE(wait([] { return !the<SceneEntry>().isInTown(); }));
		ASSERT_TRUE(wait([] { return the<SceneEntry>().isInTown(); }));
	}
	// Expects that no news closes this screen, where the player would lose what he is doing.
	void staysThere(const char *screen)
	{
		live(4);
		EXPECT_TRUE(the<Screens>().findScreen(screen));
		for(auto &[what, times] : came)
			EXPECT_EQ(what, "newEquip"); // shown over any screen, without closing it
		the<UIMgr>().closeAllDlg();
	}
	void expectEachOnce(const Seen &wanted)
	{
		live((12 + 5 * wanted.size()) * (1 + weather().line));
		EXPECT_EQ(came, wanted);
		the<UIMgr>().closeAllDlg();
		EXPECT_TRUE(wait([] { return !the<ScreenLock>().isLocked(); }));
		tick(0.5);
		came.clear();
	}

	static const News &news(std::string_view what) { return *std::ranges::find(ALL, what, &News::what); }
	static int guide() { return the<GuideManager>().getCurGuideInfo().guide; }
	static bool walks() { return the<Game>().isTown() && the<Game>().getMainRole()->path.isFindingPath(); }
	bool shows(const News &it)
	{
		if(it.guide)
			return guide() == it.guide && (it.guide != GuideId::GUIDE_GET_EQUIP || seen(it.what));
		if(it.what == std::string("walk"))
			return walks();
		const DialogUI *screen = the<Screens>().findScreen(it.what);
		return screen && screen->isBuilt();
	}

	Seen came;

private:
	void goOn(const News &it)
	{
		if(it.guide == GuideId::GUIDE_GET_EQUIP)
			tap(it.what);
		else if(it.guide)
			the<GuideManager>().close_cur_guide();
		else if(it.what == std::string("walk"))
			the<Game>().getMainRole()->stand();
		else if(DialogUI *screen = the<Screens>().findScreen(it.what))
			screen->hideDlg();
	}
	std::map<std::string, double> standing;
};

TEST_F(TurnsTest, InterruptedGreetingAppearsInTheNextTown)
{
	the<GameCfg>().tutorial = false;
	onTownEntered(true);
	tick(0.4);
	callIntoFight();
	comeBack();
	EXPECT_TRUE(wait([] { return the<Screens>().findScreen("WelfareUI"); }));
}

TEST_F(TurnsTest, NoGreetingAppearsIfThePlayerFightsFirst)
{
	the<GameCfg>().tutorial = false;
	onTownEntered(true);
	MailUI::showDlg();
	ASSERT_TRUE(wait([] { return MailUI::getBuiltInstance(); }));
	callIntoFight();
	comeBack();
	EXPECT_FALSE(wait([] { return the<Screens>().findScreen("WelfareUI"); }, 2));
}

// The guide that waits in town would close the screen of the trials before the player could see it.
TEST_F(TurnsTest, TrialScreenStaysClosedIfAGuideWaits)
{
	constexpr int TRIAL = 5004002;
	player().push(SCMD30000{}); // no tasks
	tick(0.2);
	the<GuideManager>().showGuide(GuideId::GUIDE_UNION);
	callIntoFight(TRIAL);
	the<GameMgr>().returnToMainScene();
	EXPECT_FALSE(wait([] { return the<SceneEntry>().isInTown() && the<Screens>().findScreen("TrialBarrierUI"); }, 5));
	EXPECT_EQ(the<GuideManager>().getCurGuideInfo().guide, GuideId::GUIDE_UNION);
}

// After a defeat, a screen that the player has chosen from the advice opens in town.
TEST_F(TurnsTest, GuideWaitsForAScreenThatOpensOnArrival)
{
	player().push(SCMD30000{}); // no tasks
	tick(0.2);
	the<GuideManager>().showGuide(GuideId::GUIDE_UNION);
	callIntoFight();
	const auto arrival = the<Event>().Register(ON_ENTER_SCENE, [](int64_t) { MailUI::showDlg(); });
	comeBack();
	tick(2);
	EXPECT_TRUE(MailUI::getBuiltInstance());
	MailUI::closeDlg();
	EXPECT_TRUE(wait([] { return the<GuideManager>().getCurGuideInfo().guide == GuideId::GUIDE_UNION; }));
}

// Closing this screen would end the search for an opponent.
TEST_F(TurnsTest, NewsDoesNotInterruptMatchmaking)
{
	PvpEntry::showDlg();
	ASSERT_TRUE(wait([] { return PvpEntry::getBuiltInstance(); }));
	the<PvpController>().start_matching(1);
	ASSERT_TRUE(wait([] { return the<Screens>().isInterruptionBlocked(); }));
	for(auto &it : ALL)
		it.happens(player());
	const auto isTaken = [] {
		return !the<Screens>().isInterruptionBlocked() || the<Screens>().findScreen("TriedWingUI");
	};
	ASSERT_TRUE(wait(isTaken, 60));
	EXPECT_FALSE(the<Game>().isTown()) << "no news appears in town while the player waits for his fight";
}

// After the team's start, the server needs a moment before the fight begins.
TEST_F(TurnsTest, NewsWaitsWhileATeamStartsItsFight)
{
	using enum TeamSysType::Value;
	const auto comes = [] { return the<Screens>().findScreen("TriedWingUI"); };
	for(const uint8_t type : {team_dungeon, team_abyss, team_3v3}) {
		player().push(SCMD24004{type, 0, DATA_TEAM_INFO_DETAIL{.id = 1, .leader_id = player().id}});
		tick(1);
		news("TriedWingUI").happens(player());
		if(type == team_3v3)
			player().push(SCMD24155{});
		else
			player().push(SCMD24015{type});
		tick(1);
		EXPECT_FALSE(comes()) << int(type);
		the<UIMgr>().closeAllDlg();
		EXPECT_TRUE(wait(comes)) << int(type);
		the<UIMgr>().closeAllDlg();
	}
}

TEST_F(TurnsTest, PendingDialogsOpenAfterReconnect)
{
	the<MultiCopyController>().createRoom(41030101); // no news appears over a team's room
	ASSERT_TRUE(wait([] { return the<Screens>().isInterruptionBlocked(); }));
	for(auto *what : {"DemonUI", "TriedWingUI"})
		news(what).happens(player());
	tick(1);
	comeByAnotherLine();
	expectEachOnce({{"DemonUI", 1}, {"TriedWingUI", 1}});
}

// The effect that introduces the function ends while the player is offline.
TEST_F(TurnsTest, GuideOfANewFunctionStartsAfterReconnect)
{
	const News &lesson = news("lesson");
	lesson.happens(player());
	ASSERT_TRUE(wait([] { return the<OpenFunction>().getNewlyOpenFunctionsNum() > 0; }));
	comeByAnotherLine();
	EXPECT_TRUE(wait([&] { return shows(lesson); }, 20));
}

TEST_F(TurnsTest, RepeatedNewsAppearsOnceAfterAFight)
{
	const News &spirits = news("GetSpecialShowUI");
	spirits.happens(player());
	ASSERT_TRUE(wait([&] { return shows(spirits); }));
	enterScene(player(), ObjId(BARRIER));
	ASSERT_TRUE(wait([] { return !the<SceneEntry>().isEnterSceneCompleted(); }));
	spirits.happens(player());
	ASSERT_TRUE(wait([] { return the<SceneEntry>().isEnterSceneCompleted(); }));
	the<GameMgr>().returnToMainScene();
	ASSERT_TRUE(wait([&] { return shows(spirits); }));
	the<UIMgr>().closeAllDlg();
	tick(1);
	EXPECT_FALSE(shows(spirits));
}

// The first screen still waits for its reply when the new function or the guide closes it.
TEST_F(TurnsTest, ScreenClosedWhileLoadingOpensAgainLater)
{
	const auto comes = [this](const char *screen) {
		news(screen).happens(player());
		return wait([=] { return the<Screens>().findScreen(screen); });
	};
	slowLine(0.2);
	ASSERT_TRUE(comes("DemonUI"));
	news("lesson").happens(player());
	expectEachOnce({{"DemonUI", 1}, {"lesson", 1}});
	ASSERT_TRUE(comes("TriedWingUI"));
	the<GuideManager>().showGuide(GuideId::GUIDE_SKILL_2);
	expectEachOnce({{"TriedWingUI", 1}});
}

// At the end of the walk a conversation opens. It would close the screen that the guide has just explained.
TEST_F(TurnsTest, NewTaskDoesNotInterruptTheGuideOfANewFunction)
{
	for(auto *what : {"walk", "lesson"})
		news(what).happens(player());
	ASSERT_TRUE(wait([this] { return shows(news("lesson")); }, 20));
	MailUI::showDlg();
	ASSERT_TRUE(wait([] { return MailUI::getBuiltInstance(); }));
	the<GuideManager>().close_cur_guide();
	tick(1);
	EXPECT_FALSE(walks());
}

// The reply for the task may arrive when the next fight has already begun.
TEST_F(TurnsTest, GuideAfterADeliveredTaskWaitsForTheNextTown)
{
	constexpr int TEACHES = 43010102;
	enterScene(player(), ObjId(BARRIER));
	ASSERT_TRUE(wait([] { return !the<SceneEntry>().isEnterSceneCompleted(); }));
	player().push(SCMD30002{.id = TEACHES});
	ASSERT_TRUE(wait([] { return the<SceneEntry>().isEnterSceneCompleted(); }));
	EXPECT_EQ(guide(), 0) << "no guide blocks the controls during a fight";
	the<GameMgr>().returnToMainScene();
	EXPECT_TRUE(wait([] { return guide() == GuideId::GUIDE_SKILL_2; }));
}

TEST_F(TurnsTest, NewsWaitsDuringTheHunt)
{
	player().push(SCMD30000{}); // no tasks
	tick(0.2);
	HuntScene::showDlg(1, 60);
	ASSERT_TRUE(wait([] { return HuntScene::getBuiltInstance(); }));
	news("TriedWingUI").happens(player());
	tick(2);
	EXPECT_FALSE(shows(news("TriedWingUI")));
	HuntScene::closeDlg();
	EXPECT_TRUE(wait([this] { return shows(news("TriedWingUI")); }));
}

TEST_F(TurnsTest, HeroDeliversHisTaskAfterEquippingNewGoods)
{
	constexpr int TASK = 43010102, NEXT = 43000120;
	const auto tell = [this](uint8_t status) {
		player().push(
			SCMD30000{.accepted_tasks = {{TASK, status}}, .acceptable_tasks = {{NEXT, TaskStatus::eAcceptable}}});
	};
	tell(TaskStatus::eAccepted);
	tick(0.2);
	callIntoFight();
	news("newEquip").happens(player());
	tell(TaskStatus::eDeliverable);
	comeBack();
	expectEachOnce({{"newEquip", 1}, {"walk", 1}});
	EXPECT_EQ(the<TaskController>().getCurFindingPathTask(), TASK);
}

struct Situation {
	const char *name;
	void (TurnsTest::*happens)(const Happens &);
};

class TurnsEverywhereTest : public TurnsTest, public testing::WithParamInterface<Situation> {};

TEST_P(TurnsEverywhereTest, EachKindOfNewsAppearsOnce)
{
	Seen wanted;
	const auto happens = [&](auto &it) {
		// A new task makes the hero walk only if he is in town.
		if(it.what != std::string("walk") || the<SceneEntry>().isInTown())
			wanted[it.what] = 1;
		it.happens(player());
	};
	for(auto &it : ALL) {
		SCOPED_TRACE(it.what);
		player().push(SCMD30000{}); // no tasks
		tick(0.2);
		wanted.clear();
		(this->*GetParam().happens)([&] { happens(it); });
		expectEachOnce(wanted);
	}
	SCOPED_TRACE("all at once");
	wanted["walk"] = 1; // the hero walks on after he has put on the new equipment
	(this->*GetParam().happens)([&] { std::ranges::for_each(ALL, happens); });
	expectEachOnce(wanted);
	tap("xinfeng");
	EXPECT_TRUE(wait([] { return MailUI::getBuiltInstance(); })) << "no news blocks the town's buttons any more";
}

INSTANTIATE_TEST_SUITE_P(Situations, TurnsEverywhereTest,
						 testing::Values(Situation{"InTown", &TurnsTest::inTown},
										 Situation{"WhileReadingMail", &TurnsTest::whileHeReads},
										 Situation{"WhileAScreenLoads", &TurnsTest::asAScreenOpens},
										 Situation{"DuringAFight", &TurnsTest::inFight},
										 Situation{"JustBeforeAFight", &TurnsTest::asHeIsCalledIntoFight},
										 Situation{"OnTheReturnToTown", &TurnsTest::asHeComesBack},
										 Situation{"InATeamRoom", &TurnsTest::amongHisTeam},
										 Situation{"DuringAnInvitation", &TurnsTest::asHeIsChallenged},
										 Situation{"AfterFightingForAMaterial", &TurnsTest::atASlot}),
						 [](auto &it) { return it.param.name; });
}
