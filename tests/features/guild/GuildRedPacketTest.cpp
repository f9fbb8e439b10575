/*
 * Checks the red packet screens with packets made up by the tests, and then sending, expiry and
 * opening with the server's own packets. The tests of the list replace the answer to
 * RequestRedPackets or push news to the client, and then look at rows, labels and buttons. The
 * later ones send requests through the screens or redPackets() and give the server time to react
 * before they compare. The Shown objects at the top hold the calls that open each screen.
 */
#include "Shown.h"
#include "features/guild/GuildTest.h"
#include "features/redpacket/GuildRedPacketDialogs.h"
#include "features/redpacket/GuildRedPacketListUI.h"
#include "features/redpacket/GuildRedPacketSendUI.h"
#include "features/redpacket/RedPacketController.h"
#include "net/GameSocket.h"

namespace {
// Joining comes first because the requests of the screen need a membership. It sends nothing if
// the player already has a guild.
const Shown packetList([] {
	joinOpenGuild();
	GuildRedPacketListUI::showDlg();
});
const Shown newPacket([] {
	joinOpenGuild();
	GuildRedPacketSendUI::showDlg();
});
const Shown packetShares([] { GuildRedPacketDetailUI::showDlg(ObjId(1)); });
const Shown packetResult([] { GuildRedPacketResultUI::showDlg(28); });
const Shown packetRules([] { GuildRedPacketAboutUI::showDlg(); });

using enum RedPacketState::Value;
}

class GuildRedPacketTest : public GuildTest {
protected:
	DATA_RED_PACKET ownPacket(int id, RedPacketState::Value state) { return makePacket(id, state, player().id); }
	// Id 7 stands for anybody else; the player must have a different id, or these packets would
	// count as his own.
	DATA_RED_PACKET otherPacket(int id, RedPacketState::Value state) { return makePacket(id, state, ObjId(7)); }
	void showPackets(const std::vector<DATA_RED_PACKET> &packets)
	{
		// Captures a copy of the packets, because the handler is still used after this function
		// has returned. It must be set before the screen opens and asks for the list.
		server().answer<RequestRedPackets>([=](Player &, const RequestRedPackets &) { return RedPacketList{packets}; });
		showScreen("GuildRedPacketListUI");
	}

private:
	// Packets with a higher id are newer.
	static DATA_RED_PACKET makePacket(int id, RedPacketState::Value state, ObjId sender)
	{
		return {.id = ObjId(id),
				.sender_id = sender,
				.sender_name = "甲",
				.num_limit = 5,
				.left_num = 3,
				.state = state,
				.timestamp = id};
	}
};

// ---------------------------------------------------------------- the list

TEST_F(GuildRedPacketTest, PacketsAreSortedIntoTabs)
{
	// A packet can be in two tabs: packet 1 can be opened and was sent by the player, so it counts
	// in Tab1 and Tab3. Tab3 holds 1, 4 and 7, but not 5, which has expired. This is why the
	// counts add up to 9 for 8 packets.
	showPackets({ownPacket(1, REDPACKET_STATE_GRABABLE), otherPacket(2, REDPACKET_STATE_GRABABLE),
				 otherPacket(3, REDPACKET_STATE_GRABBED), ownPacket(4, REDPACKET_STATE_NOT_GRAB),
				 ownPacket(5, REDPACKET_STATE_EXPIRED), otherPacket(6, REDPACKET_STATE_EXPIRED),
				 ownPacket(7, REDPACKET_STATE_GRABBED), otherPacket(8, REDPACKET_STATE_GRABBED)});
	const struct {
		const char *tab, *content;
		int packets;
	} cases[] = {{"Tab2", "opened by the player, or missed", 4},
				 {"Tab3", "sent by the player and not expired", 3},
				 {"Tab1", "can be opened", 2}};
	for(auto &testCase : cases) {
		tap(testCase.tab);
		EXPECT_EQ(findList("nodeRedPacketList").get_total_cell(), testCase.packets) << testCase.content;
	}
}

TEST_F(GuildRedPacketTest, OnlyAPacketWithSharesLeftCanBeOpened)
{
	constexpr int DAY = 86400, HOUR = 3600, MINUTE = 60;
	// The state still says that it can be opened, so only the missing shares can make the
	// difference between the two buttons.
	DATA_RED_PACKET emptyPacket = otherPacket(2, REDPACKET_STATE_GRABABLE);
	emptyPacket.left_num = 0;
	// 86400 + 7200 + 180 + 4 = 93784 seconds; the label leaves out the last 4.
	emptyPacket.left_time = DAY + 2 * HOUR + 3 * MINUTE + 4;
	showPackets({otherPacket(1, REDPACKET_STATE_GRABABLE), emptyPacket});
	EXPECT_EQ(readLabel("ttfLeftTime"), "剩余1天2小时3分钟") << "the newest packet is selected";
	EXPECT_TRUE(isVisible("btnDetail"));
	EXPECT_FALSE(isVisible("btnGrab"));

	// Packet 2 is newer and stands in the first row, so the second row is packet 1, which has
	// three shares left.
	tapRow("nodeRedPacketList", 2);
	EXPECT_TRUE(isVisible("btnGrab"));
	EXPECT_FALSE(isVisible("btnDetail"));
}

