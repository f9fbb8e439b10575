#pragma once
#include "app/phone/NativeLayer.h"
#include "core/Enums.h"
#include <set>

// The interface to the device and its store. Callers needn't check the platform: operations that it lacks do nothing or
// return a fixed value. If a player pressed a button for such an operation, a message says that it isn't available.
// Calls from the device to the game are in phone/PhoneCallbacks.
class PlatformSdk {
public:
	void init();

	// The store's account
	void enterGame(); // opens the store's login, which ends with the event PLATFORM_SDK_ENTER_GAME_SUCCESS or _FAILED
	void showWelcome();
	void enterGameDone(); // from now on, a logout or another account restarts the game
	void cancelEnterGame(); // reverts `enterGameDone` when the player returns to the login screen
	void sendEnterGameStatics();
	void notifyRoleCreated();
	void enterUserCenter();
	bool is_guest_login();
	void query_anti_addiction_state(const std::string &account);

	// Data about the hero for the store
	void set_server_id(int id);
	void set_zone_id(int id);
	void set_zone_name(const std::string &name);
	void set_role_id(const std::string &id);
	void set_role_name(const std::string &name);
	void set_role_level(int level);
	void set_role_vip(int vip);
	void set_role_balance(int gold);
	void set_role_guild_name(const std::string &name);

	// Payment
	void enterRechargeCenter(std::optional<int> priceInYuan = {}, const std::string &productId = {});
	void set_recharge_type(RechargeType::Value type);
	void set_new_order_id(const std::string &id);
	// The arguments are passed on as the order server returned them: as texts or numbers.
	void openVivoPayment(NativeCall::Argument orderNumber, NativeCall::Argument accessKey, NativeCall::Argument amount);
	Literal get_all_purchase_receipts(); // a table that maps receipt data to {serverId, playerId, transactionId}
	void purchase_receipts_handled(const std::string &transactionId);

	// The device
	bool is_debuggable();
	// On computers, only Windows counts as connected to Wi-Fi. Elsewhere, the game asks the player before it downloads
	// files, and downloads none in the background.
	bool is_wifi_connected();
	std::string get_device_id();
	std::string get_device_model();
	std::string get_device_os();
	std::string get_jpush_registration_id();
	void open_url(const std::string &url); // opens the browser
	void reload_push_conf(); // call this after writing the schedule of notifications

	// Analytics and crash reports, if enabled in the settings
	void tdg_init();
	void tdg_set_account(const std::string &accountId, const std::string &userName);
	void tdg_set_account_level(int level);
	// `amount` is the price in `currencyType`, for example "CNY". `virtualCurrencyAmount` is the gold bought with it.
	void tdg_pay_statistics(const std::string &orderId, const std::string &iapId, int amount,
							const std::string &currencyType, int virtualCurrencyAmount, const std::string &paymentType);
	void init_crash_report(bool isDebug, const std::string &channel, const std::string &appVersion);
	void set_crash_report_userid(const std::string &userId);

	// Voice, web pages, gamepad
	void start_record_audio(const std::string &file);
	void stop_record_audio();
	void start_play_audio(const std::string &file);
	void open_web_view(int x, int y, int width, int height, const std::string &url); // in pixels of the screen
	void close_web_view();
	// Names of the held buttons. On Android, there is also an empty name if no button is held.
	std::set<std::string> get_gamepad_state();

	// Not used by the game so far; Android only
	void register_real_name();
	std::string get_package_name();
	int get_version_code();
	void testJavaCrash();
	void testNativeCrash();
	void stop_play_audio();
	void call_custom_function(const std::string &text); // passes a text to the Android method of the same name

	// Expansion files of the package, not used so far either; Android only
	bool is_obb_supported();
	void check_and_extrac_obb_files();
	// Stays false if there are no expansion files, so wait for it only if `is_obb_supported` returns true.
	bool is_obb_extract_done() const { return mObbExtractDone; }
	void onObbExtractDone() { mObbExtractDone = true; }

private:
	bool mObbExtractDone = false;
};
