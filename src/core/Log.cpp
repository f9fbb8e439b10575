/*
 * Turns each message into one line with its level and place in the source, then passes it to the
 * console, the log file and a reporter. `write` doesn't check the level; `logLine` does that
 * beforehand through `isEnabled`.
 */
#include "core/Log.h"
#include "core/WallClock.h"
#include "engine/Errors.h"
#include "engine/FileSystem.h"
#include "engine/Process.h"
#include <cstdio>
#include <ctime>

Log::Log() = default;
Log::~Log() = default;

void Log::write(Level level, const std::source_location &source, const std::string &text)
{
	constexpr const char *TAGS[] = {"", "[E]", "[W]", "[I]", "[D]"}; // by Level
	const std::string_view path = source.file_name();
	// Without a slash, `rfind` gives `npos`, and adding 1 wraps to 0, so the whole path remains.
	const std::string_view sourceFile = path.substr(path.rfind('/') + 1);
	// The text is passed as a value, so percent signs in it stay unchanged.
	const std::string line = fillPlaceholders("%s[%s:%d] %s", {TAGS[level], sourceFile, source.line(), text});

	char time[16];
	const std::tm now = the<WallClock>().localTime();
	std::strftime(time, sizeof time, "%H:%M:%S", &now);
	if(debugBuild)
		printToConsole(fillPlaceholders("%s(%.3f)%s", {time, usedProcessorSeconds(), line}));
	if(!file.empty())
		appendFile(file, time + line + "\n");
	callReporter(level == error ? notifyException : notifyDebugLog, line);
}

void Log::openFile(const std::string &path)
{
	file = path;
	writeFile(file, "");
}

void Log::reportError(const std::string &line)
{
	callReporter(notifyException, line);
}

// A reporter may itself log something or throw an exception. That isn't reported, since it would call the reporter
// again without end.
void Log::callReporter(const Reporter &reporter, const std::string &line)
{
	if(!reporter || reporting)
		return;
	// One flag covers both reporters: an error logged inside `notifyDebugLog` reaches the console
	// and file, but not `notifyException`.
	reporting = true;
	callSafely([&] { reporter(line); });
	reporting = false;
}

void Log::printToConsole(const std::string &line)
{
	if(onConsoleLine)
		return onConsoleLine(line);
	std::fwrite(line.data(), 1, line.size(), stdout);
	std::fputc('\n', stdout);
	std::fflush(stdout);
}
