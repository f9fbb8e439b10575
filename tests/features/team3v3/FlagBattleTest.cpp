/*
 * Plays the three-against-three flag battle from the entry screen to the result, with the game
 * server at hand in the same test. The tests tap screens or call the controller, let time pass
 * with tick and wait, and then check the screens, the controller, the current bout and the
 * messages that the server received. Messages pushed to the player stand for news from the server,
 * while those sent to the battle's host change the fight itself. The first fixture has one player
 * among bots; the second has two clients, and switchClient decides which of them the following
 * calls reach. Screens and scenes take time to build, so the steps wait for them before they touch
 * them.
 */
#include "AlertHand.h"
#include "Shown.h"
#include "TextsIn.h"
#include "app/GameMgr.h"
#include "battle/BattleEvent.h"
#include "config/tables/Team3v3Cfg.h"
#include "core/MultiLang.h"
#include "features/Books.h"
#include "features/GrownTest.h"
#include "features/chat/TwoClients.h"
#include "features/login/LoginEvents.h"
#include "features/team3v3/FlagFight.h"
#include "features/team3v3/Team3v3Controller.h"
#include "features/team3v3/Team3v3Entry.h"
#include "features/team3v3/Team3v3FightingUI.h"
#include "features/team3v3/Team3v3InviteUI.h"
#include "features/team3v3/Team3v3MatchingUI.h"
#include "features/team3v3/Team3v3ResultUI.h"
#include "features/team3v3/Team3v3TeamUI.h"
#include "gameserver/Battle.h"
#include "gameserver/Company.h"
#include "gameserver/Guilds.h"
#include "gameserver/Mail.h"
#include "gameserver/Rooms.h"
#include "gameserver/Strength.h"
#include "gameserver/Town.h"
#include "net/GameSocket.h"
#include "scene/Game.h"
#include "scene/Scene.h"
#include "scene/SceneEntry.h"
#include "scene/actors/MainRole.h"
#include "scene/actors/Monster.h"
#include "ui/Functions.h"
#include "ui/RewardText.h"
#include "ui/ScreenLock.h"
#include "ui/Screens.h"
#include "ui/UIMgr.h"
#include "ui/UiFiles.h"

namespace {
const Shown corners([] { the<GameMgr>().getGameScene()->addNew<Team3v3FightingUI>(); });
// One default entry, so that the list of results has a row to show.
const Shown result([] { Team3v3ResultUI::showDlg(FlagBattleResult{.result_items = {{}}}); });
// The argument is a rank id, as for get_position in the test of the weekly reward; 1 is the lowest
// rank.
const Shown reward([] { Team3v3PositionRewardUI::showDlg(1); });
const Shown ranks([] { Team3v3RankUI::showDlg(); });
const Shown rules([] { Team3v3IntroductionUI::showDlg(); });
const Shown matching([] { Team3v3MatchingUI::showDlg(); });
const Shown inviting([] { Team3v3InviteUI::showDlg(); });
const Shown room([] { the<Team3v3Controller>().createTeam(false); });

class FlagsTest : public Grown<GameTest> {
protected:
	FlagsTest() : Grown(42) { updateAndSendAttributes(player()); }

	static Team3v3Controller &flags() { return the<Team3v3Controller>(); }
	// Null while the current bout isn't a flag battle, so the tests also use it as the condition
	// to wait for.
	static FlagFight *fight() { return the<SceneFeatures>().getCurrentBout<FlagFight>(); }
	// Needs a main role. During loading there is a fight but no hero yet, so wait for the scene's
	// hero before calling this.
	static MainRole &hero() { return *the<Game>().getMainRole(); }

	void openEntry()
	{
		// The screen isn't built at once, hence the wait. A failed ASSERT in this helper, as in
		// the others, leaves only the helper, and the calling test goes on.
		Team3v3Entry::showDlg();
		ASSERT_TRUE(wait([] { return Team3v3Entry::getBuiltInstance(); }));
		tick(0.5);
	}

	void openTeamScreen(bool withDeposit = false)
	{
		flags().createTeam(withDeposit);
		ASSERT_TRUE(wait([] { return Team3v3TeamUI::getBuiltInstance(); }));
		tick(0.5);
	}

