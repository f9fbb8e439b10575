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
using Appearances = std::map<std::string, int>; // how often each piece of news has appeared

// Everything that appears by itself: a screen, a guide, or the hero's walk to his new task.
constexpr struct News {
	const char *name; // for a screen, its name
	void (*trigger)(Player &);
	int guide = 0; // if set, the news is this guide
} ALL_NEWS[] = {
	{"newEquip",
	 [](Player &player) {
		 constexpr int COAT = 81310404, HAT = 81200202; // both better than the hero's equipment
		 putIntoBag(player, player.data<Wardrobe>().wornItemAt(EquipSubtype::eCloth) ? HAT : COAT, 1);
	 },
	 GuideId::GUIDE_GET_EQUIP},
	{"lesson", // the guide to a new function, after the effect that introduces it
	 [](Player &player) {
		 player.push(FunctionsOpened{2, {FunctionIDS::Union}});
	 },
	 GuideId::GUIDE_UNION},
	{"DemonUI", [](Player &player) { discoverDemon(player, 3); }},
	{"GetSpecialShowUI", [](Player &player) { putIntoBag(player, 87010001, 99); }}, // spirits of a general
	{"TriedWingUI", [](Player &player) { player.push(WingTrialFinished{}); }},
	{"walk",
	 [](Player &player) {
		 player.push(PlayerTasks{.acceptable_tasks = {{43000120, TaskStatus::eAcceptable}}});
	 }},
};

using Callback = std::function<void()>;

class TurnsTest : public Grown<GameTest> {
public:
	// The situations in which the news arrives. After each of them the player is in town with nothing open.
	void inTown(const Callback &triggerNews) { triggerNews(); }
	void whileReadingMail(const Callback &triggerNews)
	{
		MailUI::showDlg();
		ASSERT_TRUE(wait([] { return MailUI::getBuiltInstance(); }));
		triggerNews();
		countAndCloseNews(1);
	}
	void whileAScreenLoads(const Callback &triggerNews) // while the screen waits for its reply
	{
		setLatency(0.2);
		MailUI::showDlg();

		triggerNews();
		ASSERT_TRUE(wait([] { return !the<ScreenLock>().isLocked(); }));
		setLatency(weather().latency / 2);

		countAndCloseNews(1);
	}
	void duringAFight(const Callback &triggerNews)
	{
		enterFight();
		triggerNews();
		returnToTown();
	}
	void justBeforeAFight(const Callback &triggerNews)
	{
		triggerNews();
		runFor(0.1);
		enterFight();
		returnToTown();
	}
	void onTheReturnToTown(const Callback &triggerNews)
	{
		enterFight();
		the<GameMgr>().returnToMainScene();
		ASSERT_TRUE(wait([] { return the<Game>().isTown(); }));
		ASSERT_FALSE(the<SceneEntry>().isInTown());
		triggerNews();
	}
	void inATeamRoom(const Callback &triggerNews)
	{
		the<MultiCopyController>().createRoom(41030101);
		ASSERT_TRUE(wait([] { return MultiCopyUI::getBuiltInstance() && the<MultiCopyController>().getIsInRoom(); }));
		triggerNews();
		expectScreenStays(MultiCopyUI::NAME);
	}
	void duringAnInvitation(const Callback &triggerNews)
	{
		QiecuoInviteeUI::showDlg("阿九", ObjId(7));
		ASSERT_TRUE(wait([] { return QiecuoInviteeUI::getBuiltInstance(); }));
		triggerNews();
		expectScreenStays(QiecuoInviteeUI::NAME);
	}
	// The player fights for a material that a sacred weapon lacks, and returns to the weapon.
	void afterFightingForAMaterial(const Callback &triggerNews)
	{
		constexpr int BELL = 30901, BELL_SOUL = 89020001;
		auto &weapons = the<SacredWeaponController>();
		if(!weapons.get_sacred_weapon_info(BELL)) {
			putIntoBag(player(), BELL_SOUL, 10);
			tick(0.5);
			weapons.up_star(BELL);
			tick(0.5);
			the<UIMgr>().closeAllDlg();
			appearances.clear();
		}

		SacredWeaponUpgradeUI::showDlg(BELL);
		ASSERT_TRUE(wait([this] { return SacredWeaponUpgradeUI::getBuiltInstance() && findVisibleNode("missing"); }));
		tick(0.5);

		tap("missing");
		weapons.save_return_info();

		enterFight();
		triggerNews();
		returnToTown();
		expectScreenStays(SacredWeaponUI::NAME);
	}

protected:
	static constexpr int BARRIER = 41000201;

