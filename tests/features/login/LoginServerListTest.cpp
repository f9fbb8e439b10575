/*
 * Covers the list of game servers from the operator's text to the login on the chosen server. The
 * first part works on the screen: the account is typed, the list is requested from the fake
 * operator site, and rows are tapped by group and position. The second part passes texts directly
 * to parseServerList, which yields either a complete list with a default server or nothing. The
 * last test checks how servers are put into groups of ten, and the rows used in the first part
 * rest on this order.
 */
#include "Shown.h"
#include "engine/EditBox.h"
#include "features/login/ChooseServerUI.h"
#include "features/login/LoginController.h"
#include "features/login/LoginTest.h"
#include "features/role/RoleController.h"

namespace {
const Shown servers([] {
	ChooseServerUI::showDlg(
		std::make_shared<ServerList>(*parseServerList(OperatorSite(1).answer("/login_info.php").body)));
});
}

// ---------------------------------------------------------------- choosing a server

// The login screen, with the list of all game servers.
class LoginServerListTest : public LoginTest {
protected:
	LoginServerListTest()
	{
		openLogin();
		// The list belongs to an account, so one has to be typed before any test asks for it.
		typeText(ACCOUNT);
	}
	void openServerList()
	{
		tap("ttfZoneInfo");
		ASSERT_TRUE(wait([] { return ChooseServerUI::getBuiltInstance(); }));
		tick(0.5); // the new screen ignores taps at first
	}
	// The result is 0 as long as no server is chosen.
	static int chosenServer() { return the<LoginController>().get_login_sn().value_or(0); }

	// The newest group comes first: with server 39 in the list, row 1 holds 31 to 40 and row 2
	// holds 21 to 30.
	enum Group { SERVERS_21_TO_30 = 2 }; // rows of the list of all groups
};

TEST_F(LoginServerListTest, FirstRecommendedServerIsPreselected)
{
	openServerList();
	EXPECT_EQ(chosenServer(), 39);
	EXPECT_EQ(findList("nodeAllServerGroup").get_total_cell(), 4);
}

TEST_F(LoginServerListTest, OnlyOneGroupIsSelectedInAllLists)
{
	openServerList();
	// Selects a row in another list first, so there is a selection that the next tap has to
	// remove.
	tapRow("nodeHistoryGroup", 1);
	tapRow("nodeAllServerGroup", SERVERS_21_TO_30);
	EXPECT_EQ(selectedRows("nodeAllServerGroup"), std::vector{int(SERVERS_21_TO_30)});
	EXPECT_TRUE(selectedRows("nodeHistoryGroup").empty());
	EXPECT_TRUE(selectedRows("nodeRecommendGroup").empty());
}

TEST_F(LoginServerListTest, PlayerEntersTheChosenServer)
{
	openServerList();
	tapRow("nodeAllServerGroup", SERVERS_21_TO_30);
	// Within a group the numbers rise, so row 1 of 21 to 30 is server 21, and row 4 in the next
	// test is server 24.
	tapRow("nodeServers", 1);
	pressKey("return");
	ASSERT_TRUE(reachesPhase(LoginPhase::Creating));
	EXPECT_EQ(server().lastReceived<LogIn>()->sn, 21);
	EXPECT_EQ(the<RoleController>().getServerName(), "21区 灯影城");
	EXPECT_TRUE(wait([] { return !ChooseServerUI::getInstance(); }));
}

TEST_F(LoginServerListTest, ServerUnderMaintenanceCannotBeEntered)
{
	openServerList();
	tapRow("nodeAllServerGroup", SERVERS_21_TO_30);
	tapRow("nodeServers", 4);
	EXPECT_EQ(chosenServer(), 24);
	// Counted before the attempt, because opening the list has already caused requests. Exactly
	// one more is expected once the alert is confirmed.
	const size_t requestsBefore = http->requests.size();
	pressKey("return");
	EXPECT_EQ(alertText(), text("login.server_under_maintain"));
	EXPECT_EQ(server().countReceived<LogIn>(), 0);

	tapAlertButton("btnOk");
	EXPECT_TRUE(wait([&] { return http->requests.size() == requestsBefore + 1; }))
		<< "the server may be open by now, so the list is requested again";
}