	void joinTeamOfABot()
	{
		// The entry screen is opened and closed first, then a bot has 15 seconds to send its
		// invitation, which shows as an icon in town. The player accepts it through the icon and
		// the alert, and so ends up as a member of the team, not as its leader.
		openEntry();
		Team3v3Entry::closeDlg();
		ASSERT_TRUE(wait([] { return the<Functions>().isOpen(TownOffer::Team3v3Invite); }, 15));
		tap("menuItemTeam3v3Invite");
		tapAlertButton("btnOk");
		ASSERT_TRUE(wait([] { return Team3v3TeamUI::getBuiltInstance(); }));
		tick(0.5);
	}

	void enterBattle()
	{
		openEntry();
		tap("btnMatch");
		// The fight exists before its hero does, and the screen can still be locked when both are
		// there. Tests that act on the hero or tap need all three conditions.
		ASSERT_TRUE(wait([] { return fight() && the<Scene>().hero(); }, 30));
		ASSERT_TRUE(wait([] { return !the<ScreenLock>().isLocked(); }, 20));
	}

	// Sets the hero's life, as the host of the fight does.
	void setLife(int64_t hp)
	{
		// The host and the client each keep the hero's life, so both are told. If only the client
		// knew, the host would go on fighting with the old value. The tick gives the client time
		// to handle the message.
		Battle::of(player())->sendToHost(SetFighterLife{.instance_id = player().id, .hp = hp});
		player().push(FighterLifeChanged{.instance_id = player().id, .hp = hp});
		tick(0.1);
	}

	void waitForTown()
	{
		// Being in town isn't enough, as the scene may still be loading. The entry screen opens by
		// itself after a battle, so it is awaited last.
		ASSERT_TRUE(wait([] { return the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }));
		ASSERT_TRUE(wait([] { return Team3v3Entry::getBuiltInstance(); }));
	}
};
}

// From the entry screen through a battle of six heroes under AI control, until a flag is destroyed, and back.
TEST_F(FlagsTest, FlagIsDestroyedAfterItsTwoLamps)
{
	advanceToTuesdayEvening();
	enterBattle();
	// Six heroes less the player's own, which isn't counted under this type.
	EXPECT_EQ(the<Scene>().findObjsByType(ObjType::eRole).size(), 5u);

	std::vector<int64_t> destroyed; // template ids, in the order in which they were destroyed
	std::set<ObjId> destroyedIds;
	// The handler writes to the two containers above by reference. They are declared first so that
	// they outlive the subscription.
	const auto subscription = the<Event>().Register(ON_HP_CHANGE, [&](const Obj &obj) {
		if(obj.getType() != ObjType::eMonster || obj.attr.hp > 0)
			return;
		// A monster at zero life can be reported more than once, so each instance counts once.
		// Template ids can't serve for this, because both lamps of a side share one: two fallen
		// red lamps must give two entries.
		const bool isNew = destroyedIds.insert(obj.getInstID()).second;
		if(isNew)
			destroyed.push_back(obj.mTpltID);
	});

	hero().AIStart();
	// Longer than a whole battle, which ends by itself between 400 and 430 seconds, as the test of
	// the time limit shows.
	ASSERT_TRUE(wait([] { return Team3v3ResultUI::getBuiltInstance(); }, 480));

	constexpr int RED_FLAG = 42000913, RED_LAMP = 42000914, BLUE_LAMP = 42000915, BLUE_FLAG = 42000916;
	const auto countDestroyed = [&](int64_t id) { return std::ranges::count(destroyed, id); };
	// The flag falls last because it ends the battle. If the last entry is the red flag, both red
	// lamps must be in the list; otherwise both blue ones.
	const bool hasRedLost = destroyed.back() == RED_FLAG;
	EXPECT_EQ(countDestroyed(hasRedLost ? RED_LAMP : BLUE_LAMP), 2);
	// Exactly one flag: a battle that ended by time would give 0 here.
	EXPECT_EQ(countDestroyed(RED_FLAG) + countDestroyed(BLUE_FLAG), 1);
	EXPECT_EQ(hero().getInstID(), player().id); // unchanged, whatever the hero picked up

	tick(1);
	tap("btnChangeData");
	EXPECT_EQ(readLabel("ttfChangeData"), "己方数据");

	tap("btnExit");
	waitForTown();
	// A player starts with 5 battles, and this one has used up one of them.
	EXPECT_EQ(readLabel("ttfRemainTimes"), "4");
	// What the battle set on the hero must be gone in town.
	EXPECT_FALSE(hero().superBodyOverride || hero().side.camp);
}

