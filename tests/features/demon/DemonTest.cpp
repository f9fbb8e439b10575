/*
 * Plays demon hunts through the client's screens and checks both ends: what the labels and buttons
 * show, and which messages reached the test server. The usual path is findAndShowDemon, then
 * startFight, then an end of the fight, which leads to the account screen and, once that is
 * closed, to the result screen. Some tests replace a server reply with answer() or feed the client
 * a message with receive(), to reach refusals, lost replies and late results. Changes through
 * player() act on the server's role, so the client learns of them by messages.
 */
#include "AlertHand.h"
#include "SavedData.h"
#include "Shown.h"
#include "app/GameMgr.h"
#include "features/GrownTest.h"
#include "features/demon/DemonAccountUI.h"
#include "features/demon/DemonCallSelectionUI.h"
#include "features/demon/DemonFight.h"
#include "features/demon/DemonResultUI.h"
#include "features/demon/DemonUI.h"
#include "features/dungeon/DungeonSweepUI.h"
#include "features/task/NpcDialog.h"
#include "features/task/TaskController.h"
#include "gameserver/Demons.h"
#include "gameserver/Mail.h"
#include "gameserver/Town.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "ui/Functions.h"
#include "ui/ScreenLock.h"

namespace {
// The demon keeps 38 of 100 life, so both screens show one that survived. The lambdas read this
// global when they run and need no capture.
const DemonFightResult wounded{{.demon_id = ObjId(1), .demon_base_id = 4, .demon_hp = 38, .demon_hpLim = 100}};
const Shown call([] { DemonCallSelectionUI::showDlg(); });
const Shown account([] { DemonAccountUI::showDlg(wounded); });
const Shown outcome([] { DemonResultUI::showDlg(wounded); });

class DemonTest : public Grown<GameTest> {
protected:
	// Hands the message straight to the client's socket, as if it had just arrived. The server
	// doesn't take part, so its own state stays as it was.
	template <ServerMessage M> void receive(const M &message) { the<GameSocket>().dispatchMessage(message); }

	MainRole &hero() { return *the<Game>().getMainRole(); }
	DemonFight *fight() { return the<SceneFeatures>().getCurrentBout<DemonFight>(); }
	// Dereferences fight() without a check, so code that isn't sure of a running bout tests
	// fight() first, as startFight does.
	Monster *demon() { return fight()->demon(); }

	void findAndShowDemon(int color)
	{
		discoverDemon(player(), color);
		// Nothing here calls showDlg: the demon screen has to open in response to the discovery.
		ASSERT_TRUE(wait([] { return DemonUI::getBuiltInstance(); }));
		tick(0.5);
	}

	// Needs an open demon screen with a demon selected that can be challenged. The number of
	// cards, 1 to 3, picks the button btnFight1 to btnFight3. A failed ASSERT leaves only this
	// function, and the calling test goes on.
	void startFight(int cards = 1)
	{
		tap("btnChallenge");
		tick(0.2);
		tap("btnFight" + std::to_string(cards));
		ASSERT_TRUE(wait([] { return !the<SceneEntry>().isEnterSceneCompleted(); }));
		ASSERT_TRUE(wait([] { return the<SceneEntry>().isEnterSceneCompleted(); }, 60));
		tick(0.2);
		ASSERT_TRUE(fight() && demon());
	}

	// Returns the outcome instead of asserting it, so that a caller can stop its own test and add
	// details to the message.
	bool waitForTown()
	{
		return wait([] { return the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }, 60);
	}
};
}

