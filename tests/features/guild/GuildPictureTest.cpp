/*
 * Opens the guild and red packet windows in chosen states, saves pictures of them, and reads back
 * labels, rows and buttons so that a picture of the wrong state is noticed. Both fixtures take
 * their window size as a parameter, so the tests run again for the sizes in SIZES. The fixture
 * with an own guild founds it through the client, then writes further values straight into the
 * server's Guild and asks for them again. Many tests also prepare server data or replace an answer
 * before they open a screen, because the screen shows what the server sends.
 */
#include "PictureSteps.h"
#include "WindowPictureTest.h"
#include "engine/Sprite.h"
#include "features/GrownTest.h"
#include "features/guild/GuildController.h"
#include "features/guild/GuildPosts.h"
#include "features/guild/UnionApplyList.h"
#include "features/guild/UnionAppointo.h"
#include "features/guild/UnionCallSetting.h"
#include "features/guild/UnionCreateUI.h"
#include "features/guild/UnionDonateUI.h"
#include "features/guild/UnionGfUI.h"
#include "features/guild/UnionListUI.h"
#include "features/guild/UnionMailUI.h"
#include "features/guild/UnionSettingUI.h"
#include "features/guild/UnionTechDialogs.h"
#include "features/guild/UnionTechUI.h"
#include "features/guild/UnionUI.h"
#include "features/guild/UnionWelfareUI.h"
#include "features/redpacket/GuildRedPacketDialogs.h"
#include "features/redpacket/GuildRedPacketListUI.h"
#include "features/redpacket/GuildRedPacketSendUI.h"
#include "features/redpacket/RedPacketController.h"
#include "gameserver/Company.h"
#include "gameserver/Guilds.h"
#include "ui/Functions.h"
#include "ui/UIMgr.h"

namespace {
class GuildPictureTest : public Grown<PictureSteps<WindowPictureTest>> {
protected:
	GuildPictureTest() : Grown(42, 5000000) {}

	void savePicture(const std::string &name) { savePictureWithWidth("guild_" + name); }
	// Dereferences the guild without a check, so call it only once the player belongs to one.
	Guild &serverGuild() { return *Guild::of(player()); }
	// Null if no visible node has this name or if the node isn't a Sprite; callers that use the
	// result at once need the sprite on the screen.
	const Sprite *pictureOf(const char *spriteName) { return dynamic_cast<Sprite *>(findVisibleNode(spriteName)); }
};

// The player is the chief of a guild that has grown for a while.
class OwnGuildPictureTest : public GuildPictureTest {
protected:
	static constexpr const char *GUILD_NAME = "长明盟";
	static constexpr const char *BULLETIN = "今夜戌时，城门口集合，同去灯影城。迟到的罚酒三杯。";
	static constexpr int CONTRIBUTION = 162;

	OwnGuildPictureTest()
	{
		// Founding is a request to the server. The window opens after the answer, so waiting for
		// it ensures that serverGuild() has a guild to return.
		guild().create_guild(GUILD_NAME);
		waitForScreen<UnionUI>();
		the<UIMgr>().closeAllDlg();

		// These writes change only the server's objects. The client learns about them from
		// query_basic_info() below, and the half second gives the answer time to arrive.
		serverGuild().level = 3;
		serverGuild().wealth = 98200;
		// DailyRewards expects one cell for each of these two rewards.
		serverGuild().battleWelfare = {{.type = RewardType::eCoin, .num = 8000},
									   {.type = RewardType::eGuildDonate, .num = 50}};
		serverGuild().bulletin = BULLETIN;
		*currencyAmount(player(), RewardType::eGuildDonate) = CONTRIBUTION;
		guild().query_basic_info();
		tick(0.5);
	}

	// The player, and others with less and less power.
	GuildMembers makeMembers(int count)
	{
		// Integer division makes the groups: ranks 1 and 2 get post 1, ranks 3 to 5 get post 2,
		// and so on until LAST_POST. Levels stay between 42 and 101, as rank % 60 is at most 59.
		// The login time runs through 0 to 3 half days, e.g. 43200 for rank 1 and 0 for rank 4.
		constexpr int MEMBERS_PER_POST = 3, HALF_DAY = 43200;
		GuildMembers reply;
		for(int rank = 1; rank <= count; rank++)
			reply.guild_members.push_back({.id = ObjId(rank),
										   .name = "夜航船上人",
										   .lv = int16_t(101 - rank % 60),
										   .position = uint8_t(std::min(LAST_POST, 1 + rank / MEMBERS_PER_POST)),
										   .total_donate = 10000000 / rank,
										   .power = 12345678 / rank,
										   .last_login_time = rank % 4 * HALF_DAY});
		// The first entry becomes the player, so count must be at least 1.
		reply.guild_members[0].id = player().id;
		reply.guild_members[0].name = player().role.ga.name;
		return reply;
	}

