#include "AlertHand.h"
#include "Shown.h"
#include "TextsIn.h"
#include "core/Enums.h"
#include "core/MultiLang.h"
#include "engine/EditBox.h"
#include "features/GrownTest.h"
#include "features/chat/TwoClients.h"
#include "features/guild/GuildController.h"
#include "features/guild/GuildPosts.h"
#include "features/guild/UnionApplyList.h"
#include "features/guild/UnionAppointo.h"
#include "features/guild/UnionCreateUI.h"
#include "features/guild/UnionDonateUI.h"
#include "features/guild/UnionListUI.h"
#include "features/guild/UnionTechDialogs.h"
#include "features/guild/UnionUI.h"
#include "features/mall/Offer.h"
#include "features/pack/PackController.h"
#include "features/redpacket/GuildRedPacketDialogs.h"
#include "features/redpacket/GuildRedPacketListUI.h"
#include "features/redpacket/GuildRedPacketSendUI.h"
#include "features/redpacket/RedPacketController.h"
#include "features/role/RoleController.h"
#include "gameserver/Company.h"
#include "gameserver/Guilds.h"
#include "gameserver/Mail.h"
#include "ui/Functions.h"
#include "ui/Screens.h"
#include "ui/UIMgr.h"

namespace {
const Shown techs([] { UnionTechUI::showDlg(); });
const Shown packets([] { GuildRedPacketListUI::showDlg(); });
const Shown create([] { UnionCreateUI::showDlg(); });
const Shown appoint([] { UnionAppointo::showDlg(DATA_GUILD_MEMBER{.name = "阿九", .position = 3}); });
const Shown raise([] { UnionTechUpgradeUI::showDlg(GuildTech{}); });
const Shown describe([] { UnionTechDescUI::showDlg(GuildTech{}); });
const Shown explain([] { UnionTechAbout::showDlg(); });
const Shown send([] { GuildRedPacketSendUI::showDlg(); });
const Shown rules([] { GuildRedPacketAboutUI::showDlg(); });
const Shown shares([] { GuildRedPacketDetailUI::showDlg(ObjId(1)); });
const Shown won([] { GuildRedPacketResultUI::showDlg(28); });
// Declared last and therefore shown first, because the other screens need a guild. This guild accepts everybody.
const Shown home([] {
	constexpr ObjId OPEN_GUILD{5011};
	the<GuildController>().apply_join_guild(OPEN_GUILD);
	UnionUI::showDlg();
});

const GuildRecord &guildRecord()
{
	return guild().getPlayerUnionInfo();
}

void enterText(Node *box, const std::string &words)
{
	auto *line = dynamic_cast<EditBox *>(box);
	ASSERT_TRUE(line);
	line->focus();
	line->setText(words);
	line->loseFocus();
}

class GuildTest : public Grown<GameTest> {
protected:
	GuildTest()
	{
		guild().create_guild("长明盟");
		tick(1);
		the<UIMgr>().closeAllDlg();
		serverGuild().joinRule = Guild::NOBODY;
		serverGuild().applications.clear();
		guild().query_apply_num();
		tick(0.5);
	}
	Guild &serverGuild() { return *Guild::of(player()); }
	void showScreen(const char *screen)
	{
		the<Screens>().show(screen);
		ASSERT_TRUE(wait([=] { return the<Screens>().findScreen(screen); }));
		tick(0.5);
	}
	// A member record as the server would send it.
	DATA_GUILD_MEMBER makeMember(int id, int post, int secondsOffline = 0) const
	{
		return {
			.id = ObjId(id), .name = "某人", .lv = 30, .position = uint8_t(post), .last_login_time = secondsOffline};
	}
	void receiveMembers(std::vector<DATA_GUILD_MEMBER> others, int ownPost)
	{
		auto self = makeMember(0, ownPost);
		self.id = player().id;
		others.push_back(self);
		player().push(GuildMembers{others});
		tick(0.1);
	}
	bool isVisible(const char *name) { return findVisibleNode(name); }
	// Whether a message on the screen contains this text.
	static bool isTextVisible(const std::string &text)
	{
		return collectTexts(*the<Theatre>().stage()).find(text) != std::string::npos;
	}
	void typeText(const char *box, const std::string &words) { enterText(findVisibleNode(box), words); }
	template <class Asked> int countRequests() { return server().countReceived<Asked>(); }
};

// Two clients in the same town. Both players have the level for a guild.
class GuildTwoClientsTest : public TwoClientsTest {
protected:
	GuildTwoClientsTest()
	{
		constexpr int LEVEL = 36, GOLD = 32, COINS = 33, PURSE = 1000000;
		for(auto &player : server().onlinePlayers()) {
			auto &role = player->role.ga;
			role.lv = 42;
			role.gold = role.coin = PURSE;
			player->push(HeroAttributesChanged{{{LEVEL, role.lv}, {GOLD, PURSE}, {COINS, PURSE}}});
		}
		tickBoth(2);
	}
	Player &currentPlayer() { return *server().findPlayerByName(the<RoleController>().get_name()); }
	void showScreen(const char *screen)
	{
		the<UIMgr>().closeAllDlg();
		tick(0.5);
		the<Screens>().show(screen);
		tick(1);
	}
	void typeText(const char *box, const std::string &words) { enterText(findVisibleNode(box), words); }
	static int ownPost() { return guild().getOwnPost(); }
	// Taps the row of the player with this name.
	void tapRowOfPlayer(const std::string &place, const std::string &name)
	{
		auto &rows = findList(place);
		for(int i = 1; i <= rows.get_total_cell(); i++)
			if(const auto *row = rows.get_item(i); row && row->layout().node<Label>("ttfName").text() == name)
				return tapRow(place, i);
		FAIL() << name;
	}

public:
	// The steps of the test. The founder does the first one, the second player the next, and so on in turns.
	void foundGuild();
	void applyToGuild();
	void acceptMember(); // accept the application, then appoint the new member
	void contribute(); // donate, worship and study a manual
	void sendGuildMessages(); // change the notice, send a mail to all members and a red packet
	void grabRedPacket();
	void dissolveGuild(); // the chief transfers the guild and leaves, then the last member dissolves it

private:
	std::string chiefName, memberName;
};
}