TEST_F(DemonTest, SurvivingDemonCanBeSharedWithFriends)
{
	findAndShowDemon(2);
	const double normalLife = hero().attr.hpLim;
	startFight(2);
	// Two hero cards double the hero's life for this fight, so the normal value had to be read
	// before the start.
	EXPECT_EQ(hero().attr.hpLim, normalLife * 2);
	EXPECT_EQ(server().lastReceived<SetDemonFightTime>()->time, 60);
	EXPECT_NEAR(fight()->getDisplayedSeconds(), 60, 1);

	const int64_t demonLife = demon()->attr.hpLim;
	// Integer division rounds down, so the expected harm is written as life minus life / 4. A
	// demon with 1003 life would keep 250 and count 753 as harm.
	demon()->setHp(demonLife / 4);

	fight()->askWhetherToLeave();
	EXPECT_EQ(alertText(), "此时离开，已造成的伤害仍会计入，是否退出？");

	tapAlertButton("btnOk");
	ASSERT_TRUE(wait([] { return DemonAccountUI::getBuiltInstance(); }));
	EXPECT_EQ(readLabel("ttfHarm"), std::to_string(demonLife - demonLife / 4));
	EXPECT_EQ(readLabel("ttfContribution"), "160");

	DemonAccountUI::closeDlg();
	ASSERT_TRUE(wait([] { return DemonResultUI::getBuiltInstance(); }, 60));
	EXPECT_EQ(readLabel("ttfHpPercentage"), "25%");
	EXPECT_EQ(readLabel("ttfBtnDesc"), "分享好友");
	EXPECT_EQ(server().countReceived<LeaveDungeon>(), 1);

	tick(0.5);
	tap("btnMain");
	tick(1);
	EXPECT_EQ(server().countReceived<ShareDemon>(), 1);
	const auto demons = the<DemonController>().get_demon_info();
	EXPECT_TRUE(
		std::ranges::any_of(demons, [&](auto &demon) { return demon.is_shared && demon.player_id == player().id; }));
	// The fight was started with two cards, and the counter reads 10 of 12.
	EXPECT_EQ(readLabel("ttfHeroCardNum"), "10/12");
	EXPECT_EQ(readLabel("ttfContribution"), "160");
}

TEST_F(DemonTest, FinderOfADefeatedDemonCanClaimOneReward)
{
	findAndShowDemon(1);
	// Rows count from 1. The shared demon is in row 1, so row 2 selects the demon that the player
	// found.
	tapRow("nodeDemonList", 2);
	startFight();
	// With one life point left, the first hit kills the demon. The fight thus ends by a real kill
	// and the report carries 0 life.
	demon()->setHp(1);
	hero().AIStart();
	ASSERT_TRUE(wait([] { return DemonAccountUI::getBuiltInstance(); }, 60));
	EXPECT_EQ(server().lastReceived<ReportDemonFight>()->hp, 0);
	EXPECT_EQ(server().countReceived<ReportDemonFight>(), 1);

	DemonAccountUI::closeDlg();
	ASSERT_TRUE(wait([] { return DemonResultUI::getBuiltInstance(); }, 60));
	EXPECT_EQ(readLabel("ttfBtnDesc"), "关闭");

	DemonResultUI::closeDlg();
	tick(0.5);
	// The friend's demon has a better colour, so the player's own one is the last.
	const int lastRow = the<DemonController>().get_demon_info().size();
	tapRow("nodeDemonList", lastRow);
	EXPECT_FALSE(findVisibleNode("btnChallenge"));

	const int coinsBefore = player().role.ga.coin;
	// The reply now takes at least half a second, so both taps below happen before it arrives.
	setLatency(0.5);
	for(int time = 0; time < 2; time++) {
		tap("btnTakeFoundRewards");
		// Selecting the row again between the taps must not open the way for a second claim.
		findList("nodeDemonList").click_item(lastRow); // before the reply
	}

	tick(2);
	EXPECT_EQ(server().countReceived<ClaimDemonReward>(), 1) << "two quick taps send only one request";
	EXPECT_GT(player().role.ga.coin, coinsBefore);
	// A claimed demon leaves the list, which shrinks by exactly one.
	EXPECT_EQ(std::ssize(the<DemonController>().get_demon_info()), lastRow - 1);
}

TEST_F(DemonTest, SecretKeyIsSentOnlyInTheFirstReportOfAFight)
{
	findAndShowDemon(4);
	startFight();
	const int64_t life = demon()->attr.hp;
	setLatency(0); // the server gets the first report at once
	receive(DemonFightStopped{});
	// Only the server is ticked here, so the second stop message reaches a client that has had no
	// tick of its own since the first.
	server().tick();
	EXPECT_GT(server().lastReceived<ReportDemonFight>()->cipher_key, 0);

	receive(DemonFightStopped{});
	tick(0.2);
	EXPECT_EQ(server().countReceived<ReportDemonFight>(), 2);
	EXPECT_EQ(server().lastReceived<ReportDemonFight>()->cipher_key, 0);
	// Nobody has hit the demon, so the repeated report still carries the life it had at the start.
	EXPECT_EQ(server().lastReceived<ReportDemonFight>()->hp, life);
	EXPECT_TRUE(wait([] { return DemonAccountUI::getBuiltInstance(); }));
}

