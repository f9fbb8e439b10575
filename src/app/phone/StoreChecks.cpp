#include "app/phone/StoreChecks.h"
#include "app/GameMgr.h"
#include "app/PlatformSdk.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include "core/MultiLang.h"
#include "core/Texts.h"
#include "core/WallClock.h"
#include "engine/Http.h"
#include "features/login/Session.h"
#include "ui/FloatingMsg.h"
#include <nlohmann/json.hpp>
#include <utility>

using nlohmann::json;

namespace {
constexpr int TIMEOUT = 15; // seconds; a server that hangs must not block the next login

json parseJson(const std::string &body)
{
	return json::parse(body, nullptr, false); // a "discarded" value if the text isn't JSON
}

const json &getField(const json &record, const char *key)
{
	static const json NOTHING;
	const auto it = record.is_object() ? record.find(key) : record.end();
	return it == record.end() ? NOTHING : *it;
}

std::string valueText(const json &value)
{
	if(value.is_string())
		return value.get<std::string>();
	if(value.is_number_integer())
		return std::to_string(value.get<int64_t>());
	return value.is_number() ? numberToText(value.get<double>()) : "";
}

bool isZero(const json &code) // the code may be a number or a text
{
	return code.is_number() ? code.get<double>() == 0 : code.is_string() && code.get<std::string>() == "0";
}

std::string currentTimeText()
{
	return std::to_string(static_cast<int64_t>(the<WallClock>().now()));
}

std::optional<StoreAccount> readWithCode(const std::string &body, std::string (*nickname)(const std::string &))
{
	const json answer = parseJson(body);
	if(!isZero(getField(answer, "code")))
		return {};
	return StoreAccount{valueText(getField(answer, "uid")), nickname(valueText(getField(answer, "nickname"))),
						valueText(getField(answer, "session_id")), valueText(getField(answer, "unixtime"))};
}

// The build code becomes part of a URL path, so only harmless characters are allowed.
bool isBuildCode(const std::string &code)
{
	return !code.empty() && std::all_of(code.begin(), code.end(),
										[](unsigned char c) { return (c < 128 && std::isalnum(c)) || c == '_'; });
}

NativeCall::Argument toArgument(const json &value)
{
	// An order number may be too long for an int.
	if(value.is_number_integer() && std::in_range<int>(value.get<int64_t>()))
		return value.get<int>();
	return valueText(value);
}

void openPayment(const std::string &body)
{
	const json order = parseJson(body);
	if(order.is_object())
		the<PlatformSdk>().openVivoPayment({toArgument(getField(order, "orderNumber")),
											toArgument(getField(order, "accessKey")),
											toArgument(getField(order, "orderAmount"))});
}
}

bool restartIfGameEntered()
{
	if(!the<Session>().gameEntered)
		return false;
	showMsg(text("login.reset_required_due_to_account_changed"));
	the<GameMgr>().reset();
	return true;
}

// ---------------------------------------------------------------- reading the account

std::optional<StoreAccount> StoreChecks::readUcAccount(const std::string &body, const std::string &)
{
	const json answer = parseJson(body);
	const json &code = getField(getField(answer, "state"), "code"), &data = getField(answer, "data"),
			   &id = getField(answer, "id");
	if(!code.is_number() || code.get<double>() != 1)
		return {};
	const int64_t seconds = id.is_number() ? std::floor(id.get<double>() / 1000) : 0;
	return StoreAccount{valueText(getField(data, "creator")) + valueText(getField(data, "accountId")),
						valueText(getField(data, "nickName")), valueText(id), std::to_string(seconds)};
}

std::optional<StoreAccount> StoreChecks::readCommonAccount(const std::string &body, const std::string &)
{
	return readWithCode(body, [](const std::string &name) { return urldecode(urldecode(name)); });
}

std::optional<StoreAccount> StoreChecks::readTabrikAccount(const std::string &body, const std::string &)
{
	return readWithCode(body, [](const std::string &name) { return name; });
}