TEST_F(FlagsTest, HealthPickupShowsHowMuchItHeals)
{
	setLatency(0); // otherwise the hero may be hurt in the meantime
	enterBattle();
	// Below the limit, so that there is something to heal.
	setLife(9000);
	const Vec2 start = hero().position();
	// A health pickup like those of this battle.
	Battle::of(player())->dropReward({RewardType::eInBattleHpUp, 1, 0}, start + Vec2{200, 0});

	// The pickup lies 200 along this way of 300, so the hero walks across it.
	hero().walkTo(start + Vec2{300, 0}, [](Ended) {});
	ASSERT_TRUE(wait([] { return hero().attr.hp == hero().attr.hpLim; }, 3)) << hero().attr.hp;
	// The text names the life actually gained, which is what was missing up to the limit.
	const std::string healingText = "气血 +" + std::to_string(int(hero().attr.hpLim - 9000));
	EXPECT_TRUE(wait([&] { return collectTexts(hero().sayNode()).find(healingText) != std::string::npos; }, 2))
		<< healingText;
}

TEST_F(FlagsTest, LowestRankGetsItsWeeklyReward)
{
	openEntry();
	Team3v3PositionRewardUI::showDlg(flags().entry_ui_info().position_lv);
	EXPECT_EQ(the<Team3v3Cfg>().get_position(1)->name, readLabel("labelName"));
	// Returns a copy of the mail, looked up anew at each call, so it finds the one that arrives
	// below.
	const auto lastMail = [this] { return player().data<MailBox>().mails.back(); };
	// A full week contains every weekday once, so the payday is passed whatever day the test
	// starts on.
	the<WallClock>().advance(7 * 24 * 3600);
	tick(0.5);
	ASSERT_EQ(lastMail().title, "军阶俸禄");
	EXPECT_EQ(countRewards(lastMail().attachment),
			  countRewards(rewardsStrToRewardItems(the<Team3v3Cfg>().get_position(1)->weekly_rewards)));
}

TEST_F(FlagsTest, BattleEndsWhenTimeIsUp)
{
	enterBattle();
	Battle::of(player())->pause(true); // keeps the flags from being destroyed
	// Together with the wait below this brackets the length of the battle: no result after 400
	// seconds, but one within the next 30.
	tick(400);
	EXPECT_FALSE(Team3v3ResultUI::getBuiltInstance());

	ASSERT_TRUE(wait([] { return Team3v3ResultUI::getBuiltInstance(); }, 30));
	// A draw is a victory for the red side, which is the player's.
	EXPECT_TRUE(Team3v3ResultUI::getBuiltInstance()->node("sprWin").visible());
	// The result alone doesn't end the membership in the team; the exit below does.
	EXPECT_TRUE(the<Team3v3Controller>().getTeamInfo());

	// Once the result is out, no answer is needed: the team is gone as soon as the call returns.
	the<SceneFeatures>().getCurrentFeature().askWhetherToLeave();
	EXPECT_FALSE(the<Team3v3Controller>().getTeamInfo()) << "leaving the battle by the exit also leaves the team";
}

TEST_F(FlagsTest, RespawnTakesLongerAfterEachDefeat)
{
	setLatency(0); // the test measures the respawn time
	enterBattle();
	hero().AIStart();
	const auto &hud = *the<Huds>().get<Team3v3FightingUI>();
	// The first defeat costs 5 seconds, the second 10. With the 0.1 seconds in setLife, the hero
	// must still be down after 4.1 and 9.1 seconds and be back by 8.1 and 13.1. The two ranges
	// don't overlap, so the second wait is proven to be longer.
	for(const double seconds : {5, 10}) {
		setLife(0);
		EXPECT_TRUE(hud.node("nodeRecover").visible());
		tick(seconds - 1);
		EXPECT_LE(hero().attr.hp, 0);

		ASSERT_TRUE(wait([] { return hero().attr.hp > 0; }, 4)) << seconds; // a little more if the hero was in the air
		EXPECT_FALSE(hud.node("nodeRecover").visible());
		EXPECT_TRUE(hero().invulnerable.isRunning());
		// The AI was switched on before the defeat and has to carry on without another call.
		EXPECT_TRUE(hero().isAIActive());
		EXPECT_LT(hero().position().x, 500);
		tick(4);
	}
}

