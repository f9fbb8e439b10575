#include "core/Log.h"
#include "core/WallClock.h"
#include "engine/Process.h"
#include <cstdio>
#include <ctime>

void Log::write(Level level, const std::source_location &place, const std::string &text)
{
	constexpr const char *TAGS[] = {"", "[E]", "[W]", "[I]", "[D]"};
	const std::string_view path = place.file_name();
	const std::string line = fill("%s[%s:%d] %s", {TAGS[level], path.substr(path.rfind('/') + 1), place.line(), text});
	if(debugBuild) {
		char clock[16];
		const std::tm now = the<WallClock>().local();
		std::strftime(clock, sizeof clock, "%H:%M:%S", &now);
		console(fill("%s(%.3f)%s", {clock, processorTime(), line}));
	}
	const auto &report = level == error ? notifyException : notifyDebugLog;
	if(!report || reporting)
		return; // a reporter that logs does not report itself
	reporting = true;
	struct Done {
		bool &flag;
		~Done() { flag = false; }
	} done{reporting};
	report(line);
}

void Log::console(const std::string &line)
{
	if(capture)
		return capture(line);
	std::fwrite(line.data(), 1, line.size(), stdout);
	std::fputc('\n', stdout);
	std::fflush(stdout);
}
