#include "app/PlatformSdk.h"
#include "app/phone/ReceiptUpload.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "core/Texts.h"
#include "engine/Input.h"
#include "features/login/Session.h"
#include "ui/FloatingMsg.h"
#include <utility>

namespace {
constexpr int ACCOUNT_TYPE = 11; // defined by the analytics service
constexpr int WEB_VIEW_STYLE = 2; // style of the web view on Android

// Signatures of Java methods
constexpr const char *RETURNS_TEXT = "()Ljava/lang/String;", *RETURNS_BOOL = "()Z", *TAKES_INT = "(I)V";

// Whether platform.ini contains the app id for a service: analytics or crash reports. Without the id, the service stays
// off.
bool isIdConfigured(const std::string &id, const char *setting)
{
	if(id.empty())
		ccerr("platform.ini lacks %s", setting);
	return !id.empty();
}
}

TargetPlatform NativeLayer::platform() const
{
#ifdef _WIN32
	return TargetPlatform::windows;
#else
	return TargetPlatform::other;
#endif
}

TargetPlatform PlatformSdk::platform()
{
	return the<NativeLayer>().platform();
}

NativeAnswer PlatformSdk::callSafely(const NativeCall &call)
{
	try {
		return the<NativeLayer>().callStaticMethod(call);
	} catch(const std::exception &error) {
		ccinfo("call callStaticMethod %s.%s fail, err=%s", call.path, call.method, error.what());
		return {false, Literal(std::string(error.what()))};
	}
}

NativeAnswer PlatformSdk::callOnAndroid(const char *method, const char *signature,
										std::vector<NativeCall::Argument> arguments)
{
	if(!isAndroid())
		return {};
	return callSdk(method, signature, std::move(arguments));
}

// Calls the store of an Android phone, or of a computer that has a store.
NativeAnswer PlatformSdk::callStore(const char *method, const char *signature,
									std::vector<NativeCall::Argument> arguments)
{
	const bool isComputerWithStore = !is_phone() && the<NativeLayer>().hasStore();
	if(!isAndroid() && !isComputerWithStore)
		return {};
	return callSdk(method, signature, std::move(arguments));
}

NativeAnswer PlatformSdk::callSdk(const char *method, const char *signature,
								  std::vector<NativeCall::Argument> arguments)
{
	NativeCall call{.path = "cn/zevra/sdk/SdkInterface", .method = method, .signature = signature};
	for(auto &argument : arguments)
		call.arguments.emplace_back("", std::move(argument));
	return callSafely(call);
}

NativeAnswer PlatformSdk::callOnIos(const char *method, Arguments arguments)
{
	if(!isIos())
		return {};
	return callSafely({.path = "SdkInterface", .method = method, .arguments = std::move(arguments)});
}

NativeAnswer PlatformSdk::callOnPhone(const char *method, const char *signature)
{
	return isIos() ? callOnIos(method) : callOnAndroid(method, signature);
}

std::string PlatformSdk::callTextMethod(const char *method)
{
	const auto answer = callOnPhone(method, RETURNS_TEXT);
	return answer.success ? answer.result.text() : "";
}

bool PlatformSdk::callBoolMethod(const char *method)
{
	const auto answer = callOnPhone(method, RETURNS_BOOL);
	return answer.success && answer.result.flag();
}

void PlatformSdk::showMsgUnlessOnPhone()
{
	if(!is_phone())
		showFailMsg(text("common.function_not_implement"));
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
	the<Session>().gameEntered = true;
}

void PlatformSdk::cancelEnterGame()
{
	the<Session>().gameEntered = false;
}

void PlatformSdk::sendEnterGameStatics()
{
	callOnPhone("sdk_sendEnterGameStatics");
	if(isIos())
		the<ReceiptUpload>().enable();
}

void PlatformSdk::notifyRoleCreated()
{
	callOnAndroid("sdk_notifyRoleCreated");
}