	TurnsTest() { the<GameCfg>().tutorial = true; }

	// Unlike `tick`, this doesn't wait longer on a slow connection: news could appear and end unnoticed.
	void runFor(double seconds)
	{
		wait([] { return false; }, seconds);
	}
	// Plays for this time: counts all news that appears, and closes it after a moment.
	void countAndCloseNews(double seconds)
	{
		constexpr double SECONDS_TO_READ = 1.5, STEP = 0.1;
		for(double passed = 0; passed < seconds; passed += STEP) {
			runFor(STEP);

			// Close guides for new players that these tests don't count.
			const int leadingGuide = the<GuideManager>().isTeachingFeature() ? currentGuide() : 0;
			if(leadingGuide && std::ranges::count(ALL_NEWS, leadingGuide, &News::guide) == 0)
				the<GuideManager>().close_cur_guide();

			for(const News &news : ALL_NEWS) {
				const bool isVisible = isShown(news);
				EXPECT_TRUE(!isVisible || the<SceneEntry>().isInTown()) << news.name << " appears during a fight";
				double &shownSeconds = secondsShown[news.name];
				if(isVisible && shownSeconds == 0)
					appearances[news.name]++;
				shownSeconds = isVisible ? shownSeconds + STEP : 0;
				if(shownSeconds > SECONDS_TO_READ)
					close(news);
			}
		}
	}
	void enterFight(int scene = BARRIER)
	{
		enterScene(player(), ObjId(scene));
		ASSERT_TRUE(wait([] { return !the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }));
	}
	void returnToTown()
	{
		countAndCloseNews(1);
		the<GameMgr>().returnToMainScene();
		ASSERT_TRUE(wait([] { return the<SceneEntry>().isInTown(); }));
	}
	void reconnect()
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
	void expectScreenStays(const char *screen)
	{
		countAndCloseNews(4);
		EXPECT_TRUE(the<Screens>().findScreen(screen));
		for(auto &[name, count] : appearances)
			EXPECT_EQ(name, "newEquip"); // shown over any screen, without closing it
		the<UIMgr>().closeAllDlg();
	}
	void expectNewsOnce(const Appearances &expectedAppearances)
	{
		countAndCloseNews((12 + 5 * expectedAppearances.size()) * (1 + weather().latency));
		EXPECT_EQ(appearances, expectedAppearances);

		the<UIMgr>().closeAllDlg();
		EXPECT_TRUE(wait([] { return !the<ScreenLock>().isLocked(); }));
		tick(0.5);
		appearances.clear();
	}

	static const News &findNews(std::string_view name) { return *std::ranges::find(ALL_NEWS, name, &News::name); }
	static int currentGuide() { return the<GuideManager>().getCurGuideInfo().guide; }
	static bool isWalking() { return the<Game>().isTown() && the<Game>().getMainRole()->path.isFindingPath(); }
	bool isShown(const News &news)
	{
		if(news.guide)
			return currentGuide() == news.guide &&
				   (news.guide != GuideId::GUIDE_GET_EQUIP || findVisibleNode(news.name));

		if(news.name == std::string("walk"))
			return isWalking();

		const DialogUI *screen = the<Screens>().findScreen(news.name);
		return screen && screen->isBuilt();
	}

