#pragma once
#include "app/phone/PhoneEvents.h"
#include <functional>
#include <optional>

// Some stores report only a session id. This class asks the operator's server for the account that belongs to it, and
// reports the result like any other login. It also requests order numbers for the vivo store.
class StoreChecks {
public:
	// Reads the account from the body of the server's answer. Returns nullopt if the answer names no account.
	using Reader = std::function<std::optional<StoreAccount>(const std::string &body, const std::string &sid)>;

	void platform_sdk_verify_sid(const std::string &sid, Reader reader); // ignored while another request is running
	void verifyXiaomi(const std::string &fields); // user id^nickname^sid
	void verifyVorun(const std::string &sid);

	enum class OrderServer { vivo, vivo_ostrel, vivo_pf };
	void getOrderNumber(OrderServer server, const std::string &fields);

	static std::optional<StoreAccount> readUc(const std::string &body, const std::string &sid);
	static std::optional<StoreAccount> readGeneral(const std::string &body, const std::string &sid);
	static std::optional<StoreAccount> readTabrik(const std::string &body, const std::string &sid);
	static std::optional<StoreAccount> readVorun(const std::string &body, const std::string &sid);
	static Reader readerOfUser(const std::string &id, const std::string &name);

private:
	void check(const std::string &url, const std::string &sid, Reader reader);
	void request(const std::string &url, std::function<void(int status, const std::string &body)> complete);

	int requests = 0, mHttpVerifyLoginSid = 0; // mHttpVerifyLoginSid is the number of the running request, or 0
};

// Restarts the game if the player has already entered it, since it can't change accounts while it runs. Returns whether
// the game restarts.
bool resetForOtherAccount();
