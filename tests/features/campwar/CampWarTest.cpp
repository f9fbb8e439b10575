/*
 * Follows a camp war from digging at ore veins and inviting helpers to searching for a target,
 * robbing it and collecting the spoils. The tests drive the screens of one client against a test
 * server, and for robberies a second client plays the owner of the vein. Waiting for a condition
 * comes before most steps, since replies, animations and scene changes take time. Long spells of
 * mining are skipped by advancing the wall clock. Restarts of the server show which parts of the
 * state are stored and which the client has to ask for again.
 */
#include "AlertHand.h"
#include "Guest.h"
#include "Shown.h"
#include "TextsIn.h"
#include "WindowPictureTest.h"
#include "config/tables/CampWarCfg.h"
#include "core/MultiLang.h"
#include "engine/Label.h"
#include "features/GrownTest.h"
#include "features/camp/CampUI.h"
#include "features/campwar/CampWarController.h"
#include "features/campwar/CampWarDLogUI.h"
#include "features/campwar/CampWarInviteUI.h"
#include "features/campwar/CampWarResUI.h"
#include "features/campwar/CampWarUI.h"
#include "features/campwar/RobFight.h"
#include "features/dungeon/DungeonResultUI.h"
#include "gameserver/Barracks.h"
#include "gameserver/Strength.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneController.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "scene/brains/Brain.h"
#include "ui/Functions.h"

namespace {
// Looks the controller up on each call, so inside runAsGuest() it is the one of the guest's client
// and elsewhere that of the tested player.
CampWarController &war()
{
	return the<CampWarController>();
}

// The base is a parameter so that ordinary tests and picture tests share these helpers. Members of
// the base have to be reached through this->, because the compiler can't look them up in a
// dependent base.
template <class Base> class CampWarTestBase : public Grown<Base> {
protected:
	template <class... Args>
	explicit CampWarTestBase(Args &&...args) : Grown<Base>(45, 500000, std::forward<Args>(args)...)
	{
		barracksOf(this->player()).level = 3;
		setAttributesFrom(
			this->player(), "test",
			{{BattleAttribute::hp, 90000}, {BattleAttribute::total_attack, 9000}, {BattleAttribute::hit, 9000}});
	}

	// CampUI has to be built before the war is entered from it. A failed ASSERT_TRUE leaves only
	// this helper, not the test that calls it, so later steps may then fail as well.
	void openCampWar()
	{
		CampUI::showDlg();
		ASSERT_TRUE(this->wait([] { return CampUI::getBuiltInstance(); }));
		war().enter_camp_war();
		ASSERT_TRUE(this->wait([] { return CampWarUI::getBuiltInstance(); }));
		this->tick(1.5);
	}

	// Works only from a page that shows btnExploit, so a test that is on the page of a vein has to
	// turn to the main page first. The list closing by itself is the sign that the choice was
	// accepted.
	void startMining(int vein)
	{
		this->tap("btnExploit");
		ASSERT_TRUE(this->wait([] { return CampWarResUI::getBuiltInstance(); }));
		this->tick(0.5);
		this->tap("btnResource" + std::to_string(vein));
		ASSERT_TRUE(this->wait([] { return !CampWarResUI::getBuiltInstance(); }));
		this->tick(0.5);
	}

	// The wait ends as soon as the client's data hold a target. The 5 seconds after it give the
	// screen time to finish the search and show the page.
	void findTarget()
	{
		this->tap("btnSearch");
		tapAlertButton("btnOk");
		ASSERT_TRUE(this->wait([] { return war().get_campwar_data().target.has_value(); }));
		this->tick(5);
	}

	// Waits for living defenders as well as for the scene, because defeatAllRoles() would
	// otherwise find nobody to defeat.
	void startRobbery()
	{
		this->tap("btnRob");
		tapAlertButton("btnOk");
		ASSERT_TRUE(this->wait([] { return isFighting() && countDefenders() > 0; }));
	}

	// The text of a label on the visible page, empty if the label is hidden.
	std::string visibleText(const char *name)
	{
		const auto *label = dynamic_cast<Label *>(this->findVisibleNode(name));
		return label ? label->text() : "";
	}

	static bool isFighting()
	{
		// The scene type alone isn't enough: entering the scene has to be completed before a test
		// acts in it.
		return the<Game>().getSceneType() == SceneType::stCampWar && the<SceneEntry>().isEnterSceneCompleted();
	}

	static int countDefenders()
	{
		return std::ranges::count_if(the<Scene>().getObjs(), [](const Obj *obj) {
			return obj->getType() == ObjType::eRole && obj->side.camp == CampType::DEFENDER && obj->attr.hp > 0;
		});
	}

	// The button tells which page is open: btnTake belongs to the rewards and btnRob to a target.
	// The limit of 20 seconds covers the way back from the fight.
	void waitForCampWarUI(const char *button)
	{
		ASSERT_TRUE(
			this->wait([=, this] { return CampWarUI::getBuiltInstance() && this->findVisibleNode(button); }, 20));
		this->tick(0.3);
	}

	// Affects only objects of type eRole. A monster survives this, which one of the tests uses to
	// keep a fight going.
	static void defeatAllRoles()
	{
		for(Obj *obj : the<Scene>().getObjs())
			if(obj->getType() == ObjType::eRole)
				obj->forceDeath();
	}
};

class CampWarTest : public CampWarTestBase<GameTest> {};

// A second player, the owner, digs at a vein that the tested player can rob.
class RobberyTest : public CampWarTest {
protected:
	// The owner has to arrive in town before digging at vein 2, and the constructor returns only
	// when the owner's client knows the remaining time. The tests can therefore rely on a vein
	// that is being dug.
	RobberyTest() : owner(server(), "矿主", files.path("owner"))
	{
		EXPECT_TRUE(waitForOwner([] { return the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }));
		owner.runAsGuest([] { war().exploit(2); });
		EXPECT_TRUE(waitForOwner([] { return war().get_exploit_left_time() > 0; }));
	}
	// The tested client moves on through wait(), while the owner's client is driven here, by a
	// thirtieth of a second for each check. The condition runs as the guest, so war() in it means
	// the owner's controller. It gives up after 30 seconds.
	bool waitForOwner(const std::function<bool()> &condition)
	{
		return wait(
			[&] {
				owner.tick(1 / 30.0);
				return owner.runAsGuest(condition);
			},
			30);
	}
	// Has to run through runAsGuest() to read the owner's vein, and throws if vein 2 isn't in the
	// data.
	static int veinCoins()
	{
		return sumRewardsOfType(war().get_campwar_data().veins.at(2).info.exploit_rewards, RewardType::eCoin);
	}

