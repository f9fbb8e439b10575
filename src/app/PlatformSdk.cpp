/*
 * Turns the game's requests into calls of native methods by name, and their answers into plain
 * values. The helper chosen for a call decides who receives it: both phone systems, one of them,
 * or the store. Calls that can reach iOS pass their arguments with names, while calls only for
 * Android pass bare values in order. Several operations that a player starts check the platform
 * first and show a message if it doesn't fit. Analytics and crash reports additionally depend on
 * their settings, and starting them also requires an app id.
 */
#include "app/PlatformSdk.h"
#include "app/phone/ReceiptUpload.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "core/Texts.h"
#include "features/login/Session.h"
#include "ui/FloatingMsg.h"

namespace {
// Signatures of Java methods. Methods that only take texts need none.
constexpr const char *RETURNS_TEXT = "()Ljava/lang/String;", *RETURNS_BOOL = "()Z", *RETURNS_INT = "()I";
constexpr const char *RETURNS_NOTHING = "()V", *TAKES_INT = "(I)V", *TAKES_TEXT = "(Ljava/lang/String;)V";

void showNeedsPhone()
{
	showFailMsg(text("common.function_not_implement"));
}

bool isWindows()
{
	return the<NativeLayer>().platform() == TargetPlatform::windows;
}

// Whether platform.ini contains the app id for a service: analytics or crash reports. Without the id, the service stays
// off.
bool isIdConfigured(const std::string &id, const char *setting)
{
	// The callers test the service's setting and the platform first, so a missing id is only
	// reported where the service would otherwise start.
	if(id.empty())
		ccerr("platform.ini lacks %s", setting);
	return !id.empty();
}
}

// ---------------------------------------------------------------- the store's account

void PlatformSdk::init()
{
	callOnPhone("sdk_init");
	callOnIos("registerScriptHandler", {{"scriptHandler", "platform_sdk_iosCallback"}});
}

void PlatformSdk::enterGame()
{
	callOnPhone("sdk_enterGame");
}

void PlatformSdk::showWelcome()
{
	callOnPhone("sdk_showWelcome");
}

void PlatformSdk::enterGameDone()
{
	// The device isn't told. This method and `cancelEnterGame` only switch a flag in the session.
	the<Session>().gameEntered = true;
}

void PlatformSdk::cancelEnterGame()
{
	the<Session>().gameEntered = false;
}

void PlatformSdk::sendEnterGameStatics()
{
	callOnPhone("sdk_sendEnterGameStatics");
	// This call does more than its statistics: on iOS it also enables the upload of receipts, so
	// it can't be dropped there as mere reporting.
	if(isIos())
		the<ReceiptUpload>().enable();
}

void PlatformSdk::notifyRoleCreated()
{
	callOnAndroid("sdk_notifyRoleCreated");
}

void PlatformSdk::enterUserCenter()
{
	if(!isPhone())
		return showNeedsPhone();
	callOnPhone("sdk_enterUserCenter");
}

bool PlatformSdk::is_guest_login()
{
	return callOnIos("is_guest_login").flag();
}

void PlatformSdk::query_anti_addiction_state(const std::string &account)
{
	callOnAndroid("query_anti_addiction_state", {account});
}

// ---------------------------------------------------------------- data about the hero for the store

void PlatformSdk::set_server_id(int id)
{
	// iOS is only given the server id, the role id and the role name. The other data in this
	// section go to Android alone.
	callOnPhone("set_server_id", {{"serverId", id}}, TAKES_INT);
}

void PlatformSdk::set_zone_id(int id)
{
	callOnAndroid("set_zone_id", {id}, TAKES_INT);
}

void PlatformSdk::set_zone_name(const std::string &name)
{
	callOnAndroid("set_zone_name", {name});
}

void PlatformSdk::set_role_id(const std::string &id)
{
	callOnPhone("set_role_id", {{"roleId", id}});
}

void PlatformSdk::set_role_name(const std::string &name)
{
	callOnPhone("set_role_name", {{"roleName", name}});
}

void PlatformSdk::set_role_level(int level)
{
	callOnAndroid("set_role_level", {level}, TAKES_INT);
}

void PlatformSdk::set_role_vip(int vip)
{
	callOnAndroid("set_role_vip", {vip}, TAKES_INT);
}

void PlatformSdk::set_role_balance(int gold)
{
	callOnAndroid("set_role_balance", {gold}, TAKES_INT);
}

void PlatformSdk::set_role_guild_name(const std::string &name)
{
	callOnAndroid("set_role_guild_name", {name});
}

// ---------------------------------------------------------------- payment

void PlatformSdk::enterRechargeCenter(std::optional<int> priceInYuan, const std::string &productId)
{
	// The setting is tested before the platform, so with payment switched off, a computer shows
	// the same message as a phone.
	if(!the<GameCfg>().recharge_enabled)
		return showFailMsg(text("common.recharge_disable"));
	// A computer may have a store as well, which the native layer knows.
	const bool hasStore = isPhone() || the<NativeLayer>().hasStore();
	if(!hasStore)
		return showNeedsPhone();

	constexpr const char *METHOD = "sdk_enterRechargeCenter";
	// iOS gets both values in any case, with 0 for a missing price. The product id is passed on
	// only here.
	if(isIos())
		callOnIos(METHOD, {{"num", priceInYuan.value_or(0)}, {"productId", productId}});
	else if(priceInYuan)
		callStore(METHOD, {{"num", *priceInYuan}}, TAKES_INT);
	else
		callStore(METHOD);
}

