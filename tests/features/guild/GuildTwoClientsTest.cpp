/*
 * Plays the life of a guild with two clients on one server: founder and member act in turn, and
 * the steps build on what earlier ones left on the server and on the screens. A step works on the
 * current client, so continueAsOtherPlayer() has to run between the steps of different players.
 * Expectations read both the client's labels and records and the server's own data. A shorter test
 * lets an officer upgrade a guild while the member's screen stays open.
 */
#include "AlertHand.h"
#include "core/MultiLang.h"
#include "features/chat/TwoClients.h"
#include "features/guild/GuildTest.h"
#include "features/guild/UnionApplyList.h"
#include "features/guild/UnionAppointo.h"
#include "features/guild/UnionDonateUI.h"
#include "features/guild/UnionListUI.h"
#include "features/redpacket/GuildRedPacketDialogs.h"
#include "features/redpacket/GuildRedPacketSendUI.h"
#include "features/redpacket/RedPacketController.h"
#include "gameserver/Mail.h"
#include "ui/Formats.h"

// Two players in the same town who have the level for a guild. They take turns.
class GuildTwoClientsTest : public GuildSteps<TwoClientsTest> {
protected:
	static constexpr const char *GUILD_NAME = "长明盟", *NOTICE = "今夜戌时，城门口集合。", *MAIL = "带足金疮药。";
	static constexpr int OFFICER = 3, PURSE = 1000000;

	GuildTwoClientsTest()
	{
		constexpr int LEVEL = 36, GOLD = 32, COINS = 33; // attributes in the message
		// The values are written to the server's role and also pushed, since a plain assignment
		// sends nothing to the client.
		for(auto &player : server().onlinePlayers()) {
			auto &role = player->role.ga;
			role.lv = 42;
			role.gold = role.coin = PURSE;
			player->push(HeroAttributesChanged{{{LEVEL, role.lv}, {GOLD, PURSE}, {COINS, PURSE}}});
		}
		tickBoth(2);
		setLatency(0); // a second tap counts as a double tap only if the reply arrives at once
	}

	// Hands control to the other client. What the<...>() returns after this call belongs to the
	// other player, so names and records have to be fetched on the right side of it.
	void continueAsOtherPlayer()
	{
		switchClient();
		tick(0.3); // the messages of the last step arrive
	}

	// The steps, in this order.
	void foundGuild();
	void applyToGuild();
	void acceptAndAppointMember();
	void contribute();
	void sendGuildMessages();
	void receiveGuildMessages();
	void transferAndLeaveGuild();
	void dissolveGuild();

private:
	void donateCoins();
	void worship();
	void studyTechnology();
	// Windows of earlier steps are closed first, and the wait gives them time to go. Otherwise a
	// node name that occurs on two screens, such as menuItemSendRedPacket, might be found on the
	// wrong one.
	void showOnlyScreen(const char *name)
	{
		the<UIMgr>().closeAllDlg();
		wait([] { return the<UIMgr>().getShowingDlgs().empty(); });
		showScreen(name);
	}

	// Set by foundGuild() and applyToGuild() while their clients are current, and read by later
	// steps on either client.
	std::string founderName, memberName;
};

TEST_F(GuildTwoClientsTest, TwoPlayersRunAGuildFromFoundingToDissolution)
{
	// An ASSERT inside a step leaves just that step. The macro around the call ends the test too,
	// so that later steps don't run without their guild.
	ASSERT_NO_FATAL_FAILURE(foundGuild());
	continueAsOtherPlayer();
	ASSERT_NO_FATAL_FAILURE(applyToGuild());
	continueAsOtherPlayer();
	ASSERT_NO_FATAL_FAILURE(acceptAndAppointMember());
	continueAsOtherPlayer();
	ASSERT_NO_FATAL_FAILURE(contribute());
	continueAsOtherPlayer();
	ASSERT_NO_FATAL_FAILURE(sendGuildMessages());
	continueAsOtherPlayer();
	ASSERT_NO_FATAL_FAILURE(receiveGuildMessages());
	continueAsOtherPlayer();
	ASSERT_NO_FATAL_FAILURE(transferAndLeaveGuild());
	continueAsOtherPlayer();
	ASSERT_NO_FATAL_FAILURE(dissolveGuild());
}

TEST_F(GuildTwoClientsTest, MemberSeesAtOnceThatAnOfficerHasUpgradedTheGuild)
{
	constexpr int LEVEL = 1, WEALTH = 1000000;
	const auto joinedGuild = guilds(server()).front();
	joinedGuild->level = LEVEL;
	joinedGuild->wealth = WEALTH;
	// Puts the current client's player into the guild, then switches. After two calls the
	// officer's client is current again, so one more switch leads to the ordinary member.
	const auto joinAs = [&](int post) {
		joinGuild(joinedGuild, *server().findPlayerByName(the<RoleController>().get_name()), post);
		continueAsOtherPlayer();
	};
	joinAs(GUILD_POSITION::VICE_CHIEF);
	joinAs(LAST_POST);

	continueAsOtherPlayer(); // to the ordinary member
	showScreen("UnionUI");
	ASSERT_EQ(readLabel("ttfUnionLevel"), levelText(LEVEL));

	continueAsOtherPlayer();
	guild().upgrade_guild();
	ASSERT_TRUE(wait([&] { return joinedGuild->level == LEVEL + 1; }));

	continueAsOtherPlayer();
	// The screen has stayed open since the first reading, so the new level must have arrived
	// without opening it again.
	EXPECT_EQ(readLabel("ttfUnionLevel"), levelText(LEVEL + 1));
}

