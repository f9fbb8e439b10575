#pragma once
#include "app/phone/PhoneEvents.h"
#include <functional>
#include <optional>

// Some stores hand over a session id only. The operator's server turns it into an account, and the outcome is told as
// that of any other login. Another of its pages gives the numbers of orders for the vivo store.
class StoreChecks {
public:
	// Reads who it is from an answer, given the session id; nothing when it doesn't say so.
	using Reader = std::function<std::optional<StoreAccount>(const std::string &body, const std::string &sid)>;

	void platform_sdk_verify_sid(const std::string &sid, Reader reader); // not while another one is under way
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

	int requests = 0, mHttpVerifyLoginSid = 0; // the number of the one under way, or 0
};

// The game can't change accounts in place. True when it restarts for that.
bool resetForOtherAccount();
