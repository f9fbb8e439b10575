/*
 * Checks what each post allows in a guild, how absence is shown and how a membership ends. For
 * permissions and absence, the tests push an invented list of members to the client and look at
 * what is visible, while the server's guild stays unchanged. The tests of the end of a membership
 * change the real guild, by buttons, requests or direct calls, and look at how client and server
 * follow.
 */
#include "AlertHand.h"
#include "Shown.h"
#include "features/guild/GuildTest.h"
#include "features/guild/UnionAppointo.h"
#include "gameserver/Company.h"
#include "net/GameSocket.h"

namespace {
const Shown appointment([] {
	joinOpenGuild();
	UnionAppointo::showDlg(DATA_GUILD_MEMBER{.name = "阿九", .position = 3});
});
const Shown guildScreen([] {
	joinOpenGuild();
	UnionUI::showDlg();
});

constexpr int DAY = 86400, WEEK = 7 * DAY;
}

// The server's list of members has the player and another member. Both have any post that a test needs.
class GuildMembersTest : public GuildTest {
protected:
	static constexpr int CHIEF = GUILD_POSITION::CHIEF, VICE_CHIEF = GUILD_POSITION::VICE_CHIEF, OFFICER = 3,
						 NEW_MEMBER = LAST_POST;
	static constexpr const char *OTHER_MEMBER = "某人";

	void receiveOwnPost(int post) { receiveMembers({makeSelf(post)}); }
	// The offline time is passed on as a number of seconds, not as a point in time, and 0 means
	// that the member is online.
	void receivePosts(int ownPost, int otherPost, int otherSecondsOffline = 0)
	{
		receiveMembers({makeSelf(ownPost),
						{.id = ObjId(1),
						 .name = OTHER_MEMBER,
						 .lv = 30,
						 .position = uint8_t(otherPost),
						 .last_login_time = otherSecondsOffline}});
	}
	// Rows are found by the player's name, so the tests don't depend on the order of the list.
	void tapOtherMember() { tapRowOfPlayer("nodeUnionMemBg", OTHER_MEMBER); }
	void tapOwnRow() { tapRowOfPlayer("nodeUnionMemBg", player().role.ga.name); }

private:
	DATA_GUILD_MEMBER makeSelf(int post)
	{
		return {.id = player().id, .name = player().role.ga.name, .lv = 30, .position = uint8_t(post)};
	}
	void receiveMembers(const std::vector<DATA_GUILD_MEMBER> &members)
	{
		player().push(GuildMembers{members});
		tick(0.1);
	}
};

// ---------------------------------------------------------------- permissions

TEST_F(GuildMembersTest, ButtonsForAnotherMemberDependOnBothPosts)
{
	showScreen("UnionUI");
	tap("btnTab3");
	// Only the chief can transfer the guild. Managing a member takes a chief or deputy with a
	// higher post than the member's: a deputy can manage an officer, but neither the chief nor
	// another deputy, and an officer can't manage even a new member.
	const struct {
		int ownPost, otherPost;
		bool canTransfer, canManage;
	} cases[] = {{CHIEF, VICE_CHIEF, true, true},	 {CHIEF, NEW_MEMBER, true, true},
				 {VICE_CHIEF, CHIEF, false, false},	 {VICE_CHIEF, VICE_CHIEF, false, false},
				 {VICE_CHIEF, OFFICER, false, true}, {OFFICER, NEW_MEMBER, false, false}};
	for(auto &testCase : cases) {
		SCOPED_TRACE(testing::Message() << testCase.ownPost << " on " << testCase.otherPost);
		receivePosts(testCase.ownPost, testCase.otherPost);
		// The list was just replaced, so the row has to be selected again before its buttons are
		// checked.
		tapOtherMember();
		EXPECT_EQ(isVisible("nodeZhuanrang"), testCase.canTransfer);
		for(const char *name : {"nodeKickOut", "nodeAppointTo", "nodeMail"})
			EXPECT_EQ(isVisible(name), testCase.canManage) << name;
	}
}

TEST_F(GuildMembersTest, ButtonsForThePlayersOwnRowAreVisibleToOfficialsButDoNothing)
{
	constexpr const char *BUTTONS[] = {"btnTransfer", "btnAppoint", "btnKick"};
	showScreen("UnionUI");
	tap("btnTab3");
	for(const int post : {CHIEF, VICE_CHIEF, OFFICER}) {
		receivePosts(post, NEW_MEMBER);
		tapOwnRow();
		for(const char *button : BUTTONS)
			EXPECT_EQ(isVisible(button), post != OFFICER) << button << " for post " << post;
	}

	// As chief the player sees all three buttons, so each can really be tapped. None may open an
	// alert or the appointment screen for the player's own row.
	receivePosts(CHIEF, NEW_MEMBER);
	tapOwnRow();
	for(const char *button : BUTTONS) {
		tap(button);
		EXPECT_FALSE(isAlertActive()) << button;
		EXPECT_FALSE(UnionAppointo::getInstance()) << button;
	}
}

