#pragma once
#include "engine/Runtime.h"
#include "server/ServerSocket.h"

// A battle of the game server's in a run of its own, without screen, sound or player. Whoever runs it brings it the
// game server's messages for its scene, takes its frames there, and makes time pass.
class BattleHost {
public:
	struct Launch {
		std::vector<std::string> resources; // folders, the first before the others
		std::string data; // what it may write
		std::function<void(const std::string &frame)> send;
		std::function<void(const std::string &line)> log = {}; // takes what else it would write to the console
	};
	explicit BattleHost(const Launch &launch);
	~BattleHost();

	void receive(const std::vector<HostRecord> &records);
	void tick(double dt);
	void within(const std::function<void()> &call); // in its run: the<Scene>() is the host's there

private:
	std::unique_ptr<Runtime> run;
};