void GuildTwoClientsTest::foundGuild()
{
	chiefName = the<RoleController>().get_name();
	showScreen("UnionListUI");
	tap("btnCreate");
	tick(0.5);
	typeText("edtName", " 长明盟 ");
	tap("btnFound");
	ASSERT_TRUE(wait([] { return UnionUI::getBuiltInstance(); }));
	EXPECT_FALSE(UnionListUI::getInstance());
	EXPECT_EQ(readLabel("ttfUnionName"), "长明盟");
}

void GuildTwoClientsTest::applyToGuild()
{
	showScreen("UnionListUI");
	typeText("edtSearch", "长明");
	tap("btnSearch");
	tick(0.3);
	tapRow("nodeList", 1);
	EXPECT_EQ(readLabel("ttfChief"), chiefName);

	tap("btnApply");
	tick(0.2);
	tap("btnCancel"); // a quick second tap must not cancel the application
	tick(0.3);
	EXPECT_TRUE(findVisibleNode("btnCancel"));
	memberName = the<RoleController>().get_name();
}

void GuildTwoClientsTest::acceptMember()
{
	tick(0.3);
	EXPECT_TRUE(findVisibleNode("sprPizhun"));

	tap("btnAccept");
	tick(0.5);
	tapRowOfPlayer("nodeList", memberName);
	tap("btnAgree");
	tick(0.5);
	ASSERT_EQ(guildRecord().member_list.size(), 2u);

	UnionApplyList::closeDlg();
	tick(0.5);
	tap("btnTab3");
	tapRowOfPlayer("nodeUnionMemBg", memberName);
	tap("btnAppoint");
	tick(0.5);
	tap("btnPost3");
	tap("btnConfirm");
	tick(0.5);
	EXPECT_FALSE(UnionAppointo::getInstance());
}

void GuildTwoClientsTest::contribute()
{
	tick(0.5);
	EXPECT_TRUE(findVisibleNode("nodeMember")) << "the open list shows the new membership";
	EXPECT_FALSE(findVisibleNode("btnCancel"));
	EXPECT_EQ(the<RoleController>().get_guild_name(), "长明盟");

	showScreen("UnionUI");
	EXPECT_EQ(ownPost(), 3);
	EXPECT_FALSE(findVisibleNode("btnAccept"));

	showScreen("UnionDonateUI");
	tap("btnAddCoin");
	tap("btnAddCoin");
	tap("btnDonate");
	tick(0.5);
	EXPECT_FALSE(UnionDonateUI::getInstance());
	EXPECT_EQ(guildRecord().current_donate, 2);
	EXPECT_EQ(guildRecord().remain_donate_coin, 60000);

	showScreen("UnionGfUI");
	for(int times = 0; times < 4; times++) {
		tap(findList("nodeList").get_item(2)->layout().node("btnMoby"));
		tick(0.2);
		tap(findList("nodeList").get_item(2)->layout().node("btnMoby")); // a quick second tap is ignored
		tick(0.5);
	}

	EXPECT_EQ(server().countReceived<WorshipInGuild>(), 3) << "the player can worship only three times a day";
	EXPECT_EQ(readLabel("ttfRemainTimes"), "今日还可供奉0次");
	EXPECT_EQ(guildRecord().current_donate, 2 + 3 * 60);

	showScreen("UnionTechUI");
	EXPECT_FALSE(findVisibleNode("btnAdd")) << "only the chief can upgrade manuals";

	tap(findList("nodeList").get_item(1)->layout().node("btnGet"));
	tick(0.3);
	EXPECT_EQ(guild().getCurTechPerByType(UnionTechAddType::eCoin), 2);
	EXPECT_EQ(guildRecord().current_donate, 2 + 3 * 60 - 40);
}