TEST_F(DemonTest, HeroIsNotHitIfTheFightEndsDuringLoading)
{
	findAndShowDemon(4);
	tap("btnChallenge");
	tick(0.2);
	tap("btnFight1");
	ASSERT_TRUE(wait([] { return !the<SceneEntry>().isEnterSceneCompleted(); }));
	// The stop arrives after loading has begun and before it completes, when the bout can't yet
	// end in the usual way.
	receive(DemonFightStopped{});
	ASSERT_TRUE(wait([] { return the<SceneEntry>().isEnterSceneCompleted(); }, 60));
	// Ten seconds give the demon time to strike if it were still active. Full life afterwards
	// shows that it wasn't.
	tick(10);
	EXPECT_TRUE(DemonAccountUI::getBuiltInstance());
	EXPECT_EQ(hero().attr.hp, hero().attr.hpLim);
	EXPECT_EQ(server().countReceived<ReportDemonFight>(), 1);
}

TEST_F(DemonTest, PlayerReturnsToTownIfTheResultDoesNotCome)
{
	for(const bool refused : {true, false}) {
		// The first round answers with an error code, and the second doesn't answer at all. Both
		// have to bring the hero back to town without a result screen.
		server().answer<ReportDemonFight>([=](Player &, const ReportDemonFight &) {
			return refused ? std::optional(DemonFightReported{.ret = 1}) : std::nullopt;
		});
		findAndShowDemon(refused ? 3 : 4);
		startFight();
		hero().forceDeath();
		ASSERT_TRUE(waitForTown()) << refused;
		EXPECT_FALSE(DemonResultUI::getInstance());

		tick(0.5);
		// The screen must be gone before the next round, or the wait in findAndShowDemon would
		// pass at once on the old one.
		DemonUI::closeDlg();
		tick(0.5);
	}

	// The demon screen was closed above, so the first round starts without it. Closing the result
	// then leaves it open, which is the starting point of the second round. The harm of 62 matches
	// the fall from 100 to 38 life.
	for(const bool isScreenOpen : {false, true}) {
		SCOPED_TRACE(isScreenOpen);
		receive(DemonFightReported{.demon_base_id = 4, .demon_hp = 38, .demon_hpLim = 100, .harm = 62});
		ASSERT_TRUE(wait([] { return DemonResultUI::getBuiltInstance(); })) << "a late result is still shown";
		EXPECT_EQ(readLabel("ttfHarm"), "62");

		DemonResultUI::closeDlg();
		tick(0.5);
		EXPECT_TRUE(DemonUI::getBuiltInstance());
	}
}

TEST_F(DemonTest, PlayerCanFightAgainAfterADisconnect)
{
	findAndShowDemon(4);
	startFight();
	player().line->disconnect();
	tick(0.5);
	hideAlert();
	the<GameSocket>().connect();
	ASSERT_TRUE(waitForTown());
	DemonUI::showDlg();
	ASSERT_TRUE(wait([] { return DemonUI::getBuiltInstance(); }));
	tick(0.5);
	// A second start succeeds only if the interrupted bout left nothing behind that blocks a new
	// one.
	startFight();
}

TEST_F(DemonTest, FightResumedAfterReconnectCanBeFinished)
{
	findAndShowDemon(4);
	const double normalLife = hero().attr.hpLim;
	startFight(2);
	// The demon's template id is copied while the fight still exists, because demon() can't be
	// used after the disconnect.
	const DATA_SCENE_MON sameDemon{.instance_id = ObjId(1001), .mid = demon()->mTpltID, .x = 900, .y = 200};
	player().line->disconnect();
	tick(0.5);
	hideAlert();
	the<GameSocket>().connect();
	ASSERT_TRUE(waitForTown());
	// The server puts the player back into the demon scene with the same kind of demon. The client
	// has to rebuild the bout from this, including the double life from the two cards.
	enterScene(player(), ObjId(DEMON_SCENE_ID), 300, 200, {sameDemon});
	ASSERT_TRUE(wait([this] { return fight() && demon() && the<SceneEntry>().isEnterSceneCompleted(); }, 60));
	EXPECT_EQ(hero().attr.hpLim, normalLife * 2);

	fight()->endFight();
	tick(0.2);
	// The first report after the reconnect counts as the first of the fight, so it has to carry
	// the key.
	EXPECT_GT(server().lastReceived<ReportDemonFight>()->cipher_key, 0);
}

