/*
 * Checks the traffic between the game and the phone's native side in both directions, with a
 * recorder in place of the phone and an in-memory operator site in place of the network. Calls to
 * PlatformSdk end up as text in the recorder, in the form that the chosen platform gets. Events go
 * the other way, through handlePhoneEvent() or platform_sdk_iosCallback(), and lead to login
 * events, requests to the operator or further calls to the phone. Answers to requests arrive
 * during tick(), so a test has to tick before it looks at their results.
 */
#include "AlertHand.h"
#include "MemoryHttp.h"
#include "PhoneRecorder.h"
#include "app/GameMgr.h"
#include "app/PlatformSdk.h"
#include "app/phone/PhoneCallbacks.h"
#include "app/phone/PhoneEvents.h"
#include "app/phone/ReceiptUpload.h"
#include "config/GameCfg.h"
#include "core/MultiLang.h"
#include "core/WallClock.h"
#include "features/login/Session.h"
#include "features/system/AntiRevelController.h"
#include "gameserver/OperatorSite.h"
#include "ui/UiFiles.h"
#include "ui/WidgetTest.h"

namespace {
using Calls = std::vector<std::string>;

class PhoneTest : public WidgetTest {
protected:
	PhoneTest()
	{
		useGameFiles();
		// A fixed time, because logins whose answer brings no time of its own report the clock's:
		// 1700000123 in the expected events.
		the<WallClock>().setTime(1700000123);
		http->respond = [this](const HttpRequest &request) {
			const auto page = site.answer(request.url.substr(request.url.find('/', 8)), request.post);
			return HttpAnswer{page.status, 0, page.body};
		};
		// Both fakes are shared with the fixture, so the tests can change their answers and read
		// their records while the client uses them.
		run.provide<Http>(http);
		run.provide<NativeLayer>(phone);

		auto &cfg = the<GameCfg>();
		cfg.talking_data_enabled = cfg.crash_report_enabled = cfg.recharge_enabled = true;
		cfg.analytics_app_id = "A1";
		cfg.crash_report_app_id = "7";
		cfg.platform = "store";
		cfg.loginVerificationURL = "http://operator/verify.php?sid=";
		cfg.purchaseNotificationURL = "http://operator/receipts.php";
		cfg.operations_server = "http://operator";

		subscriptions.push_back(
			the<Event>().Register(PLATFORM_SDK_ENTER_GAME_SUCCESS, [this](const StoreAccount &account) {
				// One text per login, "account|nickname|token|time;", appended in the order of
				// arrival. A single comparison thus covers the values, the number and the order of
				// the events.
				loginEvents +=
					account.account + "|" + account.nickname + "|" + account.token + "|" + account.time + ";";
			}));
		subscriptions.push_back(
			the<Event>().Register(PLATFORM_SDK_ENTER_GAME_FAILED, [this] { loginEvents += "failed;"; }));
		subscriptions.push_back(the<Event>().Register(PLATFORM_SDK_LOGOUT, [this] { loginEvents += "logout;"; }));
	}
	std::string takeLoginEvents() // the login events since the last call
	{
		// Lets answers that are still on their way arrive first.
		tick(0.1);
		// Empties the record as well, so events don't leak into the next check.
		return std::exchange(loginEvents, {});
	}
	bool isMessageShown(const std::string &text) // whether a floating message shows this text
	{
		return stage().find<Label>("ttfMsg") && stage().find<Label>("ttfMsg")->text() == text;
	}

	std::shared_ptr<PhoneRecorder> phone = std::make_shared<PhoneRecorder>(TargetPlatform::android);
	std::shared_ptr<MemoryHttp> http = std::make_shared<MemoryHttp>();
	OperatorSite site{8080};
	std::string loginEvents;
	// Declared after loginEvents and therefore destroyed before it, as the handlers write to that
	// string.
	std::vector<Subscription> subscriptions;
};
}

