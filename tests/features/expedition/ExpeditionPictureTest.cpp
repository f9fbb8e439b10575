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
constexpr int VIP = 39;

const Shown screens[] = {
	Shown([] { ExpeditionBarrierUI::showDlg(1, false); }),
	Shown([] { ExpeditionBarrierUI::showDlg(1, true); }),
	Shown([] { ExpeditionRewardUI::showDlg(1); }),
	Shown([] { ExpeditionTeamUI::showDlg(1); }),
	Shown([] {
		ExpeditionBoxRewardUI::showDlg(1, RewardItems{{RewardType::eCoin, 5}});
	}),
	Shown([] {
		ExpeditionResultUI::showDlg(true, std::vector{ExpeditionSurvivor{{1, 9, 3}, 30}});
	}),
	Shown([] { the<GameMgr>().getGameScene()->addNew<ExpeditionFightingUI>(); }),
};

class ExpeditionPictureTest : public Grown<GamePictureTest> {
protected:
	void muster(int level, int count = 3)
	{
		for(int general = 1; general <= count; general++)
			::giveGeneral(player(), general, level, 3);
	}
	bool waitFor(const char *screen, double seconds = 10)
	{
		const bool came = wait(
			[=] { return the<Screens>().findScreen(screen) && the<Screens>().findScreen(screen)->isBuilt(); }, seconds);
		tick(1);
		return came;
	}
	void openMap()
	{
		ExpeditionUI::showDlg();
		ASSERT_TRUE(waitFor("ExpeditionUI"));
	}
	void tapPointed(const char *what)
	{
		Node *node = ExpeditionUI::getBuiltInstance()->findTutorialTarget(what);
		ASSERT_TRUE(node) << what;
		tap(*node);
	}
	void toTeam()
	{
		tapPointed("barrier");
		ASSERT_TRUE(waitFor("ExpeditionBarrierUI"));
		tap("btnEnter");
		ASSERT_TRUE(waitFor("ExpeditionTeamUI"));
	}
	void chooseTeam()
	{
		toTeam();
		for(size_t row = 1; row <= player().data<Generals>().owned.size(); row++)
			tapRow("nodeList", row);
	}
	static bool fights()
	{
		return the<Game>().getSceneType() == SceneType::stExpedition && the<SceneEntry>().isEnterSceneCompleted();
	}
	void march()
	{
		tap("btnEnter");
		ASSERT_TRUE(wait(fights));
	}
	void conquer(const char *shot = nullptr)
	{
		march();
		tick(3);
		for(Obj *it : the<Scene>().findObjsByType(ObjType::eMonster))
			it->forceDeath();
		ASSERT_TRUE(waitFor("ExpeditionResultUI"));
		if(shot)
			picture(shot);
		tap("btnBack");
		ASSERT_TRUE(waitFor("ExpeditionUI"));
	}
	void openBox(const char *shot = nullptr)
	{
		for(auto [sign, button] : {std::pair{"sprPrevWaits", "btnPrev"}, {"sprNextWaits", "btnNext"}})
			if(seen(sign)) {
				tap(button);
				tick(1);
			}
		tapPointed("box");
		ASSERT_TRUE(waitFor("ExpeditionBoxRewardUI"));
		if(shot)
			picture(shot);
		tap("btnClose");
		tick(1);
	}
	void pass() // the next barrier, with the generals of the last one
	{
		toTeam();
		conquer();
		openBox();
	}
	static ExpeditionFight &fight() { return *the<SceneFeatures>().getCurrentBout<ExpeditionFight>(); }
};
}

