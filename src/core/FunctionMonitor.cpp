#include "core/FunctionMonitor.h"
#include "core/Log.h"
#include "engine/Process.h"

FunctionMonitor::SearchResult FunctionMonitor::findFunction(std::string_view name, std::string_view method)
{
	SearchResult found;
	for(int i = 0; i < std::ssize(WATCHED); i++) {
		const size_t colons = WATCHED[i].find("::");
		if(name.empty() || WATCHED[i].substr(0, colons) != name)
			continue;
		if(colons == std::string_view::npos)
			return {MatchKind::function, i};
		found.what = MatchKind::module;
		if(WATCHED[i].substr(colons + 2) == method)
			found.function = i;
	}
	return found;
}

void FunctionMonitor::start(int function)
{
	tracked = function;
	started = processorSeconds();
}

FunctionMonitor::Times FunctionMonitor::stop()
{
	const Times times{processorSeconds() - started, sum};
	*this = {};
	return times;
}

void FunctionMonitor::onFunctionEntered(int function)
{
	if(tracked == function && depth++ == 0)
		enteredAt = processorSeconds();
}

void FunctionMonitor::onFunctionReturned(int function)
{
	if(tracked != function)
		return;
	if(depth == 0)
		return the<Log>().printToConsole("warning: return without call");
	if(--depth == 0)
		sum += processorSeconds() - enteredAt;
}
