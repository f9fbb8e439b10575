/*
 * Asks the operator's server about logins and orders of stores. A login goes through
 * requestAccount, which sends the request, lets a reader turn the answer into a StoreAccount and
 * triggers the success or failure event. The stores differ in their URLs and readers, while the
 * request and the events are shared. Order numbers use the same sendRequest, but their answer
 * opens the payment instead. The JSON helpers accept missing fields and wrong types, so the
 * readers can look up nested fields without checks.
 */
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
json parseJson(const std::string &body)
{
	// The last argument turns exceptions off. A discarded value isn't an object, so getField finds
	// no fields in it.
	return json::parse(body, nullptr, false); // a "discarded" value if the text isn't JSON
}

// Returns a null value if there is no such field.
const json &getField(const json &record, const char *key)
{
	// Static, because the function returns a reference that must outlive the call. A null result
	// can be passed to getField again, which allows nested lookups.
	static const json MISSING;
	if(!record.is_object())
		return MISSING;
	const auto found = record.find(key);
	return found == record.end() ? MISSING : *found;
}

std::string valueText(const json &value)
{
	if(value.is_string())
		return value.get<std::string>();
	// Integers are handled apart from other numbers, since a double can't hold every integer above
	// 2^53 and would change long ids. Null, booleans, lists and objects end up as an empty text.
	if(value.is_number_integer())
		return std::to_string(value.get<int64_t>());
	if(value.is_number())
		return numberToText(value.get<double>());
	return "";
}

// A missing code is null and therefore not zero.
bool isZero(const json &code) // the code may be a number or a text
{
	if(code.is_number())
		return code.get<double>() == 0;
	return code.is_string() && code.get<std::string>() == "0";
}

std::string currentTimeText()
{
	return std::to_string(static_cast<int64_t>(the<WallClock>().now()));
}

// For servers that report success with code 0. An answer without a code, or one that isn't JSON,
// gives no account. The callers differ only in how they decode the nickname.
std::optional<StoreAccount> readWithCode(const std::string &body, std::string (*decodeName)(const std::string &))
{
	const json answer = parseJson(body);
	if(!isZero(getField(answer, "code")))
		return {};
	return StoreAccount{valueText(getField(answer, "uid")), decodeName(valueText(getField(answer, "nickname"))),
						valueText(getField(answer, "session_id")), valueText(getField(answer, "unixtime"))};
}

// The build code becomes part of a URL path, so only harmless characters are allowed.
bool isBuildCode(const std::string &code)
{
	// The parameter is unsigned because isalnum is undefined for negative values. The limit of 128
	// keeps out letters that a locale might add.
	const auto isAllowed = [](unsigned char c) { return (c < 128 && std::isalnum(c)) || c == '_'; };
	return !code.empty() && std::all_of(code.begin(), code.end(), isAllowed);
}

NativeCall::Argument toArgument(const json &value)
{
	// An order number may be too long for an int.
	if(value.is_number_integer() && std::in_range<int>(value.get<int64_t>()))
		return value.get<int>();
	// With a 32-bit int, 5000 is passed as a number, but 3000000000 as the text "3000000000".
	// Fractions become text, too.
	return valueText(value);
}

void openPayment(const std::string &body)
{
	const json order = parseJson(body);
	if(!order.is_object())
		return;
	the<PlatformSdk>().openVivoPayment(toArgument(getField(order, "orderNumber")),
									   toArgument(getField(order, "accessKey")),
									   toArgument(getField(order, "orderAmount")));
}
}

// A caller that gets true must drop the login it was handling, since the game is being reset.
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
	const json &code = getField(getField(answer, "state"), "code");
	// This server reports success with 1, not with 0 as in readWithCode. Without a "state" object
	// the code is null, which counts as a rejection.
	const bool isAccepted = code.is_number() && code.get<double>() == 1;
	if(!isAccepted)
		return {};

	const json &data = getField(answer, "data");
	// The account id is made of two parts, so "AB" and 12 give "AB12".
	const std::string accountId = valueText(getField(data, "creator")) + valueText(getField(data, "accountId"));
	const json &id = getField(answer, "id"); // also the time in milliseconds
	// An id of 1500000000999 gives 1500000000 seconds. If the id isn't a number, the time is 0.
	// The unchanged id also serves as the token.
	const int64_t seconds = id.is_number() ? std::floor(id.get<double>() / 1000) : 0;
	return StoreAccount{accountId, valueText(getField(data, "nickName")), valueText(id), std::to_string(seconds)};
}

std::optional<StoreAccount> StoreChecks::readCommonAccount(const std::string &body, const std::string &)
{
	// The nickname is encoded twice in the answer, so "%2541" first becomes "%41" and then "A".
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
	// Here the presence of a "data" object decides, not a code. The answer supplies neither token
	// nor time, so the session id and the current time are used.
	if(!data.is_object())
		return {};
	return StoreAccount{valueText(getField(data, "mzid")), valueText(getField(data, "nickName")), sid,
						currentTimeText()};
}

