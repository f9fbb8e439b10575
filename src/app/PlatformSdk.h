#pragma once
#include "app/phone/NativeLayer.h"
#include <set>

// The bridge to the device and its store. Whoever calls needn't know the platform: where an operation doesn't exist it
// does nothing, answers a fixed value or, if a player asked for it with a button, tells him so. What comes the other
// way stands in phone/PhoneCallbacks.
class PlatformSdk {
public:
	void init();
	bool is_phone() const { return isAndroid() || isIos(); }
	bool is_android() const { return isAndroid(); }

	// The store's account
	void enterGame(); // opens its login; PLATFORM_SDK_ENTER_GAME_SUCCESS or _FAILED follows
	void showWelcome();
	void enterGameDone(); // from now on another account or a logout restarts the game
	void cancelEnterGame(); // back at the login screen
	void sendEnterGameStatics();
	void notifyRoleCreated();
	void enterUserCenter();
	bool is_guest_login();
	void query_anti_addiction_state(const std::string &account);
	void register_real_name();

	// What the store is told of the role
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
	void enterRechargeCenter(std::optional<int> amount = {}, const std::string &productId = {});
	void set_recharge_type(int type); // RechargeType
	void set_new_order_id(const std::string &id);
	void openVivoPayment(std::vector<NativeCall::Argument> order); // its number, access key and amount
	Literal get_all_purchase_receipts(); // receipt data to {serverId, playerId, transactionId}
	void purchase_receipts_handled(const std::string &transactionId);

	// The device
	bool is_debuggable();
	bool is_wifi_connected();
	std::string get_device_id();
	std::string get_device_model();
	std::string get_device_os();
	std::string get_jpush_registration_id();
	std::string get_package_name();
	int get_version_code();
	void open_url(const std::string &url); // in the browser
	void reload_push_conf(); // the schedule of notifications was written

	// Analytics and crash reports, as far as the settings switch them on
	void tdg_init();
	void tdg_set_account(const std::string &accountId, const std::string &userName);
	void tdg_set_account_level(int level);
	void tdg_pay_statistics(const std::string &orderId, const std::string &iapId, int amount,
							const std::string &currencyType, int virtualCurrencyAmount, const std::string &paymentType);
	void init_crash_report(bool isDebug, const std::string &channel, const std::string &appVersion);
	void set_crash_report_userid(const std::string &userId);
	void testJavaCrash();
	void testNativeCrash();

	// Voice, web pages, game pad
	void start_record_audio(const std::string &file);
	void stop_record_audio();
	void start_play_audio(const std::string &file);
	void stop_play_audio();
	void open_web_view(int x, int y, int width, int height, const std::string &url); // in the frame's pixels
	void close_web_view();
	std::set<std::string> get_gamepad_state(); // the buttons that are held
	void hearGamepad(); // once a frame: they count like those of a window's

	// Expansion files of the package
	bool is_obb_supported();
	void check_and_extrac_obb_files();
	bool is_obb_extract_done() const { return mObbExtractDone; }
	void obbExtractDone() { mObbExtractDone = true; }

	void call_custom_function(const std::string &text);

private:
	using Arguments = std::vector<std::pair<std::string, NativeCall::Argument>>;
	static TargetPlatform platform();
	static bool isAndroid() { return platform() == TargetPlatform::android; }
	static bool isIos() { return platform() == TargetPlatform::ios; }
	static NativeAnswer guarded(const NativeCall &call);
	static NativeAnswer called(const char *method, const char *signature, std::vector<NativeCall::Argument> arguments);
	// Each does nothing on the other platforms.
	NativeAnswer android(const char *method, const char *signature = "",
						 std::vector<NativeCall::Argument> arguments = {});
	NativeAnswer ios(const char *method, Arguments arguments = {});
	NativeAnswer store(const char *method, const char *signature = "",
					   std::vector<NativeCall::Argument> arguments = {});
	NativeAnswer both(const char *method, const char *signature = "");
	std::string textOf(const char *method);
	bool flagOf(const char *method);
	void refuseOnComputers();

	bool mObbExtractDone = false;
	std::set<std::string> padHeld;
};