TEST_F(PhoneTest, EachOperationCallsItsMethodOnAndroidAndIos)
{
	const struct {
		// A plain function pointer is enough because the lambdas in the table capture nothing.
		void (*call)(PlatformSdk &sdk);
		// The expected calls; an empty list means that the platform has no such call. Android's
		// arguments go by position, and a signature such as "(I)V" (one int, returns nothing)
		// follows the method's name where numbers or booleans are passed or a value is returned.
		// The ios calls name their arguments instead. One operation can make two calls: init() on
		// ios also registers the function that receives the events.
		Calls android, ios;
	} cases[] = {
		{[](auto &sdk) { sdk.init(); },
		 {"sdk_init"},
		 {"sdk_init", "registerScriptHandler scriptHandler='platform_sdk_iosCallback'"}},
		{[](auto &sdk) { sdk.enterGame(); }, {"sdk_enterGame"}, {"sdk_enterGame"}},
		{[](auto &sdk) { sdk.notifyRoleCreated(); }, {"sdk_notifyRoleCreated"}, {}},
		{[](auto &sdk) { sdk.query_anti_addiction_state("me"); }, {"query_anti_addiction_state 'me'"}, {}},
		{[](auto &sdk) { sdk.set_server_id(3); }, {"set_server_id(I)V 3"}, {"set_server_id serverId=3"}},
		{[](auto &sdk) { sdk.set_zone_name("灯"); }, {"set_zone_name '灯'"}, {}},
		{[](auto &sdk) { sdk.set_role_id("9"); }, {"set_role_id '9'"}, {"set_role_id roleId='9'"}},
		{[](auto &sdk) { sdk.set_role_name("影"); }, {"set_role_name '影'"}, {"set_role_name roleName='影'"}},
		{[](auto &sdk) { sdk.set_role_vip(2); }, {"set_role_vip(I)V 2"}, {}},
		{[](auto &sdk) { sdk.enterRechargeCenter(); },
		 {"sdk_enterRechargeCenter"},
		 {"sdk_enterRechargeCenter num=0 productId=''"}},
		{[](auto &sdk) { sdk.enterRechargeCenter(6, "p"); },
		 {"sdk_enterRechargeCenter(I)V 6"},
		 {"sdk_enterRechargeCenter num=6 productId='p'"}},
		{[](auto &sdk) { sdk.set_recharge_type(RechargeType::eMonthCard); },
		 {"set_recharge_type(I)V 1"},
		 {"set_recharge_type type=1"}},
		{[](auto &sdk) { sdk.set_new_order_id("o"); }, {"set_new_order_id 'o'"}, {"set_new_order_id id='o'"}},
		{[](auto &sdk) { sdk.open_url("u"); }, {"open_url 'u'"}, {"open_url url='u'"}},
		{[](auto &sdk) { sdk.tdg_init(); },
		 {"sdk_tdg_init 'A1' 'store'"},
		 {"sdk_tdg_init appId='A1' channelId='store'"}},
		{[](auto &sdk) { sdk.tdg_set_account("a", "n"); },
		 {"sdk_tdg_setAccount 'a' 'n'", "sdk_tdg_setAccountType(I)V 11"},
		 {"sdk_tdg_setAccount accountId='a' userName='n'", "sdk_tdg_setAccountType accType=11"}},
		{[](auto &sdk) { sdk.init_crash_report(true, "c", "1.1.1"); },
		 {"init_crash_report(Ljava/lang/String;ZLjava/lang/String;Ljava/lang/String;)V '7' true 'c' '1.1.1'"},
		 {"init_crash_report appId='7' isDebug=true channel='c' appVersion='1.1.1'"}},
		{[](auto &sdk) { sdk.open_web_view(1, 2, 3, 4, "u"); },
		 {"open_web_view(IIIIILjava/lang/String;)V 1 2 3 4 2 'u'"},
		 {"open_web_view x=1 y=2 width=3 height=4 url='u'"}},
		{[](auto &sdk) { sdk.get_device_id(); }, {"get_device_id()Ljava/lang/String;"}, {"get_device_id"}},
		{[](auto &sdk) { sdk.is_wifi_connected(); }, {"is_wifi_connected()Z"}, {"is_wifi_connected"}},
	};

	// Sets the platform before each operation. takeCalls() also clears the record, so the calls of
	// one case don't show up in the next.
	const auto callsOn = [&](TargetPlatform platform, void (*operation)(PlatformSdk &)) {
		phone->kind = platform;
		operation(the<PlatformSdk>());
		return phone->takeCalls();
	};
	for(auto &expected : cases) {
		EXPECT_EQ(callsOn(TargetPlatform::android, expected.call), expected.android);
		EXPECT_EQ(callsOn(TargetPlatform::ios, expected.call), expected.ios);
		// Without a phone platform no native call may be made at all.
		EXPECT_EQ(callsOn(TargetPlatform::other, expected.call), Calls());
	}

	phone->kind = TargetPlatform::android;
	the<PlatformSdk>().enterGame();
	// `calls` holds the class name too, which the lists above leave out. This checks it once for
	// all.
	EXPECT_EQ(phone->calls, Calls{"cn/zevra/sdk/SdkInterface.sdk_enterGame"});
}

