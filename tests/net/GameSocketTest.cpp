#include "net/GameSocket.h"
#include "config/GameCfg.h"
#include "core/GameClock.h"
#include "core/Log.h"
#include "engine/Errors.h"
#include "engine/Theatre.h"
#include "gameserver/InMemory.h"
#include "net/Catalogue.h"
#include "net/messages/pt_10.h"
#include "net/messages/pt_11.h"
#include "net/messages/pt_12.h"
#include "net/messages/pt_13.h"
#include <thread>

namespace {
// A client without a game: it enters the town and notes what it hears.
struct Client {
	explicit Client(const std::string &account, const std::string &role = "影")
	{
		logInWhenConnected(account, role);
		auto &socket = the<GameSocket>();
		socket.addDisconnectedListener([this] { heard += "disconnected "; });
		socket.addConnectFailureListener([this] { heard += "failure "; });
		socket.on<SCMD13000>([this](const SCMD13000 &mine) { name = mine.ga.name; });
		note<SCMD12002, SCMD12003, SCMD12001, SCMD12008, SCMD12004, SCMD11001>();
	}

	template <class... M> void note()
	{
		(the<GameSocket>().on<M>([this](const M &message) { messages.push_back(print(message)); }), ...);
	}
	std::string last() const { return messages.empty() ? "" : messages.back(); }

	std::string name, heard;
	std::vector<std::string> messages;
};

struct GameSocketTest : testing::Test {
	void tick(int times = 10)
	{
		for(int i = 0; i < times; i++)
			the<Theatre>().tick(0.1);
	}
	Runtime run;
	std::shared_ptr<GameServer> server = startGameServer();
};
}

TEST_F(GameSocketTest, APlayerLogsInMakesARoleAndEntersTheTown)
{
	Client client("me");
	the<GameSocket>().connect();
	tick();
	EXPECT_EQ(client.name, "影");
	EXPECT_EQ(client.last(),
			  "SCMD12002{.ret = 0, .scene = 40010001, .self = {.x = 480, .y = 120}, .roles = {}, .mons = {}}");
	EXPECT_EQ(the<GameSocket>().getLastCmd(), 12002);
	the<GameSocket>().connect(); // anew, and the role is still there
	tick();
	EXPECT_EQ(client.messages.size(), 2u);
	EXPECT_EQ(server->rolesOf("me").size(), 1u);
	EXPECT_EQ(client.heard, "");
}

TEST_F(GameSocketTest, AnAnswerOfAFeatureTakesThePlaceOfTheEmptyOne)
{
	Client client("me");
	the<GameSocket>().connect();
	tick();
	std::vector<int> rets;
	the<GameSocket>().on<SCMD11021>([&](const SCMD11021 &reply) { rets.push_back(reply.ret); });
	const auto ask = [&] {
		the<GameSocket>().send(CCMD11021{.player_name = "who"});
		tick(3);
	};
	ask();
	server->answer<CCMD11021>(
		[](Player &, const CCMD11021 &asked) { return SCMD11021{.ret = 5, .invitee = asked.player_name}; });
	ask();
	server->ignore<CCMD11021>();
	ask();
	EXPECT_EQ(rets, (std::vector<int>{0, 5}));
	EXPECT_EQ(server->count<CCMD11021>(), 3);
	server->player("影")->push(SCMD11001{.content = "pushed"});
	tick(2);
	EXPECT_NE(client.last().find("pushed"), std::string::npos);
}

TEST_F(GameSocketTest, WhatNoFeatureAnswersGetsAnEmptyReply)
{
	const Catalogue catalogue;
	const auto line = the<Tcp>().open("", the<GameCfg>().port);
	line->connect();
	const auto ask = [&](const Schema &schema, const void *message) {
		std::string frame, reply;
		encode(schema, message, frame);
		line->write(frame);
		server->tick();
		line->read(reply);
		return reply;
	};
	for(int command = 0; command < 0x10000; command++) {
		const Schema *asked = catalogue.fromClient(command), *replied = catalogue.fromServer(command);
		if(!asked || server->hasAnswer(command))
			continue;
		std::string empty;
		if(replied)
			encode(*replied, replied->make().get(), empty);
		EXPECT_EQ(ask(*asked, asked->make().get()), empty) << asked->name;
	}
	const CCMD13992 request{.id = 7}; // nobody's
	std::string repeated;
	encode(SCMD13992{.id = 7}, repeated);
	EXPECT_EQ(ask(SchemaOf<CCMD13992>::value, &request), repeated);
}