TEST_F(FlagsTest, PlayerDefeatedWhileLoadingSeesTheRespawnCountdown)
{
	openEntry();
	tap("btnMatch");
	ASSERT_TRUE(wait([] { return fight(); }, 30));
	// Proves that the messages below arrive before there is a hero to apply them to. The client
	// has to keep them until the scene is loaded.
	EXPECT_FALSE(the<Scene>().hero());

	// The life is left at its default, which means defeat.
	player().push(FighterLifeChanged{.instance_id = player().id});
	player().push(FlagBattleFighterScore{player().id, 0, 0, 1});
	ASSERT_TRUE(wait([] { return the<Scene>().hero(); }));
	tick(0.1);
	const auto &hud = *the<Huds>().get<Team3v3FightingUI>();
	EXPECT_TRUE(hud.node("nodeRecover").visible());
	EXPECT_EQ(hud.node<Label>("labelBeKilled").text(), "1");
}

TEST_F(FlagsTest, HudShowsOnlyTheOwnScore)
{
	enterBattle();
	player().push(FlagBattleFighterScore{player().id, 3, 5, 1});
	// Sent after the player's own score, so that it would replace the 3 by a 9 if the HUD didn't
	// compare the ids.
	player().push(FlagBattleFighterScore{ObjId(77), 9, 9, 9});
	tick(0.1);
	EXPECT_EQ(the<Huds>().get<Team3v3FightingUI>()->node<Label>("labelKill").text(), "3");
}

TEST_F(FlagsTest, FullTeamSearchesForOpponents)
{
	openEntry();
	openTeamScreen();
	tap("btnMatch"); // refused: the team isn't complete
	tick(0.3);
	tap("btnMatch"); // ignored: too soon after the last tap
	EXPECT_EQ(server().countReceived<StartTeamFlagMatching>(), 1);
	EXPECT_FALSE(Team3v3MatchingUI::getBuiltInstance());

	// Members are counted from 1 with the leader first, so a third member means a full team. Bots
	// fill the free places after a while, and each has to be ready as well.
	ASSERT_TRUE(wait([] { return flags().getMember(3) && flags().getMember(3)->ready; }, 20));
	tick(1);
	tap("btnMatch");
	ASSERT_TRUE(wait([] { return Team3v3MatchingUI::getBuiltInstance(); }));
	// Closing this screen cancels the search, as the message counted below shows, but the team
	// stays together.
	Team3v3MatchingUI::closeDlg();
	tick(1);
	EXPECT_EQ(server().countReceived<StopTeamFlagMatching>(), 1);
	EXPECT_EQ(flags().matching_state(), MatchingStateType::init);
	EXPECT_TRUE(Team3v3TeamUI::getBuiltInstance());

	tap("btnMatch");
	ASSERT_TRUE(wait([] { return fight(); }, 20));
	tick(1);
	EXPECT_EQ(server().countReceived<DisbandTeamRoom>(), 0); // the team screen closed without leaving the team
}

TEST_F(FlagsTest, TeamSearchEndsWhenADuelCallsItsLeader)
{
	openTeamScreen();
	ASSERT_TRUE(wait([] { return flags().getMember(3) && flags().getMember(3)->ready; }, 20));
	the<GameSocket>().send(InviteDuelOpponent{bots(server()).front()->id}); // accepts after a moment
	flags().startTeamMatching();
	ASSERT_TRUE(wait([] { return !the<Game>().isTown(); }, 4));
	const int64_t duelScene = the<Game>().getSceneID();
	tick(10);
	// A search that was still running would by now have moved the player on to a flag battle, with
	// another scene id.
	EXPECT_EQ(the<Game>().getSceneID(), duelScene);
}

TEST_F(FlagsTest, WinnerWithoutADepositGetsNoGold)
{
	openTeamScreen(true);
	ASSERT_TRUE(wait([] { return flags().getMember(3) && flags().getMember(3)->ready; }, 20));
	// Lowered only now, because with 5 gold createTeam(true) brings up an alert instead of a team.
	player().role.ga.gold = 5; // spent since the team was created
	flags().startTeamMatching();
	ASSERT_TRUE(wait([] { return fight() && the<Scene>().hero(); }, 30));
	// Ends the battle at once, with both flags standing, so it counts as a draw.
	Battle::of(player())->sendToHost(FinishFlagBattle{});
	ASSERT_TRUE(wait([] { return Team3v3ResultUI::getBuiltInstance(); }, 20));
	EXPECT_TRUE(Team3v3ResultUI::getBuiltInstance()->node("sprWin").visible()); // the player's side wins a draw
	// Neither the deposit was taken nor a prize paid.
	EXPECT_EQ(player().role.ga.gold, 5);
}

