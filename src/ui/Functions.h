#pragma once
#include "engine/Runtime.h"
#include <functional>
#include <map>

// The state of one of the game's functions (see FunctionIDS), such as mail or strengthening. Icons and menus in town
// ask these callbacks, so they don't depend on the code of the feature. The feature's controller registers the
// callbacks in `start`. Each menu decides which of them it uses.
//
//	the<Functions>().registerCallbacks(FunctionIDS::Strengthen,
//									   {.anythingToDo = [this] { return isAnyEquipCanbeStrened(); }});
struct FunctionCallbacks {
	std::function<bool()> anythingToDo; // whether something can be upgraded, claimed or played now
	std::function<int()> timesLeft; // the badge's number: how often it can still be done today, or how many items wait
	std::function<bool()> isIconMarked; // whether its icon in town is marked; `anythingToDo` if left out
	std::function<bool()> hasLiveEvent; // whether an event is on now, so that the icon glows
	// Whether the player can use the function. If left out, the server decides. A TownOffer needs this callback.
	std::function<bool()> isOpen;
	std::function<bool()> isInSeason; // whether the grid of functions shows its icon; always if left out
	std::function<void()> openScreen; // opens the function; if left out, the icon opens its usual screen
};

// Offers and invitations that have an icon in town but no FunctionIDS. They register the same callbacks.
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

	void registerCallbacks(int function, FunctionCallbacks callbacks) { all[function] = std::move(callbacks); }

	// Without callbacks, timesLeft and isOpen return what the server says, isInSeason is true, and the others are
	// false.
	bool anythingToDo(int function) const;
	int timesLeft(int function) const;
	bool isIconMarked(int function) const;
	bool hasLiveEvent(int function) const;
	bool isOpen(int function) const;
	bool isInSeason(int function) const;
	// Calls `openScreen`. Returns false if it is left out; the caller then opens the icon's usual screen.
	bool openByCallback(int function) const;

private:
	const FunctionCallbacks &getCallbacks(int function) const;
	std::map<int, FunctionCallbacks> all;
};
