#pragma once
#include "engine/Runtime.h"
#include <functional>
#include <map>

// The state of one of the game's functions (see FunctionIDS), such as mail or strengthening. Icons and menus in town
// ask these callbacks, so they don't depend on the code of the feature. The feature's controller registers the
// callbacks in `start`. Each menu decides which of them it uses.
//
//	the<Functions>().enter(FunctionIDS::Strengthen, {.toDo = [this] { return isAnyEquipCanbeStrened(); }});
struct FunctionAnswers {
	std::function<bool()> toDo; // whether something can be upgraded, claimed or played now
	std::function<int()> times; // the badge's number: how often it can still be done today, or how many items wait
	std::function<bool()> marks; // whether its icon in town is marked; `toDo` if left out
	std::function<bool()> live; // whether an event is on now, so that the icon glows
	// Whether the player can use the function. If left out, the server decides. A TownOffer needs this callback.
	std::function<bool()> open;
	std::function<bool()> season; // whether the grid of functions shows its icon; always if left out
	std::function<void()> show; // opens the function; if left out, the icon opens its usual screen
};

// Offers with an icon in town that are not functions opened by the server. They register the same callbacks.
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

	// Without callbacks, timesLeft and isOpen return what the server says, inSeason is true, and the others are false.
	bool anythingToDo(int function) const;
	int timesLeft(int function) const;
	bool isMarked(int function) const;
	bool isLive(int function) const;
	bool isOpen(int function) const;
	bool inSeason(int function) const;
	bool show(int function) const; // false if `show` is left out; the caller then opens the icon's screen

private:
	const FunctionAnswers &of(int function) const;
	std::map<int, FunctionAnswers> all;
};
