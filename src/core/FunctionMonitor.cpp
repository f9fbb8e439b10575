/*
 * Adds up the processor time between entry and return of the one tracked function. `Monitored`
 * reports both from its constructor and destructor, and calls of other functions are ignored.
 */
#include "core/FunctionMonitor.h"
#include "core/Log.h"
#include "engine/Process.h"

FunctionMonitor::SearchResult FunctionMonitor::findFunction(std::string_view moduleOrFunction, std::string_view method)
{
	SearchResult result;
	for(int i = 0; i < std::ssize(WATCHED); i++) {
		const size_t colons = WATCHED[i].find("::");
		const std::string_view module = WATCHED[i].substr(0, colons); // the whole name of a function without module
		if(moduleOrFunction.empty() || module != moduleOrFunction)
			continue;
		if(colons == std::string_view::npos)
			return {MatchKind::function, i};

		// Stays the answer if the module is watched but the method isn't; `function` is then
		// empty.
		result.what = MatchKind::module;
		if(WATCHED[i].substr(colons + 2) == method)
			result.function = i;
	}
	return result;
}

void FunctionMonitor::start(int function)
{
	tracked = function;
	started = usedProcessorSeconds();
}

FunctionMonitor::Times FunctionMonitor::stop()
{
	// Read before the reset, which also clears `sum` and `depth` for the next `start`. A call
	// still running isn't part of `sum`.
	const Times times{usedProcessorSeconds() - started, sum};
	*this = {};
	return times;
}

void FunctionMonitor::onFunctionEntered(int function)
{
	if(tracked != function)
		return;
	if(depth == 0)
		enteredAt = usedProcessorSeconds();
	depth++;
}

void FunctionMonitor::onFunctionReturned(int function)
{
	if(tracked != function)
		return;
	// Happens if `start` was called inside the tracked function: its return is seen, but its entry
	// wasn't.
	if(depth == 0)
		return the<Log>().printToConsole("warning: return without call");
	depth--;
	if(depth == 0)
		sum += usedProcessorSeconds() - enteredAt;
}