void PlatformSdk::set_recharge_type(RechargeType::Value type)
{
	callStore("set_recharge_type", {{"type", type}}, TAKES_INT);
}

void PlatformSdk::set_new_order_id(const std::string &id)
{
	callStore("set_new_order_id", {{"id", id}});
}

void PlatformSdk::openVivoPayment(NativeCall::Argument orderNumber, NativeCall::Argument accessKey,
								  NativeCall::Argument amount)
{
	// No signature is fixed here, since each argument may be a text or a number.
	callOnAndroid("sdk_vivo_enterRechargeCenter", {orderNumber, accessKey, amount});
}

Literal PlatformSdk::get_all_purchase_receipts()
{
	const auto answer = callOnIos("get_all_purchase_receipts");
	// A failed call or an answer of another kind becomes an empty table, so callers can go through
	// the result without testing for failure.
	const bool hasReceipts = answer.success && answer.result.kind() == Literal::Kind::table;
	return hasReceipts ? answer.result : Literal::emptyTable();
}

void PlatformSdk::purchase_receipts_handled(const std::string &transactionId)
{
	// The id is the `transactionId` that `get_all_purchase_receipts` supplies with a receipt.
	callOnIos("purchase_receipts_handled", {{"transactionId", transactionId}});
}

// ---------------------------------------------------------------- the device

bool PlatformSdk::is_debuggable()
{
	return !isPhone() || callOnPhone("is_debuggable", {}, RETURNS_BOOL).flag();
}

bool PlatformSdk::is_wifi_connected()
{
	return isWindows() || callOnPhone("is_wifi_connected", {}, RETURNS_BOOL).flag();
}

std::string PlatformSdk::get_device_id()
{
	return callOnPhone("get_device_id", {}, RETURNS_TEXT).text();
}

std::string PlatformSdk::get_device_model()
{
	// The fixed text is for Windows only. Other computers take the same path as a phone.
	return isWindows() ? "window" : callOnPhone("get_device_model", {}, RETURNS_TEXT).text();
}

std::string PlatformSdk::get_device_os()
{
	return isWindows() ? "window" : callOnPhone("get_device_os", {}, RETURNS_TEXT).text();
}

std::string PlatformSdk::get_jpush_registration_id()
{
	return callOnPhone("get_jpush_registration_id", {}, RETURNS_TEXT).text();
}

void PlatformSdk::open_url(const std::string &url)
{
	// A computer shows no message here, so `LoadingLayer::downloadNewApp` tests for a phone before
	// it offers to open an address.
	callOnPhone("open_url", {{"url", url}});
}

void PlatformSdk::reload_push_conf()
{
	callOnPhone("reload_push_conf");
}

// ---------------------------------------------------------------- analytics and crash reports

void PlatformSdk::tdg_init()
{
	const auto &cfg = the<GameCfg>();
	// The id is tested last, because that test logs an error, which would be misleading for a
	// disabled service or on a computer.
	if(!cfg.talking_data_enabled || !isPhone() || !isIdConfigured(cfg.analytics_app_id, "analytics_app_id"))
		return;
	// The channel reported here is the platform setting, whereas the crash reports get the channel
	// setting from `GameMgr::init_sdk`.
	callOnPhone("sdk_tdg_init", {{"appId", cfg.analytics_app_id}, {"channelId", cfg.platform}});
}

void PlatformSdk::tdg_set_account(const std::string &accountId, const std::string &userName)
{
	constexpr int ACCOUNT_TYPE = 11; // defined by the analytics service
	if(!the<GameCfg>().talking_data_enabled)
		return;
	callOnPhone("sdk_tdg_setAccount", {{"accountId", accountId}, {"userName", userName}});
	// The type goes out in a call of its own, after the account that it describes.
	callOnPhone("sdk_tdg_setAccountType", {{"accType", ACCOUNT_TYPE}}, TAKES_INT);
}

void PlatformSdk::tdg_set_account_level(int level)
{
	if(the<GameCfg>().talking_data_enabled)
		callOnPhone("sdk_tdg_setLevel", {{"level", level}}, TAKES_INT);
}

void PlatformSdk::tdg_pay_statistics(const std::string &orderId, const std::string &iapId, int amount,
									 const std::string &currencyType, int virtualCurrencyAmount,
									 const std::string &paymentType)
{
	if(!the<GameCfg>().talking_data_enabled)
		return;
	// The signature must list the types in the order of the pairs: two texts, the amount as int,
	// the currency as text, the gold as int and the payment type as text. Whoever adds or moves an
	// argument must change both.
	callOnPhone("sdk_tdg_pay_statistics",
				{{"orderId", orderId},
				 {"iapId", iapId},
				 {"amount", amount},
				 {"currencyType", currencyType},
				 {"virtualCurrencyAmount", virtualCurrencyAmount},
				 {"paymentType", paymentType}},
				"(Ljava/lang/String;Ljava/lang/String;ILjava/lang/String;ILjava/lang/String;)V");
}