TEST_F(GameSocketTest, AnErrorInOneListenerNeverCostsTheNextFrame)
{
	std::string errors, calls;
	the<Errors>().report = [&](const std::string &message) { errors += message; };
	Client client("me");
	auto &socket = the<GameSocket>();
	socket.on<SCMD10015>([&] { calls += 'a'; });
	socket.on<SCMD10015>([&](const SCMD10015 &entry) {
		if(entry.state == 1)
			throw std::runtime_error("broken");
	});
	socket.on<SCMD10015>([&] { calls += 'b'; });
	socket.connect();
	tick();
	server->pushAll(SCMD10015{.state = 1});
	server->pushAll(SCMD10015{.state = 0});
	tick();
	EXPECT_EQ(calls, "aab");
	EXPECT_EQ(errors, "broken");
}

TEST_F(GameSocketTest, ACutLineEndsInTheStatedOrderAndItsHalfFrameIsForgotten)
{
	Client client("me");
	the<GameSocket>().connect();
	tick();
	server->player("影")->push(SCMD11001{.content = "whole"});
	std::string frame;
	encode(SCMD11001{.content = "half"}, frame);
	server->player("影")->line->sendBytes(frame.substr(0, 10));
	server->player("影")->line->cut();
	tick();
	EXPECT_NE(client.last().find("whole"), std::string::npos);
	EXPECT_EQ(client.heard, "disconnected ");
	EXPECT_EQ(the<GameSocket>().get_socket_state(), Connection::not_connected);
	the<GameSocket>().send(CCMD10006{}); // lost, and no error
	the<GameSocket>().connect();
	tick();
	EXPECT_NE(client.last().find("SCMD12002"), std::string::npos);
}

TEST_F(GameSocketTest, ABrokenStreamClosesTheLine)
{
	std::string logged;
	the<Log>().notifyException = [&](const std::string &line) { logged += line; };
	Client client("me");
	the<GameSocket>().connect();
	tick();
	server->player("影")->line->sendBytes(std::string("\0\3\0\0", 4));
	tick();
	EXPECT_EQ(client.heard, "disconnected ");
	EXPECT_NE(logged.find("error read_bin"), std::string::npos);
}

TEST_F(GameSocketTest, ANewLineHearsNothingOfTheOldOne)
{
	Client client("me");
	the<GameSocket>().connect();
	tick();
	int heard = 0;
	the<GameSocket>().on<SCMD10015>([&] {
		heard++;
		the<GameSocket>().connect();
	});
	for(int i = 0; i < 3; i++) // they come in one chunk
		server->pushAll(SCMD10015{});
	tick();
	EXPECT_EQ(heard, 1);
	EXPECT_EQ(client.heard, "");
	EXPECT_EQ(the<GameSocket>().get_socket_state(), Connection::connected);
}

TEST_F(GameSocketTest, WithoutAHostConnectingFailsEachTimeAnew)
{
	the<GameCfg>().host = "";
	for(int i = 0; i < 2; i++)
		EXPECT_THROW(the<GameSocket>().connect(), std::invalid_argument);
	the<GameSocket>().forceDisconnect();
}

TEST_F(GameSocketTest, WhereNobodyAnswersConnectingFailsAtThe30thTick)
{
	Client client("me");
	the<GameCfg>().port = 1;
	the<GameSocket>().connect();
	tick(29);
	EXPECT_EQ(client.heard, "");
	EXPECT_EQ(the<GameSocket>().get_socket_state(), Connection::connecting);
	tick(1);
	EXPECT_EQ(client.heard, "failure ");
}

TEST_F(GameSocketTest, AForcedDisconnectTellsOnce)
{
	Client client("me");
	the<GameSocket>().connect();
	tick();
	the<GameSocket>().forceDisconnect();
	EXPECT_EQ(client.heard, "disconnected ");
	tick();
	the<GameSocket>().forceDisconnect(); // nothing is left to cut
	EXPECT_EQ(client.heard, "disconnected ");
	EXPECT_TRUE(server->players().empty());
}