TEST_F(DemonTest, RankOfADayIsRewardedAfterDaysWithoutALogin)
{
	findAndShowDemon(4);
	startFight();
	fight()->endFight();
	tick(0.2);
	player().line->disconnect();
	tick(0.5);
	hideAlert();
	// The clock jumps 259200 seconds while the player is offline. Three days end in that time, but
	// the player fought on just one of them, so exactly one mail is expected.
	the<WallClock>().advance(3 * 86400);
	the<GameSocket>().connect();
	ASSERT_TRUE(waitForTown());
	EXPECT_EQ(std::ranges::count(player().data<MailBox>().mails, "伏魔榜", &OpenedMail::title), 1);
}

TEST_F(DemonTest, HeroCardsRecoverWhileThePlayerIsAway)
{
	constexpr int USED_CARDS = 3, SECONDS_PER_CARD = 3600;
	findAndShowDemon(4);
	const int cardsBefore = the<DemonController>().get_hero_card_num();
	startFight(USED_CARDS);
	fight()->endFight();
	tick(0.2);
	player().line->disconnect();
	tick(0.5);
	hideAlert();
	// Three cards at 3600 seconds each need 10800 seconds, which is just enough to regain all the
	// cards used.
	the<WallClock>().advance(USED_CARDS * SECONDS_PER_CARD);
	the<GameSocket>().connect();
	ASSERT_TRUE(waitForTown());
	// Asks for the state again so that the number checked below comes from the server after the
	// long absence.
	the<GameSocket>().send(RequestDemonHuntState{});
	tick(0.5);
	EXPECT_EQ(the<DemonController>().get_hero_card_num(), cardsBefore);
}

TEST_F(DemonTest, FriendSharesOnlyOneDemonADayDespiteAServerRestart)
{
	findAndShowDemon(4);
	const auto demonCount = the<DemonController>().get_demon_info().size();
	player().line->disconnect();
	const auto newServer = restartServer(server());
	the<GameSocket>().connect();
	// The request has to wait until the new server knows the player as online.
	ASSERT_TRUE(wait([&] { return !newServer->onlinePlayers().empty(); }));
	the<GameSocket>().send(RequestDemonHuntState{});
	tick(0.5);
	// If the restarted server forgot that the friend had already shared a demon today, a second
	// one would raise this count.
	EXPECT_EQ(the<DemonController>().get_demon_info().size(), demonCount);
}

TEST_F(DemonTest, DefeatedDemonOfABotIsForgotten)
{
	// Declared before the subscription, whose callback writes to it, so it is destroyed after the
	// subscription. The value changes when a hunt state arrives, which is why the test asks for
	// one after the fight.
	size_t sharedDemons = 0;
	const auto subscription = the<GameSocket>().subscribeTo<DemonHuntState>(
		[&](const DemonHuntState &state) { sharedDemons = state.shared_demon_infos.size(); });
	findAndShowDemon(1);
	EXPECT_EQ(sharedDemons, 1u);

	startFight(); // the demon of the bot is the first in the list
	demon()->setHp(1);
	hero().AIStart();
	ASSERT_TRUE(wait([] { return DemonAccountUI::getBuiltInstance(); }, 60));
	the<GameSocket>().send(RequestDemonHuntState{});
	tick(0.5);
	EXPECT_EQ(sharedDemons, 0u);
}

TEST_F(DemonTest, DemonsAreSavedWithTheRole)
{
	findAndShowDemon(4);
	const int demonCount = the<Functions>().timesLeft(FunctionIDS::Demon);
	Archive saved;
	serializeKept("demons", player(), saved);
	discoverDemon(player(), 4); // unknown to a server that restores the saved role

	// The data takes the way through text, as a stored role would, so the test also covers what
	// the text form keeps.
	Archive restored(saved.toText());
	serializeKept("demons", player(), restored);
	the<GameSocket>().send(RequestActiveDemonCount{});
	tick(0.5);
	// The demon discovered after the save would raise the count by one. Loading has to replace the
	// demons, not add to them, for the old count to return.
	EXPECT_EQ(the<Functions>().timesLeft(FunctionIDS::Demon), demonCount);
}