void GuildTwoClientsTest::sendGuildMessages()
{
	showScreen("UnionUI");
	typeText("edtNotice", "今夜戌时，城门口集合。");
	tick(0.3);
	EXPECT_EQ(readLabel("ttfMainNotice"), "今夜戌时，城门口集合。");

	showScreen("UnionMailUI");
	typeText("edtTitle", "集合");
	tap("btnSend");
	EXPECT_EQ(server().countReceived<SendGuildMail>(), 0) << "a mail without text isn't sent";

	typeText("edtContent", "带足金疮药。");
	tap("btnSend");
	tick(0.3);
	showScreen("GuildRedPacketUI");
	tap("menuItemSendRedPacket");
	tick(0.5);
	typeText("editBoxNum", "3");
	tap("menuItemSendRedPacket");
	tick(0.5);
	EXPECT_FALSE(GuildRedPacketSendUI::getInstance());
	EXPECT_EQ(the<RoleController>().get_gold(), 1000000 - 100);
}

void GuildTwoClientsTest::grabRedPacket()
{
	tick(0.3);
	EXPECT_EQ(currentPlayer().data<MailBox>().mails.back().content, "带足金疮药。");
	EXPECT_EQ(the<RedPacketController>().get_available_redpacket_num(), 1);
	showScreen("GuildRedPacketListUI");
	const int goldBefore = the<RoleController>().get_gold();
	tap("btnGrab");
	ASSERT_TRUE(wait([] { return GuildRedPacketResultUI::getBuiltInstance(); }, 2));
	EXPECT_EQ(the<RoleController>().get_gold(), goldBefore + std::stoi(readLabel("ttfMoney")));
	EXPECT_EQ(the<RedPacketController>().get_available_redpacket_num(), 0);
}

void GuildTwoClientsTest::dissolveGuild()
{
	guild().dismiss_guild();
	tick(0.3);
	EXPECT_TRUE(the<RoleController>().get_guild_id()) << "a guild with two members can't be dissolved";

	showScreen("UnionUI");
	tap("btnTab3");
	tapRowOfPlayer("nodeUnionMemBg", memberName);
	tap("btnTransfer");
	tapAlertButton("btnOk");
	tick(0.3);
	EXPECT_EQ(ownPost(), 5);
	EXPECT_EQ(readLabel("ttfQuitOrDismiss"), text("union.state_quit"));

	tap("btnQuit");
	tapAlertButton("btnOk");
	tick(0.5);
	EXPECT_FALSE(the<RoleController>().get_guild_id());
	EXPECT_FALSE(UnionUI::getInstance());
	EXPECT_EQ(the<RedPacketController>().get_available_redpacket_num(), 0);

	switchClient();
	showScreen("UnionUI");
	EXPECT_TRUE(guild().isPlayerChief());

	tap("btnTab3");
	tap("btnQuit");
	tapAlertButton("btnOk");
	tick(0.5);
	EXPECT_FALSE(the<RoleController>().get_guild_id());
	for(auto &guild : guilds(server()))
		EXPECT_NE(guild->name, "长明盟");
}

// The two clients take turns: after each step the other one continues.
TEST_F(GuildTwoClientsTest, TwoPlayersRunGuildFromFoundingToDissolution)
{
	setLatency(0); // no latency, so that the second taps count as quick ones
	for(const auto step :
		{&GuildTwoClientsTest::foundGuild, &GuildTwoClientsTest::applyToGuild, &GuildTwoClientsTest::acceptMember,
		 &GuildTwoClientsTest::contribute, &GuildTwoClientsTest::sendGuildMessages, &GuildTwoClientsTest::grabRedPacket,
		 &GuildTwoClientsTest::dissolveGuild}) {
		(this->*step)();
		ASSERT_FALSE(HasFatalFailure());
		switchClient();
	}
}

TEST_F(GuildTest, ButtonsForAMemberDependOnBothPlayersGuildRanks)
{
	showScreen("UnionUI");
	tap("btnTab3");
	constexpr int SELF = 0;
	const struct {
		int ownPost, tappedPost;
		bool canTransfer, canManage;
	} cases[] = {{1, SELF, true, true}, {1, 2, true, true},		 {1, 6, true, true},
				 {2, SELF, true, true}, {2, 1, false, false},	 {2, 2, false, false},
				 {2, 3, false, true},	{3, SELF, false, false}, {3, 6, false, false}};
	for(auto &testCase : cases) {
		SCOPED_TRACE(testing::Message() << testCase.ownPost << " on " << testCase.tappedPost);
		receiveMembers({makeMember(1, testCase.tappedPost ? testCase.tappedPost : 6)}, testCase.ownPost);
		// The higher post is listed first.
		const bool isTappedFirst =
			testCase.tappedPost == SELF ? testCase.ownPost < 6 : testCase.tappedPost <= testCase.ownPost;
		tapRow("nodeUnionMemBg", isTappedFirst ? 1 : 2);
		EXPECT_EQ(isVisible("nodeZhuanrang"), testCase.canTransfer);
		for(const char *name : {"nodeKickOut", "nodeAppointTo", "nodeMail"})
			EXPECT_EQ(isVisible(name), testCase.canManage) << name;
	}

	receiveMembers({makeMember(1, 6)}, 1);
	tapRow("nodeUnionMemBg", 1); // the player's own row
	for(const char *name : {"btnTransfer", "btnAppoint", "btnKick"})
		tap(name);
	EXPECT_FALSE(isAlertActive());
	EXPECT_FALSE(UnionAppointo::getInstance());

	tap("btnTab1");
	for(const int post : {1, 2, 3}) {
		receiveMembers({}, post);
		EXPECT_EQ(isVisible("btnLevel"), post < 3);
		EXPECT_EQ(isVisible("btnAccept"), post < 3);
		EXPECT_EQ(isVisible("edtNotice"), post == 1);
	}
}

