#pragma once
#include "engine/Geometry.h"
#include "engine/Runtime.h"
#include <map>
#include <string>

class Window;
struct BootRecord;

// The start options of a client, which apply to each of its runs.
struct Launch {
	std::string package = "."; // the folder that holds res/
	std::string data; // the folder for files that the game writes
	std::map<std::string, std::string> settings;
	Size frame{1136, 640}; // size in pixels if there is no window
	std::shared_ptr<Window> window; // null: nothing is drawn
	bool sound = false;
	std::function<void()> prepare; // for tests: called in each new run before it boots
};

// Runs the game until the player quits. When the game restarts itself, a new run with a new Runtime begins.
class Client {
public:
	explicit Client(Launch launch);
	~Client();

	// Runs one frame. Returns false when the player quits or closes the window. If the game wants to restart, a new run
	// starts after this frame.
	bool tick(double dt);
	BootRecord &bootRecord() { return *record; }

private:
	void start();
	void connectWindowAndSound();
	static void reportProblems();

	const Launch launch;
	const std::shared_ptr<BootRecord> record;
	std::unique_ptr<Runtime> run;
};