TEST_F(DemonTest, RefusedFightCanBeTriedAgain)
{
	findAndShowDemon(3);
	server().answer<StartDemonFight>([](Player &, const StartDemonFight &) { return DemonFightStarted{.ret = 4}; });
	tap("btnChallenge");
	tick(0.2);
	// Each refusal has to release the screen lock, or the next tap in the loop would not get
	// through. The request's type repeats the number of cards.
	for(int cards = 1; cards <= 3; cards++) {
		tap("btnFight" + std::to_string(cards));
		tick(0.3);
		EXPECT_EQ(server().lastReceived<StartDemonFight>()->type, cards);
		EXPECT_FALSE(the<ScreenLock>().isLocked());
	}
	EXPECT_EQ(server().lastReceived<StartDemonFight>()->auto_buy, 0);

	tap("btnAutoBuy");
	tap("btnFight1");
	tick(0.3);
	EXPECT_EQ(server().lastReceived<StartDemonFight>()->auto_buy, 1);
}

TEST_F(DemonTest, BestDemonsAreListedFirst)
{
	// By default a demon has full life and no reward state. The two defeated demons below pass 0
	// life and a reward state of their own.
	const auto demonInfo = [](int id, int baseId, int secondsLeft, int64_t hp = 10, int rewardState = 0) {
		return DATA_DEMON_INFO{.demon_id = ObjId(id),
							   .demon_base_id = baseId,
							   .hp = hp,
							   .hp_lim = 10,
							   .left_time = secondsLeft,
							   .reward_state = uint8_t(rewardState)};
	};

	server().answer<RequestDemonHuntState>([=](Player &, const RequestDemonHuntState &) {
		return DemonHuntState{.my_demon_infos = {demonInfo(1, 3, 5), demonInfo(2, 4, 900), demonInfo(3, 1, 0, 0, 1),
												 demonInfo(4, 4, 0, 0, 2)},
							  .shared_demon_infos = {demonInfo(5, 8, 60), demonInfo(6, 99, 60)}};
	});
	DemonUI::showDlg();
	ASSERT_TRUE(wait([] { return DemonUI::getBuiltInstance(); }));
	std::vector<int64_t> demonIds;
	for(auto &demon : the<DemonController>().get_demon_info())
		demonIds.push_back(demon.demon_id.value());
	// Demon 4, with reward state 2, and demon 6, with base id 99, are left out. The others follow
	// in falling order of base id: 8, 4, 3 and 1.
	EXPECT_EQ(demonIds, (std::vector<int64_t>{5, 2, 1, 3}));
	EXPECT_EQ(findList("nodeDemonList").get_total_cell(), 5);

	// Four demons fill rows 1 to 4. Row 5 is an extra one without a demon, so there is nothing to
	// challenge.
	findList("nodeDemonList").click_item(5);
	EXPECT_FALSE(isDialogButtonEnabled("btnChallenge"));

	// Row 4 holds demon 3, the defeated one with reward state 1.
	findList("nodeDemonList").click_item(4);
	server().answer<ClaimDemonReward>([](Player &, const ClaimDemonReward &) { return DemonRewardClaimed{.ret = 3}; });
	tap("btnTakeFoundRewards");
	tick(0.5);
	EXPECT_TRUE(isDialogButtonEnabled("btnTakeFoundRewards"))
		<< "the player can try again after making room in the bag";

	// Row 2 holds demon 2, which still has most of its 900 seconds, so its fight buttons can open.
	findList("nodeDemonList").click_item(2);
	tick(1);
	tap("btnChallenge");
	EXPECT_TRUE(findVisibleNode("btnFight1"));

	receive(DemonState{demonInfo(7, 8, 30)});
	EXPECT_FALSE(findVisibleNode("btnFight1")) << "the fight buttons close when a new demon changes the selection";
}

TEST_F(DemonTest, CallingADemonCostsTheShownPrice)
{
	DemonCallSelectionUI::showDlg();
	ASSERT_TRUE(wait([] { return DemonCallSelectionUI::getBuiltInstance(); }));
	tick(0.5);
	EXPECT_EQ(readLabel("ttfPrice4"), "120");

	const int goldBefore = player().role.ga.gold;
	// The gold is now 20 short of the price. It is restored before the second try, so that the
	// final difference is exactly one price.
	player().role.ga.gold = 100;
	tap("btnCall4");
	tick(0.5);
	EXPECT_TRUE(DemonCallSelectionUI::getBuiltInstance()) << "the screen stays open if the player lacks gold";

	player().role.ga.gold = goldBefore;
	hideAlert();
	tick(0.5);
	tap("btnCall4");
	tick(1);
	EXPECT_FALSE(DemonCallSelectionUI::getInstance());
	EXPECT_EQ(player().role.ga.gold, goldBefore - 120);
	EXPECT_EQ(the<Functions>().timesLeft(FunctionIDS::Demon), 1);
}