TEST_F(GuildTest, ChiefCanDissolveGuildAfterKickingLastMember)
{
	joinGuild(Guild::of(player()), *bots(server()).front(), 6);
	showScreen("UnionUI");
	EXPECT_EQ(readLabel("ttfMainNum").substr(0, 2), "2/");

	tap("btnTab3");
	tapRow("nodeUnionMemBg", 2);
	tap("btnKick");
	tapAlertButton("btnOk");
	tick(0.5);
	EXPECT_EQ(readLabel("ttfMainNum").substr(0, 2), "1/");

	tap("btnQuit");
	tapAlertButton("btnOk");
	tick(0.5);
	EXPECT_FALSE(the<RoleController>().get_guild_id());
}

TEST_F(GuildTest, GuildsSurviveAServerRestart)
{
	constexpr int WEALTH = 350, BOT_POST = 3, WEEK = 7 * 86400;
	const int today = the<Days>().dayNumber();
	serverGuild().wealth = WEALTH;
	serverGuild().beast.calledOn = today;
	joinGuild(Guild::of(player()), *bots(server()).front(), BOT_POST);
	const std::string name = player().role.ga.name;

	player().line->disconnect();
	tick(0.1);
	the<WallClock>().advance(WEEK);
	const auto newServer = restartServer(server());
	Player &founder = *newServer->findPlayerByName(name);
	const auto guild = Guild::of(founder);
	ASSERT_TRUE(guild);
	EXPECT_EQ(guild->name, "长明盟");
	EXPECT_EQ(guild->wealth, WEALTH);
	EXPECT_EQ(guild->beast.calledOn, today) << "the guild could call the beast twice a day";
	EXPECT_EQ(guild->chief().player, &founder);
	EXPECT_GE(guild->chief().secondsOffline(), WEEK) << "nobody could ever impeach the chief";
	EXPECT_EQ(guildPost(*bots(*newServer).front()), BOT_POST);
}

TEST_F(GuildTest, BeastIsRefundedIfTheServerRestartsDuringTheHunt)
{
	constexpr int WEALTH = 100000;
	serverGuild().level = 2;
	serverGuild().wealth = WEALTH;
	guild().call_guildboss();
	tick(0.2);
	ASSERT_LT(serverGuild().wealth, WEALTH);

	player().line->disconnect();
	const auto newServer = restartServer(server());
	EXPECT_EQ(Guild::of(*newServer->findPlayerByName(player().role.ga.name))->wealth, WEALTH);
}

TEST_F(GuildTest, ChiefCanBeImpeachedAfterAWeekOffline)
{
	constexpr int WEEK = 7 * 86400;
	showScreen("UnionUI");
	const struct {
		int ownPost, secondsOffline;
		const char *expectedText;
		bool canImpeach;
	} cases[] = {{3, WEEK, "离线7天", false},	{3, WEEK + 1, "离线7天", true}, {6, 3599, "离线59分钟", false},
				 {6, 3600, "离线1小时", false}, {6, 86400, "离线1天", false},	{6, 0, "在线", false}};
	for(auto &testCase : cases) {
		SCOPED_TRACE(testCase.secondsOffline);
		tap("btnTab3");
		receiveMembers({makeMember(1, 1, testCase.secondsOffline)}, testCase.ownPost);
		EXPECT_EQ(findList("nodeUnionMemBg").get_item(1)->layout().node<Label>("ttfOnline").text(),
				  testCase.expectedText);
		tap("btnTab1");
		EXPECT_EQ(isVisible("btnTanhe"), testCase.canImpeach);
	}

	receiveMembers({}, 3); // a guild without a chief
	EXPECT_FALSE(guild().checkCanTanhe());
}