TEST_F(PhoneTest, FailedCallsReturnDefaults)
{
	auto &sdk = the<PlatformSdk>();
	// Values as the native side would return them, written as text: 'd' with quotes is a string, 7
	// a number, true a boolean. The type matters, as the quoted 'yes' shows: it isn't accepted as
	// a boolean and gives false.
	phone->returnValues = {{"is_debuggable", "true"},
						   {"get_device_id", "'d'"},
						   {"get_version_code", "7"},
						   {"is_wifi_connected", "'yes'"},
						   {"get_gamepad_state", "'buttonA;left'"}};

	EXPECT_TRUE(sdk.is_debuggable());
	EXPECT_FALSE(sdk.is_wifi_connected()) << "the phone's answer isn't a boolean";
	EXPECT_EQ(sdk.get_device_id(), "d");
	EXPECT_EQ(sdk.get_version_code(), 7);
	// Android sends the pressed buttons as one string, separated by semicolons.
	EXPECT_EQ(sdk.get_gamepad_state(), (std::set<std::string>{"buttonA", "left"}));

	// A failed call gives the neutral value of its type: false, an empty text, 0 or an empty set.
	// The values above are still set, so they must not be used.
	phone->failingMethods = {"is_debuggable", "get_device_id", "get_version_code", "get_gamepad_state"};
	EXPECT_FALSE(sdk.is_debuggable());
	EXPECT_EQ(sdk.get_device_id(), "");
	EXPECT_EQ(sdk.get_version_code(), 0);
	EXPECT_TRUE(sdk.get_gamepad_state().empty());

	phone->kind = TargetPlatform::ios;
	phone->failingMethods.clear();
	phone->returnValues["get_gamepad_state"] = "{buttonB=true, up=false}";
	// On ios the state is a table of booleans, and buttons that are false are left out: `up` is
	// missing here.
	EXPECT_EQ(sdk.get_gamepad_state(), std::set<std::string>{"buttonB"});

	// On a desktop both questions are answered with true, although the recorder still has the
	// string 'yes' for the second.
	phone->kind = TargetPlatform::windows;
	EXPECT_TRUE(sdk.is_debuggable() && sdk.is_wifi_connected());
	EXPECT_EQ(sdk.get_device_model() + sdk.get_device_id(), "window");
}

TEST_F(PhoneTest, StoreLoginDuringTheGameRestartsIt)
{
	const std::string loginCallback = "platform_sdk_enterGameSuccessCallback";

	// Android packs account, nickname, token and time into one argument, separated by "^".
	EXPECT_TRUE(handlePhoneEvent(loginCallback, {"me^灯^secret^17"}));
	// An empty nickname keeps its place, so the token doesn't move into it.
	EXPECT_TRUE(handlePhoneEvent(loginCallback, {"me^^secret^17"}));
	// The same login from ios, which passes the four values separately.
	platform_sdk_iosCallback("login", {"me", "灯", "secret", "17"});
	platform_sdk_iosCallback("logout");
	EXPECT_EQ(takeLoginEvents(), "me|灯|secret|17;me||secret|17;me|灯|secret|17;logout;");

	// An event name that isn't known is refused, which the return value tells.
	EXPECT_FALSE(handlePhoneEvent("system", {"rm"}));
	// From here on the player counts as being in the game. A further login isn't reported as an
	// event but asks for a restart of the game.
	the<PlatformSdk>().enterGameDone();
	handlePhoneEvent(loginCallback, {"me^灯^secret^17"});
	EXPECT_EQ(takeLoginEvents(), "");
	EXPECT_TRUE(the<GameMgr>().isResetRequested());
}