TEST_F(GameSocketTest, VoiceWaitsForItsOwnLine)
{
	Client client("me");
	auto &socket = the<GameSocket>();
	std::vector<std::string> voices;
	socket.on<SCMD11051>([&](const SCMD11051 &voice) { voices.push_back(voice.content); });
	server->answer<CCMD11051>([](Line &, const CCMD11051 &said) { return SCMD11051{.content = said.content}; });
	socket.connect();
	tick();
	const double heardAt = socket.getLastCmdTime();
	the<GameClock>().tick(5);
	socket.setAuxiliaryParams(ObjId(123456789012345678), "secret"); // the key is the id's short form
	for(const char *content : {"one", "two", "three"})
		socket.auxSend(CCMD11051{.content = content});
	tick();
	EXPECT_EQ(voices, (std::vector<std::string>{"one", "two", "three"}));
	EXPECT_EQ(socket.getLastCmd(), 11051);
	EXPECT_EQ(socket.getLastCmdTime(), heardAt); // doesn't feed the watchdog
}

TEST_F(GameSocketTest, TwoPlayersSeeEachOtherEnterWalkStopAndLeave)
{
	Client me("me", "甲");
	the<GameSocket>().connect();
	tick();
	Runtime second;
	joinNetworkOf(run);
	Client you("you", "乙");
	the<GameSocket>().connect();
	const auto both = [&] {
		for(int i = 0; i < 10; i++)
			for(Runtime *each : {&run, &second}) {
				each->makeCurrent();
				tick(1);
			}
	};
	both();
	EXPECT_NE(you.last().find(".name = \"甲\""), std::string::npos);
	EXPECT_NE(me.last().find("SCMD12003{.user = {.player_id = 1002, .name = \"乙\""), std::string::npos);
	the<GameSocket>().send(CCMD12001{.x = 480, .y = 120, .speed_x = -200});
	both();
	EXPECT_EQ(me.last(), "SCMD12001{.instance_id = 1002, .x = 480, .y = 120, .speed_x = -200, .speed_y = 0}");
	the<GameSocket>().send(CCMD12008{.x = 300, .y = 90});
	both();
	EXPECT_EQ(me.last(), "SCMD12008{.instance_id = 1002, .x = 300, .y = 90}");
	the<GameSocket>().forceDisconnect();
	both();
	EXPECT_EQ(me.last(), "SCMD12004{.scene = 40010001, .instance_id = 1002}");
	EXPECT_EQ(you.messages.size(), 1u); // nobody hears himself
}

// The one test on the machine's own network.
TEST(GameSocketOnLocalhost, APlayerEntersTheTownAndTheServerCutsTheLineInMidFrame)
{
	Runtime run;
	the<GameCfg>().traffic_key_suffix = "210987654321";
	GameServer server(the<Tcp>().listen(0), [] { return the<GameCfg>().traffic_key_suffix; });
	the<GameCfg>().host = "localhost";
	the<GameCfg>().port = server.port();
	Client client("me");
	const auto until = [&](auto done) {
		for(int i = 0; i < 5000 && !done(); i++) {
			server.tick();
			the<Theatre>().tick(0.05);
			std::this_thread::sleep_for(std::chrono::milliseconds(1));
		}
	};
	the<GameSocket>().connect();
	until([&] { return !client.messages.empty(); });
	EXPECT_NE(client.last().find("SCMD12002{.ret = 0, .scene = 40010001"), std::string::npos);
	const auto player = server.player("影");
	// More than a socket takes at once: the rest follows.
	the<GameSocket>().on<SCMD11052>(
		[&](const SCMD11052 &voice) { client.heard += voice.data.size() == 60000 ? "v" : "?"; });
	for(int i = 0; i < 100; i++)
		player->push(SCMD11052{.data = std::string(60000, 'v')});
	until([&] { return client.heard.size() == 100; });
	EXPECT_EQ(client.heard, std::string(100, 'v'));
	client.heard.clear();
	player->line->sendBytes(std::string("\1\0\0", 3));
	player->line->cut();
	until([&] { return !client.heard.empty(); });
	EXPECT_EQ(client.heard, "disconnected ");
}
