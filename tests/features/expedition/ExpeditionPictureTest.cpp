/*
 * Plays the expedition through its screens on a test client and server, checking state on both
 * sides and saving pictures on the way. The fixture's helpers form a chain: open the map, pick a
 * barrier, choose a team, fight, read the result, open the box. The helpers that open a screen
 * wait until it is built, because the next tap needs a node that is already there. The tests
 * therefore have to call them in that order. A second, parameterised suite opens the main windows
 * directly and pictures them at several window sizes.
 */
#include "AlertHand.h"
#include "Shown.h"
#include "WindowPictureTest.h"
#include "app/GameMgr.h"
#include "config/tables/ExpeditionCfg.h"
#include "features/GrownTest.h"
#include "features/expedition/ExpeditionAboutUI.h"
#include "features/expedition/ExpeditionBarrierUI.h"
#include "features/expedition/ExpeditionBoxRewardUI.h"
#include "features/expedition/ExpeditionController.h"
#include "features/expedition/ExpeditionFight.h"
#include "features/expedition/ExpeditionFightingUI.h"
#include "features/expedition/ExpeditionResultUI.h"
#include "features/expedition/ExpeditionRewardUI.h"
#include "features/expedition/ExpeditionTeamUI.h"
#include "features/expedition/ExpeditionUI.h"
#include "gameserver/Expedition.h"
#include "gameserver/Generals.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/actors/AssistNPC.h"
#include "ui/Screens.h"
#include "ui/UIMgr.h"

namespace {
// Key under which HeroAttributesChanged carries the VIP level to the client.
constexpr int VIP = 39;

// Each entry opens one screen directly with made-up data, without playing up to it. The barrier
// window appears twice because its second argument switches it to the look of a passed barrier.
const Shown screens[] = {
	Shown([] { ExpeditionBarrierUI::showDlg(1, false); }),
	Shown([] { ExpeditionBarrierUI::showDlg(1, true); }),
	Shown([] { ExpeditionRewardUI::showDlg(1); }),
	Shown([] { ExpeditionTeamUI::showDlg(1); }),
	Shown([] {
		ExpeditionBoxRewardUI::showDlg(1, RewardItems{{RewardType::eCoin, 5}});
	}),
	Shown([] {
		ExpeditionResultUI::showDlg(true, std::vector{GeneralAfterFight{{1, 9, 3}, 30}});
	}),
	Shown([] { the<GameMgr>().getGameScene()->addNew<ExpeditionFightingUI>(); }),
};

// The helpers assert with ASSERT_TRUE, which leaves just the helper itself. The calling test goes
// on, so one screen that fails to open can cause a row of later failures; the first one is the one
// to read.
class ExpeditionPictureTest : public Grown<GamePictureTest> {
protected:
	// The generals get the consecutive ids 1 to count. Tests depend on this when they look up
	// general 1 or send the team {1, 2, 3}.
	void recruitGenerals(int level, int count = 3)
	{
		for(int general = 1; general <= count; general++)
			::giveGeneral(player(), general, level, 3);
	}

	bool waitForScreen(const char *screen, double seconds = 10)
	{
		// A screen can be registered before its nodes exist, so both are checked. The first lookup
		// also guards the second against a null screen.
		const bool isOpen = wait(
			[=] { return the<Screens>().findScreen(screen) && the<Screens>().findScreen(screen)->isBuilt(); }, seconds);
		// The tick runs after a timeout too. The result was stored before it, so it tells whether
		// the screen was built within the time limit.
		tick(1);
		return isOpen;
	}

	void openMap()
	{
		ExpeditionUI::showDlg();
		ASSERT_TRUE(waitForScreen("ExpeditionUI"));
	}

	void tapGuideTarget(const char *target)
	{
		// The map must already be built here, so openMap() or a wait for ExpeditionUI has to come
		// first.
		Node *node = ExpeditionUI::getBuiltInstance()->findTutorialTarget(target);
		ASSERT_TRUE(node) << target;
		tap(*node);
	}

	void openTeamSelection()
	{
		tapGuideTarget("barrier");
		ASSERT_TRUE(waitForScreen("ExpeditionBarrierUI"));
		tap("btnEnter");
		ASSERT_TRUE(waitForScreen("ExpeditionTeamUI"));
	}

	void selectTeam()
	{
		openTeamSelection();
		// Rows count from 1, and one row is tapped for each owned general: three generals mean
		// rows 1, 2 and 3.
		for(size_t row = 1; row <= player().data<Generals>().owned.size(); row++)
			tapRow("nodeList", row);
	}