	Guest owner;
};

class CampWarPictureTest : public CampWarTestBase<WindowPictureTest> {
protected:
	void pictureCampWar(const std::string &name) { savePictureWithWidth("campwar_" + name); }
};
INSTANTIATE_TEST_SUITE_P(Windows, CampWarPictureTest, testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}})));
}

TEST(CampWarRules, PagesShowOwnOreVeinsThenTheTargetThenTheMainPage)
{
	Runtime run;
	using Page = CampWarPage;
	CampWarData data;
	EXPECT_EQ(listCampWarPages(data), (std::vector<Page>{{Page::main}}));

	// Vein 2 is inserted before vein 1, yet the pages follow the vein numbers. A vein with rewards
	// gets a reward page instead of a digging page.
	data.veins[2] = Vein({.resource_id = 2});
	data.veins[1] = Vein({.resource_id = 1, .exploit_rewards = {{RewardType::eCoin, 5, 0}}});
	data.target = DATA_CAMP_WAR_TARGET_INFO{.resource_id = 3};
	EXPECT_EQ(listCampWarPages(data),
			  (std::vector<Page>{{Page::exploitReward, 1}, {Page::exploit, 2}, {Page::rob, 3}, {Page::main}}));

	// The target is still set, but the spoils take over its place, the third page, and their page
	// carries no vein number.
	data.rob_rewards = {{RewardType::eCoin, 5, 0}};
	EXPECT_EQ(listCampWarPages(data)[2], (Page{Page::robReward}));

	const CampWarResourceRow row{.basic_rewards = {{RewardType::eCoin, 1000, 0}}};
	// At 1000 coins an hour, 1800 seconds yield 500. One second is worth 0.28 coins and is rounded
	// down to 0, and a negative time gives 0 instead of taking coins away.
	for(auto [seconds, coins] : {std::pair(1800, 500), {1, 0}, {-5, 0}})
		EXPECT_EQ(sumRewardsOfType(calculateYield(row, seconds), RewardType::eCoin), coins);
}