void GuildTwoClientsTest::foundGuild()
{
	founderName = the<RoleController>().get_name();
	showOnlyScreen("UnionListUI");
	tap("btnCreate");
	tick(0.5);
	// The spaces around the name must be gone from the guild's title below.
	typeText("edtName", std::string(" ") + GUILD_NAME + " ");
	tap("btnFound");
	ASSERT_TRUE(wait([] { return UnionUI::getBuiltInstance(); }));
	EXPECT_FALSE(UnionListUI::getInstance());
	EXPECT_EQ(readLabel("ttfUnionName"), GUILD_NAME);
}

void GuildTwoClientsTest::applyToGuild()
{
	memberName = the<RoleController>().get_name();
	showOnlyScreen("UnionListUI");
	typeText("edtSearch", "长明");
	tap("btnSearch");
	tick(0.3);
	tapRow("nodeList", 1);
	EXPECT_EQ(readLabel("ttfChief"), founderName);

	tap("btnApply");
	tick(0.2);
	tap("btnCancel"); // a quick second tap must not cancel the application
	tick(0.3);
	EXPECT_TRUE(isVisible("btnCancel"));
}

void GuildTwoClientsTest::acceptAndAppointMember()
{
	EXPECT_TRUE(isVisible("sprPizhun")) << "the button for applications is marked";
	tap("btnAccept");
	ASSERT_TRUE(wait([] { return UnionApplyList::getBuiltInstance(); }));
	tick(0.5);
	tapRowOfPlayer("nodeList", memberName);
	tap("btnAgree");
	// Founder and new member make two. The member has to be in the list before he can be given a
	// post.
	ASSERT_TRUE(wait([] { return guildRecord().member_list.size() == 2; }));

	UnionApplyList::closeDlg();
	tick(0.5);
	tap("btnTab3");
	tapRowOfPlayer("nodeUnionMemBg", memberName);
	tap("btnAppoint");
	tick(0.5);
	tap("btnPost3");
	tap("btnConfirm");
	EXPECT_TRUE(wait([] { return !UnionAppointo::getInstance(); }));
}

void GuildTwoClientsTest::contribute()
{
	// These checks come before showOnlyScreen(), which would close the list that applyToGuild()
	// left open on this client.
	EXPECT_TRUE(isVisible("nodeMember")) << "the open list shows the new membership";
	EXPECT_FALSE(isVisible("btnCancel"));
	EXPECT_EQ(the<RoleController>().get_guild_name(), GUILD_NAME);

	showOnlyScreen("UnionUI");
	EXPECT_EQ(guild().getOwnPost(), OFFICER);
	EXPECT_FALSE(isVisible("btnAccept"));

	// The order matters for the points: 2 from the donation and 3 * 60 from worship make 182,
	// which pays for the technology at 40 and leaves 142.
	donateCoins();
	worship();
	studyTechnology();
}

void GuildTwoClientsTest::donateCoins()
{
	constexpr int COINS_PER_TAP = 20000, COINS_PER_DAY = 100000;
	showOnlyScreen("UnionDonateUI");
	tap("btnAddCoin");
	tap("btnAddCoin");
	tap("btnDonate");
	EXPECT_TRUE(wait([] { return !UnionDonateUI::getInstance(); }));
	EXPECT_EQ(guildRecord().current_donate, 2) << "a point for each tap";
	// Two taps give 2 * 20000 = 40000 coins, so 60000 of the day's 100000 remain.
	EXPECT_EQ(guildRecord().remain_donate_coin, COINS_PER_DAY - 2 * COINS_PER_TAP);
}

void GuildTwoClientsTest::worship()
{
	constexpr int GOLD_WORSHIP_ROW = 2, WORSHIPS_PER_DAY = 3, POINTS = 60;
	const int pointsBefore = guildRecord().current_donate;
	showOnlyScreen("UnionGfUI");
	const auto tapWorship = [this] { tap(findList("nodeList").get_item(GOLD_WORSHIP_ROW)->layout().node("btnMoby")); };
	// Runs four rounds, one more than the day allows. Of the eight taps three may reach the
	// server: the second tap of a round is dropped, and so is the whole last round.
	for(int times = 0; times <= WORSHIPS_PER_DAY; times++) {
		tapWorship();
		tick(0.2);
		tapWorship(); // a quick second tap is ignored
		tick(0.5);
	}

	EXPECT_EQ(server().countReceived<WorshipInGuild>(), WORSHIPS_PER_DAY);
	EXPECT_EQ(readLabel("ttfRemainTimes"), "今日还可供奉0次");
	EXPECT_EQ(guildRecord().current_donate, pointsBefore + WORSHIPS_PER_DAY * POINTS);
}

