#include "core/FunctionMonitor.h"
#include "core/Log.h"
#include <ctime>

namespace {
constexpr struct {
	Watched function;
	std::string_view module, name; // without a module it stands alone
} FUNCTIONS[] = {
	{Watched::gameUpdate, "Game", "update"},
	{Watched::sceneStep, "Scene", "step"},
	{Watched::handleTestCmd, "", "handleTestCmd"},
};

double processorTime()
{
	return double(std::clock()) / CLOCKS_PER_SEC;
}
}

FunctionMonitor::Found FunctionMonitor::find(std::string_view name, std::string_view method)
{
	Found found{Named::nothing, {}};
	for(auto &it : FUNCTIONS) {
		if(it.module.empty() && it.name == name)
			return {Named::function, it.function};
		if(it.module != name || name.empty())
			continue;
		found.what = Named::module;
		if(it.name == method)
			found.function = it.function;
	}
	return found;
}

void FunctionMonitor::start(Watched function)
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

void FunctionMonitor::entered(Watched function)
{
	if(tracked == function && depth++ == 0)
		since = processorTime();
}

void FunctionMonitor::returned(Watched function)
{
	if(tracked != function)
		return;
	if(depth == 0)
		return the<Log>().console("warning: return without call");
	if(--depth == 0)
		sum += processorTime() - since;
}