	Appearances appearances;

private:
	void close(const News &news)
	{
		if(news.guide == GuideId::GUIDE_GET_EQUIP)
			tap(news.name);
		else if(news.guide)
			the<GuideManager>().close_cur_guide();
		else if(news.name == std::string("walk"))
			the<Game>().getMainRole()->stand();
		else if(DialogUI *screen = the<Screens>().findScreen(news.name))
			screen->hideDlg();
	}
	std::map<std::string, double> secondsShown;
};

TEST_F(TurnsTest, InterruptedGreetingAppearsInTheNextTown)
{
	the<GameCfg>().tutorial = false;
	onTownEntered(true);
	tick(0.4);

	enterFight();
	returnToTown();
	EXPECT_TRUE(wait([] { return the<Screens>().findScreen("WelfareUI"); }));
}

TEST_F(TurnsTest, WelfareScreenStaysClosedIfThePlayerFightsBeforeItOpens)
{
	the<GameCfg>().tutorial = false;
	onTownEntered(true);
	MailUI::showDlg();
	ASSERT_TRUE(wait([] { return MailUI::getBuiltInstance(); }));

	enterFight();
	returnToTown();
	EXPECT_FALSE(wait([] { return the<Screens>().findScreen("WelfareUI"); }, 2));
}

// The guide that waits in town would close the screen of the trials before the player could see it.
TEST_F(TurnsTest, TrialScreenStaysClosedIfATutorialWaits)
{
	constexpr int TRIAL = 5004002;
	player().push(PlayerTasks{}); // no tasks
	tick(0.2);

	the<GuideManager>().showGuide(GuideId::GUIDE_UNION);
	enterFight(TRIAL);

	the<GameMgr>().returnToMainScene();
	EXPECT_FALSE(wait([] { return the<SceneEntry>().isInTown() && the<Screens>().findScreen("TrialBarrierUI"); }, 5));
	EXPECT_EQ(the<GuideManager>().getCurGuideInfo().guide, GuideId::GUIDE_UNION);
}

// After a defeat, a screen that the player has chosen from the advice opens in town.
TEST_F(TurnsTest, TutorialWaitsForAScreenThatOpensOnArrivalInTown)
{
	player().push(PlayerTasks{}); // no tasks
	tick(0.2);

	the<GuideManager>().showGuide(GuideId::GUIDE_UNION);
	enterFight();

	const auto arrival = the<Event>().Register(ON_ENTER_SCENE, [](int64_t) { MailUI::showDlg(); });
	returnToTown();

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

	for(auto &news : ALL_NEWS)
		news.trigger(player());

	const auto hasNewsAppeared = [] { return the<Screens>().findScreen("TriedWingUI") != nullptr; };
	ASSERT_TRUE(wait([&] { return !the<Screens>().isInterruptionBlocked() || hasNewsAppeared(); }, 60));
	EXPECT_FALSE(the<Game>().isTown()) << "no news appears in town while the player waits for his fight";
}

// After the team's start, the server needs a moment before the fight begins.
TEST_F(TurnsTest, NewsWaitsWhileATeamStartsItsFight)
{
	using enum TeamSysType::Value;
	const auto hasNewsAppeared = [] { return the<Screens>().findScreen("TriedWingUI"); };

	for(const uint8_t type : {team_dungeon, team_abyss, team_3v3}) {
		player().push(TeamRoomCreated{type, 0, DATA_TEAM_INFO_DETAIL{.id = 1, .leader_id = player().id}});
		tick(1);

		findNews("TriedWingUI").trigger(player());
		if(type == team_3v3)
			player().push(FlagBattleMatched{});
		else
			player().push(TeamFightStarted{type});
		tick(1);
		EXPECT_FALSE(hasNewsAppeared()) << int(type);

		the<UIMgr>().closeAllDlg();
		EXPECT_TRUE(wait(hasNewsAppeared)) << int(type);
		the<UIMgr>().closeAllDlg();
	}
}

