/*
 * Checks rules that client and server share for guilds: names, the messages for refused requests,
 * and what must outlive a restart of the server. The player is the chief of a new guild, whose
 * server object the tests read and change directly. The tests with a restart disconnect the player
 * first and then look up the role and the guild again on the new server, because the state to
 * compare is the one loaded there.
 */
#include "features/guild/GuildTest.h"
#include "TextsIn.h"
#include "core/MultiLang.h"
#include "engine/Theatre.h"
#include "features/pack/PackController.h"
#include "features/redpacket/RedPacketController.h"
#include "gameserver/Company.h"

TEST_F(GuildTest, LatinGuildNameStaysOnOneLine)
{
	serverGuild().name = "WanderingSwordsmen";
	showScreen("UnionUI");
	const Size nameSize = findVisibleNode("ttfUnionName")->size();
	// A name broken into lines would make the node narrower and higher, e.g. at a height of 20 it
	// must be wider than 100.
	EXPECT_GT(nameSize.width, 5 * nameSize.height);
}

TEST_F(GuildTest, RenamingNeedsACardAndAValidName)
{
	constexpr const char *NEW_NAME = "灯社";
	constexpr ObjId CARD_IN_BAG{9}; // the server takes any card
	// Returns the name on the server after the answer had time to arrive, so a refused request
	// gives back the old name.
	const auto rename = [this](const std::string &name) {
		the<PackController>().change_guild_name(CARD_IN_BAG, name);
		tick(0.3);
		return serverGuild().name;
	};
	EXPECT_EQ(rename(NEW_NAME), GUILD_NAME) << "the player has no card";

	putIntoBag(player(), CHANGE_GUILD_NAME_BASE_GOODS_ID, 1);
	EXPECT_EQ(rename(""), GUILD_NAME);
	EXPECT_EQ(rename("七个字的联盟名"), GUILD_NAME) << "the name is too long";
	EXPECT_EQ(rename(NEW_NAME), NEW_NAME);
	// There was only one card and the last attempt succeeded, so the two refused names didn't use
	// it up.
	EXPECT_EQ(player().data<Bag>().count(CHANGE_GUILD_NAME_BASE_GOODS_ID), 0);
}

TEST_F(GuildTest, RefusalsShowTheirReason)
{
	constexpr int GOLD = 50, SHARES = 10, VICE_CHIEF = GUILD_POSITION::VICE_CHIEF;
	constexpr ObjId UNKNOWN_ID{999};
	*currencyAmount(player(), RewardType::eGold) = GOLD;
	// The reasons are keys, which text() turns into the words on the screen.
	const struct {
		std::function<void()> sendRequest;
		const char *reason;
	} cases[] = {
		{[] { guild().create_guild("乙盟"); }, "guild.scmd40001_ret_5"},
		{[=] { guild().kickout_guild(UNKNOWN_ID); }, "guild.scmd40006_ret_2"},
		{[] { guild().quit_guild(); }, "guild.scmd40007_ret_2"},
		{[=] { guild().set_position(UNKNOWN_ID, VICE_CHIEF); }, "guild.scmd40009_ret_3"},
		{[=] { guild().transfer_chief(UNKNOWN_ID); }, "guild.scmd40010_ret_2"},
		{[] { guild().donate_coin(120000); }, "guild.scmd40012_ret_2"},
		{[] { guild().donate_gold(0); }, "guild.scmd40013_ret_3"},
		{[] { guild().upgrade_guild(); }, "guild.scmd40014_ret_2"},
		{[] { guild().impeach_chief(); }, "guild.scmd40015_ret_4"},
		{[] { guild().take_welfare(); }, "guild.scmd40016_ret_2"},
		{[] { guild().upgrade_skill(UnionTechAddType::eCoin); }, "guild.scmd40017_ret_3"},
		{[] { guild().study_skill(UnionTechAddType::eCoin); }, "guild.scmd40018_ret_1"},
		{[] { guild().union_gongfeng(3); }, "union.gongfeng_fail3"},
		{[] { redPackets().send_red_packet(5, SHARES); }, "redpacket.send_fail_ret_3"},
		{[=] { redPackets().grab_red_packet(UNKNOWN_ID); }, "redpacket.grab_fail_ret_3"},
		{[] { guild().set_position(the<RoleController>().getRoleID(), VICE_CHIEF); }, "union.cannot_do_to_self"}};
	for(auto &testCase : cases) {
		SCOPED_TRACE(testCase.reason);
		// Searches the texts of the whole stage, so it doesn't matter where the message appears.
		const auto isReasonShown = [&] {
			return collectTexts(*the<Theatre>().stage()).find(text(testCase.reason)) != std::string::npos;
		};
		ASSERT_TRUE(wait([&] { return !isReasonShown(); })) << "the last message has the same text";
		testCase.sendRequest();
		EXPECT_TRUE(wait(isReasonShown, 2));
	}
	// No refused request may cost gold, including the donation and the red packet.
	EXPECT_EQ(player().role.ga.gold, GOLD);
}