TEST_F(CampWarTest, InvitedFriendHelpsToMineAnOreVein)
{
	openCampWar();
	startMining(1);
	EXPECT_EQ(visibleText("ttfBasicRewards"), text("campwar.exploit_basic_rewards", 5000));

	tap("btnInvite1");
	ASSERT_TRUE(wait([] { return CampWarInviteUI::getBuiltInstance(); }));
	tick(0.5);
	tap("btnInvite");
	tick(0.3);
	EXPECT_TRUE(CampWarInviteUI::getBuiltInstance()) << "the list stays open until a friend is selected";

	tapRow("nodeListBg", 1);
	tap("btnInvite");
	ASSERT_TRUE(wait([] { return war().get_campwar_data().veins.at(1).info.assistors.size() == 1; }));
	// The 60 seconds of tolerance allow for the time that has passed since the digging began.
	// After these four hours the vein pays the 20000 coins checked below.
	EXPECT_NEAR(war().get_exploit_left_time(), 4 * 3600, 60);

	tick(0.5);

	// The screen is closed while the clock jumps and is opened again afterwards, so it is built
	// with the finished vein.
	CampWarUI::closeDlg();
	the<WallClock>().advance(4 * 3600);
	tick(1);
	const int coinsBefore = player().role.ga.coin;
	openCampWar();
	EXPECT_TRUE(war().has_rewards());

	tap("btnTake");
	ASSERT_TRUE(wait([] { return !war().has_rewards(); }));
	EXPECT_EQ(player().role.ga.coin, coinsBefore + 20000);

	tick(2);
	// Only the main page is left once the vein has been collected.
	EXPECT_EQ(war().get_pages().size(), 1u);
}

TEST_F(CampWarTest, OfflineFriendCannotHelpToMineAnOreVein)
{
	// This role exists on the server but no client logs in with it, so the invitation has nobody
	// to reach.
	const auto offlineFriend = server().createRole("another", "阿九", Career::eSword, 1);
	war().exploit(1);
	war().invite_friends(1, {offlineFriend->id});
	tick(0.3);
	EXPECT_TRUE(war().get_campwar_data().veins.at(1).info.assistors.empty());
}

TEST_F(CampWarTest, AcceptingAnOutdatedInvitationShowsAMessage)
{
	player().push(VeinInvitation{player().id, "灯影", 1}); // the vein is not being dug any more
	tick(0.5);
	the<Functions>().openByCallback(TownOffer::CampWarInvite);
	tapAlertButton("btnOk");
	// The message is looked for among all texts on the stage, so the test doesn't need the name of
	// its label.
	EXPECT_TRUE(wait([] {
		return collectTexts(*the<Theatre>().stage()).find(text("campwar.accept_assist_ret_1")) != std::string::npos;
	}));
}

TEST_F(CampWarTest, PageOfANewOreVeinOpensAtOnce)
{
	openCampWar();
	startMining(2);
	// Turns from the page of vein 2 to the main page, where the button for digging is.
	tap("btnNext");
	tick(0.5);
	startMining(1);
	// Pages count from 1. Vein 1 comes before vein 2 in the list, so its page is the first one
	// although it was added last.
	EXPECT_EQ(findList("nodePages").get_cur_page(), 1) << "the page of the new vein opens";
}

TEST_F(CampWarTest, TwoOreVeinsCanBeCollectedInQuickSuccession)
{
	for(const int vein : {1, 2})
		the<GameSocket>().send(StartVeinMining{.resource_id = vein});
	tick(0.3);
	the<WallClock>().advance(12 * 3600);
	tick(1);
	openCampWar();
	tick(1);
	// The delay keeps the first claim unanswered while the second is tapped. Neither claim may get
	// lost or be sent twice.
	setLatency(0.4);
	tap("btnTake");
	tap("btnNext");
	tick(0.4);
	// Both reward pages have a button of this name, so it is taken from the second page
	// explicitly.
	tap(*findList("nodePages").get_item(2)->find("btnTake"));
	tick(3);
	EXPECT_FALSE(war().has_rewards());
	EXPECT_EQ(server().countReceived<ClaimVeinYield>(), 2);
}