TEST_F(DemonTest, SecondCallBeforeTheReplyIsNotPaid)
{
	const int goldBefore = player().role.ga.gold;
	// The second tap comes 0.7 seconds after the first: 0.2 after closing and 0.5 after reopening.
	// That is before a reply with this latency can arrive, although the screen is a new one.
	setLatency(0.8);
	for(int time = 0; time < 2; time++) {
		DemonCallSelectionUI::showDlg();
		tick(0.5);
		tap("btnCall3");
		DemonCallSelectionUI::closeDlg();
		tick(0.2);
	}

	tick(2);
	EXPECT_EQ(server().countReceived<SummonDemon>(), 1);
	// One call of this kind costs 50, so a second payment would make the difference 100.
	EXPECT_EQ(goldBefore - player().role.ga.gold, 50);
}

TEST_F(DemonTest, AllMeritRewardsAreTakenAtOnce)
{
	// Empties the list that the client holds, so the number on the screen has to come from the
	// server's answer.
	receive(DemonMeritRewards{});
	server().answer<RequestDemonMeritRewards>([](Player &, const RequestDemonMeritRewards &) {
		// Each pair is a reward and its state. Two rewards have state 2, so the label shows 2. The
		// claim turns both into 3 and leaves the fourth at 1, after which nothing is left to take.
		return DemonMeritRewards{{{1, 3}, {2, 2}, {3, 2}, {4, 1}}};
	});
	server().answer<ClaimDemonMeritRewards>([](Player &, const ClaimDemonMeritRewards &) {
		return DemonMeritRewardsClaimed{.states = {{1, 3}, {2, 3}, {3, 3}, {4, 1}}};
	});
	DemonUI::showDlg(ScreenArg{.number = DemonUI::MERIT});
	ASSERT_TRUE(wait([] { return DemonUI::getBuiltInstance(); }));
	tick(0.5);
	EXPECT_EQ(readLabel("ttfRewardNum"), "2");

	tap("btnGetContributionReward");
	tick(0.3);
	EXPECT_FALSE(findVisibleNode("nodeRewardNum"));
	EXPECT_FALSE(isDialogButtonEnabled("btnGetContributionReward"));
}

TEST_F(DemonTest, TaskDialogOpensOnlyAfterTheDemonScreenCloses)
{
	the<TaskController>().taskFindPath();
	ASSERT_TRUE(hero().path.isFindingPath());
	findAndShowDemon(1);
	// Gives the hero, who was already on his way, time to arrive while the demon screen is open.
	tick(15);
	EXPECT_FALSE(NpcDialog::getInstance()) << "the dialog doesn't open below the demon screen";
	DemonUI::closeDlg();
	EXPECT_TRUE(wait([] { return NpcDialog::getInstance(); }, 20));
}

TEST_F(DemonTest, DemonFoundInACampaignLevelIsShownInTown)
{
	enterBarrier(41000201);
	discoverDemon(player(), 3);
	tick(0.5);
	EXPECT_FALSE(DemonUI::getInstance());
	// The discovery must be remembered through the scene change, because the server doesn't
	// announce the demon again here.
	the<GameMgr>().returnToMainScene();
	ASSERT_TRUE(waitForTown());
	EXPECT_TRUE(wait([] { return DemonUI::getBuiltInstance(); }));
}

TEST_F(DemonTest, DemonFoundDuringASweepIsShownAfterwards)
{
	DungeonSweepUI::showDlg({.number = 41000201});
	ASSERT_TRUE(wait([] { return DungeonSweepUI::getBuiltInstance(); }));
	discoverDemon(player(), 3);
	tick(0.5);
	// The open sweep screen holds the demon screen back, even though the player is in town.
	EXPECT_FALSE(DemonUI::getInstance());
	tap("btnGoBack");
	EXPECT_TRUE(wait([] { return DemonUI::getBuiltInstance(); }));
}