void PlatformSdk::enterUserCenter()
{
	callOnPhone("sdk_enterUserCenter");
	showMsgUnlessOnPhone();
}

bool PlatformSdk::is_guest_login()
{
	const auto answer = callOnIos("is_guest_login");
	return answer.success && answer.result.flag();
}

void PlatformSdk::query_anti_addiction_state(const std::string &account)
{
	callOnAndroid("query_anti_addiction_state", "", {account});
}

void PlatformSdk::register_real_name()
{
	callOnAndroid("register_real_name");
}

// ---------------------------------------------------------------- data about the hero for the store

void PlatformSdk::set_server_id(int id)
{
	callOnAndroid("set_server_id", TAKES_INT, {id});
	callOnIos("set_server_id", {{"serverId", id}});
}

void PlatformSdk::set_zone_id(int id)
{
	callOnAndroid("set_zone_id", TAKES_INT, {id});
}

void PlatformSdk::set_zone_name(const std::string &name)
{
	callOnAndroid("set_zone_name", "", {name});
}

void PlatformSdk::set_role_id(const std::string &id)
{
	callOnAndroid("set_role_id", "", {id});
	callOnIos("set_role_id", {{"roleId", id}});
}

void PlatformSdk::set_role_name(const std::string &name)
{
	callOnAndroid("set_role_name", "", {name});
	callOnIos("set_role_name", {{"roleName", name}});
}

void PlatformSdk::set_role_level(int level)
{
	callOnAndroid("set_role_level", TAKES_INT, {level});
}

void PlatformSdk::set_role_vip(int vip)
{
	callOnAndroid("set_role_vip", TAKES_INT, {vip});
}

void PlatformSdk::set_role_balance(int gold)
{
	callOnAndroid("set_role_balance", TAKES_INT, {gold});
}

void PlatformSdk::set_role_guild_name(const std::string &name)
{
	callOnAndroid("set_role_guild_name", "", {name});
}

// ---------------------------------------------------------------- payment

void PlatformSdk::enterRechargeCenter(std::optional<int> priceInYuan, const std::string &productId)
{
	constexpr const char *METHOD = "sdk_enterRechargeCenter";
	if(!the<GameCfg>().recharge_enabled)
		return showFailMsg(text("common.recharge_disable"));
	if(priceInYuan)
		callStore(METHOD, TAKES_INT, {*priceInYuan});
	else
		callStore(METHOD);
	callOnIos(METHOD, {{"num", priceInYuan.value_or(0)}, {"productId", productId}});
	if(!the<NativeLayer>().hasStore())
		showMsgUnlessOnPhone();
}

void PlatformSdk::set_recharge_type(RechargeType::Value type)
{
	callStore("set_recharge_type", TAKES_INT, {type});
	callOnIos("set_recharge_type", {{"type", type}});
}

void PlatformSdk::set_new_order_id(const std::string &id)
{
	callStore("set_new_order_id", "", {id});
	callOnIos("set_new_order_id", {{"id", id}});
}

void PlatformSdk::openVivoPayment(NativeCall::Argument orderNumber, NativeCall::Argument accessKey,
								  NativeCall::Argument amount)
{
	callOnAndroid("sdk_vivo_enterRechargeCenter", "", {orderNumber, accessKey, amount});
}

Literal PlatformSdk::get_all_purchase_receipts()
{
	const auto answer = callOnIos("get_all_purchase_receipts");
	const bool hasReceipts = answer.success && answer.result.kind() == Literal::Kind::table;
	return hasReceipts ? answer.result : Literal::emptyTable();
}

void PlatformSdk::purchase_receipts_handled(const std::string &transactionId)
{
	callOnIos("purchase_receipts_handled", {{"transactionId", transactionId}});
}

// ---------------------------------------------------------------- the device

bool PlatformSdk::is_debuggable()
{
	return !is_phone() || callBoolMethod("is_debuggable");
}