TEST_F(TurnsTest, PendingDialogsOpenAfterReconnect)
{
	the<MultiCopyController>().createRoom(41030101); // no news appears over a team's room
	ASSERT_TRUE(wait([] { return the<Screens>().isInterruptionBlocked(); }));

	for(auto *newsName : {"DemonUI", "TriedWingUI"})
		findNews(newsName).trigger(player());
	tick(1);

	reconnect();
	expectNewsOnce({{"DemonUI", 1}, {"TriedWingUI", 1}});
}

// The effect that introduces the function ends while the player is offline.
TEST_F(TurnsTest, TutorialOfANewFeatureStartsAfterReconnect)
{
	const News &lesson = findNews("lesson");
	lesson.trigger(player());
	ASSERT_TRUE(wait([] { return the<OpenFunction>().getNewlyOpenFunctionsNum() > 0; }));

	reconnect();
	EXPECT_TRUE(wait([&] { return isShown(lesson); }, 20));
}

TEST_F(TurnsTest, RepeatedNewsAppearsOnceAfterAFight)
{
	const News &spirits = findNews("GetSpecialShowUI");
	spirits.trigger(player());
	ASSERT_TRUE(wait([&] { return isShown(spirits); }));

	enterScene(player(), ObjId(BARRIER));
	ASSERT_TRUE(wait([] { return !the<SceneEntry>().isEnterSceneCompleted(); }));
	spirits.trigger(player());
	ASSERT_TRUE(wait([] { return the<SceneEntry>().isEnterSceneCompleted(); }));

	the<GameMgr>().returnToMainScene();
	ASSERT_TRUE(wait([&] { return isShown(spirits); }));
	the<UIMgr>().closeAllDlg();

	tick(1);
	EXPECT_FALSE(isShown(spirits));
}

// The first screen still waits for its reply when the new function or the guide closes it.
TEST_F(TurnsTest, ScreenClosedWhileLoadingOpensAgainLater)
{
	const auto triggerScreen = [this](const char *screen) {
		findNews(screen).trigger(player());
		return wait([=] { return the<Screens>().findScreen(screen); });
	};

	setLatency(0.2);
	ASSERT_TRUE(triggerScreen("DemonUI"));
	findNews("lesson").trigger(player());
	expectNewsOnce({{"DemonUI", 1}, {"lesson", 1}});

	ASSERT_TRUE(triggerScreen("TriedWingUI"));
	the<GuideManager>().showGuide(GuideId::GUIDE_SKILL_2);
	expectNewsOnce({{"TriedWingUI", 1}});
}

// At the end of the walk a conversation opens. It would close the screen that the guide has just explained.
TEST_F(TurnsTest, NewTaskDoesNotInterruptTheTutorialOfANewFeature)
{
	for(auto *newsName : {"walk", "lesson"})
		findNews(newsName).trigger(player());
	ASSERT_TRUE(wait([this] { return isShown(findNews("lesson")); }, 20));

	MailUI::showDlg();
	ASSERT_TRUE(wait([] { return MailUI::getBuiltInstance(); }));
	the<GuideManager>().close_cur_guide();
	tick(1);
	EXPECT_FALSE(isWalking());
}

// The reply for the task may arrive when the next fight has already begun.
TEST_F(TurnsTest, TutorialAfterADeliveredTaskWaitsForTheNextTown)
{
	constexpr int TASK_WITH_GUIDE = 43010102;
	enterScene(player(), ObjId(BARRIER));
	ASSERT_TRUE(wait([] { return !the<SceneEntry>().isEnterSceneCompleted(); }));
	player().push(TaskDelivered{.id = TASK_WITH_GUIDE});
	ASSERT_TRUE(wait([] { return the<SceneEntry>().isEnterSceneCompleted(); }));
	EXPECT_EQ(currentGuide(), 0) << "no guide blocks the controls during a fight";

	the<GameMgr>().returnToMainScene();
	EXPECT_TRUE(wait([] { return currentGuide() == GuideId::GUIDE_SKILL_2; }));
}