	void sendRedPackets()
	{
		// Two packets use up two of the three that a player may send per day; RedPacketsAreSent
		// relies on this for "1/3".
		redPackets().send_red_packet(300, 10);
		redPackets().send_red_packet(66, 6);
		waitForMessages();
	}
};

const auto SIZES = testing::ValuesIn(windowSizes({{1024, 768}, {1422, 640}}));
INSTANTIATE_TEST_SUITE_P(Windows, GuildPictureTest, SIZES);
INSTANTIATE_TEST_SUITE_P(Windows, OwnGuildPictureTest, SIZES);
}

TEST_P(GuildPictureTest, GuildsToJoinAndANewGuild)
{
	openScreen<UnionListUI>();
	tapRow("nodeList", 2);
	savePicture("list");
	// Compared with the row instead of a fixed name, so the test doesn't depend on which guilds
	// the server has.
	EXPECT_EQ(readLabel("ttfChosen"), readRow("nodeList", 2, "ttfName"));

	tap("btnCreate");
	waitForScreen<UnionCreateUI>();
	savePicture("create");
	EXPECT_TRUE(isDialogButtonEnabled("btnFound"));
}

// ---------------------------------------------------------------- the guild and its members

TEST_P(OwnGuildPictureTest, InformationAndActivities)
{
	// Makes the guild battle report a live event whatever the time of the test.
	the<Functions>().registerCallbacks(FunctionIDS::GuildBattle, {.hasLiveEvent = [] { return true; }});
	openScreen<UnionUI>();
	savePicture("home");
	EXPECT_EQ(readLabel("ttfMainNotice"), BULLETIN);
	EXPECT_EQ(readLabel("ttfMainHaveMoney"), "98200");

	tap("btnTab2");
	tick();
	savePicture("gives");
	EXPECT_TRUE(findVisibleNode("nodePlayMethod"));
}

TEST_P(OwnGuildPictureTest, SelectedApplications)
{
	constexpr int APPLICANTS = 5;
	// Without this, applications that arrived earlier would be counted too and the total wouldn't
	// be APPLICANTS.
	serverGuild().applications.clear();
	for(int i = 0; i < APPLICANTS; i++)
		serverGuild().applications.push_back({bots(server())[i].get(), now()});
	openScreen<UnionApplyList>();
	tapRow("nodeList", 1);
	tapRow("nodeList", 2);
	savePicture("applications");
	EXPECT_EQ(findList("nodeList").get_total_cell(), APPLICANTS);
}

TEST_P(OwnGuildPictureTest, MemberWhoGetsAPost)
{
	// One bot for every post below the chief. The post is also the index of the bot, so no bot is
	// used twice, and the server needs more than LAST_POST bots.
	for(int post = GUILD_POSITION::VICE_CHIEF; post <= LAST_POST; post++)
		joinGuild(Guild::of(player()), *bots(server())[post], post);
	openScreen<UnionUI>();
	tap("btnTab3");
	tapRow("nodeUnionMemBg", 3);
	tick(0.5); // until the figure is loaded
	savePicture("members");
	const std::string name = readRow("nodeUnionMemBg", 3, "ttfName");
	EXPECT_EQ(readLabel("ttfChosen"), name);

	tap("btnAppoint");
	waitForScreen<UnionAppointo>();
	savePicture("appoint");
	EXPECT_EQ(readLabel("ttfName"), name);
}

TEST_P(OwnGuildPictureTest, SmallestAndLargestMemberList)
{
	for(const int count : {1, 100}) {
		// The reply is moved into the handler, which therefore doesn't depend on variables of this
		// loop. It has to be in place before the screen asks for the members.
		server().answer<RequestGuildMembers>(
			[reply = makeMembers(count)](Player &, const RequestGuildMembers &) { return reply; });
		openScreen<UnionUI>();
		tap("btnTab3");
		tick(0.5); // until the figure is loaded
		savePicture("members_" + std::to_string(count));
		EXPECT_EQ(findList("nodeUnionMemBg").get_total_cell(), count);
		UnionUI::closeDlg();
	}
}

TEST_P(OwnGuildPictureTest, SettingsAndMail)
{
	openScreen<UnionSettingUI>();
	savePicture("UnionSettingUI");
	// The two options are drawn with different frames when just one of them is chosen; equal
	// frames would mean that the setting isn't shown.
	EXPECT_NE(pictureOf("sprChoice1")->frame(), pictureOf("sprChoice2")->frame()) << "new members need approval";
	UnionSettingUI::closeDlg();

	openScreen<UnionCallSetting>();
	savePicture("UnionCallSetting");
	EXPECT_NE(pictureOf("sprChoice1")->frame(), pictureOf("sprChoice2")->frame()) << "only the chief calls the boss";
	UnionCallSetting::closeDlg();

	openScreen<UnionMailUI>();
	savePicture("UnionMailUI");
	EXPECT_TRUE(isDialogButtonEnabled("btnSend"));
}