TEST_F(FlagsTest, NoTeamCanBeCreatedOnceOpponentsAreFound)
{
	openEntry();
	tap("btnMatch");
	// The state changes to playing before the fight exists. The test uses this gap to ask for a
	// team.
	ASSERT_TRUE(wait([] { return flags().matching_state() == MatchingStateType::playing; }, 20));
	Team3v3MatchingUI::closeDlg();
	flags().createTeam(false);
	ASSERT_TRUE(wait([] { return fight(); }, 20));
	// The server has no room for the player, so the request had no effect.
	EXPECT_FALSE(Room::of(player()));
}

TEST_F(FlagsTest, SearchIsCancelledDuringAnotherFight)
{
	enterBarrier(41000201);
	// Handed straight to the client, as if the server had started a search while the player is in
	// another kind of fight. The client must answer by stopping it.
	the<GameSocket>().dispatchMessage(SoloFlagMatchingStarted{});
	tick(0.5);
	EXPECT_FALSE(Team3v3MatchingUI::getBuiltInstance());
	EXPECT_EQ(server().countReceived<StopSoloFlagMatching>(), 1);
}

TEST_F(FlagsTest, UnlockedFeatureDoesNotCloseTheTeamScreen)
{
	openTeamScreen();
	player().push(FunctionsOpened{2, {FunctionIDS::Arena}});
	tick(3);
	EXPECT_TRUE(Team3v3TeamUI::getBuiltInstance());
}

TEST_F(FlagsTest, EntryScreenOpensBehindTheTeamScreen)
{
	openEntry();
	openTeamScreen();
	for(int i = 0; i < 2; i++) { // the second time the entry screen isn't open yet, as after an invitation
		the<Screens>().show("Team3v3Entry");
		tick(0.5);
		// The last dialog in the list is the one on top.
		EXPECT_EQ(the<UIMgr>().getShowingDlgs().back(), Team3v3TeamUI::getBuiltInstance()->dialog());
		Team3v3Entry::closeDlg();
		tick(0.5);
	}
}

TEST_F(FlagsTest, InvitesOnlyFriendsSelectedOnTheCurrentTab)
{
	openTeamScreen();
	tap("btnInviteFriend");
	ASSERT_TRUE(wait([] { return Team3v3InviteUI::getBuiltInstance(); }));
	tick(0.5);
	// Selects a friend on the first tab. The selection must survive the visit to the guild tab,
	// since the row isn't tapped again before the second invitation.
	tapRow("nodeListBg", 1);
	tap("btnGuildMember");
	tap("btnInvite");
	EXPECT_EQ(server().countReceived<InviteTeammates>(), 0); // nobody is selected on this tab

	tap("btnFriend");
	tap("btnInvite");
	ASSERT_TRUE(wait([] { return flags().getMember(2); }, 2));
	EXPECT_EQ(server().lastReceived<InviteTeammates>()->player_id_list.size(), 1u);

	tick(1);
	EXPECT_FALSE(Team3v3InviteUI::getBuiltInstance());

	// Unlike the start of a battle, closing the screen by hand leaves the team, and as the player
	// leads it, the room is disbanded.
	Team3v3TeamUI::closeDlg();
	tick(0.5);
	EXPECT_EQ(server().countReceived<DisbandTeamRoom>(), 1);
	EXPECT_FALSE(flags().getTeamInfo());
}

TEST_F(FlagsTest, GuildMembersJoinWhenInvited)
{
	const auto &guild = guilds(server()).front();
	joinGuild(guild, player(), guild->members.back().position);
	openTeamScreen();
	tap("btnGuild");
	ASSERT_TRUE(wait([] { return flags().getMember(3); }, 3));
	// The place was taken by a guild member, not by one of the bots that fill teams by themselves.
	EXPECT_TRUE(guild->findMember(flags().getMember(2)->player_id));
	tap("btnGuild"); // ignored: too soon after the last invitation
	EXPECT_EQ(server().countReceived<InviteGuildToFlagBattle>(), 1);
}