void GuildTwoClientsTest::studyTechnology()
{
	constexpr int PRICE = 40, BONUS = 2;
	const int pointsBefore = guildRecord().current_donate;
	showOnlyScreen("UnionTechUI");
	EXPECT_FALSE(isVisible("btnAdd")) << "only the chief can upgrade technologies";

	tap(findList("nodeList").get_item(1)->layout().node("btnGet"));
	EXPECT_TRUE(wait([] { return guild().getCurTechPerByType(UnionTechAddType::eCoin) == BONUS; }));
	EXPECT_EQ(guildRecord().current_donate, pointsBefore - PRICE);
}

void GuildTwoClientsTest::sendGuildMessages()
{
	showOnlyScreen("UnionUI");
	typeText("edtNotice", NOTICE);
	EXPECT_TRUE(wait([this] { return readLabel("ttfMainNotice") == NOTICE; }));

	showOnlyScreen("UnionMailUI");
	typeText("edtTitle", "集合");
	tap("btnSend");
	tick(0.3);
	EXPECT_EQ(server().countReceived<SendGuildMail>(), 0) << "a mail without text isn't sent";
	typeText("edtContent", MAIL);
	tap("btnSend");
	EXPECT_TRUE(wait([this] { return server().countReceived<SendGuildMail>() == 1; }));

	constexpr int PACKET_GOLD = 100;
	showOnlyScreen("GuildRedPacketUI");
	tap("menuItemSendRedPacket");
	tick(0.5);
	typeText("editBoxNum", "3");
	// The button has the same name on both screens: the first tap opened the sending screen, this
	// one sends from there.
	tap("menuItemSendRedPacket");
	EXPECT_TRUE(wait([] { return !GuildRedPacketSendUI::getInstance(); }));
	// Compared with the full purse, so no earlier step of the founder may cost him gold.
	EXPECT_EQ(the<RoleController>().get_gold(), PURSE - PACKET_GOLD);
}

void GuildTwoClientsTest::receiveGuildMessages()
{
	Player &member = *server().findPlayerByName(memberName);
	EXPECT_EQ(member.data<MailBox>().mails.back().content, MAIL);
	EXPECT_EQ(redPackets().get_available_redpacket_num(), 1);

	showOnlyScreen("GuildRedPacketListUI");
	// Read before the tap, because the size of the share isn't known in advance; the sum shown in
	// the result is added to it.
	const int goldBefore = the<RoleController>().get_gold();
	tap("btnGrab");
	ASSERT_TRUE(wait([] { return GuildRedPacketResultUI::getBuiltInstance(); }, 2));
	EXPECT_EQ(the<RoleController>().get_gold(), goldBefore + std::stoi(readLabel("ttfMoney")));
	EXPECT_EQ(redPackets().get_available_redpacket_num(), 0);
}

void GuildTwoClientsTest::transferAndLeaveGuild()
{
	guild().dismiss_guild();
	tick(0.3);
	EXPECT_TRUE(the<RoleController>().get_guild_id()) << "a guild with two members can't be dissolved";

	constexpr int POST_OF_FORMER_CHIEF = 5;
	showOnlyScreen("UnionUI");
	tap("btnTab3");
	tapRowOfPlayer("nodeUnionMemBg", memberName);
	tap("btnTransfer");
	tapAlertButton("btnOk");
	// The founder drops from chief to post 5, and the button that would dissolve the guild now
	// offers to leave it.
	EXPECT_TRUE(wait([] { return guild().getOwnPost() == POST_OF_FORMER_CHIEF; }));
	EXPECT_EQ(readLabel("ttfQuitOrDismiss"), text("union.state_quit"));

	tap("btnQuit");
	tapAlertButton("btnOk");
	EXPECT_TRUE(wait([] { return !the<RoleController>().get_guild_id() && !UnionUI::getInstance(); }));
	EXPECT_EQ(redPackets().get_available_redpacket_num(), 0);
}

void GuildTwoClientsTest::dissolveGuild()
{
	showOnlyScreen("UnionUI");
	// The transfer made the member chief, and he is now alone in the guild, so the dissolution
	// that was refused with two members succeeds.
	EXPECT_TRUE(guild().isPlayerChief());

	tap("btnTab3");
	tap("btnQuit");
	tapAlertButton("btnOk");
	EXPECT_TRUE(wait([] { return !the<RoleController>().get_guild_id(); }));
	// The client's empty guild id alone wouldn't show that the guild is gone from the server.
	for(auto &remainingGuild : guilds(server()))
		EXPECT_NE(remainingGuild->name, GUILD_NAME);
}
