#pragma once
#include "engine/Geometry.h"
#include "engine/Runtime.h"
#include <map>
#include <string>

class Window;
struct BootRecord;

// What a client is started with; the same for each of its runs.
struct Launch {
	std::string package = "."; // the folder that holds res/
	std::string data; // what the game writes
	std::map<std::string, std::string> settings;
	Size frame{1136, 640}; // in pixels, without a window
	std::shared_ptr<Window> window; // null: nothing is drawn
	bool sound = false;
	std::function<void()> prepare; // in each new run, before it boots: for tests
};

// The program: one run after the other, until the player leaves.
class Client {
public:
	explicit Client(Launch launch);
	~Client();

	// One frame. False when the game is over. A restart ends the run after its tick and begins the next.
	bool tick(double dt);
	BootRecord &bootRecord() { return *record; }

private:
	void start();

	const Launch launch;
	const std::shared_ptr<BootRecord> record;
	std::unique_ptr<Runtime> run;
};
