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
	void verifyXiaomiAccount(const std::string &fields); // user id^nickname^sid
	void verifyVorunAccount(const std::string &sid);

	enum class OrderServer { vivo, vivo_ostrel, vivo_pf };
	void requestOrderNumber(OrderServer server, const std::string &fields);

	static std::optional<StoreAccount> readUcAccount(const std::string &body, const std::string &sid);
	static std::optional<StoreAccount> readCommonAccount(const std::string &body, const std::string &sid);
	static std::optional<StoreAccount> readTabrikAccount(const std::string &body, const std::string &sid);
	static std::optional<StoreAccount> readVorunAccount(const std::string &body, const std::string &sid);
	static Reader createAccountReader(const std::string &expectedId, const std::string &name);

private:
	void requestAccount(const std::string &url, const std::string &sid, Reader reader);
	void sendRequest(const std::string &url, std::function<void(int status, const std::string &body)> onAnswer);

	int requestCount = 0, mHttpVerifyLoginSid = 0; // mHttpVerifyLoginSid is the number of the running request, or 0
};

// Restarts the game if the player has already entered it, since it can't change accounts while it runs. Returns whether
// the game restarts.
bool restartIfGameEntered();
