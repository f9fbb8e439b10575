#pragma once
#include "core/Format.h"
#include "engine/Runtime.h"
#include <source_location>

// The log. Errors are always sent to the error reporter. All other lines are only created in debug builds or if there
// is a log file.
class Log {
public:
	Log();
	~Log();

	enum Level { error = 1, warn, info, debug };

	// Set this to true to write all lines of a run to a file in the data folder, even in a release build.
	static constexpr bool WRITES_FILE = false;
	void openFile(const std::string &path); // deletes its old content

	bool debugBuild = false; // false until the settings are loaded
	std::function<void(const std::string &line)> notifyException, notifyDebugLog;

	bool isEnabled(Level level) const { return debugBuild || level == error || !file.empty(); }
	void write(Level level, const std::source_location &source, const std::string &text);
	void printToConsole(const std::string &line); // prints the line unchanged, in every build
	void reportError(const std::string &line); // only sends the line to the error reporter
	std::function<void(const std::string &line)> onConsoleLine; // replaces the console in tests

private:
	using Reporter = std::function<void(const std::string &line)>;
	void callReporter(const Reporter &reporter, const std::string &line);

	std::string file; // path of the log file; empty if there is none
	bool reporting = false;
};

// A format text and its position in the source code.
struct LogText {
	template <class Text>
	LogText(const Text &text, std::source_location place = std::source_location::current()) : text(text), place(place)
	{
	}
	std::string_view text;
	std::source_location place;
};

// Without values, the text is logged unchanged. With values, it is a pattern for `fillPlaceholders`. If the level is
// disabled, nothing is formatted.
template <class... Values> void logLine(Log::Level level, const LogText &text, const Values &...values)
{
	auto &log = the<Log>();
	if(!log.isEnabled(level))
		return;
	if constexpr(sizeof...(values) == 0)
		log.write(level, text.place, std::string(text.text));
	else
		log.write(level, text.place, fillPlaceholders(text.text, {Value(values)...}));
}

template <class... Values> void ccerr(LogText text, const Values &...values)
{
	logLine(Log::error, text, values...);
}
template <class... Values> void ccwarn(LogText text, const Values &...values)
{
	logLine(Log::warn, text, values...);
}
template <class... Values> void ccinfo(LogText text, const Values &...values)
{
	logLine(Log::info, text, values...);
}
template <class... Values> void cclog(LogText text, const Values &...values)
{
	logLine(Log::debug, text, values...);
}