TEST_F(GuildTest, DonationIsLimitedByCoinsAndDailyLimit)
{
	const struct {
		int ownedCoins, allowedCoins, donatedCoins;
	} cases[] = {{50000, 100000, 40000}, {100000, 30000, 20000}, {10000, 100000, 0}};
	for(auto &testCase : cases) {
		guild().guild_data.remain_donate_coin = testCase.allowedCoins;
		the<RoleController>().getRoleInfo().coin = testCase.ownedCoins;
		showScreen("UnionDonateUI");
		tap("btnSubCoin");
		EXPECT_EQ(readLabel("ttfAmountCoin"), "0");

		for(int times = 0; times < 4; times++)
			tap("btnAddCoin");
		EXPECT_EQ(readLabel("ttfAmountCoin"), std::to_string(testCase.donatedCoins));
		EXPECT_EQ(readLabel("ttfGainCoin"), "+" + std::to_string(testCase.donatedCoins / 20000));

		tap("btnDonate");
		tick();
		EXPECT_EQ(server().lastReceived<DonateCoinsToGuild>()->coin, testCase.donatedCoins);

		UnionDonateUI::closeDlg();
		tick(0.5);
	}
}

TEST_F(GuildTest, SecondTapBeforeReplyPaysNothing)
{
	const auto &attributes = player().role.ga;
	const int coins = attributes.coin, gold = attributes.gold;
	serverGuild().wealth = 1000000;
	for(int tap = 0; tap < 2; tap++) {
		guild().donate_coin(20000);
		guild().union_gongfeng(2);
		guild().upgrade_guild();
		the<RedPacketController>().send_red_packet(100, 10);
	}

	tick(0.5);
	EXPECT_EQ(attributes.coin, coins - 20000);
	EXPECT_EQ(attributes.gold, gold - 20 - 100);
	EXPECT_EQ(serverGuild().level, 2);
}

TEST_F(GuildTest, GuildListHasPagesAndSearch)
{
	showScreen("UnionListUI");
	const int requestsBefore = countRequests<RequestGuildList>();
	tap("btnPrev");
	EXPECT_EQ(countRequests<RequestGuildList>(), requestsBefore);

	tap("btnNext");
	tick(0.2);
	EXPECT_EQ(readLabel("ttfPage"), "2/2");
	EXPECT_EQ(findList("nodeList").get_total_cell(), 5);

	tap("btnNext");
	EXPECT_EQ(countRequests<RequestGuildList>(), requestsBefore + 1);

	typeText("edtSearch", "铁马");
	tap("btnSearch");
	tick(0.2);
	EXPECT_EQ(findList("nodeList").get_total_cell(), 1);
	EXPECT_EQ(readLabel("ttfChosen"), "") << "no guild is selected after a search";

	tap("btnPrev");
	EXPECT_EQ(countRequests<RequestGuildList>(), requestsBefore + 1);

	typeText("edtSearch", "");
	tap("btnSearch");
	tick(0.2);
	EXPECT_EQ(readLabel("ttfPage"), "2/2");

	tap("btnPrev");
	tick(0.2);
	EXPECT_EQ(readLabel("ttfPage"), "1/2");
	EXPECT_FALSE(findVisibleNode("btnApply")) << "a member can't apply to other guilds";
}

TEST_F(GuildTest, PlayerCanApplyToAtMostTenGuilds)
{
	GuildList page{1, 1};
	for(int rank = 1; rank <= 11; rank++)
		page.guild_infos.push_back({.rank = int16_t(rank),
									.guild_id = ObjId(rank),
									.num_limit = 30,
									.apply_state = uint8_t(rank < 10 ? 2 : 1)});
	player().push(page);
	tick(0.1);
	server().answer<SendGuildApplication>([](Player &, const SendGuildApplication &request) {
		return GuildApplicationSent{0, request.guild_id, "<b>甲</b>"};
	});
	for(const int rank : {10, 11}) {
		for(int tap = 0; tap < 2; tap++)
			guild().apply_join_guild(ObjId(rank));
		tick(0.1);
		EXPECT_TRUE(isTextVisible(rank == 10 ? "已向<b>甲</b>递交入盟申请" : text("union.apply_max_num")));
		tick(5);
	}

	EXPECT_EQ(countRequests<SendGuildApplication>(), 1);
	EXPECT_EQ(guild().getUnionList().at(10).apply_state, GuildController::APPLIED);
	EXPECT_EQ(guild().getUnionList().at(11).apply_state, GuildController::MAY_APPLY);
}

// Otherwise the chief would pay for a different level than the one shown.
TEST_F(GuildTest, UpgradeDialogShowsTheLevelAfterAPendingUpgrade)
{
	serverGuild().skills[UnionTechAddType::eCoin] = 1;
	serverGuild().level = 5;
	serverGuild().wealth = 1'000'000;
	showScreen("UnionTechUI");
	setLatency(0.5);
	guild().upgrade_skill(UnionTechAddType::eCoin);
	tap("btnAdd");
	tick(0.5);
	EXPECT_EQ(readLabel("ttfLevel"), "Lv1");

	tick(0.7);
	ASSERT_TRUE(UnionTechUpgradeUI::getBuiltInstance());
	EXPECT_EQ(UnionTechUpgradeUI::getBuiltInstance()->node<Label>("ttfLevel").text(), "Lv2");
}