TEST_F(CampWarTest, MiningContinuesWhileTheServerIsOffline)
{
	the<GameSocket>().send(StartVeinMining{.resource_id = 1});
	tick(0.3);
	const int coinsBefore = player().role.ga.coin;
	player().line->disconnect();
	const auto newServer = restartServer(server());
	// The clock moves while no client is connected, so the new server has to work out the yield
	// from what was stored. Twelve hours bring the same 20000 coins as the four hours with a
	// helper, so mining doesn't go on without limit.
	the<WallClock>().advance(12 * 3600);
	the<GameSocket>().connect();
	tick(2);
	the<GameSocket>().send(ClaimVeinYield{.resource_id = 1});
	tick(0.3);
	EXPECT_EQ(newServer->findPlayerByName("灯影")->role.ga.coin, coinsBefore + 20000);
}

TEST_F(CampWarTest, TargetOfAPaidSearchIsKeptAfterAServerRestart)
{
	openCampWar();
	findTarget();
	// The id is copied because the target in the client's data may be replaced after the restart.
	const ObjId owner = war().get_campwar_data().target->player_id;
	player().line->disconnect();
	const auto newServer = restartServer(server());
	the<GameSocket>().connect();
	ASSERT_TRUE(wait([&] { return !newServer->onlinePlayers().empty(); }));
	// Asks the new server for its state, so that the comparison is made with the target it has
	// stored.
	the<GameSocket>().send(RequestCampWarOverview{});
	tick(0.5);
	const auto &target = war().get_campwar_data().target;
	ASSERT_TRUE(target);
	EXPECT_EQ(target->player_id, owner);
}

TEST_F(CampWarTest, RobbedRewardsCanBeCollectedAfterTheFight)
{
	openCampWar();
	findTarget();
	EXPECT_FALSE(visibleText("ttfOwner").empty());

	// The robbery costs one command card, and an hour on the clock brings it back at the end.
	const int cardsBefore = war().get_campwar_data().command_card_num;
	startRobbery();
	auto &hero = *the<Game>().getMainRole();
	EXPECT_EQ(hero.side.camp, CampType::ATTACKER);

	defeatAllRoles();
	ASSERT_TRUE(wait([] { return DungeonResultUI::getBuiltInstance(); }, 20));
	EXPECT_EQ(server().countReceived<ReportRobbery>(), 1);

	tick(6);
	tap("btnContinue");
	waitForCampWarUI("btnTake");
	EXPECT_EQ(war().get_campwar_data().command_card_num, cardsBefore - 1);

	tap("btnTake");
	// Collecting the spoils also removes the target, so it can't be robbed again.
	ASSERT_TRUE(wait([] { return !war().has_rewards() && !war().get_campwar_data().target; }));
	the<WallClock>().advance(3600);
	tick(0.3);
	EXPECT_EQ(war().get_campwar_data().command_card_num, cardsBefore) << "the player gets a command card every hour";
}

TEST_F(RobberyTest, OwnerOfARobbedOreVeinGetsAReport)
{
	openCampWar();
	findTarget();
	// The name shows that the search has found the vein that the fixture's owner is digging at.
	EXPECT_EQ(visibleText("ttfOwner"), text("campwar.resource_owner", "矿主"));
	startRobbery();
	defeatAllRoles();
	// The report goes to the owner, so the wait has to drive the owner's client and look at its
	// controller.
	ASSERT_TRUE(waitForOwner([] { return war().has_unread_report(); }));
	EXPECT_EQ(owner.runAsGuest([] { return war().getDefenseLogs().at(0).enemy_name; }), "灯影");
}

