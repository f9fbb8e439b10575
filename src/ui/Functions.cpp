/*
 * Answers what icons and menus ask about a function by running its registered callback, or a
 * fallback if there is none. Each query goes through `getCallbacks`, so an unregistered number and
 * a left-out callback end in the same fallback. No answer is stored; the callbacks run again on
 * each query.
 */
#include "ui/Functions.h"
#include "features/main/PlayingMethodController.h"
#include "features/role/RoleController.h"

Functions::Functions() = default;
Functions::~Functions() = default;

const FunctionCallbacks &Functions::getCallbacks(int function) const
{
	// Static because the method returns a reference to it.
	static const FunctionCallbacks none;
	const auto it = all.find(function);
	return it == all.end() ? none : it->second;
}

bool Functions::anythingToDo(int function) const
{
	const auto &toDo = getCallbacks(function).anythingToDo;
	return toDo && toDo();
}

int Functions::timesLeft(int function) const
{
	const auto &times = getCallbacks(function).timesLeft;
	return times ? times() : the<PlayingMethodController>().getTimesLeft(function);
}

bool Functions::isIconMarked(int function) const
{
	const auto &marks = getCallbacks(function).isIconMarked;
	return marks ? marks() : anythingToDo(function);
}

bool Functions::hasLiveEvent(int function) const
{
	const auto &live = getCallbacks(function).hasLiveEvent;
	return live && live();
}

bool Functions::isOpen(int function) const
{
	const auto &open = getCallbacks(function).isOpen;
	return open ? open() : the<RoleController>().is_function_open(function);
}

bool Functions::isInSeason(int function) const
{
	const auto &season = getCallbacks(function).isInSeason;
	// Unlike in `hasLiveEvent`, a missing callback means true here.
	return !season || season();
}

bool Functions::openByCallback(int function) const
{
	const auto &show = getCallbacks(function).openScreen;
	if(show)
		show();
	return bool(show);
}