bool PlatformSdk::is_wifi_connected()
{
	return is_phone() ? callBoolMethod("is_wifi_connected") : platform() == TargetPlatform::windows;
}

std::string PlatformSdk::get_device_id()
{
	return callTextMethod("get_device_id");
}

std::string PlatformSdk::get_device_model()
{
	return platform() == TargetPlatform::windows ? "window" : callTextMethod("get_device_model");
}

std::string PlatformSdk::get_device_os()
{
	return platform() == TargetPlatform::windows ? "window" : callTextMethod("get_device_os");
}

std::string PlatformSdk::get_jpush_registration_id()
{
	return callTextMethod("get_jpush_registration_id");
}

std::string PlatformSdk::get_package_name()
{
	const auto answer = callOnAndroid("get_package_name", RETURNS_TEXT);
	return answer.success ? answer.result.text() : "";
}

int PlatformSdk::get_version_code()
{
	const auto answer = callOnAndroid("get_version_code", "()I");
	return answer.success ? answer.result.num() : 0;
}

void PlatformSdk::open_url(const std::string &url)
{
	callOnAndroid("open_url", "", {url});
	callOnIos("open_url", {{"url", url}});
}

void PlatformSdk::reload_push_conf()
{
	callOnPhone("reload_push_conf");
}

// ---------------------------------------------------------------- analytics and crash reports

void PlatformSdk::tdg_init()
{
	const auto &cfg = the<GameCfg>();
	if(!cfg.talking_data_enabled || !is_phone() || !isIdConfigured(cfg.analytics_app_id, "analytics_app_id"))
		return;
	callOnAndroid("sdk_tdg_init", "", {cfg.analytics_app_id, cfg.platform});
	callOnIos("sdk_tdg_init", {{"appId", cfg.analytics_app_id}, {"channelId", cfg.platform}});
}

void PlatformSdk::tdg_set_account(const std::string &accountId, const std::string &userName)
{
	if(!the<GameCfg>().talking_data_enabled)
		return;
	callOnAndroid("sdk_tdg_setAccount", "", {accountId, userName});
	callOnAndroid("sdk_tdg_setAccountType", TAKES_INT, {ACCOUNT_TYPE});
	callOnIos("sdk_tdg_setAccount", {{"accountId", accountId}, {"userName", userName}});
	callOnIos("sdk_tdg_setAccountType", {{"accType", ACCOUNT_TYPE}});
}

void PlatformSdk::tdg_set_account_level(int level)
{
	if(!the<GameCfg>().talking_data_enabled)
		return;
	callOnAndroid("sdk_tdg_setLevel", TAKES_INT, {level});
	callOnIos("sdk_tdg_setLevel", {{"level", level}});
}

void PlatformSdk::tdg_pay_statistics(const std::string &orderId, const std::string &iapId, int amount,
									 const std::string &currencyType, int virtualCurrencyAmount,
									 const std::string &paymentType)
{
	if(!the<GameCfg>().talking_data_enabled)
		return;
	callOnAndroid("sdk_tdg_pay_statistics",
				  "(Ljava/lang/String;Ljava/lang/String;ILjava/lang/String;ILjava/lang/String;)V",
				  {orderId, iapId, amount, currencyType, virtualCurrencyAmount, paymentType});
	callOnIos("sdk_tdg_pay_statistics", {{"orderId", orderId},
										 {"iapId", iapId},
										 {"amount", amount},
										 {"currencyType", currencyType},
										 {"virtualCurrencyAmount", virtualCurrencyAmount},
										 {"paymentType", paymentType}});
}

void PlatformSdk::init_crash_report(bool isDebug, const std::string &channel, const std::string &appVersion)
{
	const auto &cfg = the<GameCfg>();
	if(!cfg.crash_report_enabled || !is_phone() || !isIdConfigured(cfg.crash_report_app_id, "crash_report_app_id"))
		return;
	callOnAndroid("init_crash_report", "(Ljava/lang/String;ZLjava/lang/String;Ljava/lang/String;)V",
				  {cfg.crash_report_app_id, isDebug, channel, appVersion});
	callOnIos(
		"init_crash_report",
		{{"appId", cfg.crash_report_app_id}, {"isDebug", isDebug}, {"channel", channel}, {"appVersion", appVersion}});
}