TEST_F(RobberyTest, RobberyReportSurvivesAServerRestart)
{
	openCampWar();
	findTarget();
	startRobbery();
	defeatAllRoles();
	ASSERT_TRUE(waitForOwner([] { return war().has_unread_report(); }));
	player().line->disconnect();
	const auto next = restartServer(server());
	// The role and the login have to be set before connecting. The owner's report then has to come
	// from the new server, not from the memory of the guest's client.
	the<RoleController>().setRoleID(owner.id); // this client now plays the owner's role
	logInWhenConnected("矿主", "矿主");
	the<GameSocket>().connect();
	EXPECT_TRUE(wait([] { return war().has_unread_report(); }));
	EXPECT_EQ(war().getDefenseLogs().size(), 1u);
}

TEST_F(RobberyTest, RobberyReducesTheOwnersRewardsAtOnce)
{
	the<WallClock>().advance(12 * 3600);
	ASSERT_TRUE(waitForOwner([] { return war().has_rewards(); }));
	// Digging is finished at this point, so the amount can't grow any more and a lower value
	// afterwards is due to the robbery.
	const int veinCoinsBefore = owner.runAsGuest(veinCoins);
	openCampWar();
	findTarget();
	startRobbery();
	defeatAllRoles();
	ASSERT_TRUE(waitForOwner([] { return war().has_unread_report(); }));
	const int veinCoinsLeft = owner.runAsGuest(veinCoins);
	const int ownerCoins = server().findPlayerByName("矿主")->role.ga.coin;
	EXPECT_LT(veinCoinsLeft, veinCoinsBefore);

	owner.runAsGuest([] { war().take_exploit_rewards(2); });
	ASSERT_TRUE(waitForOwner([] { return !war().has_rewards(); }));
	// The owner gets exactly what the robber left, so the loss isn't only shown but also applied
	// on payment.
	EXPECT_EQ(server().findPlayerByName("矿主")->role.ga.coin, ownerCoins + veinCoinsLeft);
}

TEST_F(RobberyTest, CollectedOreVeinCannotBeRobbedAnyMore)
{
	the<WallClock>().advance(12 * 3600);
	ASSERT_TRUE(waitForOwner([] { return war().has_rewards(); }));
	openCampWar();
	findTarget();
	// The target has already been found when the owner collects. The robbery therefore has to be
	// refused when it starts: the target disappears and the player stays in town.
	owner.runAsGuest([] { war().take_exploit_rewards(2); });
	ASSERT_TRUE(waitForOwner([] { return !war().has_rewards(); }));
	tap("btnRob");
	tapAlertButton("btnOk");
	EXPECT_TRUE(wait([] { return !war().get_campwar_data().target; }));
	EXPECT_TRUE(the<Game>().isTown());
}

TEST_F(CampWarTest, LeavingOrRunningOutOfTimeCountsAsADefeat)
{
	openCampWar();
	findTarget();
	startRobbery();
	tap("btnExit");
	EXPECT_EQ(alertText(), text("campwar.exit_campwar_scene"));

	tapAlertButton("btnOk");
	// The target survives a defeat, so its page is back and a second robbery can begin.
	waitForCampWarUI("btnRob");
	EXPECT_EQ(server().lastReceived<ReportRobbery>()->result, RobberyResult::RESULT_LOSE);

	startRobbery();
	// With the monster alive, defeating all roles doesn't decide the fight, and only the time
	// limit can end it.
	const auto monster = the<SceneController>().createMon({.instance_id = ObjId(900), .mid = 42000001});
	ASSERT_TRUE(monster);
	EXPECT_TRUE(monster->brain->isActive());

	defeatAllRoles();
	tick(2);
	EXPECT_EQ(server().countReceived<ReportRobbery>(), 1) << "the fight goes on while a monster is alive";

	// The wait is longer than the fight may last. The count has to reach 2 by itself and stay
	// there, so the end is reported just once.
	ASSERT_TRUE(wait([this] { return server().countReceived<ReportRobbery>() == 2; }, 185));
	EXPECT_EQ(server().lastReceived<ReportRobbery>()->result, RobberyResult::RESULT_LOSE);
	tick(5);
	EXPECT_EQ(server().countReceived<ReportRobbery>(), 2);
}