TEST_F(GuildMembersTest, ButtonsForTheGuildDependOnThePlayersPost)
{
	showScreen("UnionUI");
	for(const int post : {CHIEF, VICE_CHIEF, OFFICER}) {
		SCOPED_TRACE(post);
		receiveOwnPost(post);
		// Chief and deputy can both raise the level and accept members, but the notice belongs to
		// the chief alone.
		EXPECT_EQ(isVisible("btnLevel"), post != OFFICER);
		EXPECT_EQ(isVisible("btnAccept"), post != OFFICER);
		EXPECT_EQ(isVisible("edtNotice"), post == CHIEF);
	}
}

// ---------------------------------------------------------------- absent members

TEST_F(GuildMembersTest, ListShowsHowLongAMemberHasBeenOffline)
{
	constexpr int HOUR = 3600;
	showScreen("UnionUI");
	tap("btnTab3");
	// The time is given in the largest unit that fits, rounded down: 3599 seconds are 59 minutes,
	// and 3600 are one hour. There is no unit above days, so a week is shown as 7 days.
	for(auto [seconds, expectedText] :
		{std::pair(0, "在线"), {HOUR - 1, "离线59分钟"}, {HOUR, "离线1小时"}, {DAY, "离线1天"}, {WEEK, "离线7天"}}) {
		receivePosts(NEW_MEMBER, CHIEF, seconds);
		const ListItem &chiefRow = *findList("nodeUnionMemBg").get_item(1);
		EXPECT_EQ(chiefRow.layout().node<Label>("ttfOnline").text(), expectedText);
	}
}

TEST_F(GuildMembersTest, ChiefCanBeImpeachedAfterMoreThanAWeekOffline)
{
	showScreen("UnionUI");
	for(const int ownPost : {OFFICER, NEW_MEMBER})
		for(const int secondsOffline : {0, WEEK, WEEK + 1}) {
			receivePosts(ownPost, CHIEF, secondsOffline);
			// The limit is strict: 604800 seconds aren't enough, 604801 are.
			EXPECT_EQ(isVisible("btnTanhe"), secondsOffline > WEEK) << ownPost << " after " << secondsOffline;
		}
}

TEST_F(GuildMembersTest, NobodyIsImpeachedInAGuildWithoutAChief)
{
	// The list holds only the player, so the search for a chief finds nobody and has to end in
	// false.
	receiveOwnPost(OFFICER);
	EXPECT_FALSE(guild().checkCanTanhe());
}

// ---------------------------------------------------------------- the end of a membership

TEST_F(GuildMembersTest, ChiefCanDissolveTheGuildAfterKickingTheLastMember)
{
	// A bot of the server joins, so the kick below removes a real member from the server's guild.
	joinGuild(Guild::of(player()), *bots(server()).front(), NEW_MEMBER);
	showScreen("UnionUI");
	// Only the beginning is compared, since the limit of members follows the slash.
	EXPECT_EQ(readLabel("ttfMainNum").substr(0, 2), "2/");

	tap("btnTab3");
	tapRowOfPlayer("nodeUnionMemBg", bots(server()).front()->role.ga.name);
	tap("btnKick");
	tapAlertButton("btnOk");
	EXPECT_TRUE(wait([this] { return readLabel("ttfMainNum").starts_with("1/"); }));

	// The player is now the last member, so quitting ends the guild, and the client's guild id
	// becomes 0.
	tap("btnQuit");
	tapAlertButton("btnOk");
	EXPECT_TRUE(wait([] { return !the<RoleController>().get_guild_id(); }));
}

TEST_F(GuildMembersTest, KickedAndDeclinedBotsDoNotComeBack)
{
	Player &kicked = *bots(server())[0], &declined = *bots(server())[1];
	joinGuild(Guild::of(player()), kicked, NEW_MEMBER);
	serverGuild().applications.push_back({&declined});
	// Both requests go directly through the client's socket, without any screen.
	the<GameSocket>().send(KickGuildMember{kicked.id});
	the<GameSocket>().send(DeclineGuildApplication{declined.id});
	tick(0.2);

	// The guild is opened to everybody only after both requests have had time to be handled.
	serverGuild().joinRule = Guild::EVERYBODY;
	// Two other bots joining proves that bots do come in by themselves, so the absence of these
	// two means something.
	ASSERT_TRUE(wait([this] { return serverGuild().members.size() == 3; }, 20)); // the player and two other bots
	EXPECT_FALSE(Guild::of(kicked) || Guild::of(declined));
}

TEST_F(GuildMembersTest, AllGuildScreensCloseWhenTheMembershipEnds)
{
	// Each round begins by joining, so the player must be without a guild before the first.
	leaveGuild(player());
	for(const char *coveringScreen : {"UnionDonateUI", "UnionTechUI", "GuildBossUI", "GuildRedPacketListUI"}) {
		SCOPED_TRACE(coveringScreen);
		joinGuild(guilds(server()).front(), player(), OFFICER);
		tick(0.1); // until the client knows it
		showScreen("UnionUI");
		showScreen(coveringScreen);
		// Both screens have to be open here, or the final wait wouldn't show that the covered one
		// closes too.
		ASSERT_EQ(the<UIMgr>().getShowingDlgs().size(), 2u);

		leaveGuild(player());
		EXPECT_TRUE(wait([] { return the<UIMgr>().getShowingDlgs().empty(); }));
	}
}
