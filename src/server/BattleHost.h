#pragma once
#include "engine/Runtime.h"
#include "server/ServerSocket.h"

// Runs a battle for the game server in its own Runtime, without screen, sound or player. The caller passes on the
// messages for this battle, sends the host's frames to the game server, and calls `tick` regularly.
class BattleHost {
public:
	struct Launch {
		std::vector<std::string> resources; // search paths; the first one has priority
		std::string data; // the folder for files that the host writes
		std::function<void(const std::string &frame)> send;
		// Receives log lines that would otherwise go to the console.
		std::function<void(const std::string &line)> log = {};
	};
	explicit BattleHost(const Launch &launch);
	~BattleHost();

	void handleMessages(const std::vector<HostRecord> &records);
	void tick(double dt);
	// Calls a function with the host's Runtime as the current one, so that the<Scene>() is the host's.
	void runInHostRuntime(const std::function<void()> &callback);

private:
	std::unique_ptr<Runtime> run;
};