	// The scene type alone would be too early a signal, as entering the scene may still be in
	// progress. Being static, the function can be passed to wait() as it is.
	static bool isFighting()
	{
		return the<Game>().getSceneType() == SceneType::stExpedition && the<SceneEntry>().isEnterSceneCompleted();
	}

	void startFight()
	{
		// The barrier window has a button of the same name. This tap is meant for the team window,
		// which must be open by now.
		tap("btnEnter");
		ASSERT_TRUE(wait(isFighting));
	}

	void winFight(const char *pictureName = nullptr)
	{
		startFight();
		tick(3);
		// Kills the monsters that are in the scene at this moment, which ends the fight as a
		// victory without depending on the generals' strength.
		for(Obj *monster : the<Scene>().findObjsByType(ObjType::eMonster))
			monster->forceDeath();
		ASSERT_TRUE(waitForScreen("ExpeditionResultUI"));
		if(pictureName)
			savePicture(pictureName);
		tap("btnBack");
		ASSERT_TRUE(waitForScreen("ExpeditionUI"));
	}

	void openBox(const char *pictureName = nullptr)
	{
		// The box may be on another page, to which a badge points.
		for(auto [badge, button] : {std::pair{"sprPrevWaits", "btnPrev"}, {"sprNextWaits", "btnNext"}})
			if(findVisibleNode(badge)) {
				tap(button);
				tick(1);
			}
		tapGuideTarget("box");
		ASSERT_TRUE(waitForScreen("ExpeditionBoxRewardUI"));
		if(pictureName)
			savePicture(pictureName);
		tap("btnClose");
		tick(1);
	}

	// Fights with the generals of the last barrier.
	void passNextBarrier()
	{
		// No row is tapped on the way to the fight, so a team must have been chosen in an earlier
		// one.
		openTeamSelection();
		winFight();
		openBox();
	}
	// The pointer is dereferenced unchecked, so call this only while a fight is running.
	static ExpeditionFight &fight() { return *the<SceneFeatures>().getCurrentBout<ExpeditionFight>(); }
};
}

TEST_F(ExpeditionPictureTest, AllStagesCanBePassedAfterAReset)
{
	recruitGenerals(30);
	openMap();

	savePicture("expedition");
	tapGuideTarget("barrier");
	ASSERT_TRUE(waitForScreen("ExpeditionBarrierUI"));
	savePicture("expedition_barrier");

	tap("btnRewards");
	ASSERT_TRUE(waitForScreen("ExpeditionRewardUI"));
	savePicture("expedition_spoils");
	tap("btnClose");
	tick(1);

	tap("btnEnter");
	ASSERT_TRUE(waitForScreen("ExpeditionTeamUI"));
	// The third general is added after the picture, which thus shows chosen and unchosen rows side
	// by side.
	for(int row : {1, 2})
		tapRow("nodeList", row);
	savePicture("expedition_team");
	tapRow("nodeList", 3);

	winFight("expedition_won");
	openBox("expedition_box");
	passNextBarrier();
	tap("btnReset");
	tapAlertButton("btnOk");
	tick(1);
	// Two barriers were passed before the reset, so without it the number would be 3.
	EXPECT_EQ(the<ExpeditionController>().getCurrentBarrier(), 1) << "the expedition starts again";
	EXPECT_EQ(readLabel("ttfResetTimes"), "0");

	const int barrierCount = the<ExpeditionCfg>().get_total_barrier();
	for(int barrier = 1; barrier <= barrierCount; barrier++)
		passNextBarrier();
	// Once the last barrier is passed, the current number is one past the end: with 10 barriers it
	// would be 11.
	EXPECT_EQ(the<ExpeditionController>().getCurrentBarrier(), barrierCount + 1);

	savePicture("expedition_done");
	ExpeditionBarrierUI::showDlg(barrierCount, true);
	tick(1);
	savePicture("expedition_barrier_passed");
}

