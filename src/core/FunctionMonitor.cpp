#include "core/FunctionMonitor.h"
#include "core/Log.h"
#include "engine/Process.h"

FunctionMonitor::SearchResult FunctionMonitor::findFunction(std::string_view moduleOrFunction, std::string_view method)
{
	SearchResult found;
	for(int i = 0; i < std::ssize(WATCHED); i++) {
		const size_t colons = WATCHED[i].find("::");
		if(moduleOrFunction.empty() || WATCHED[i].substr(0, colons) != moduleOrFunction)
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
	started = usedProcessorSeconds();
}

FunctionMonitor::Times FunctionMonitor::stop()
{
	const Times times{usedProcessorSeconds() - started, sum};
	*this = {};
	return times;
}

void FunctionMonitor::onFunctionEntered(int function)
{
	if(tracked == function && depth++ == 0)
		enteredAt = usedProcessorSeconds();
}

void FunctionMonitor::onFunctionReturned(int function)
{
	if(tracked != function)
		return;
	if(depth == 0)
		return the<Log>().printToConsole("warning: return without call");
	if(--depth == 0)
		sum += usedProcessorSeconds() - enteredAt;
}