TEST_F(LoginServerListTest, FailedServerListCanBeRequestedAgain)
{
	// Three ways to fail: no HTTP status at all, an error status, and a successful reply that
	// isn't a server list. All must lead to the same offer to retry.
	for(const OperatorSite::Page &badPage : {OperatorSite::Page{0}, {500}, {200, "<html>"}}) {
		SCOPED_TRACE(std::to_string(badPage.status) + badPage.body);
		site.replacedPages["/login_info.php"] = badPage;
		tap("ttfZoneInfo");
		EXPECT_TRUE(waitForAlert("login.retry_get_login_info"));

		// The site must work again before the retry is tapped, as the tap sends the new request.
		site.replacedPages.clear();
		tapAlertButton("btnOk");
		EXPECT_TRUE(wait([] { return ChooseServerUI::getBuiltInstance(); }));

		ChooseServerUI::closeDlg();
		tick(0.5);
		// Each account has its own server list.
		auto &accountBox = *the<Theatre>().stage()->find<EditBox>("editAccount");
		// The status makes the name differ from the previous one, so the next round has to request
		// a list instead of using the one just loaded.
		accountBox.setText(ACCOUNT + std::to_string(badPage.status));
	}
}

// ---------------------------------------------------------------- the operator's text

TEST(LoginServerListTextTest, ServersAndGroupsAreRead)
{
	const Runtime run;
	// The keys 7 and 8 differ from the sn values 1 and 2, so a mix-up of the two would show. From
	// the recent servers 5, 8, 7 the unknown 5 is dropped. Then 8 comes first and becomes the
	// default, with sn 2, although 7 is the recommended one.
	const auto list = parseServerList("return {recent={5, 8, 7}, recommend={7}, servers={"
									  "[7]={sn=1,name='a',state=0,host='h',port=1}, "
									  "[8]={sn=2,name='b',state=0,host='h',port=1}}} -- the end");
	ASSERT_TRUE(list);
	EXPECT_EQ(list->recent, (std::vector{8, 7})) << "recent servers that no longer exist are left out";
	EXPECT_EQ(list->getDefaultServer().sn, 2);
	EXPECT_TRUE(list->servers.at(7).is_recommend);
	EXPECT_FALSE(list->servers.at(8).is_recommend);
}

TEST(LoginServerListTextTest, ListWithoutADefaultServerIsInvalid)
{
	const Runtime run;
	const auto parseList = [](const std::string &recent, const std::string &recommended) {
		return parseServerList("return {recent={" + recent + "}, recommend={" + recommended +
							   "}, servers={[8]={sn=1,name='a',state=0,host='h',port=1}}}");
	};
	// A recent server is enough for a default. The last case fails although the recent server 8
	// exists, so an unknown recommended server makes the whole list invalid.
	EXPECT_TRUE(parseList("8", ""));
	EXPECT_FALSE(parseList("5", "")) << "the recent server doesn't exist";
	EXPECT_FALSE(parseList("8", "5")) << "the recommended server doesn't exist";
}

TEST(LoginServerListTextTest, InvalidServersAndTextsAreRejected)
{
	const Runtime run;
	const auto parseServer = [](const std::string &server) {
		return parseServerList("return {recent={8}, recommend={8}, servers={[8]={" + server + "}}}");
	};
	// The complete entry must pass first. This shows that the texts below are rejected for their
	// changed field and not for the frame around them.
	ASSERT_TRUE(parseServer("sn=1,name='a',state=0,host='h',port=1"));
	// Each entry breaks one rule: missing fields, an unknown state, ports just outside of 1 to
	// 65535, a number with a fraction, and values of the wrong type.
	for(const char *badServer : {"", "sn=1,name='a',state=4,host='h',port=1", "sn=1,name='a',state=0,host='h',port=0",
								 "sn=1,name='a',state=0,host='h',port=65536", "sn=1.5,name='a',state=0,host='h',port=1",
								 "sn='1',name='a',state=0,host='h',port=1", "sn=1,name='a',state=0,host=7,port=1"})
		EXPECT_FALSE(parseServer(badServer)) << badServer;
	// The text has the form of a Lua chunk but must be exactly one returned table with all parts.
	// A function call such as os.exit has to be rejected, not carried out.
	for(const char *badText : {"", "return 5", "return {recent={1}}", "return os.exit()", "return {} return {}"})
		EXPECT_FALSE(parseServerList(badText)) << badText;
}

TEST(LoginServerGroupsTest, GroupsHaveTenServersAndTheNewestComesFirst)
{
	const Runtime run;
	ServerList list;
	// 25 servers fill two groups and half of a third. The incomplete group is still named after
	// its full range, 21-30, and its servers keep their rising order.
	for(int id = 1; id <= 25; id++)
		list.servers[id] = {};
	const auto groups = groupServersByTens(list);
	ASSERT_EQ(groups.size(), 3u);
	EXPECT_EQ(groups[0].name, "21-30");
	EXPECT_EQ(groups[0].zone_list, (std::vector{21, 22, 23, 24, 25}));
	EXPECT_EQ(groups[2].name, "1-10");
}