StoreChecks::Reader StoreChecks::createAccountReader(const std::string &expectedId, const std::string &name)
{
	// Captures copies, because the answer arrives long after the arguments are gone. The whole
	// body must equal the expected id, so even an added line break would be a mismatch.
	return [=](const std::string &body, const std::string &) -> std::optional<StoreAccount> {
		if(body != expectedId)
			return {};
		return StoreAccount{expectedId, name, "0", "0"};
	};
}

// ---------------------------------------------------------------- the requests

void StoreChecks::sendRequest(const std::string &url, std::function<void(int status, const std::string &body)> onAnswer)
{
	constexpr int TIMEOUT_SECONDS = 15; // a server that hangs must not block the next login
	requestCount++;
	const int requestNumber = requestCount;
	// Marks this request as the running one. If request 2 starts while 1 still runs, the answer to
	// 1 leaves the value at 2, and only the answer to 2 sets it to 0.
	mHttpVerifyLoginSid = requestNumber;
	const auto onComplete = [=, this](const HttpAnswer &answer) {
		const bool isLatestRequest = mHttpVerifyLoginSid == requestNumber;
		if(isLatestRequest)
			mHttpVerifyLoginSid = 0;
		// Called after the mark is cleared, so that the handler could already start another
		// verification.
		onAnswer(answer.status, answer.body);
	};
	the<Http>().perform({.url = url, .timeoutSeconds = TIMEOUT_SECONDS, .complete = onComplete});
}

void StoreChecks::requestAccount(const std::string &url, const std::string &sid, Reader reader)
{
	// Checked before sending, so that a login during the game restarts it without asking the
	// server.
	if(restartIfGameEntered())
		return;
	sendRequest(url, [=](int status, const std::string &body) {
		cclog("platform_sdk_verify_sid code=%d", status);
		// The reader only sees answers with status 200. Everything else counts as no account, so
		// each answer triggers exactly one of the two events.
		const auto account = status == 200 ? reader(body, sid) : std::nullopt;
		if(account)
			the<Event>().Trigger(PLATFORM_SDK_ENTER_GAME_SUCCESS, *account);
		else
			the<Event>().Trigger(PLATFORM_SDK_ENTER_GAME_FAILED);
	});
}

void StoreChecks::platform_sdk_verify_sid(const std::string &sid, Reader reader)
{
	// Other logins and order requests set this number as well, so they hold back a verification,
	// too.
	if(mHttpVerifyLoginSid)
		return cclog("login verification in progress, ignore request");
	requestAccount(the<GameCfg>().loginVerificationURL + encodeUrlValue(sid), sid, std::move(reader));
}

void StoreChecks::verifyXiaomiAccount(const std::string &fields)
{
	auto parts = split_2(fields, "^");
	// Makes all three indices valid even if the store sent fewer fields.
	parts.resize(3);
	const std::string id = parts[0], nickname = parts[1], sid = parts[2];
	const std::string url =
		the<GameCfg>().loginVerificationURL + "?sid=" + encodeUrlValue(sid) + "&uid=" + encodeUrlValue(id);
	const auto reader = [=](const std::string &body, const std::string &sid) -> std::optional<StoreAccount> {
		const json answer = parseJson(body);
		const json &code = getField(answer, "code");
		const bool isRejected = !code.is_null() && !isZero(code);
		if(isRejected)
			return {};
		// The id and nickname are those that the store reported. The server only confirms them.
		return StoreAccount{id, nickname, sid, currentTimeText()};
	};
	requestAccount(url, sid, reader);
}

void StoreChecks::verifyVorunAccount(const std::string &sid)
{
	requestAccount(the<GameCfg>().loginVerificationURL + encodeUrlValue(sid), sid, readVorunAccount);
}

void StoreChecks::requestOrderNumber(OrderServer server, const std::string &fields)
{
	auto parts = split_2(fields, "^");
	// Five fields describe the order. The sixth is the build code, which only vivo_pf uses.
	parts.resize(6);
	std::string folder;
	switch(server) {
	case OrderServer::vivo: folder = "vivo"; break;
	case OrderServer::vivo_ostrel: folder = "vivo_ostrel"; break;
	case OrderServer::vivo_pf: {
		const std::string &buildCode = parts[5];
		// A code such as "a1" leads to the folder "vivo_a1", while "a/b" is refused and no request
		// is sent.
		if(!isBuildCode(buildCode))
			return ccerr("platform_sdk_vivo_pf_get_order_num: no build code");
		folder = "vivo_" + buildCode;
	}
	}

	const std::string url = the<GameCfg>().operations_server + "/" + folder + "/getOrderNum.php?" +
							table_to_url_string({{"extInfo", encodeUrlValue(parts[0])},
												 {"orderTime", encodeUrlValue(parts[1])},
												 {"orderAmount", encodeUrlValue(parts[2])},
												 {"orderTitle", encodeUrlValue(parts[3])},
												 {"orderDesc", encodeUrlValue(parts[4])}});
	cclog("get order number: %s", url);
	// No login event is triggered here. A failed request is only logged, and no payment opens.
	sendRequest(url, [](int status, const std::string &body) {
		if(status == 200)
			openPayment(body);
		else
			cclog("Error: platform_sdk_vivo_get_order_num code=%d", status);
	});
}