TEST_F(ExpeditionPictureTest, AllBarriersCanBePassedAfterAReset)
{
	muster(30);
	openMap();
	picture("expedition");
	tapPointed("barrier");
	ASSERT_TRUE(waitFor("ExpeditionBarrierUI"));
	picture("expedition_barrier");
	tap("btnRewards");
	ASSERT_TRUE(waitFor("ExpeditionRewardUI"));
	picture("expedition_spoils");
	tap("btnClose");
	tick(1);
	tap("btnEnter");
	ASSERT_TRUE(waitFor("ExpeditionTeamUI"));
	for(int row : {1, 2})
		tapRow("nodeList", row);
	picture("expedition_team");
	tapRow("nodeList", 3);
	conquer("expedition_won");
	openBox("expedition_box");
	pass();
	tap("btnReset");
	answerAlert("btnOk");
	tick(1);
	EXPECT_EQ(the<ExpeditionController>().getCurrentBarrier(), 1) << "the expedition starts again";
	EXPECT_EQ(label("ttfResetTimes"), "0");
	const int last = the<ExpeditionCfg>().get_total_barrier();
	for(int barrier = 1; barrier <= last; barrier++)
		pass();
	EXPECT_EQ(the<ExpeditionController>().getCurrentBarrier(), last + 1);
	picture("expedition_done");
	ExpeditionBarrierUI::showDlg(last, true);
	tick(1);
	picture("expedition_barrier_passed");
}

// The test doesn't end the second fight. It goes on until one side has won.
TEST_F(ExpeditionPictureTest, WoundedGeneralsStayWounded)
{
	muster(15);
	openMap();
	chooseTeam();
	conquer(); // The defenders of the first barrier hurt nobody.
	openBox();
	toTeam();
	march();
	EXPECT_EQ(fight().findGeneral(1)->attr.hpLim, 3 * player().data<Generals>().owned[1].ba.hpLim);
	tick(4);
	picture("expedition_fight");
	const Node &frame = *seen("sprSkillBg1");
	const Vec2 middle = frame.localToWorld({frame.size().width / 2, frame.size().height / 2});
	EXPECT_LT(middle.distance(seen("btnSkill1")->localToWorld({})), 1) << "the button is in the middle of its frame";
	const auto used = [] { return fight().findGeneral(1)->specialSkillCDLeft() > 0; };
	for(int tries = 0; !used() && tries < 10; tries++) { // The skill doesn't start while the general is knocked back.
		tap("btnSkill1");
		tick(0.3);
	}
	ASSERT_TRUE(used());
	tick(0.5);
	picture("expedition_skill");
	tap("btnAuto");
	ASSERT_TRUE(wait([] { return the<Screens>().findScreen("ExpeditionResultUI"); }, ExpeditionFight::GAME_TIME));
	tick(1);
	picture("expedition_result");
	const auto told = server().lastReceived<CCMD12583>();
	int hurt = 0;
	for(auto &it : told->general_hp_info)
		hurt += it.hp < player().data<Generals>().owned[it.id].ba.hpLim;
	EXPECT_GT(hurt, 0);
	tap("btnBack");
	ASSERT_TRUE(waitFor("ExpeditionUI"));
	for(auto &it : told->general_hp_info)
		EXPECT_EQ(the<ExpeditionController>().get_general_hp(it.id), it.hp);
}

// Generals of level 15 pass four barriers, those of level 30 all of them.
TEST_F(ExpeditionPictureTest, GeneralsOfLevel20PassAboutSixBarriers)
{
	muster(20);
	openMap();
	auto &expedition = the<ExpeditionController>();
	std::vector<int> team{1, 2, 3};
	while(!team.empty()) {
		expedition.challenge(expedition.getCurrentBarrier(), team);
		ASSERT_TRUE(wait(fights));
		tick(3);
		tap("btnAuto");
		ASSERT_TRUE(wait([] { return the<Screens>().findScreen("ExpeditionResultUI"); }, ExpeditionFight::GAME_TIME));
		tick(1);
		tap("btnBack");
		ASSERT_TRUE(waitFor("ExpeditionUI"));
		std::erase_if(team, [&](int general) { return expedition.get_general_hp(general) == 0; });
	}
	EXPECT_NEAR(expedition.getCurrentBarrier() - 1, 6, 2);
}