TEST_F(FlagsTest, GuildInvitationNeedsAGuild)
{
	openTeamScreen();
	tap("btnGuild");
	// Searches the whole stage, because the hint isn't part of the team screen's own nodes that
	// the test knows.
	EXPECT_TRUE(
		wait([] { return collectTexts(*the<Theatre>().stage()).find("尚未加入联盟") != std::string::npos; }, 3));
}

TEST_F(FlagsTest, InvitationIconInTownLeadsToTheTeam)
{
	joinTeamOfABot();
	// The icon disappears once the invitation is used.
	EXPECT_FALSE(the<Functions>().isOpen(TownOffer::Team3v3Invite));
	EXPECT_FALSE(flags().isLeader());
	EXPECT_FALSE(Team3v3TeamUI::getBuiltInstance()->node("nodeLeader").visible());

	tap("btnReady");
	tick(0.5);
	EXPECT_EQ(readLabel("ttfReadyStatus"), "取消准备");
	EXPECT_TRUE(wait([] { return fight(); }, 30)); // the leader starts as soon as all are ready
}

TEST_F(FlagsTest, SearchStoppedByAMemberStartsAgainOnceTheMemberIsReady)
{
	joinTeamOfABot();
	tap("btnReady");
	ASSERT_TRUE(wait([] { return Team3v3MatchingUI::getBuiltInstance(); }, 30));
	tick(0.5);
	// Stopping the search also takes back the member's readiness. The ten seconds show that the
	// leader doesn't search again without it, until the tap below restores it.
	Team3v3MatchingUI::closeDlg();
	tick(10);
	EXPECT_FALSE(Team3v3MatchingUI::getBuiltInstance() || fight());

	tap("btnReady");
	EXPECT_TRUE(wait([] { return Team3v3MatchingUI::getBuiltInstance(); }, 5));
}

TEST_F(FlagsTest, NewTeamOfALeaderWhoseLastTeamBrokeUpDuringTheSearchIsNotSearching)
{
	joinTeamOfABot();
	// Kept from the server's side, because the room is gone once the team breaks up, while the
	// leader is needed until the end.
	Player &leader = Room::of(player())->leader();
	tap("btnReady");
	ASSERT_TRUE(wait([] { return Team3v3MatchingUI::getBuiltInstance(); }, 30));
	Team3v3TeamUI::closeDlg();
	tick(5);
	EXPECT_FALSE(Room::of(leader));

	openEntry();
	ASSERT_TRUE(wait([&] { return Room::of(leader) != nullptr; }, 15)); // to invite the player
	the<GameSocket>().send(AcceptTeamInvitation{TeamSysType::team_3v3, Room::of(leader)->id});
	ASSERT_TRUE(wait([] { return Team3v3TeamUI::getBuiltInstance(); }));
	tick(2);
	// The player hasn't said to be ready in the new team. A search left over from the old one
	// would lead to a fight all the same.
	EXPECT_FALSE(fight());
}

TEST_F(FlagsTest, PlayerCanBeInvitedAgainAfterAFight)
{
	enterBattle();
	player().push(FlagBattleResult{.result = 1});
	ASSERT_TRUE(wait([] { return Team3v3ResultUI::getBuiltInstance(); }));
	tick(1);
	tap("btnExit");
	waitForTown();
	// The invitation carries the id of its sender, so the sender has to exist on the server.
	const auto mate = server().createRole("other", "燕小七", 2, 2);
	player().push(TeamInvitation{TeamSysType::team_3v3, InviteType::all, mate->id, "燕小七", 7});
	tick(0.1);
	EXPECT_TRUE(the<Functions>().isOpen(TownOffer::Team3v3Invite));
}

TEST_F(FlagsTest, PlayerIsAskedBeforePayingADeposit)
{
	player().role.ga.gold = 5;
	flags().createTeam(true);
	ASSERT_TRUE(wait([] { return isAlertActive(); }));
	EXPECT_NE(alertText().find("10元宝"), std::string::npos);

	tapAlertButton("btnCancel");
	EXPECT_FALSE(flags().getTeamInfo());

	// A chat invitation with an impossible deposit is ignored: -1 and 70000 bring no question,
	// while 10 does.
	for(const int gold : {-1, 70000}) {
		flags().onClickChatInvitation("阿九", 7, gold);
		EXPECT_FALSE(isAlertActive()) << gold;
	}
	flags().onClickChatInvitation("阿九", 7, 10);
	EXPECT_NE(alertText().find("押金10元宝"), std::string::npos);
}