TEST_F(PhoneTest, AntiAddictionStateIsTranslatedForTheServer)
{
	auto &state = the<AntiRevelController>().sdk_anti_addiction_state;
	const struct {
		const char *phoneState;
		// The numbers run the other way round: 0 becomes 3, 1 becomes 2 and 2 becomes 1. Other
		// text clears the state instead of keeping the previous one, which is why "5" and "" both
		// follow a known value.
		std::optional<int> serverState;
	} cases[] = {{"0", 3}, {"1", 2}, {"2", 1}, {"5", {}}, {"2", 1}, {"", {}}};
	for(auto &expected : cases) {
		handlePhoneEvent("platform_sdk_set_anti_addiction_state", {expected.phoneState});
		EXPECT_EQ(state, expected.serverState) << expected.phoneState;
	}
}

// ---------------------------------------------------------------- the operator's checks

TEST_F(PhoneTest, StoreSessionIsExchangedForAGameAccount)
{
	// The callbacks differ in where they find the account. The first joins creator and accountId
	// to "JY7" and takes `id` as the token. general_verify_sid decodes the nickname twice:
	// "a%2520b+c" becomes "a%20b c" and then "a b c", while verify_tabrik_sid keeps "a%20b" as it
	// is. The last three cases take account, nickname and token from the argument, and the answer
	// just decides: "ok" and code 0 let the player in, 1515 doesn't. Codes and account numbers may
	// come as numbers or as strings.
	const struct {
		const char *callback; // without its prefix
		const char *argument;
		const char *answer; // of the operator's server
		const char *loginEvents;
	} cases[] = {
		{"verify_uc_sid", "s",
		 R"({"state":{"code":1},"id":1700000123456,"data":{"creator":"JY","accountId":"7","nickName":"n"}})",
		 "JY7|n|1700000123456|1700000123;"},
		{"verify_uc_sid", "s", R"({"state":{"code":"1"},"data":{"accountId":"7"}})", "failed;"},
		{"general_verify_sid", "s", R"({"code":"0","uid":5,"nickname":"a%2520b+c","session_id":"t","unixtime":9})",
		 "5|a b c|t|9;"},
		{"verify_tabrik_sid", "s", R"({"code":0,"uid":"5","nickname":"a%20b","session_id":"t","unixtime":9})",
		 "5|a%20b|t|9;"},
		{"verify_meizu_sid", "s", R"({"code":1,"uid":"5"})", "failed;"},
		{"verify_xunlei_sid", "s", "<html>", "failed;"},
		{"verify_vorun_sid", "s", R"({"data":{"mzid":"5","nickName":"n"}})", "5|n|s|1700000123;"},
		{"verify_vorun_sid", "s", "{}", "failed;"},
		{"verify_xiaomi_sid", "5^n^s", "ok", "5|n|s|1700000123;"},
		{"verify_xiaomi_sid", "5^n^s", R"({"code":0})", "5|n|s|1700000123;"},
		{"verify_xiaomi_sid", "5^n^s", R"({"code":1515})", "failed;"},
	};
	for(auto &expected : cases) {
		const std::string callback = std::string("platform_sdk_") + expected.callback;
		site.replacedPages["/verify.php"] = {200, expected.answer};
		EXPECT_TRUE(handlePhoneEvent(callback, {expected.argument}));
		EXPECT_EQ(takeLoginEvents(), expected.loginEvents) << expected.callback << expected.answer;

		// The same body with status 500 must fail for every callback, even where the body alone
		// would be accepted.
		site.replacedPages["/verify.php"] = {500, expected.answer};
		handlePhoneEvent(callback, {expected.argument});
		EXPECT_EQ(takeLoginEvents(), "failed;");
	}

	// Here the account and the nickname come from the phone. Token and time are reported as "0",
	// not taken from the clock.
	site.replacedPages["/verify.php"] = {200, "5"};
	platform_sdk_iosCallback("login_uid_with_sid", {"s", "5", "n"});
	EXPECT_EQ(takeLoginEvents(), "5|n|0|0;");
}

