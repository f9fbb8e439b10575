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

// The stand-in game server as a program. It prints its port, that of the operator's pages beside it, and then every
// request.
constexpr const char *HELP = R"(--port NUMBER       where players reach it; 0 takes a free one (8080)
--settings FILE     has the traffic key that the client uses, too (res/platform.ini)
--roles FILE        keeps the players with what they have and have done; guilds and the like are forgotten
--while FILE        ends once nobody holds a lock on that file any more
--day MINUTES       how long its days last (1440)
--events all        every event is open
--level NUMBER      new roles begin there, with generals of their own
)";
constexpr int TICKS_A_SECOND = 200;

int main(int argc, char **argv)
{
	std::map<std::string, std::string> options{
		{"--roles", ""},  {"--port", "8080"}, {"--settings", "res/platform.ini"}, {"--day", "1440"}, {"--events", ""},
		{"--level", "1"}, {"--while", ""},
	};
	for(int i = 1; i < argc; i += 2) {
		const auto option = options.find(argv[i]);
		if(option == options.end() || i + 1 == argc) {
			std::cout << HELP;
			return argv[i] != std::string("--help");
		}
		option->second = argv[i + 1];
	}
	Runtime run; // for the design tables
	the<GameRandom>().seed(the<WallClock>().now()); // each evening brings something else
	the<Files>().setSearchPaths({"res/", "."});
	try {
		const double day = std::atof(options["--day"].c_str());
		if(day <= 0)
			throw std::runtime_error("--day takes minutes");
		the<Days>().last(day);
		the<ActivityCalendar>().all = options["--events"] == "all";
		const auto settings = ConfParser::parse(readFile(options["--settings"]).value_or(""));
		GameServer server(Tcp().listen(std::stoi(options["--port"])),
						  [&] { return settings.getVerbatim("root", "traffic_key_suffix"); });
		server.firstLevel = std::max(1, std::atoi(options["--level"].c_str()));
		server.log = [](const std::string &line) { std::cout << line << std::endl; };
		Tcp tcp;
		WebServer web(tcp);
		OperatorSite site(server.port());
		site.paid = [&](auto &order, int amount, bool monthCard) {
			return creditOrder(server, order, amount, monthCard);
		};
		web.answer = [&](const std::string &request) { return site.respond(request); };
		std::cout << server.port() << "\n" << web.port() << std::endl;
		std::unique_ptr<RoleFile> roles;
		if(!options["--roles"].empty())
			roles = std::make_unique<RoleFile>(server, options["--roles"]);
		Passers passers(server);
		const int players = options["--while"].empty() ? -1 : open(options["--while"].c_str(), O_RDONLY | O_CLOEXEC);
		for(int ticks = 0;; ticks++) {
			const bool deserted = players >= 0 && flock(players, LOCK_EX | LOCK_NB) == 0;
			server.tick(); // hears also what they said last
			passers.tick(1.0 / TICKS_A_SECOND);
			web.serve();
			if(roles && (deserted || ticks % TICKS_A_SECOND == 0))
				roles->save();
			if(deserted)
				return 0;
			std::this_thread::sleep_for(std::chrono::milliseconds(5));
		}
	} catch(const std::exception &error) {
		std::cerr << error.what() << "\n";
		return 1;
	}
}
