#pragma once
#include "app/update/UpdateEvent.h"
#include <functional>

// Keeps the resources up to date: asks the version server, fetches what is newer and restarts into it.
class UpdateController
{
public:
	using Listener = std::function<void(const UpdateNews &)>;
	void setListener(Listener to) { listener = std::move(to); } // in place of the one before
	void removeListener() { listener = nullptr; }

	void checkVersion(); // at the start; all that follows is told to the listener

	// Connects at once when the resources are still those of the server; else the player restarts into the update.
	void check_version_before_connect(std::function<void()> connect);

private:
	void triggerEvent(const UpdateNews &news);

	Listener listener;
};
