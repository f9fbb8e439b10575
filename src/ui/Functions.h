#pragma once
#include "engine/Runtime.h"
#include <functional>
#include <map>

// What town, hubs and advice ask of a function of the game (FunctionIDS). Its feature answers: its controller enters it
// in `start`, so none of them knows the features.
//
//	the<Functions>().enter(FunctionIDS::Strengthen, {.toDo = [this] { return isAnyEquipCanbeStrened(); }});
struct FunctionAnswers {
	std::function<bool()> toDo; // something can be raised, taken or played now
	std::function<int()> times; // how often today; for badges
};

class Functions {
public:
	void enter(int function, FunctionAnswers answers) { all[function] = std::move(answers); }

	bool anythingToDo(int function) const // false for who isn't built
	{
		const auto it = all.find(function);
		return it != all.end() && it->second.toDo && it->second.toDo();
	}
	int timesLeft(int function) const
	{
		const auto it = all.find(function);
		return it != all.end() && it->second.times ? it->second.times() : 0;
	}

private:
	std::map<int, FunctionAnswers> all;
};
