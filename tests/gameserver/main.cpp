#include "config/ConfParser.h"
#include "core/Random.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "engine/Runtime.h"
#include "gameserver/Activities.h"
#include "gameserver/GameServer.h"
#include "gameserver/OperatorSite.h"
#include "gameserver/Passers.h"
#include "gameserver/Recharge.h"
#include "gameserver/RoleFile.h"
#include "gameserver/WebServer.h"
#include <fcntl.h>
#include <iostream>
#include <sys/file.h>
#include <thread>

// The test server as a program. It prints its port, then the port of the operator's web pages, and then every request.
constexpr const char *HELP = R"(--port NUMBER       port for the game's clients; 0 picks a free one (8080)
--settings FILE     settings with the traffic key, which must be the client's (res/platform.ini)
--roles FILE        load and save all players in this file, with their guilds
--while FILE        stop as soon as no other program holds a lock on this file
--day MINUTES       length of a day in the game, in real minutes (1440)
--events all        open all events
--level NUMBER      level of new roles; from 2 on they also have three generals (1)
)";

namespace {
constexpr int TICKS_PER_SECOND = 200;

using Options = std::map<std::string, std::string>;

// Returns the first argument that is no option or lacks its value. Null if all are valid.
const char *readOptions(int argc, char **argv, Options &options)
{
	for(int i = 1; i < argc; i += 2) {
		const auto option = options.find(argv[i]);
		if(option == options.end() || i + 1 == argc)
			return argv[i];
		option->second = argv[i + 1];
	}
	return nullptr;
}

// Measures time from the start of the server. Otherwise, if the device's clock was set back by an hour, searches for
// opponents and cooldowns would last an hour longer.
class SteadyClock {
public:
	void updateTime() { the<WallClock>().setTime(startTime + device.steadySeconds()); }

private:
	const WallClock device;
	const double startTime = device.now() - device.steadySeconds();
};

// Tells whether no program holds a lock on the file of the option --while any more.
class UsageCheck {
public:
	explicit UsageCheck(const std::string &path)
		: lockedFile(path.empty() ? NO_FILE : open(path.c_str(), O_RDONLY | O_CLOEXEC))
	{
		if(!path.empty() && lockedFile == NO_FILE)
			throw std::runtime_error("--while needs an existing file, and can't open " + path);
	}
	bool isUnused() const { return lockedFile != NO_FILE && flock(lockedFile, LOCK_EX | LOCK_NB) == 0; }

private:
	static constexpr int NO_FILE = -1; // also the result of open() if it fails
	const int lockedFile;
};

int readPort(const std::string &text)
{
	constexpr int MAX_PORT = 65535;
	constexpr size_t MAX_DIGITS = 5;
	const bool isNumber = !text.empty() && text.find_first_not_of("0123456789") == text.npos;
	if(!isNumber || text.size() > MAX_DIGITS || std::stoi(text) > MAX_PORT)
		throw std::runtime_error("--port needs a number from 0 to 65535");
	return std::stoi(text);
}

void setUpGame(const Options &options)
{
	if(!readFile("res/platform.ini"))
		throw std::runtime_error("res/ not found. Start the server in the project's folder.");
	const double dayMinutes = std::atof(options.at("--day").c_str());
	if(dayMinutes <= 0)
		throw std::runtime_error("--day needs a number of minutes above 0");
	the<Days>().setDayLength(dayMinutes);
	the<ActivityCalendar>().allOpen = options.at("--events") == "all";
}

// Runs the server until it is unused.
void runServer(const Options &options, SteadyClock &clock)
{
	const UsageCheck usage(options.at("--while"));
	const auto settings = ConfParser::parse(readFile(options.at("--settings")).value_or(""));
	GameServer server(Tcp().listen(readPort(options.at("--port"))),
					  [&] { return settings.getRawText("root", "traffic_key_suffix"); });
	server.newRoleLevel = std::max(1, std::atoi(options.at("--level").c_str()));
	server.log = [](const std::string &line) { std::cout << line << std::endl; };

	Tcp tcp;
	WebServer web(tcp);
	OperatorSite site(server.port());
	site.onPayment = [&](auto &order, int amount, bool isMonthCard) {
		return creditOrder(server, order, amount, isMonthCard);
	};
	web.respond = [&](const std::string &request) { return site.respondToHttp(request); };
	std::cout << server.port() << "\n" << web.port() << std::endl;

	Passers passers(server); // before the roles, because players may be friends with them
	std::unique_ptr<RoleFile> roles;
	if(!options.at("--roles").empty())
		roles = std::make_unique<RoleFile>(server, options.at("--roles"));

	for(int ticks = 0;; ticks++) {
		clock.updateTime();
		const bool isUnused = usage.isUnused();
		server.tick(); // also handles the players' last messages before the program ends
		passers.tick(1.0 / TICKS_PER_SECOND);
		web.handleRequests();
		if(roles && (isUnused || ticks % TICKS_PER_SECOND == 0))
			roles->save();
		if(isUnused)
			return;
		std::this_thread::sleep_for(std::chrono::milliseconds(1000 / TICKS_PER_SECOND));
	}
}
}

int main(int argc, char **argv)
{
	Options options{
		{"--roles", ""},  {"--port", "8080"}, {"--settings", "res/platform.ini"}, {"--day", "1440"}, {"--events", ""},
		{"--level", "1"}, {"--while", ""},
	};
	if(const char *invalidArgument = readOptions(argc, argv, options)) {
		std::cout << HELP;
		const bool isHelpWanted = invalidArgument == std::string("--help");
		return isHelpWanted ? EXIT_SUCCESS : EXIT_FAILURE;
	}

	Runtime run; // holds the design tables and all other services that the<...>() returns
	SteadyClock clock;
	clock.updateTime();
	the<GameRandom>().seed(the<WallClock>().now()); // a different game each time
	the<Files>().setSearchPaths({"res/", "."});
	try {
		setUpGame(options);
		runServer(options, clock);
		return EXIT_SUCCESS;
	} catch(const std::exception &error) {
		std::cerr << error.what() << "\n";
		return EXIT_FAILURE;
	}
}