std::optional<StoreAccount> StoreChecks::readVorunAccount(const std::string &body, const std::string &sid)
{
	const json answer = parseJson(body);
	const json &data = getField(answer, "data");
	if(!data.is_object())
		return {};
	return StoreAccount{valueText(getField(data, "mzid")), valueText(getField(data, "nickName")), sid,
						currentTimeText()};
}

StoreChecks::Reader StoreChecks::createAccountReader(const std::string &expectedId, const std::string &name)
{
	return [=](const std::string &body, const std::string &) {
		return body == expectedId ? std::optional(StoreAccount{expectedId, name, "0", "0"}) : std::nullopt;
	};
}

// ---------------------------------------------------------------- the requests

void StoreChecks::sendRequest(const std::string &url, std::function<void(int status, const std::string &body)> onAnswer)
{
	const int number = mHttpVerifyLoginSid = ++requestCount;
	the<Http>().perform({.url = url, .timeoutSeconds = TIMEOUT, .complete = [=, this](const HttpAnswer &answer) {
							 if(mHttpVerifyLoginSid == number)
								 mHttpVerifyLoginSid = 0;
							 onAnswer(answer.status, answer.body);
						 }});
}

void StoreChecks::requestAccount(const std::string &url, const std::string &sid, Reader reader)
{
	if(restartIfGameEntered())
		return;
	sendRequest(url, [=](int status, const std::string &body) {
		cclog("platform_sdk_verify_sid code=%d", status);
		const auto account = status == 200 ? reader(body, sid) : std::nullopt;
		if(account)
			the<Event>().Trigger(PLATFORM_SDK_ENTER_GAME_SUCCESS, *account);
		else
			the<Event>().Trigger(PLATFORM_SDK_ENTER_GAME_FAILED);
	});
}

void StoreChecks::platform_sdk_verify_sid(const std::string &sid, Reader reader)
{
	if(mHttpVerifyLoginSid)
		return cclog("login verification in progress, ignore request");
	requestAccount(the<GameCfg>().loginVerificationURL + encodeUrlValue(sid), sid, std::move(reader));
}

void StoreChecks::verifyXiaomiAccount(const std::string &fields)
{
	auto parts = split_2(fields, "^");
	parts.resize(3);
	const std::string id = parts[0], nickname = parts[1];
	const std::string url =
		the<GameCfg>().loginVerificationURL + "?sid=" + encodeUrlValue(parts[2]) + "&uid=" + encodeUrlValue(id);
	requestAccount(url, parts[2], [=](const std::string &body, const std::string &sid) -> std::optional<StoreAccount> {
		const json answer = parseJson(body);
		const json &code = getField(answer, "code");
		if(!code.is_null() && !isZero(code)) // the server rejects the account
			return {};
		return StoreAccount{id, nickname, sid, currentTimeText()};
	});
}

void StoreChecks::verifyVorunAccount(const std::string &sid)
{
	requestAccount(the<GameCfg>().loginVerificationURL + encodeUrlValue(sid), sid, readVorunAccount);
}

void StoreChecks::requestOrderNumber(OrderServer server, const std::string &fields)
{
	auto parts = split_2(fields, "^");
	parts.resize(6);
	std::string folder = server == OrderServer::vivo ? "vivo" : "vivo_ostrel";
	if(server == OrderServer::vivo_pf) {
		if(!isBuildCode(parts[5]))
			return ccerr("platform_sdk_vivo_pf_get_order_num: no build code");
		folder = "vivo_" + parts[5];
	}
	const std::string url = the<GameCfg>().operations_server + "/" + folder + "/getOrderNum.php?" +
							table_to_url_string({{"extInfo", encodeUrlValue(parts[0])},
												 {"orderTime", encodeUrlValue(parts[1])},
												 {"orderAmount", encodeUrlValue(parts[2])},
												 {"orderTitle", encodeUrlValue(parts[3])},
												 {"orderDesc", encodeUrlValue(parts[4])}});
	cclog("get order number: %s", url);
	sendRequest(url, [](int status, const std::string &body) {
		if(status == 200)
			openPayment(body);
		else
			cclog("Error: platform_sdk_vivo_get_order_num code=%d", status);
	});
}