// The test doesn't end the second fight. It goes on until one side has won.
TEST_F(ExpeditionPictureTest, WoundedGeneralsStayWounded)
{
	recruitGenerals(10); // weak enough to be hurt in the second fight
	openMap();
	selectTeam();
	winFight(); // The defenders of the first barrier hurt nobody.
	openBox();
	openTeamSelection();
	startFight();
	// In a fight the limit is three times the one in the player's data: 100 there would be 300
	// here.
	EXPECT_EQ(fight().findGeneral(1)->attr.hpLim, 3 * player().data<Generals>().owned[1].ba.hpLim);

	tick(4);
	savePicture("expedition_fight");
	const Node &frame = *findVisibleNode("sprSkillBg1");
	// Half the size is the middle in the frame's own coordinates, so a frame of 80 x 80 gives (40,
	// 40). Both points are converted to world coordinates because the two nodes may have different
	// parents.
	const Vec2 frameCenter = frame.localToWorld({frame.size().width / 2, frame.size().height / 2});
	EXPECT_LT(frameCenter.distance(findVisibleNode("btnSkill1")->localToWorld({})), 1)
		<< "the button is in the middle of its frame";

	// A running cooldown is the proof that the skill has really started; a tap alone doesn't
	// guarantee it.
	const auto isSkillUsed = [] { return fight().findGeneral(1)->specialSkillCDLeft() > 0; };
	// The skill doesn't start while the general is knocked back.
	for(int tries = 0; !isSkillUsed() && tries < 10; tries++) {
		tap("btnSkill1");
		tick(0.3);
	}
	ASSERT_TRUE(isSkillUsed());

	tick(0.5);
	savePicture("expedition_skill");
	tap("btnAuto");
	// A fight ends by itself when GAME_TIME is up, so the result must appear within that limit,
	// whoever wins.
	ASSERT_TRUE(wait([] { return the<Screens>().findScreen("ExpeditionResultUI"); }, ExpeditionFight::GAME_TIME));
	tick(1);
	savePicture("expedition_result");

	const auto report = server().lastReceived<ReportExpeditionFight>();
	// The reported hit points are compared with the limit in the player's data, not with the
	// tripled limit of the fight.
	const auto isWounded = [this](auto &general) {
		return general.hp < player().data<Generals>().owned[general.id].ba.hpLim;
	};
	EXPECT_TRUE(std::ranges::any_of(report->general_hp_info, isWounded));

	tap("btnBack");
	ASSERT_TRUE(waitForScreen("ExpeditionUI"));
	// Back on the map, the controller must hold exactly the hit points that were reported, or the
	// wounds would be lost before the next fight.
	for(auto &general : report->general_hp_info)
		EXPECT_EQ(the<ExpeditionController>().get_general_hp(general.id), general.hp);
}

// Generals of level 15 pass four barriers, those of level 30 all of them.
TEST_F(ExpeditionPictureTest, GeneralsOfLevel20PassAboutSixStages)
{
	recruitGenerals(20);
	openMap();
	auto &expedition = the<ExpeditionController>();
	std::vector<int> team{1, 2, 3};
	while(!team.empty()) {
		// Starts the fight through the controller, without the barrier and team windows, so the
		// team can shrink from fight to fight.
		expedition.challenge(expedition.getCurrentBarrier(), team);
		ASSERT_TRUE(wait(isFighting));
		tick(3);
		tap("btnAuto");
		ASSERT_TRUE(wait([] { return the<Screens>().findScreen("ExpeditionResultUI"); }, ExpeditionFight::GAME_TIME));
		tick(1);
		tap("btnBack");
		ASSERT_TRUE(waitForScreen("ExpeditionUI"));
		// Defeated generals can't be sent again. A lost fight leaves all of them at 0, which
		// empties the team and ends the loop.
		std::erase_if(team, [&](int general) { return expedition.get_general_hp(general) == 0; });
	}
	// The current barrier is the first one not passed, hence the minus one. The tolerance accepts
	// 4 to 8 passed barriers.
	EXPECT_NEAR(expedition.getCurrentBarrier() - 1, 6, 2);
}