// ---------------------------------------------------------------- after a restart of the server

TEST_F(GuildTest, GuildsSurviveAServerRestart)
{
	constexpr int WEALTH = 350, BOT_POST = 3, WEEK = 7 * 86400;
	// Read before the clock moves, as it is compared with the stored day after a week.
	const int today = the<Days>().dayNumber();
	serverGuild().wealth = WEALTH;
	serverGuild().beast.calledOn = today;
	joinGuild(Guild::of(player()), *bots(server()).front(), BOT_POST);
	const std::string founderName = player().role.ga.name;

	// The chief must be offline before the week passes, or it wouldn't count as his absence. The
	// tick lets the server notice that he has left.
	player().line->disconnect();
	tick(0.1);
	the<WallClock>().advance(WEEK);
	const auto newServer = restartServer(server());
	Player &founder = *newServer->findPlayerByName(founderName);
	const auto guild = Guild::of(founder);
	ASSERT_TRUE(guild);
	EXPECT_EQ(guild->name, GUILD_NAME);
	EXPECT_EQ(guild->wealth, WEALTH);
	EXPECT_EQ(guild->beast.calledOn, today) << "the guild could call the beast twice a day";
	// Compares addresses: the loaded guild must point to the role object of the new server, not
	// just to one with the same name.
	EXPECT_EQ(guild->chief().player, &founder);
	EXPECT_GE(guild->chief().secondsOffline(), WEEK) << "nobody could ever impeach the chief";
	EXPECT_EQ(guildPost(*bots(*newServer).front()), BOT_POST);
}

TEST_F(GuildTest, ApplicationsSurviveAServerRestart)
{
	const auto applicant = server().createRole("other", "远客", 1, 1);
	Guild::of(player())->applications.push_back({applicant.get(), the<WallClock>().now()});
	player().line->disconnect();
	const auto newServer = restartServer(server());
	const auto guild = Guild::of(*newServer->findPlayerByName(player().role.ga.name));
	// Searched by id, because the new server has its own objects and the old pointer means nothing
	// there.
	EXPECT_TRUE(guild->findApplication(applicant->id));
}

TEST_F(GuildTest, BeastIsRefundedIfTheServerRestartsDuringTheHunt)
{
	constexpr int WEALTH = 100000;
	serverGuild().level = 2;
	serverGuild().wealth = WEALTH;
	guild().call_guildboss();
	// Waits until the beast is paid for. Otherwise the wealth would be unchanged at the restart,
	// and the test would pass without a refund.
	ASSERT_TRUE(wait([this] { return serverGuild().wealth < WEALTH; }));

	player().line->disconnect();
	const auto newServer = restartServer(server());
	EXPECT_EQ(Guild::of(*newServer->findPlayerByName(player().role.ga.name))->wealth, WEALTH);
}
