/*
 * Turns events that the native code reports by name into actions of the game. A table links each
 * name to an argument count and a callback, and call() finds the entry, fits the arguments to the
 * count and runs the callback. ENTRIES serves handlePhoneEvent and IOS_KINDS serves
 * platform_sdk_iosCallback, while AUDIO_KINDS is a second level that one entry of ENTRIES looks
 * into. The callbacks trigger events, act on screens and sound, or pass the work on to StoreChecks
 * and ReceiptUpload.
 */
#include "app/phone/PhoneCallbacks.h"
#include "app/GameMgr.h"
#include "app/PlatformSdk.h"
#include "app/phone/ReceiptUpload.h"
#include "app/phone/StoreChecks.h"
#include "core/MultiLang.h"
#include "core/SoundManager.h"
#include "core/Texts.h"
#include "features/login/Session.h"
#include "features/system/AntiRevelController.h"
#include "ui/AlertManager.h"
#include "ui/FloatingMsg.h"
#include "ui/Screen.h"
#include <span>

namespace {
using Arguments = std::vector<std::string>; // always as many as the entry expects; missing ones are empty

// The callback is a plain function pointer, so the lambdas in the tables can't capture anything.
// It may read any index below argumentCount without a check, because call() resizes the arguments
// first. Raise the count when a callback reads one more argument.
struct Entry {
	const char *name;
	size_t argumentCount;
	void (*callback)(const Arguments &arguments);
};

void onStoreLogin(const Arguments &arguments)
{
	// A login during the game restarts it, and the reported account is dropped. Only before that
	// is it passed on through the event.
	if(!restartIfGameEntered())
		the<Event>().Trigger(PLATFORM_SDK_ENTER_GAME_SUCCESS,
							 StoreAccount{arguments[0], arguments[1], arguments[2], arguments[3]});
}

void onStoreLogout(const Arguments &)
{
	// A game that has been entered must start again without the account. Before that point the
	// event is enough.
	if(the<Session>().gameEntered)
		the<GameMgr>().reset();
	else
		the<Event>().Trigger(PLATFORM_SDK_LOGOUT);
}

void onPlaybackComplete(const Arguments &)
{
	the<Event>().Trigger(ON_VOICE_PLAY_COMPLETE);
	// The table for audio also sends "play_error" here, so the music comes back after a failed
	// playback, too.
	the<SoundManager>().resumeMusic();
}

void onRecordingComplete(const Arguments &)
{
	the<Event>().Trigger(ON_RECORD_AUDIO_COMPLETE);
}

void closeRechargeScreen(const Arguments &)
{
	if(DialogUI *screen = the<Screens>().findScreen("RechargeUI"))
		screen->hideDlg();
}

void onPurchaseResult(const Arguments &arguments)
{
	// A missing code arrives as an empty text. It becomes "-1", so it counts as a failure and the
	// message still shows a code.
	const std::string code = arguments[0].empty() ? "-1" : arguments[0];
	const bool hasPaid = code == "0";
	if(hasPaid)
		the<ReceiptUpload>().sendClientSidePurchaseReceiptsToServer();
	else
		showFailMsg(fillPlaceholders("%s (%s)", {text("recharge.system_error"), code}));
}

// The game server expects 3 minus the number that the store reports.
void setAntiAddictionState(const Arguments &arguments)
{
	auto &state = the<AntiRevelController>().sdk_anti_addiction_state;
	// Clearing first means that an unknown number leaves no state instead of the previous one. As
	// an example, "0" is stored as 3 and "2" as 1.
	state.reset();
	if(arguments[0] == "0")
		state = 3;
	else if(arguments[0] == "1")
		state = 2;
	else if(arguments[0] == "2")
		state = 1;
}

// The reader is a template argument rather than a captured value, so that each instance is a plain
// function that fits into Entry.
template <std::optional<StoreAccount> (*reader)(const std::string &, const std::string &)>
void verify(const Arguments &arguments)
{
	the<StoreChecks>().platform_sdk_verify_sid(arguments[0], reader);
}

template <StoreChecks::OrderServer server> void getOrderNumber(const Arguments &arguments)
{
	the<StoreChecks>().requestOrderNumber(server, arguments[0]);
}

// clang-format off
constexpr Entry IOS_KINDS[] = {
	{"login", 4, onStoreLogin},
	{"purchase_in_progress", 0,
	 [](auto &) { showAlert(AlertOK{.content = text("recharge.in_progress"), .inFights = true}); }},
	{"purchase_result", 1, onPurchaseResult},
	{"close_pay", 0, closeRechargeScreen},
	{"login_sid", 1, verify<StoreChecks::readUcAccount>},
	{"login_uid_with_sid", 3, [](auto &arguments) {
		// The first argument is the session id to check, the second the user id that the server
		// must answer with, and the third the nickname.
		const auto reader = StoreChecks::createAccountReader(arguments[1], arguments[2]);
		the<StoreChecks>().platform_sdk_verify_sid(arguments[0], reader); }},
	{"logout", 0, onStoreLogout},
	{"record_complete", 0, onRecordingComplete},
	{"record_permission", 0, [](auto &) { showMsg(text("chat.voice_permission_ios")); }},
	{"play_complete", 0, onPlaybackComplete},
};

constexpr Entry AUDIO_KINDS[] = {
	{"record_complete", 0, onRecordingComplete},
	{"play_complete", 0, onPlaybackComplete},
	{"play_error", 0, onPlaybackComplete}, // an error ends the playback, too
};

// Declared ahead of ENTRIES because its audio entry calls this function, which is defined after
// the tables.
bool call(std::span<const Entry> entries, const std::string &name, Arguments arguments);

constexpr Entry ENTRIES[] = {
	{"ResetGame", 0, [](auto &) { the<GameMgr>().reset(); }},
	{"platform_sdk_enterGameSuccessCallback", 1, [](auto &arguments) {
		// The fields are in the order of StoreAccount: account, nickname, token, time. For
		// example, "7^^abc" gives "7", "", "abc", and the resize adds an empty time.
		auto fields = split_2(arguments[0], "^"); // keeps empty fields, since the nickname may be missing
		fields.resize(4);
		onStoreLogin(fields); }},
	{"platform_sdk_enterGameFailedCallback", 0, [](auto &) { the<Event>().Trigger(PLATFORM_SDK_ENTER_GAME_FAILED); }},
	{"platform_sdk_logoutCallback", 0, onStoreLogout},
	{"platform_sdk_closePayUI", 0, closeRechargeScreen},
	{"platform_sdk_set_anti_addiction_state", 1, setAntiAddictionState},
	{"platform_sdk_verify_uc_sid", 1, verify<StoreChecks::readUcAccount>},
	{"platform_sdk_general_verify_sid", 1, verify<StoreChecks::readCommonAccount>},
	{"platform_sdk_verify_meizu_sid", 1, verify<StoreChecks::readCommonAccount>},
	{"platform_sdk_verify_xunlei_sid", 1, verify<StoreChecks::readCommonAccount>},
	{"platform_sdk_verify_tabrik_sid", 1, verify<StoreChecks::readTabrikAccount>},
	{"platform_sdk_verify_xiaomi_sid", 1, [](auto &arguments) { the<StoreChecks>().verifyXiaomiAccount(arguments[0]); }},
	{"platform_sdk_verify_vorun_sid", 1, [](auto &arguments) { the<StoreChecks>().verifyVorunAccount(arguments[0]); }},
	{"platform_sdk_vivo_get_order_num", 1, getOrderNumber<StoreChecks::OrderServer::vivo>},
	{"platform_sdk_vivo_ostrel_get_order_num", 1, getOrderNumber<StoreChecks::OrderServer::vivo_ostrel>},
	{"platform_sdk_vivo_pf_get_order_num", 1, getOrderNumber<StoreChecks::OrderServer::vivo_pf>},
	{"platform_sdk_audio_callback", 1, [](auto &arguments) { call(AUDIO_KINDS, arguments[0], {}); }},
	{"platform_sdk_set_obb_extract_done", 0, [](auto &) { the<PlatformSdk>().onObbExtractDone(); }},
};
// clang-format on

bool call(std::span<const Entry> entries, const std::string &name, Arguments arguments)
{
	// Names must match exactly. If a name were listed twice, the first entry would win.
	const auto entry = std::find_if(entries.begin(), entries.end(), [&](auto &entry) { return name == entry.name; });
	if(entry == entries.end())
		return false;
	// Pads missing arguments with empty texts and drops surplus ones, so "purchase_result" without
	// arguments still gives its callback one empty text.
	arguments.resize(entry->argumentCount);
	entry->callback(arguments);
	return true;
}
}

bool handlePhoneEvent(const std::string &name, const std::vector<std::string> &arguments)
{
	// True means that the name was found, not that the action succeeded.
	return call(ENTRIES, name, arguments);
}

void platform_sdk_iosCallback(const std::string &kind, std::vector<std::string> arguments)
{
	call(IOS_KINDS, kind, std::move(arguments));
}