TEST_F(FlagsTest, ConnectionLossClearsTeamSearchAndFight)
{
	const struct {
		const char *description;
		std::function<void()> reach;
	} moments[] = {
		{"in the room", [&] { openTeamScreen(); }},
		{"during the search",
		 [&] {
			 openEntry();
			 tap("btnMatch");
			 ASSERT_TRUE(wait([] { return Team3v3MatchingUI::getBuiltInstance(); }));
		 }},
		{"in the fight", [&] { enterBattle(); }},
		{"while defeated",
		 [&] {
			 enterBattle();
			 setLife(0);
		 }},
		{"before the result",
		 [&] {
			 enterBattle();
			 player().push(FlagBattleResult{.result = 2});
			 ASSERT_TRUE(wait([] { return Team3v3ResultUI::getBuiltInstance(); }));
		 }},
	};
	// The moments run one after another with the same player, so each round has to end in town
	// with nothing left over for the next.
	for(auto &moment : moments) {
		SCOPED_TRACE(moment.description);
		moment.reach();
		// Only the client learns of the loss. The checks follow without a tick, so the handlers of
		// this event must clear the fight and the team at once.
		the<Event>().Trigger(ON_SOCKET_DISCONNECTED);
		EXPECT_FALSE(fight());
		EXPECT_FALSE(flags().getTeamInfo());

		leaveRoom(player()); // as after every new login
		enterScene(player(), TOWN);
		ASSERT_TRUE(wait([] { return the<Game>().isTown() && the<SceneEntry>().isEnterSceneCompleted(); }));
		tick(1);
		EXPECT_FALSE(the<ScreenLock>().isLocked() || isAlertActive());
		// Matters after the round in which the hero was defeated.
		EXPECT_GT(hero().attr.hp, 0);
		EXPECT_FALSE(flags().isInOrEnteringFight());
	}

	// Closing the screens must not ask the server to leave the scene.
	EXPECT_EQ(server().countReceived<LeaveDungeon>(), 0);
}

TEST(FlagsTimeTest, CountdownShowsSecondsOnlyOnTheLastDay)
{
	// There is no fixture here, so the test sets up the runtime, the files and the texts itself.
	const Runtime run;
	useGameFiles();
	the<MultiLang>().load();
	// 90060 seconds are 86400 + 3600 + 60: one day and one hour, and the odd minute is dropped.
	EXPECT_EQ(formatTimeToReward(90060), "1天1小时");
	// One second short of a day, 23 * 3600 + 59 * 60 + 59, so the clock format applies.
	EXPECT_EQ(formatTimeToReward(86399), "23:59:59");
	EXPECT_EQ(formatTimeToReward(0), "00:00:00");
}

// Two players with a client each.
class TwoForFlagsTest : public TwoClientsTest {
protected:
	// Belongs to the client that is switched to at the moment; call it again after each
	// switchClient.
	static Team3v3Controller &flags() { return the<Team3v3Controller>(); }
	static FlagFight *fight() { return the<SceneFeatures>().getCurrentBout<FlagFight>(); }
};

TEST_F(TwoForFlagsTest, BattleContinuesWhenOnePlayerLeaves)
{
	int camps = 0;
	// Two switches lead back to the first client, so the code after such a loop continues with the
	// one it began with.
	for(int i = 0; i < 2; i++) {
		flags().startRandomMatching();
		switchClient();
	}

	tickAlternately(14);
	for(int i = 0; i < 2; i++) {
		ASSERT_TRUE(fight());
		camps += fight()->match.self_camp;
		EXPECT_EQ(fight()->match.defender_team_info.leader_id, server().findPlayerByName(i == 0 ? "灯影" : "阿九")->id);
		EXPECT_EQ(the<Scene>().findObjsByType(ObjType::eRole).size(), 5u);
		switchClient();
	}
	// One client must be red and the other blue, in whichever order.
	EXPECT_EQ(camps, CampType::RED + CampType::BLUE);

	tap("btnExit");
	tapAlertButton("btnOk");
	tickAlternately(3);
	EXPECT_TRUE(the<Game>().isTown());

	switchClient();
	EXPECT_TRUE(fight());
	EXPECT_EQ(the<Scene>().findObjsByType(ObjType::eRole).size(), 4u);
	EXPECT_TRUE(the<Huds>().get<Team3v3FightingUI>()->node("sprEnemyBeKilled").visible());
}

