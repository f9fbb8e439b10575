#pragma once
#include <deque>
#include <functional>
#include <set>
#include <string>
#include <vector>

using BattleHostError = struct SCMD13023;

// Reports errors to the game server and network failures to the operations server. Each text is reported once per run.
class SweerController {
public:
	void subscribeToErrors(); // subscribes to the log and to failures of connections

	void notify_exception(const std::string &text);
	void notify_debug_log(const std::string &text);
	void set_exception_callback(std::function<void(const std::string &)> callback)
	{
		exceptionCallback = std::move(callback);
	}
	void set_log_callback(std::function<void(const std::string &)> callback) { logCallback = std::move(callback); }
	std::function<void(const BattleHostError &)> sendToHost; // set by the battle server, which reports to its host

	// For a diagnostic view: the latest entries, oldest first.
	std::vector<std::string> getAllLogs() const; // errors and other log lines
	std::vector<std::string> getAllSwerrs() const;

	void curl_report_diagnostic_log(const std::string &type, const std::string &content);

private:
	struct Record {
		int seq;
		std::string msg;
	};
	using RecordQueue = std::deque<Record>;
	void addRecord(RecordQueue &records, const std::string &text);
	void sendErrorReport(const std::string &text);

	std::set<std::string> reported, sentUrls;
	RecordQueue errors, logs;
	int seq = 1; // shared by errors and logs, so that they can be sorted together
	std::function<void(const std::string &)> exceptionCallback, logCallback;
};