TEST_F(GuildTest, ExpiredManualCanBeStudiedAgain)
{
	setLatency(0); // no latency, because the test counts seconds
	serverGuild().skills[UnionTechAddType::eExp] = 0;
	serverGuild().skills[UnionTechAddType::eVitality] = 5;
	guild().query_guild_skill();
	tick(0.1);
	guild().guild_data.player_skills = {{UnionTechAddType::eCoin, 1, 3}};
	player().push(GuildTechnologies{guild().guild_data.guild_skills, guild().guild_data.player_skills});
	server().answer<RequestGuildTechnologies>([](Player &, const RequestGuildTechnologies &) {
		return GuildTechnologies{{{1, 2}, {2, 0}, {3, 1}, {4, 5}}, {{1, 1, 3}}};
	});
	showScreen("UnionTechUI");
	const auto cell = [this](int i) -> Layout & { return findList("nodeList").get_item(i)->layout(); };
	EXPECT_EQ(cell(1).node<Label>("ttfTime").text(), "剩余：00:00:03");
	EXPECT_FALSE(cell(1).node("nodeStudy").visible());
	EXPECT_EQ(cell(2).node<Label>("ttfNotOpen").text(), "联盟1级开启");
	EXPECT_FALSE(cell(2).node("nodeOpen").visible());

	tap(cell(4).node("btnAdd"));
	tick(0.3);
	EXPECT_FALSE(UnionTechUpgradeUI::getInstance()) << "a manual of the highest level can't be upgraded";

	tick(1);
	EXPECT_EQ(cell(1).node<Label>("ttfTime").text(), "剩余：00:00:02");
	tick(2.1);
	EXPECT_TRUE(cell(1).node("nodeStudy").visible()) << "the manual has expired";

	server().answer<LearnGuildTechnology>([](Player &, const LearnGuildTechnology &request) {
		return GuildTechnologyLearned{0, request.skill_id, 2, 60, 10};
	});
	tap(cell(1).node("btnGet"));
	tick(0.2);
	EXPECT_EQ(guild().getCurTechPerByType(UnionTechAddType::eCoin), 4) << "the effect has the guild's current level";

	tap(cell(1).node("btnAdd"));
	tick(0.5);
	EXPECT_EQ(readLabel("ttfNextAdd"), "+6%");
	EXPECT_EQ(readLabel("ttfRequiredLv"), "3级");
}

TEST_F(GuildTest, WelfareCanBeClaimedOnceADay)
{
	EXPECT_FALSE(the<Functions>().isIconMarked(FunctionIDS::Union)) << "the player can't pay for it yet";
	*currencyAmount(player(), RewardType::eGuildDonate) = 60;
	guild().query_basic_info();
	tick(0.1);
	EXPECT_TRUE(the<Functions>().isIconMarked(FunctionIDS::Union));

	showScreen("UnionWelfareUI");
	tap("btnGet");
	tick(0.3);
	EXPECT_EQ(readLabel("ttfGet"), "已领取");
	EXPECT_FALSE(isDialogButtonEnabled("btnGet"));
	EXPECT_EQ(readLabel("ttfDonate"), std::to_string(60 - 50 + 20));
	EXPECT_FALSE(the<Functions>().isIconMarked(FunctionIDS::Union));
}

TEST_F(GuildTest, DailyLimitsResetAtMidnight)
{
	the<Days>().setDayLength(10);
	const auto advanceToMidnight = [this] {
		the<WallClock>().advance(the<Days>().realSecondsUntil(0) + 0.1);
		tick(0.5);
	};

	const auto useUpLimitsAndShow = [this](const char *screen) {
		player().dailyData<GuildDay>() = {.donatedCoins = 100000, .worships = 3, .welfareClaimed = true};
		guild().query_basic_info();
		tick(0.1);
		showScreen(screen);
	};

	useUpLimitsAndShow("UnionWelfareUI");
	EXPECT_FALSE(isDialogButtonEnabled("btnGet"));

	advanceToMidnight();
	EXPECT_TRUE(isDialogButtonEnabled("btnGet"));
	useUpLimitsAndShow("UnionDonateUI");
	EXPECT_EQ(readLabel("ttfRemainCoin"), text("union.remain_coin", 0));

	advanceToMidnight();
	EXPECT_EQ(readLabel("ttfRemainCoin"), text("union.remain_coin", 100000));

	useUpLimitsAndShow("UnionGfUI");
	const auto mayWorship = [this] { return dynamic_cast<MenuItem &>(*findVisibleNode("btnMoby")).isEnabled(); };
	EXPECT_FALSE(mayWorship());

	advanceToMidnight();
	EXPECT_TRUE(mayWorship());
}