TEST_F(ExpeditionPictureTest, GeneralsOfALostFightAreDefeated)
{
	muster(30, 2);
	openMap();
	chooseTeam();
	tap("btnEnter");
	EXPECT_EQ(askedByAlert(), "出战名将不足三人，是否仍要出征？");
	answerAlert("btnOk");
	ASSERT_TRUE(wait(fights));
	EXPECT_FALSE(seen("nodeSkill3"));
	for(Obj *it : the<Scene>().getObjs())
		it->invulnerable.runAtLeast(Deadline::FOREVER);
	tick(ExpeditionFight::GAME_TIME);
	ASSERT_TRUE(waitFor("ExpeditionResultUI")) << "the fight ends when the time is up";
	picture("expedition_lost");
	const auto told = server().lastReceived<CCMD12583>();
	for(auto &it : told->general_hp_info)
		EXPECT_EQ(it.hp, 0);
	tap("btnBack");
	ASSERT_TRUE(waitFor("ExpeditionUI"));
	tapPointed("barrier");
	ASSERT_TRUE(waitFor("ExpeditionBarrierUI"));
	tap("btnEnter");
	ASSERT_TRUE(waitFor("ExpeditionTeamUI"));
	tapRow("nodeList", 1);
	tap("btnEnter");
	tick(0.5);
	picture("expedition_fallen");
	EXPECT_EQ(server().countReceived<CCMD12582>(), 1) << "defeated generals can't fight again";
}

TEST_F(ExpeditionPictureTest, LeavingAFightHasNoConsequences)
{
	muster(30);
	openMap();
	chooseTeam();
	march();
	tick(3);
	tap("btnExit");
	answerAlert("btnOk");
	ASSERT_TRUE(waitFor("ExpeditionUI"));
	EXPECT_EQ(server().countReceived<CCMD12583>(), 0);
	EXPECT_EQ(the<ExpeditionController>().getCurrentBarrier(), 1);
}

TEST_F(ExpeditionPictureTest, PassedBarriersCanBeSweptFromVip7)
{
	player().data<ExpeditionState>().everPassed = {1, 2, 3};
	openMap();
	EXPECT_FALSE(seen("nodeSweep"));
	player().role.ga.vip = 7;
	player().push(SCMD13018{{{VIP, 7}}});
	the<ExpeditionController>().query_info();
	tick(0.5);
	EXPECT_EQ(label("ttfSweep"), "扫荡至第3关");
	tap("btnSweep");
	tick(0.5);
	picture("expedition_swept");
	EXPECT_EQ(the<ExpeditionController>().getCurrentBarrier(), 4);
	EXPECT_EQ(label("ttfSweep"), "暂无可扫荡关卡");
	EXPECT_FALSE(enabled("btnSweep"));
}

namespace {
class ExpeditionScreensPictureTest : public Grown<WindowPictureTest> {
protected:
	void show(const char *name, const std::function<void()> &open)
	{
		open();
		tick(2);
		picture(name);
	}
};
}

TEST_P(ExpeditionScreensPictureTest, ScreensFitTheWindow)
{
	for(int general : {1, 2, 3})
		::giveGeneral(player(), general, 22, 3);
	player().data<ExpeditionState>().wounds[3] = {.remainingShare = 0};
	player().data<ExpeditionState>().lastTeam = {1, 2};
	show("expedition_map", [] { ExpeditionUI::showDlg(); });
	show("expedition_about", [] { ExpeditionAboutUI::showDlg(); });
	ExpeditionAboutUI::closeDlg();
	show("expedition_wall", [] { ExpeditionBarrierUI::showDlg(1, false); });
	show("expedition_muster", [] { ExpeditionTeamUI::showDlg(1); });
	the<UIMgr>().closeAllDlg();
	show("expedition_evening", [] {
		ExpeditionResultUI::showDlg(
			true, std::vector{ExpeditionSurvivor{{1, 2000, 9}, 30}, {{2, 600, 0}, 30}, {{3, 0, 0}, 30}});
	});
}

INSTANTIATE_TEST_SUITE_P(Windows, ExpeditionScreensPictureTest, testing::ValuesIn(windows({{1024, 768}, {1422, 640}})));