void PlatformSdk::set_crash_report_userid(const std::string &userId)
{
	if(!the<GameCfg>().crash_report_enabled)
		return;
	callOnAndroid("set_crash_report_userid", "(Ljava/lang/String;)V", {userId});
	callOnIos("set_crash_report_userid", {{"userId", userId}});
}

void PlatformSdk::testJavaCrash()
{
	callOnAndroid("testJavaCrash", "()V");
}

void PlatformSdk::testNativeCrash()
{
	callOnAndroid("testNativeCrash", "()V");
}

// ---------------------------------------------------------------- voice, web pages, game pad

void PlatformSdk::start_record_audio(const std::string &file)
{
	callOnAndroid("start_record_audio", "", {file});
	callOnIos("start_record_audio", {{"file", file}});
	showMsgUnlessOnPhone();
}

void PlatformSdk::stop_record_audio()
{
	callOnPhone("stop_record_audio");
	showMsgUnlessOnPhone();
}

void PlatformSdk::start_play_audio(const std::string &file)
{
	if(!is_phone())
		return showMsgUnlessOnPhone();
	the<SoundManager>().pauseMusic();
	callOnAndroid("start_play_audio", "", {file});
	callOnIos("start_play_audio", {{"file", file}});
}

void PlatformSdk::stop_play_audio()
{
	if(!isAndroid())
		return showFailMsg(text("common.function_not_implement"));
	callOnAndroid("stop_play_audio");
	the<SoundManager>().resumeMusic();
}

void PlatformSdk::open_web_view(int x, int y, int width, int height, const std::string &url)
{
	callOnAndroid("open_web_view", "(IIIIILjava/lang/String;)V", {x, y, width, height, WEB_VIEW_STYLE, url});
	callOnIos("open_web_view", {{"x", x}, {"y", y}, {"width", width}, {"height", height}, {"url", url}});
}

void PlatformSdk::close_web_view()
{
	callOnPhone("close_web_view");
}

std::set<std::string> PlatformSdk::get_gamepad_state()
{
	std::set<std::string> heldButtons;
	if(!is_phone())
		return heldButtons;
	const auto answer = callOnPhone("get_gamepad_state", RETURNS_TEXT);
	if(!answer.success)
		return heldButtons;

	// Android returns a text with the names of the buttons, iOS a table.
	if(isAndroid() && answer.result.kind() == Literal::Kind::text)
		for(auto &button : split_2(answer.result.text(), ";"))
			heldButtons.insert(button);
	for(auto &[button, isHeld] : answer.result.namedEntries())
		if(isHeld.kind() != Literal::Kind::boolean || isHeld.flag())
			heldButtons.insert(button);
	return heldButtons;
}

void PlatformSdk::pollGamepad()
{
	if(!is_phone())
		return;
	auto newButtons = get_gamepad_state();
	newButtons.erase(""); // Android's answer when no button is held

	auto &input = the<Input>();
	for(auto &button : newButtons)
		if(!heldPadButtons.contains(button))
			input.padDown(button);
	for(auto &button : heldPadButtons)
		if(!newButtons.contains(button))
			input.padUp(button);
	heldPadButtons = newButtons;
}

// ---------------------------------------------------------------- expansion files

bool PlatformSdk::is_obb_supported()
{
	const auto answer = callOnAndroid("is_obb_supported", RETURNS_BOOL);
	return answer.success && answer.result.flag();
}

void PlatformSdk::check_and_extrac_obb_files()
{
	callOnAndroid("check_and_extrac_obb_files");
}

void PlatformSdk::call_custom_function(const std::string &text)
{
	callOnAndroid("call_custom_function", "", {text});
}