TEST_F(PhoneTest, ExternalTextIsEscapedInRequests)
{
	handlePhoneEvent("platform_sdk_general_verify_sid", {"a&b=c#d%41 e+f"});
	// Arrives while the first check is still running and is ignored: there is one login event
	// below, and the next request in the list belongs to an order.
	handlePhoneEvent("platform_sdk_general_verify_sid", {"dropped"});
	// "&", "=", "#", "+" and the space are escaped, but "%41" is already an escape and stays. The
	// site therefore reads it as "A", as the account below shows.
	EXPECT_EQ(http->requests.at(0).url, "http://operator/verify.php?sid=a%26b%3Dc%23d%41%20e%2Bf");
	EXPECT_GT(http->requests.at(0).timeoutSeconds, 0)
		<< "the request has a timeout, so that it can't block the next one";
	EXPECT_EQ(takeLoginEvents(), "ua&b=c#dA e+f|灯|token|1700000000;");

	// The fields are extInfo, orderTime, orderAmount, orderTitle and orderDesc. The
	// "&orderAmount=1" inside the first one has to stay part of its text, so that the amount
	// remains 6. The empty time is still sent as an empty parameter.
	handlePhoneEvent("platform_sdk_vivo_get_order_num", {"x&orderAmount=1^^6^灯^d"});
	tick(0.1);
	EXPECT_EQ(http->requests.at(1).url, "http://operator/vivo/getOrderNum.php?extInfo=x%26orderAmount%3D1&orderTime="
										"&orderAmount=6&orderTitle=%E7%81%AF&orderDesc=d");
	// The answer with the order's number leads on to the payment call, with the amount from the
	// event.
	EXPECT_EQ(phone->takeCalls(), Calls{"sdk_vivo_enterRechargeCenter 'n1' 'k1' '6'"});

	// The sixth field becomes part of the URL's path.
	handlePhoneEvent("platform_sdk_vivo_pf_get_order_num", {"x^1^6^t^d^b_7"});
	EXPECT_TRUE(http->requests.at(2).url.starts_with("http://operator/vivo_b_7/getOrderNum.php?extInfo=x"));
	handlePhoneEvent("platform_sdk_vivo_pf_get_order_num", {"x^1^6^t^d^../a"});
	// A field that would change the path, such as "../a", isn't sent at all, so the count stays at
	// three.
	EXPECT_EQ(http->requests.size(), 3u);
}

TEST_F(PhoneTest, PurchaseReceiptsAreSentOneAfterAnother)
{
	phone->kind = TargetPlatform::ios;
	// The keys are the receipts themselves. r3 lacks the player and the transaction and is left
	// out of the upload.
	phone->returnValues["get_all_purchase_receipts"] =
		"{['r+1=']={serverId=1, playerId='9', transactionId='t1'}, r2={serverId=1, playerId='9', transactionId='t2'}, "
		"r3={serverId=1}}";
	auto &upload = the<ReceiptUpload>();
	upload.sendClientSidePurchaseReceiptsToServer();
	EXPECT_TRUE(phone->takeCalls().empty()) << "no receipts are read before the player has entered the game";

	the<PlatformSdk>().sendEnterGameStatics();
	// All three results arrive while the first upload is running. They are merged into one further
	// round instead of starting three.
	for(int i = 0; i < 3; i++)
		platform_sdk_iosCallback("purchase_result", {"0"});
	tick(2);
	// Two rounds with two complete receipts each.
	ASSERT_EQ(http->requests.size(), 4u);
	EXPECT_EQ(http->requests[0].post, "serverId=1&playerId=9&transactionId=t1&receipt=r+1=");
	// A receipt is reported to the phone as handled once the server has answered for it, and the
	// receipts are read again only after the first round is through.
	EXPECT_EQ(
		phone->takeCalls(),
		(Calls{"sdk_sendEnterGameStatics", "get_all_purchase_receipts", "purchase_receipts_handled transactionId='t1'",
			   "purchase_receipts_handled transactionId='t2'", "get_all_purchase_receipts",
			   "purchase_receipts_handled transactionId='t1'", "purchase_receipts_handled transactionId='t2'"}));

	// A failed status, a page that isn't an answer, an empty one and one with an unexpected value:
	// in each case no receipt may be reported as handled, or the purchase would be lost.
	for(const OperatorSite::Page &badPage : {OperatorSite::Page{500}, {200, "<html>"}, {200, ""}, {200, "return 5"}}) {
		site.replacedPages["/receipts.php"] = badPage;
		upload.sendClientSidePurchaseReceiptsToServer();
		tick(1);
		EXPECT_EQ(phone->takeCalls(), Calls{"get_all_purchase_receipts"}) << badPage.body;
	}
}
