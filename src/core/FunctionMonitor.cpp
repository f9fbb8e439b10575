#include "core/FunctionMonitor.h"
#include "core/Log.h"
#include "engine/Process.h"

FunctionMonitor::Found FunctionMonitor::find(std::string_view name, std::string_view method)
{
	Found found;
	for(int i = 0; i < std::ssize(WATCHED); i++) {
		const size_t colons = WATCHED[i].find("::");
		if(name.empty() || WATCHED[i].substr(0, colons) != name)
			continue;
		if(colons == std::string_view::npos)
			return {Named::function, i};
		found.what = Named::module;
		if(WATCHED[i].substr(colons + 2) == method)
			found.function = i;
	}
	return found;
}

void FunctionMonitor::start(int function)
{
	tracked = function;
	started = processorTime();
}

FunctionMonitor::Times FunctionMonitor::stop()
{
	const Times times{processorTime() - started, sum};
	*this = {};
	return times;
}

void FunctionMonitor::entered(int function)
{
	if(tracked == function && depth++ == 0)
		since = processorTime();
}

void FunctionMonitor::returned(int function)
{
	if(tracked != function)
		return;
	if(depth == 0)
		return the<Log>().console("warning: return without call");
	if(--depth == 0)
		sum += processorTime() - since;
}
