#pragma once
#include "net/messages/pt_10.h"

// The phase of the login. LoginController changes it.
enum class LoginPhase {
	Idle, // at the title or on the login screen
	Connecting, // the game server hasn't answered yet
	LoggingIn, // the account was sent
	Refused, // the server rejected the account
	ListingRoles, // the list of the account's roles was requested
	Choosing, // the player chooses a role
	Creating, // the player creates a role
	Entering, // the role was sent, but its record hasn't come yet
	Playing,
	Lost, // the connection was lost
	ConnectFailed,
};

// The current login. A restart of the game begins with an empty session.
struct Session {
	LoginPhase phase = LoginPhase::Idle;
	std::string account, token; // the token never reaches a log
	std::optional<int> sn; // number of the chosen server
	std::vector<DATA_ROLE10001> roles;
	std::string createdName; // name of the role that is being created
	// The player already knows why the connection ends, for example because the server has refused the login. Then the
	// disconnect isn't reported.
	bool isDisconnectExpected = false;
	// Entering the game got no reply, perhaps because the role was deleted. The next login looks for the role first.
	bool mustCheckRole = false;
	// The player is past the login screen. From then on, a login or logout of the store account restarts the game.
	bool gameEntered = false;
	bool noticeShown = false; // the daily web notice was shown
};