TEST_F(GuildTest, AllGuildScreensCloseWhenMembershipEnds)
{
	leaveGuild(player());
	for(const char *coveringScreen : {"UnionDonateUI", "UnionTechUI", "GuildBossUI", "GuildRedPacketListUI"}) {
		joinGuild(guilds(server()).front(), player(), 4);
		tick(0.1);
		showScreen("UnionUI");
		showScreen(coveringScreen);
		EXPECT_EQ(the<UIMgr>().getShowingDlgs().size(), 2u) << coveringScreen;
		leaveGuild(player());
		EXPECT_TRUE(wait([] { return the<UIMgr>().getShowingDlgs().empty(); })) << coveringScreen;
	}
}

TEST_F(GuildTest, RedPacketsAreSortedIntoTabs)
{
	using namespace RedPacketState;
	const auto packet = [this](int id, RedPacketState::Value state, bool own, int left = 3) {
		return DATA_RED_PACKET{.id = ObjId(id),
							   .sender_id = own ? player().id : ObjId(7),
							   .sender_name = "甲",
							   .num_limit = 5,
							   .left_num = left,
							   .state = state,
							   .timestamp = id,
							   .left_time = 93784};
	};

	server().answer<RequestRedPackets>([=](Player &, const RequestRedPackets &) {
		return RedPacketList{{packet(1, REDPACKET_STATE_GRABABLE, true), packet(2, REDPACKET_STATE_GRABABLE, false, 0),
							  packet(3, REDPACKET_STATE_GRABBED, false), packet(4, REDPACKET_STATE_NOT_GRAB, true),
							  packet(5, REDPACKET_STATE_EXPIRED, true), packet(6, REDPACKET_STATE_EXPIRED, false),
							  packet(7, REDPACKET_STATE_GRABBED, true), packet(8, REDPACKET_STATE_GRABBED, false)}};
	});
	showScreen("GuildRedPacketListUI");
	EXPECT_EQ(readLabel("ttfLeftTime"), "剩余1天2小时3分钟");
	EXPECT_TRUE(findVisibleNode("btnDetail")) << "the newest packet is empty";

	tapRow("nodeRedPacketList", 2);
	EXPECT_TRUE(findVisibleNode("btnGrab"));

	for(auto [tab, rows] : {std::pair("Tab2", 4), {"Tab3", 3}, {"Tab1", 2}}) {
		tap(tab);
		EXPECT_EQ(findList("nodeRedPacketList").get_total_cell(), rows) << tab;
	}

	for(const int id : {1, 2})
		player().push(RedPacketNews{packet(id, REDPACKET_STATE_GRABBED, false)});
	tick(0.1);
	EXPECT_FALSE(isDialogButtonEnabled("btnGrab")) << "the selected packet is empty";
	EXPECT_EQ(readLabel("ttfTotalNum"), "0");
}

TEST_F(GuildTest, OldRedPacketsAreRemovedFromTheList)
{
	leaveGuild(player());
	joinGuild(guilds(server()).front(), player(), 4); // the officers of this guild send red packets now and then
	const auto packetCount = std::make_shared<size_t>();
	the<GameSocket>().on<RedPacketList>(
		[packetCount](const RedPacketList &list) { *packetCount = list.red_packets.size(); });
	const auto countAfterDays = [&](int days) {
		the<WallClock>().advance(days * 86400 + 1);
		tick(0.2);
		redPackets().query_info();
		tick(0.2);
		return *packetCount;
	};

	const size_t countAfterOneDay = countAfterDays(1);
	EXPECT_GT(countAfterOneDay, 0u);
	EXPECT_EQ(countAfterDays(3), countAfterOneDay) << "old packets are removed from the list";
}

TEST_F(GuildTest, RedPacketsSurviveAServerRestart)
{
	redPackets().send_red_packet(300, 10);
	tick(0.2);
	player().line->disconnect();
	const auto newServer = restartServer(server());
	the<GameSocket>().connect();
	ASSERT_TRUE(wait([&] { return !newServer->onlinePlayers().empty(); }));
	redPackets().query_info();
	tick(0.2);
	EXPECT_EQ(redPackets().remainTimes(), 2) << "the packet still counts for the daily limit";
	const auto sentPackets = redPackets().get_redpackets_sent_by_me();
	ASSERT_EQ(sentPackets.size(), 1u);

	const int goldBefore = newServer->onlinePlayers()[0]->role.ga.gold;
	redPackets().grab_red_packet(sentPackets[0].id);
	tick(0.2);
	EXPECT_GT(newServer->onlinePlayers()[0]->role.ga.gold, goldBefore);
}

TEST_F(GuildTest, LongestNameDoesNotOverlapTheRedPacketShare)
{
	server().answer<RequestRedPacketShares>([](Player &, const RequestRedPacketShares &) {
		return RedPacketShares{ObjId(1), {{"WanderingSwordsman", 5}}}; // eighteen letters
	});
	GuildRedPacketDetailUI::showDlg(ObjId(1));
	tick(0.5);
	Layout &row = findList("nodeDetailList").get_item(1)->layout();
	EXPECT_LT(row.node("ttfName").boundsInParent().right(), row.node("sprGold").boundsInParent().x);
}

