/*
 * Collects errors and log lines and passes them on. subscribeToErrors() has to run first, as it
 * connects the log and the sockets to this object. An error is recorded, sent to the game server
 * or the battle server's host, and given to the callback; other log lines are only recorded and
 * given to theirs. Connection failures go separately, as a web request to the diagnostic address.
 */
#include "features/system/SweerController.h"
#include "app/Boot.h"
#include "app/Operations.h"
#include "app/PlatformSdk.h"
#include "config/GameCfg.h"
#include "core/Log.h"
#include "core/Texts.h"
#include "engine/Files.h"
#include "engine/Http.h"
#include "features/role/RoleController.h"
#include "net/GameSocket.h"
#include "net/messages/pt_13.h"

namespace {
constexpr size_t MAX_RECORDS = 30;
constexpr size_t MAX_REPORT_BYTES = 60000; // a message has room for 65535

// Shortens the text without splitting a character.
std::string truncateText(const std::string &text)
{
	// If the cut falls inside a UTF-8 character, the first dropped byte is a continuation byte
	// (binary 10xxxxxx), so the end moves back to the character's first byte. A three-byte
	// character at 59999 to 60001 is dropped whole and 59999 bytes remain. Shorter texts skip the
	// loop.
	size_t end = std::min(text.size(), MAX_REPORT_BYTES);
	while(end < text.size() && end > 0 && (text[end] & 0xC0) == 0x80)
		end--;
	return text.substr(0, end);
}
}

void SweerController::subscribeToErrors()
{
	auto &log = the<Log>();
	log.notifyException = [this](const std::string &line) { notify_exception(line); };
	log.notifyDebugLog = [this](const std::string &line) { notify_debug_log(line); };
	the<SocketTCP::Settings>().reportDiagnostic = [this](const std::string &type, const std::string &content) {
		curl_report_diagnostic_log(type, content);
	};
}

void SweerController::addRecord(RecordQueue &records, const std::string &text)
{
	// Drops the oldest entry when the queue is full. Errors and logs have separate queues, so many
	// log lines don't push out the errors.
	if(records.size() == MAX_RECORDS)
		records.pop_front();
	records.push_back({seq++, text});
}

void SweerController::notify_exception(const std::string &text)
{
	// insert() tells whether the text was new. A known text ends here, so an error that recurs
	// every frame is recorded and sent once.
	const bool isNew = reported.insert(text).second;
	if(!isNew)
		return;
	addRecord(errors, text);
	sendErrorReport(text);
	if(exceptionCallback)
		exceptionCallback(text);
}

void SweerController::sendErrorReport(const std::string &text)
{
	const bool isBattleServer = the<GameCfg>().serverMode;
	if(!isBattleServer)
		return the<GameSocket>().send(ReportClientError{.exception = truncateText(text),
														.client_ver = the<BootRecord>().filesinfo.revision,
														.last_cmd = the<GameSocket>().getLastCmd(),
														.channel = the<GameCfg>().channel});

	// The BootRecord of a battle server is empty, so read the version from the manifest of its resources.
	const auto manifest = readManifest(the<Files>().read("assets").value_or(""));
	// Without a host callback the report is dropped; without a readable manifest it goes out with
	// no version.
	if(sendToHost)
		sendToHost(BattleHostError{.exception = truncateText(text), .ver = manifest ? manifest->revision : ""});
}

void SweerController::notify_debug_log(const std::string &text)
{
	// A battle server keeps no ordinary log lines, but its errors are still recorded.
	if(the<GameCfg>().serverMode)
		return;
	addRecord(logs, text);
	if(logCallback)
		logCallback(text);
}

std::vector<std::string> SweerController::getAllLogs() const
{
	std::vector<Record> records(errors.begin(), errors.end());
	records.insert(records.end(), logs.begin(), logs.end());
	// Both queues are in order but overlap in time. Errors 2 and 5 with logs 1 and 3 become 1, 2,
	// 3, 5.
	std::sort(records.begin(), records.end(), [](auto &a, auto &b) { return a.seq < b.seq; });

	std::vector<std::string> texts;
	for(auto &record : records)
		texts.push_back(record.msg);
	return texts;
}

std::vector<std::string> SweerController::getAllSwerrs() const
{
	std::vector<std::string> texts;
	for(auto &record : errors)
		texts.push_back(record.msg);
	return texts;
}

void SweerController::curl_report_diagnostic_log(const std::string &type, const std::string &content)
{
	const std::string script = diagnosticUrl();
	// An empty address switches these reports off.
	if(script.empty())
		return;

	auto &role = the<RoleController>();
	auto &sdk = the<PlatformSdk>();
	const std::pair<std::string, std::string> fields[] = {{"type", type},
														  {"content", content},
														  {"sn", std::to_string(role.get_player_sn())},
														  {"player_id", std::to_string(role.getRoleID().value())},
														  {"account_name", role.get_account_name()},
														  {"client_ver", the<BootRecord>().filesinfo.revision},
														  {"client_platform", the<GameCfg>().platform},
														  {"client_device", sdk.get_device_model()},
														  {"client_os", sdk.get_device_os()}};
	// The values may contain characters such as & or =, which would break up the query, so each is
	// encoded before joining.
	std::vector<std::pair<std::string, std::string>> query;
	for(auto &[key, value] : fields)
		query.emplace_back(key, urlencode(value));

	const std::string url = script + "?" + table_to_url_string(query);
	// The whole URL is the key, so the same failure is sent again if another field, such as the
	// player, differs. It is noted before the request, so a failed request isn't repeated.
	const bool isNew = sentUrls.insert(url).second;
	if(isNew)
		the<Http>().perform({.url = url, .maxRedirects = 1});
}