TEST_F(ExpeditionPictureTest, AllGeneralsCountAsDefeatedAfterALostFight)
{
	// Two generals are one too few for a full team, which triggers the question below.
	recruitGenerals(30, 2);
	openMap();
	selectTeam();
	tap("btnEnter");
	EXPECT_EQ(alertText(), "出战名将不足三人，是否仍要出征？");

	tapAlertButton("btnOk");
	ASSERT_TRUE(wait(isFighting));
	EXPECT_FALSE(findVisibleNode("nodeSkill3"));

	// Nobody can die now, neither general nor monster, so the time limit is all that can end the
	// fight.
	for(Obj *obj : the<Scene>().getObjs())
		obj->invulnerable.ensureSecondsLeft(Deadline::FOREVER);
	tick(ExpeditionFight::GAME_TIME);
	ASSERT_TRUE(waitForScreen("ExpeditionResultUI")) << "the fight ends when the time is up";
	savePicture("expedition_lost");
	const auto report = server().lastReceived<ReportExpeditionFight>();
	// The generals were invulnerable, so these zeros come from the defeat and not from damage.
	for(auto &general : report->general_hp_info)
		EXPECT_EQ(general.hp, 0);

	tap("btnBack");
	ASSERT_TRUE(waitForScreen("ExpeditionUI"));
	tapGuideTarget("barrier");
	ASSERT_TRUE(waitForScreen("ExpeditionBarrierUI"));
	tap("btnEnter");
	ASSERT_TRUE(waitForScreen("ExpeditionTeamUI"));
	tapRow("nodeList", 1);
	tap("btnEnter");
	tick(0.5);
	savePicture("expedition_fallen");
	// The one challenge counted is that of the lost fight; the second tap on the button must send
	// nothing.
	EXPECT_EQ(server().countReceived<ChallengeExpeditionBarrier>(), 1) << "defeated generals can't fight again";
}

TEST_F(ExpeditionPictureTest, LeavingAFightHasNoConsequences)
{
	recruitGenerals(30);
	openMap();
	selectTeam();
	startFight();
	tick(3);
	tap("btnExit");
	tapAlertButton("btnOk");
	ASSERT_TRUE(waitForScreen("ExpeditionUI"));
	EXPECT_EQ(server().countReceived<ReportExpeditionFight>(), 0);
	EXPECT_EQ(the<ExpeditionController>().getCurrentBarrier(), 1);
}

TEST_F(ExpeditionPictureTest, PassedStagesCanBeSweptFromVipLevel7)
{
	player().data<ExpeditionState>().everPassed = {1, 2, 3};
	openMap();
	EXPECT_FALSE(findVisibleNode("nodeSweep"));

	player().role.ga.vip = 7;
	// Changing the server's data doesn't inform the client, so the new level is pushed as well.
	// The query afterwards fetches the expedition's state again.
	player().push(HeroAttributesChanged{{{VIP, 7}}});
	the<ExpeditionController>().query_info();
	tick(0.5);
	EXPECT_EQ(readLabel("ttfSweep"), "扫荡至第3关");

	tap("btnSweep");
	tick(0.5);
	savePicture("expedition_swept");
	// Sweeping up to barrier 3 makes 4 the current one, and nothing is left to sweep.
	EXPECT_EQ(the<ExpeditionController>().getCurrentBarrier(), 4);
	EXPECT_EQ(readLabel("ttfSweep"), "暂无可扫荡关卡");
	EXPECT_FALSE(isDialogButtonEnabled("btnSweep"));
}

namespace {
class ExpeditionScreensPictureTest : public Grown<WindowPictureTest> {
protected:
	void openAndPicture(const char *name, const std::function<void()> &open)
	{
		open();
		tick(2);
		savePictureWithWidth(name);
	}
};
}

TEST_P(ExpeditionScreensPictureTest, ScreensFitTheWindow)
{
	for(int general : {1, 2, 3})
		::giveGeneral(player(), general, 22, 3);
	// General 3 has fallen and the last team was the other two. This is set before the first
	// window opens, so that the windows are filled from it.
	player().data<ExpeditionState>().wounds[3] = {.remainingShare = 0};
	player().data<ExpeditionState>().lastTeam = {1, 2};
	openAndPicture("expedition_map", [] { ExpeditionUI::showDlg(); });
	openAndPicture("expedition_about", [] { ExpeditionAboutUI::showDlg(); });
	ExpeditionAboutUI::closeDlg();
	openAndPicture("expedition_wall", [] { ExpeditionBarrierUI::showDlg(1, false); });
	openAndPicture("expedition_muster", [] { ExpeditionTeamUI::showDlg(1); });
	the<UIMgr>().closeAllDlg();
	openAndPicture("expedition_evening", [] {
		ExpeditionResultUI::showDlg(
			true, std::vector{GeneralAfterFight{{1, 2000, 9}, 30}, {{2, 600, 0}, 30}, {{3, 0, 0}, 30}});
	});
}

// One size is 4:3, the other about 2.2:1, so the layouts are tried in a narrow and in a wide
// window.
INSTANTIATE_TEST_SUITE_P(Windows, ExpeditionScreensPictureTest,
						 testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
