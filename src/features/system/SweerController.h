#pragma once
#include <deque>
#include <functional>
#include <set>
#include <string>
#include <vector>

struct SCMD13023;

// Reports errors to the game server and failures of the network to the operations server: each text once a run.
class SweerController {
public:
	void listen(); // to the log, and to connections that fail

	void notify_exception(const std::string &text);
	void notify_debug_log(const std::string &text);
	void set_exception_callback(std::function<void(const std::string &)> call) { exceptionCallback = std::move(call); }
	void set_log_callback(std::function<void(const std::string &)> call) { logCallback = std::move(call); }
	std::function<void(const SCMD13023 &)> sendToHost; // for the battle server, whose host takes its reports

	// For a diagnostic view: the latest, oldest first.
	std::vector<std::string> getAllLogs() const; // of both kinds
	std::vector<std::string> getAllSwerrs() const;

	void curl_report_diagnostic_log(const std::string &type, const std::string &content);

private:
	struct Record {
		int seq;
		std::string msg;
	};
	using Ring = std::deque<Record>;
	void store(Ring &ring, const std::string &text);
	void send(const std::string &text);

	std::set<std::string> reported, sentUrls;
	Ring errors, logs;
	int seq = 1; // of both, so that their order is known
	std::function<void(const std::string &)> exceptionCallback, logCallback;
};