TEST_F(GuildRedPacketTest, NothingIsSelectedAfterTheLastPacketIsOpened)
{
	showPackets({otherPacket(1, REDPACKET_STATE_GRABABLE)});
	ASSERT_TRUE(isDialogButtonEnabled("btnGrab"));
	// The news has the same id but a new state, so the only packet leaves the tab of those that
	// can be opened and the button must go off with it.
	player().push(RedPacketNews{otherPacket(1, REDPACKET_STATE_GRABBED)});
	EXPECT_TRUE(wait([this] { return !isDialogButtonEnabled("btnGrab"); }));
	EXPECT_EQ(readLabel("ttfTotalNum"), "0");
}

TEST_F(GuildRedPacketTest, LongestNameDoesNotOverlapTheShare)
{
	constexpr const char *EIGHTEEN_LETTERS = "WanderingSwordsman";
	server().answer<RequestRedPacketShares>([=](Player &, const RequestRedPacketShares &) {
		return RedPacketShares{ObjId(1), {{EIGHTEEN_LETTERS, 5}}};
	});
	GuildRedPacketDetailUI::showDlg(ObjId(1));
	ASSERT_TRUE(wait([] { return GuildRedPacketDetailUI::getBuiltInstance(); }));
	Layout &row = findList("nodeDetailList").get_item(1)->layout();
	// Checked first, because a shortened or missing name would fit without proving anything.
	ASSERT_EQ(row.node<Label>("ttfName").text(), EIGHTEEN_LETTERS);
	EXPECT_LT(row.node("ttfName").boundsInParent().right(), row.node("sprGold").boundsInParent().x);
}

// ---------------------------------------------------------------- sending

TEST_F(GuildRedPacketTest, OnlyAReadableAmountIsSent)
{
	// 4294967396 is 2^32 + 100 and would turn into 100 if it were cut to 32 bits, so it must not
	// be sent. 2147483647 is the largest signed 32-bit number and still passes. Zero and negative
	// amounts are readable, so they reach the server.
	const struct {
		const char *typedAmount;
		bool isSent; // the server then refuses amounts that are too small
	} cases[] = {{"", false}, {"一百", false},		{"4294967396", false},
				 {"0", true}, {"2147483647", true}, {"-2.5", true}};
	for(auto &testCase : cases) {
		GuildRedPacketSendUI::showDlg();
		ASSERT_TRUE(wait([] { return GuildRedPacketSendUI::getBuiltInstance(); }));
		tick(0.5); // the new screen ignores taps at first
		// The server's count grows over all cases, so only the difference belongs to this one. It
		// must be exactly 0 or 1, which also catches an amount that is sent twice.
		const int requestsBefore = countRequests<SendRedPacket>();
		typeText("editBoxMoney", testCase.typedAmount);
		tap("menuItemSendRedPacket");
		tick(0.1);
		EXPECT_EQ(countRequests<SendRedPacket>() - requestsBefore, testCase.isSent) << testCase.typedAmount;
		GuildRedPacketSendUI::closeDlg();
	}
}

// ---------------------------------------------------------------- the server's packets

// The officers of this guild send red packets now and then.
TEST_F(GuildRedPacketTest, OldPacketsAreRemovedFromTheList)
{
	constexpr int DAY = 86400, OFFICER = 4;
	// Nobody else sends packets in the player's own guild, so he moves to one that has officers.
	leaveGuild(player());
	joinGuild(guilds(server()).front(), player(), OFFICER);
	const auto packetCount = std::make_shared<size_t>(); // the callback outlives this function
	the<GameSocket>().on<RedPacketList>(
		[packetCount](const RedPacketList &list) { *packetCount = list.red_packets.size(); });
	const auto countAfterDays = [&](int days) {
		// One second more than full days, to be past the limit and not exactly on it. The first
		// tick lets the server act on the new time, the second lets the answer arrive.
		the<WallClock>().advance(days * DAY + 1);
		tick(0.2);
		redPackets().query_info();
		tick(0.2);
		return *packetCount;
	};

	const size_t countAfterOneDay = countAfterDays(1);
	EXPECT_GT(countAfterOneDay, 0u);
	// Four days have passed by now. If old packets stayed, the list would have grown.
	EXPECT_EQ(countAfterDays(3), countAfterOneDay);
}

TEST_F(GuildRedPacketTest, PacketsSurviveAServerRestart)
{
	constexpr int GOLD = 300, SHARES = 10, PACKETS_PER_DAY = 3;
	redPackets().send_red_packet(GOLD, SHARES);
	tick(0.2);
	player().line->disconnect();
	const auto newServer = restartServer(server());
	the<GameSocket>().connect();
	ASSERT_TRUE(wait([&] { return !newServer->onlinePlayers().empty(); }));
	// Taken from the new server, because the gold won below is added there.
	const Player &founder = *newServer->onlinePlayers()[0];

	redPackets().query_info();
	EXPECT_TRUE(wait([] { return redPackets().remainTimes() == PACKETS_PER_DAY - 1; }))
		<< "the packet doesn't count for the daily limit any more";
	// Must hold before the first packet is read below, as the list could be empty.
	ASSERT_EQ(redPackets().get_redpackets_sent_by_me().size(), 1u);

	const int goldBefore = founder.role.ga.gold;
	redPackets().grab_red_packet(redPackets().get_redpackets_sent_by_me()[0].id);
	EXPECT_TRUE(wait([&] { return founder.role.ga.gold > goldBefore; }));
}
