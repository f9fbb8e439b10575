#pragma once
#include "engine/Runtime.h"
#include <functional>
#include <map>

// What town, hubs and advice ask of a function of the game (FunctionIDS). Its feature answers: its controller enters it
// in `start`, so none of them knows the features. Each screen has rules of its own for what it shows of the answers.
//
//	the<Functions>().enter(FunctionIDS::Strengthen, {.toDo = [this] { return isAnyEquipCanbeStrened(); }});
struct FunctionAnswers {
	std::function<bool()> toDo; // something can be raised, taken or played now
	std::function<int()> times; // how often today, or how much waits; for badges
	std::function<bool()> marks; // whether its icon in town is marked, where that isn't `toDo`
	std::function<bool()> live; // it goes on right now: its icon glows
	std::function<bool()> open; // where the server's word on that isn't all; an offer must have it
	std::function<bool()> season; // the grid of functions has its icon only then
	std::function<void()> show; // in place of the screen to which its icon leads
};

// What has an icon in town without being a function that the server opens; entered the same way.
namespace TownOffer {
enum Value : int {
	SmallRecharge = 9001,
	LimitedTime,
	WishingPool,
	ShootHalberd,
	DrawRoulette,
	DoubleSeven,
	RedPacket,
	TeamDungeonInvite,
	Team3v3Invite,
	AbyssInvite,
	CampWarInvite,
	TenYuan,
	OneYuan,
	FirstRecharge,
	CustomerService
};
}

class Functions {
public:
	Functions();
	~Functions();

	void enter(int function, FunctionAnswers answers) { all[function] = std::move(answers); }

	// Of a function that nobody has entered nothing holds, but that the server may have opened it.
	bool anythingToDo(int function) const;
	int timesLeft(int function) const; // as the server counts them, where the feature doesn't
	bool isMarked(int function) const;
	bool isLive(int function) const;
	bool isOpen(int function) const;
	bool inSeason(int function) const; // also true where there are no seasons
	bool show(int function) const; // false when it has no way of its own

private:
	const FunctionAnswers &of(int function) const;
	std::map<int, FunctionAnswers> all;
};