TEST_F(TurnsTest, NewsWaitsDuringTheHunt)
{
	player().push(PlayerTasks{}); // no tasks
	tick(0.2);

	HuntScene::showDlg(1, 60);
	ASSERT_TRUE(wait([] { return HuntScene::getBuiltInstance(); }));

	findNews("TriedWingUI").trigger(player());
	tick(2);
	EXPECT_FALSE(isShown(findNews("TriedWingUI")));

	HuntScene::closeDlg();
	EXPECT_TRUE(wait([this] { return isShown(findNews("TriedWingUI")); }));
}

TEST_F(TurnsTest, HeroDeliversHisTaskAfterEquippingNewGoods)
{
	constexpr int TASK = 43010102, NEXT_TASK = 43000120;
	const auto sendTaskStatus = [this](uint8_t status) {
		player().push(PlayerTasks{.accepted_tasks = {{TASK, status}},
								  .acceptable_tasks = {{NEXT_TASK, TaskStatus::eAcceptable}}});
	};

	sendTaskStatus(TaskStatus::eAccepted);
	tick(0.2);

	enterFight();
	findNews("newEquip").trigger(player());
	sendTaskStatus(TaskStatus::eDeliverable);

	returnToTown();
	expectNewsOnce({{"newEquip", 1}, {"walk", 1}});
	EXPECT_EQ(the<TaskController>().getCurFindingPathTask(), TASK);
}

struct Situation {
	const char *name;
	void (TurnsTest::*run)(const Callback &);
};

class TurnsEverywhereTest : public TurnsTest, public testing::WithParamInterface<Situation> {};

TEST_P(TurnsEverywhereTest, EachKindOfNewsAppearsOnce)
{
	Appearances expectedAppearances;
	const auto triggerNews = [&](const News &news) {
		// A new task makes the hero walk only if he is in town.
		if(news.name != std::string("walk") || the<SceneEntry>().isInTown())
			expectedAppearances[news.name] = 1;
		news.trigger(player());
	};

	for(const News &news : ALL_NEWS) {
		SCOPED_TRACE(news.name);
		player().push(PlayerTasks{}); // no tasks
		tick(0.2);
		expectedAppearances.clear();
		(this->*GetParam().run)([&] { triggerNews(news); });
		expectNewsOnce(expectedAppearances);
	}

	SCOPED_TRACE("all at once");
	expectedAppearances["walk"] = 1; // the hero walks on after he has put on the new equipment
	(this->*GetParam().run)([&] { std::ranges::for_each(ALL_NEWS, triggerNews); });
	expectNewsOnce(expectedAppearances);

	tap("xinfeng");
	EXPECT_TRUE(wait([] { return MailUI::getBuiltInstance(); })) << "no news blocks the town's buttons any more";
}

INSTANTIATE_TEST_SUITE_P(Situations, TurnsEverywhereTest,
						 testing::Values(Situation{"InTown", &TurnsTest::inTown},
										 Situation{"WhileReadingMail", &TurnsTest::whileReadingMail},
										 Situation{"WhileAScreenLoads", &TurnsTest::whileAScreenLoads},
										 Situation{"DuringAFight", &TurnsTest::duringAFight},
										 Situation{"JustBeforeAFight", &TurnsTest::justBeforeAFight},
										 Situation{"OnTheReturnToTown", &TurnsTest::onTheReturnToTown},
										 Situation{"InATeamRoom", &TurnsTest::inATeamRoom},
										 Situation{"DuringAnInvitation", &TurnsTest::duringAnInvitation},
										 Situation{"AfterFightingForAMaterial", &TurnsTest::afterFightingForAMaterial}),
						 [](auto &it) { return it.param.name; });
}