void PlatformSdk::init_crash_report(bool isDebug, const std::string &channel, const std::string &appVersion)
{
	const auto &cfg = the<GameCfg>();
	if(!cfg.crash_report_enabled || !isPhone() || !isIdConfigured(cfg.crash_report_app_id, "crash_report_app_id"))
		return;
	// As above, the signature follows the pairs: the Z stands for `isDebug`, between the app id
	// and the two other texts.
	callOnPhone(
		"init_crash_report",
		{{"appId", cfg.crash_report_app_id}, {"isDebug", isDebug}, {"channel", channel}, {"appVersion", appVersion}},
		"(Ljava/lang/String;ZLjava/lang/String;Ljava/lang/String;)V");
}

void PlatformSdk::set_crash_report_userid(const std::string &userId)
{
	if(the<GameCfg>().crash_report_enabled)
		callOnPhone("set_crash_report_userid", {{"userId", userId}}, TAKES_TEXT);
}

// ---------------------------------------------------------------- voice, web pages, gamepad

void PlatformSdk::start_record_audio(const std::string &file)
{
	if(!isPhone())
		return showNeedsPhone();
	callOnPhone("start_record_audio", {{"file", file}});
}

void PlatformSdk::stop_record_audio()
{
	if(!isPhone())
		return showNeedsPhone();
	callOnPhone("stop_record_audio");
}

void PlatformSdk::start_play_audio(const std::string &file)
{
	// This test must come before the pause: without a phone there is no playback whose end would
	// resume the music.
	if(!isPhone())
		return showNeedsPhone();
	the<SoundManager>().pauseMusic(); // resumed by PhoneCallbacks after the playback
	callOnPhone("start_play_audio", {{"file", file}});
}

void PlatformSdk::open_web_view(int x, int y, int width, int height, const std::string &url)
{
	constexpr int ANDROID_STYLE = 2;
	// Both calls are made, but each acts only on its own system. The Android method takes five
	// ints, the fifth being the style, which iOS isn't given.
	callOnAndroid("open_web_view", {x, y, width, height, ANDROID_STYLE, url}, "(IIIIILjava/lang/String;)V");
	callOnIos("open_web_view", {{"x", x}, {"y", y}, {"width", width}, {"height", height}, {"url", url}});
}

void PlatformSdk::close_web_view()
{
	callOnPhone("close_web_view");
}

std::set<std::string> PlatformSdk::get_gamepad_state()
{
	const auto answer = callOnPhone("get_gamepad_state", {}, RETURNS_TEXT);
	std::set<std::string> heldButtons;
	// A failed call looks the same as a gamepad without held buttons.
	if(!answer.success)
		return heldButtons;

	const bool isAndroidText = isAndroid() && answer.result.kind() == Literal::Kind::text;
	// For example, "A;B" gives the names A and B.
	if(isAndroidText) // names separated by ";"
		for(auto &button : split_2(answer.result.text(), ";"))
			heldButtons.insert(button);
	for(auto &[button, isHeld] : answer.result.namedEntries()) // a table on iOS
		if(isHeld.kind() != Literal::Kind::boolean || isHeld.flag())
			heldButtons.insert(button);
	return heldButtons;
}

// ---------------------------------------------------------------- not used by the game so far

void PlatformSdk::register_real_name()
{
	callOnAndroid("register_real_name");
}

std::string PlatformSdk::get_package_name()
{
	return callOnAndroid("get_package_name", {}, RETURNS_TEXT).text();
}

int PlatformSdk::get_version_code()
{
	const auto answer = callOnAndroid("get_version_code", {}, RETURNS_INT);
	// A failed call gives 0, so 0 means that the version is unknown.
	return answer.success ? answer.result.num() : 0;
}

void PlatformSdk::testJavaCrash()
{
	callOnAndroid("testJavaCrash", {}, RETURNS_NOTHING);
}

void PlatformSdk::testNativeCrash()
{
	callOnAndroid("testNativeCrash", {}, RETURNS_NOTHING);
}

void PlatformSdk::stop_play_audio()
{
	// On iOS this only shows the message, and music paused by `start_play_audio` stays paused.
	if(!isAndroid())
		return showNeedsPhone();
	callOnAndroid("stop_play_audio");
	// Resumes what `start_play_audio` paused, since this method ends the playback itself.
	the<SoundManager>().resumeMusic();
}

void PlatformSdk::call_custom_function(const std::string &text)
{
	callOnAndroid("call_custom_function", {text});
}

bool PlatformSdk::is_obb_supported()
{
	return callOnAndroid("is_obb_supported", {}, RETURNS_BOOL).flag();
}

void PlatformSdk::check_and_extrac_obb_files()
{
	// Gives no result. The end of the work shows in `is_obb_extract_done`, once `onObbExtractDone`
	// has been called.
	callOnAndroid("check_and_extrac_obb_files");
}
