#pragma once
#include "core/Format.h"
#include "engine/Runtime.h"
#include <source_location>

// Where log lines go. Error lines always reach the error reporter; the others are made in debug builds only.
class Log {
public:
	Log();
	~Log();

	enum Level { error = 1, warn, info, debug };

	// Switched on in a build, it keeps all lines of a run in the data folder too, also those of a release build.
	static constexpr bool WRITES_FILE = false;
	void openFile(const std::string &path); // and empties it

	bool debugBuild = false; // unset until the settings are loaded
	std::function<void(const std::string &line)> notifyException, notifyDebugLog;

	bool wants(Level level) const { return debugBuild || level == error || !file.empty(); }
	void write(Level level, const std::source_location &place, const std::string &text);
	void console(const std::string &line); // as it is, in every build
	void reportError(const std::string &line); // to the error reporter alone
	std::function<void(const std::string &line)> capture; // in place of the console, for tests

private:
	using Reporter = std::function<void(const std::string &line)>;
	void tell(const Reporter &reporter, const std::string &line);

	std::string file; // none when empty
	bool reporting = false;
};

// A format text that knows the line on which it stands.
struct LogText {
	template <class Text>
	LogText(const Text &text, std::source_location place = std::source_location::current()) : text(text), place(place)
	{
	}
	std::string_view text;
	std::source_location place;
};

// One text is logged as it stands; with values it is a pattern. When the level is off, nothing is formatted.
template <class... Values> void logLine(Log::Level level, const LogText &text, const Values &...values)
{
	auto &log = the<Log>();
	if(!log.wants(level))
		return;
	if constexpr(sizeof...(values) == 0)
		log.write(level, text.place, std::string(text.text));
	else
		log.write(level, text.place, fill(text.text, {Value(values)...}));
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
