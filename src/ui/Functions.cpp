#include "ui/Functions.h"
#include "features/main/PlayingMethodController.h"
#include "features/role/RoleController.h"

Functions::Functions() = default;
Functions::~Functions() = default;

const FunctionAnswers &Functions::of(int function) const
{
	static const FunctionAnswers none;
	const auto it = all.find(function);
	return it == all.end() ? none : it->second;
}

bool Functions::anythingToDo(int function) const
{
	const auto &toDo = of(function).toDo;
	return toDo && toDo();
}

int Functions::timesLeft(int function) const
{
	const auto &times = of(function).times;
	return times ? times() : the<PlayingMethodController>().timesLeft(function);
}

bool Functions::isMarked(int function) const
{
	const auto &marks = of(function).marks;
	return marks ? marks() : anythingToDo(function);
}

bool Functions::isLive(int function) const
{
	const auto &live = of(function).live;
	return live && live();
}

bool Functions::isOpen(int function) const
{
	const auto &open = of(function).open;
	return open ? open() : the<RoleController>().is_function_open(function);
}

bool Functions::inSeason(int function) const
{
	const auto &season = of(function).season;
	return !season || season();
}

bool Functions::show(int function) const
{
	const auto &show = of(function).show;
	if(show)
		show();
	return bool(show);
}
