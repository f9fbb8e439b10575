#pragma once
#include "net/messages/pt_10.h"

// How far the way into the game has been gone. LoginController moves it on.
enum class LoginPhase {
	Idle, // at the title or on the login screen
	Connecting, // to the game server
	LoggingIn, // the account was sent
	Refused, // the server doesn't take it
	ListingRoles, // the account's roles are asked for
	Choosing, // a role
	Creating, // one
	Entering, // with a role, until its record comes
	Playing, //
	Lost, // the connection
	ConnectFailed, //
};

// Whom the player is logged in as. It lasts as long as the run: a restart begins with an empty one.
struct Session {
	LoginPhase phase = LoginPhase::Idle;
	std::string account, token; // the token never reaches a log
	std::optional<int> sn; // number of the chosen server
	std::vector<DATA_ROLE10001> roles;
	std::string createdName; // of the role that is being made
	bool refused = false; // by the last answer; the line's end is then no news
	bool unheard = false; // nobody answered when the role came back: it may have been deleted
	bool gameEntered = false; // past the login screen: another account of the store restarts the game
	bool noticeShown = false; // the web page of the day
};