TEST_F(GuildTest, LatinGuildNameStaysOnOneLine)
{
	serverGuild().name = "WanderingSwordsmen";
	showScreen("UnionUI");
	const Size nameSize = findVisibleNode("ttfUnionName")->size();
	EXPECT_GT(nameSize.width, 5 * nameSize.height) << "the letters stand in one line";
}

TEST_F(GuildTest, RedPacketWithInvalidAmountIsNotSent)
{
	const struct {
		const char *money;
		bool sent;
	} cases[] = {{"", false}, {"一百", false},		{"4294967396", false},
				 {"0", true}, {"2147483647", true}, {"-2.5", true}};
	for(auto &testCase : cases) {
		GuildRedPacketSendUI::showDlg();
		tick(0.5);
		const int requestsBefore = countRequests<SendRedPacket>();
		typeText("editBoxMoney", testCase.money);
		tap("menuItemSendRedPacket");
		tick(0.1);
		EXPECT_EQ(countRequests<SendRedPacket>() - requestsBefore, testCase.sent) << testCase.money;

		GuildRedPacketSendUI::closeDlg();
		tick(0.5);
	}
}

TEST_F(GuildTest, ShopPurchaseCostsContribution)
{
	*currencyAmount(player(), RewardType::eGuildDonate) = 1260;
	the<Screens>().show("MallUI", {.number = MallType::TypeUnionMall});
	tick(0.5);
	EXPECT_EQ(static_cast<Label *>(findVisibleNode("nodeCurrency2")->findChild(2))->text(), "1260");
	guild().buy_union_mall_good(guild().getUnionMall().begin()->first, 1);
	tick(0.2);
	EXPECT_LT(guildRecord().current_donate, 1260);
	EXPECT_EQ(static_cast<Label *>(findVisibleNode("nodeCurrency2")->findChild(2))->text(),
			  std::to_string(guildRecord().current_donate));
}

TEST_F(GuildTest, RenamingNeedsACardAndAValidName)
{
	const auto rename = [this](const std::string &name) {
		the<PackController>().change_guild_name(ObjId(9), name);
		tick(0.3);
		return serverGuild().name;
	};
	EXPECT_EQ(rename("灯社"), "长明盟") << "the player has no card";

	putIntoBag(player(), CHANGE_GUILD_NAME_BASE_GOODS_ID, 1);
	EXPECT_EQ(rename(""), "长明盟");
	EXPECT_EQ(rename("七个字的联盟名"), "长明盟");
	EXPECT_EQ(rename("灯社"), "灯社");
	EXPECT_EQ(player().data<Bag>().count(CHANGE_GUILD_NAME_BASE_GOODS_ID), 0);
}

TEST_F(GuildTest, RefusalsShowTheirReason)
{
	*currencyAmount(player(), RewardType::eGold) = 50;
	constexpr ObjId NOBODY{999};
	const struct {
		std::function<void()> sendRequest;
		const char *reason;
	} cases[] = {{[] { guild().create_guild("乙盟"); }, "guild.scmd40001_ret_5"},
				 {[=] { guild().kickout_guild(NOBODY); }, "guild.scmd40006_ret_2"},
				 {[] { guild().quit_guild(); }, "guild.scmd40007_ret_2"},
				 {[=] { guild().set_position(NOBODY, 2); }, "guild.scmd40009_ret_3"},
				 {[=] { guild().transfer_chief(NOBODY); }, "guild.scmd40010_ret_2"},
				 {[] { guild().donate_coin(120000); }, "guild.scmd40012_ret_2"},
				 {[] { guild().donate_gold(0); }, "guild.scmd40013_ret_3"},
				 {[] { guild().upgrade_guild(); }, "guild.scmd40014_ret_2"},
				 {[] { guild().impeach_chief(); }, "guild.scmd40015_ret_4"},
				 {[] { guild().take_welfare(); }, "guild.scmd40016_ret_2"},
				 {[] { guild().upgrade_skill(UnionTechAddType::eCoin); }, "guild.scmd40017_ret_3"},
				 {[] { guild().study_skill(UnionTechAddType::eCoin); }, "guild.scmd40018_ret_1"},
				 {[] { guild().union_gongfeng(3); }, "union.gongfeng_fail3"},
				 {[] { the<RedPacketController>().send_red_packet(5, 10); }, "redpacket.send_fail_ret_3"},
				 {[=] { the<RedPacketController>().grab_red_packet(NOBODY); }, "redpacket.grab_fail_ret_3"},
				 {[] { guild().set_position(the<RoleController>().getRoleID(), 2); }, "union.cannot_do_to_self"}};
	for(auto &testCase : cases) {
		testCase.sendRequest();
		tick(0.2);
		EXPECT_TRUE(isTextVisible(text(testCase.reason))) << testCase.reason;
		tick(5);
	}
	EXPECT_EQ(player().role.ga.gold, 50);
}