TEST_F(CampWarTest, TargetExpiresAfterADisconnectDuringTheRobbery)
{
	openCampWar();
	findTarget();
	startRobbery();
	player().line->disconnect();
	tick(0.5);
	hideAlert();
	the<GameSocket>().connect();
	ASSERT_TRUE(wait([] { return the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }, 60));

	openCampWar();
	// Losing the connection doesn't use up the target at once. It stays for a while and is gone
	// after another 600 seconds on the clock.
	EXPECT_TRUE(war().get_campwar_data().target);
	the<WallClock>().advance(600);
	tick(0.3);
	EXPECT_FALSE(war().get_campwar_data().target);
}

TEST_F(CampWarTest, SearchWithoutAReplyTimesOut)
{
	openCampWar();
	server().ignoreMessage<FindRobberyTarget>();
	tap("btnSearch");
	tapAlertButton("btnOk");
	tick(2);
	// The button is hidden while the search runs and comes back when the client gives up waiting.
	EXPECT_FALSE(findVisibleNode("btnSearch"));
	ASSERT_TRUE(wait([this] { return findVisibleNode("btnSearch"); }, 15));
	// The reply is pushed by hand, since the server ignores the request in this test.
	player().push(RobberyTargetFound{.target_info = DATA_CAMP_WAR_TARGET_INFO{.name = "矿主", .resource_id = 2}});
	EXPECT_TRUE(wait([this] { return findVisibleNode("btnRob"); })) << "a late reply still shows the target";
}

TEST_F(CampWarTest, ScreenCanBeClosedJustBeforeTheSearchEnds)
{
	openCampWar();
	tap("btnSearch");
	tapAlertButton("btnOk");
	tick(2.4); // the curtain is closed, and the search is about to end
	tap("btnClose");
	// Closing in the middle of the animation must really remove the screen, and the end of the
	// search must not keep it or bring it back.
	EXPECT_TRUE(wait([] { return !CampWarUI::getInstance(); }, 5));
}

// One long walk through the screens, in which each picture builds on the state left by the steps
// before it. Moving or removing a step therefore changes the later pictures.
TEST_P(CampWarPictureTest, AllScreens)
{
	openCampWar();
	pictureCampWar("main");
	tap("btnExploit");
	tick(1);
	pictureCampWar("mines");
	CampWarResUI::closeDlg();
	tick(0.5);
	startMining(2);
	pictureCampWar("digging");
	CampWarInviteUI::showDlg(2);
	tick(1);
	pictureCampWar("invite");
	CampWarInviteUI::closeDlg();
	tick(0.5);
	// Vein 2 has put its own page in front, so the test turns to the main page to reach the search
	// button.
	tap("btnNext");
	tick(0.6);
	tap("btnSearch");
	tapAlertButton("btnOk");
	tick(2);
	pictureCampWar("search");
	tick(5);
	pictureCampWar("target");
	startRobbery();
	tick(2);
	pictureCampWar("fight");
	defeatAllRoles();
	ASSERT_TRUE(wait([] { return DungeonResultUI::getBuiltInstance(); }, 20));
	tick(6);
	tap("btnContinue");
	waitForCampWarUI("btnTake");
	pictureCampWar("spoils");
	tap("btnTake");
	tick(0.7);
	pictureCampWar("taken");
	// The prepared answer has to be in place before the log opens and asks for it. It mixes two
	// victories with coins and two defeats without rewards, so both kinds of row are in the
	// picture.
	server().answer<RequestVeinAttackLog>([](Player &, const RequestVeinAttackLog &) {
		using namespace RobberyResult;
		const std::vector<DATA_REWARD_ITEM> coins{{RewardType::eCoin, 1800, 0}};
		return VeinAttackLog{{{1, RESULT_WIN, "南山樵", "夜航社", 90000, coins},
							  {2, RESULT_LOSE, "青衫客", "", 20, {}},
							  {3, RESULT_WIN, "锦娘", "晚照阁", 720, coins},
							  {4, RESULT_LOSE, "铁衣", "铁马堂", 7200, {}}},
							 2};
	});
	CampWarDLogUI::showDlg();
	tick(1);
	pictureCampWar("log");
	CampWarDLogUI::closeDlg();
	tick(0.5);
	the<Screens>().show("CampWarAboutUI");
	tick(1);
	pictureCampWar("rules");
}