TEST_F(TwoForFlagsTest, OpponentWhoLeavesWhileTheSceneLoadsIsShownAsDefeated)
{
	for(int i = 0; i < 2; i++) {
		flags().startRandomMatching();
		switchClient();
	}
	ASSERT_TRUE(wait([] { return fight(); }, 20));
	// The scene is still loading, so the opponent leaves before there is a HUD to show it.
	ASSERT_FALSE(the<Scene>().hero());

	Player &opponent = *server().findPlayerByName("灯影");
	ASSERT_TRUE(Battle::of(opponent));
	opponent.line->disconnect();
	ASSERT_TRUE(wait([] { return the<Scene>().hero() && the<Huds>().get<Team3v3FightingUI>(); }));
	tick(0.5);
	EXPECT_TRUE(the<Huds>().get<Team3v3FightingUI>()->node("sprEnemyBeKilled").visible());
}

TEST_F(TwoForFlagsTest, BotsAreAsStrongAsTheStrongestPlayer)
{
	const auto strong = server().findPlayerByName("灯影");
	strong->role.ga.lv = 60;
	updateAndSendAttributes(*strong);
	for(int i = 0; i < 2; i++) {
		flags().startRandomMatching();
		tick(1); // so the weaker player has searched longer, and starts the fight
		switchClient();
	}

	ASSERT_TRUE(wait([] { return fight(); }, 20));
	int bots = 0;
	// Covers both teams, as the bots of either side must match the stronger player although the
	// weaker one starts the fight.
	for(auto *team : {&fight()->match.self_team_info, &fight()->match.defender_team_info})
		for(auto &member : team->team_members)
			if(member.player_id != strong->id && member.player_id != server().findPlayerByName("阿九")->id) {
				bots++;
				EXPECT_EQ(member.battle_attr.total_attack, strong->role.ba.total_attack) << member.name;
			}
	// Six fighters less the two players.
	EXPECT_EQ(bots, 4);
}

TEST_F(TwoForFlagsTest, FightStartsWithoutAPlayerWhoLoadsTooLong)
{
	for(int i = 0; i < 2; i++) {
		flags().startRandomMatching();
		switchClient();
	}

	ASSERT_TRUE(wait([] { return fight() && the<Scene>().hero(); }, 20));
	const auto somebodyWalks = [] {
		return std::ranges::count(the<Scene>().findObjsByType(ObjType::eRole), ObjState::eWALK, &Obj::getState) > 0;
	};
	// This wait runs its full ten seconds, during which the heroes stand still for the missing
	// player. The next one allows ten more for the fight to begin.
	EXPECT_FALSE(wait(somebodyWalks, 10));
	EXPECT_TRUE(wait(somebodyWalks, 10)); // without the other player, whose client isn't running

	// The late client can still load and join the running fight.
	switchClient();
	ASSERT_TRUE(wait([] { return fight() && the<Scene>().hero(); }, 20));
	switchClient();
	EXPECT_FALSE(wait([] { return the<ScreenLock>().isLocked(); }, 2))
		<< "the screen isn't locked again during the fight";
}

TEST_F(TwoForFlagsTest, InvitedFriendFightsOnTheSameSide)
{
	const ObjId friendId = server().findPlayerByName("灯影")->id;
	flags().createTeam(false);
	tickAlternately(1);
	flags().inviteFriends(0, {friendId});
	tickAlternately(1);
	switchClient();
	ASSERT_TRUE(flags().lastInvitation());

	tap("menuItemTeam3v3Invite");
	tapAlertButton("btnOk");
	tickAlternately(1);
	ASSERT_TRUE(Team3v3TeamUI::getBuiltInstance());
	EXPECT_EQ(flags().getMember(2)->player_id, friendId);

	tap("btnReady");
	switchClient();
	// Time for a bot to take the third place.
	tickAlternately(8);
	ASSERT_TRUE(flags().getMember(3));

	flags().startTeamMatching();
	tickAlternately(1);
	switchClient();
	EXPECT_TRUE(Team3v3MatchingUI::getBuiltInstance()); // the member waits together with the leader

	switchClient();
	tickAlternately(10);
	for(int i = 0; i < 2; i++) {
		ASSERT_TRUE(fight());
		// Both clients report the same side, whereas two players who search separately become
		// opponents.
		EXPECT_EQ(fight()->match.self_camp, CampType::RED);
		switchClient();
	}
}