// ---------------------------------------------------------------- contributions and gifts

TEST_P(OwnGuildPictureTest, Donation)
{
	openScreen<UnionDonateUI>();
	tap("btnAddCoin");
	tap("btnAddCoin");
	savePicture("donation");
	EXPECT_EQ(readLabel("ttfAmountCoin"), "40000");
}

TEST_P(OwnGuildPictureTest, Worship)
{
	openScreen<UnionGfUI>();
	savePicture("worship");
	// The label says that three offerings are left today, which is the number before the player
	// has made one.
	EXPECT_EQ(readLabel("ttfRemainTimes"), "今日还可供奉3次");
}

TEST_P(OwnGuildPictureTest, DailyRewards)
{
	openScreen<UnionWelfareUI>();
	savePicture("welfare");
	EXPECT_EQ(readLabel("ttfDonate"), std::to_string(CONTRIBUTION));
	EXPECT_EQ(findList("nodeBattleWelfare").get_total_cell(), 2);
}

TEST_P(OwnGuildPictureTest, StudiedTechnologyAndItsUpgrade)
{
	openScreen<UnionTechUI>();
	// Finds the row again on each call instead of keeping a reference, so it also works if the
	// list is rebuilt after an answer. Items count from 1.
	const auto nodeOfFirst = [this](const char *name) -> Node & {
		return findList("nodeList").get_item(1)->layout().node(name);
	};
	tap(nodeOfFirst("btnGet"));
	waitForMessages();
	savePicture("technology");
	EXPECT_FALSE(nodeOfFirst("nodeStudy").visible()) << "the technology is being studied";

	tap(nodeOfFirst("btnAdd"));
	waitForScreen<UnionTechUpgradeUI>();
	savePicture("technology_upgrade");
	// With 2% per level, +4% is the bonus of level 2, so the technology is at level 1 here.
	EXPECT_EQ(readLabel("ttfNextAdd"), "+4%");
}

TEST_P(OwnGuildPictureTest, ExplanationsOfTechnologies)
{
	openScreen<UnionTechUI>();
	openScreen<UnionTechAbout>();
	savePicture("technology_rules");
	UnionTechAbout::closeDlg();

	constexpr int LEVEL = 3;
	// The result is dereferenced below, so the configuration must have a coin technology of level
	// 3.
	const auto *coinTechnology = the<GuildCfg>().getSkill(UnionTechAddType::eCoin, LEVEL);
	openScreen<UnionTechDescUI>(GuildTech{*coinTechnology, LEVEL, {}});
	savePicture("technology_words");
	EXPECT_EQ(readLabel("ttfLevel"), "Lv3");
}

// ---------------------------------------------------------------- red packets

TEST_P(OwnGuildPictureTest, RedPacketsAreSent)
{
	sendRedPackets();
	openScreen<GuildRedPacketUI>();
	savePicture("packets");
	EXPECT_TRUE(findVisibleNode("sprNotice")) << "the player can open packets";

	openScreen<GuildRedPacketSendUI>();
	savePicture("packet_send");
	// Three packets per day minus the two from sendRedPackets() leaves one.
	EXPECT_EQ(readLabel("ttfTimesInfo"), "1/3") << "remaining packets of this day";

	openScreen<GuildRedPacketAboutUI>();
	savePicture("packet_rules");
}

TEST_P(OwnGuildPictureTest, RedPacketIsOpened)
{
	sendRedPackets();
	openScreen<GuildRedPacketListUI>();
	savePicture("packet_list");
	EXPECT_EQ(findList("nodeRedPacketList").get_total_cell(), 2);

	tap("btnGrab");
	waitForScreen<GuildRedPacketResultUI>();
	savePicture("packet_won");
	// The size of the share isn't known beforehand. It is read once here, and the list and the
	// details must then show the same number.
	const std::string share = readLabel("ttfMoney");
	GuildRedPacketResultUI::closeDlg();
	// Goes on only when the list is the single window left, so that the next tap and label belong
	// to it and not to the closing result.
	ASSERT_TRUE(wait([this] { return the<UIMgr>().getShowingDlgs().size() == 1; }));

	tap("Tab2");
	tick();
	savePicture("packet_taken");
	EXPECT_EQ(readLabel("ttfMyMoney"), share);

	tap("btnDetail");
	waitForScreen<GuildRedPacketDetailUI>();
	savePicture("packet_shares");
	EXPECT_EQ(readRow("nodeDetailList", 1, "ttfGold"), share);
}
