/*
 * Drives GameSocket against a game server in the same process, first over in-memory connections
 * and then over TCP on localhost. RecordingClient registers listeners that turn what arrives into
 * text, which the tests compare. Nothing runs in the background: bytes move when the tests tick
 * the client, and the localhost fixture ticks the server as well. The tests cover login, repeated
 * requests, encryption, listeners, lost connections and the separate connection for voice. The
 * helpers at the end also use several runtimes in one thread, where the<...>() refers to the
 * current one.
 */
#include "net/GameSocket.h"
#include "config/GameCfg.h"
#include "core/GameClock.h"
#include "core/Log.h"
#include "core/WallClock.h"
#include "engine/Errors.h"
#include "engine/Theatre.h"
#include "gameserver/InMemory.h"
#include "net/SchemaCatalogue.h"
#include "net/messages/pt_10.h"
#include "net/messages/pt_11.h"
#include "net/messages/pt_12.h"
#include "net/messages/pt_13.h"
#include <thread>

namespace {
// A client without the game: it logs in, enters a scene and records the messages that it receives.
struct RecordingClient {
	// The listeners keep this pointer, so the client must stay at its address while messages are
	// dispatched.
	explicit RecordingClient(const std::string &account, const std::string &role = "影")
	{
		logInWhenConnected(account, role);
		auto &socket = the<GameSocket>();
		socket.addDisconnectedListener([this] { connectionEvents += "disconnected "; });
		socket.addConnectFailureListener([this] { connectionEvents += "failure "; });
		socket.on<OwnHero>([this](const OwnHero &hero) { name = hero.ga.name; });
		recordMessages<SceneEntered, PlayerEnteredScene, WalkVelocityChanged, WalkStopped, ObjectLeftScene,
					   WorldChat>();
	}

	// Registers one listener for each listed type. They share one vector, so it keeps the order of
	// arrival across types.
	template <class... M> void recordMessages()
	{
		(the<GameSocket>().on<M>([this](const M &message) { messages.push_back(messageToText(message)); }), ...);
	}
	// Empty before the first message, so that comparisons need no check of their own.
	std::string lastMessage() const { return messages.empty() ? "" : messages.back(); }

	std::string name, connectionEvents;
	std::vector<std::string> messages;
};

struct GameSocketTest : testing::Test {
	// Starts in the morning, since the server sends more messages by itself in the evening.
	GameSocketTest() { the<WallClock>().setTime(1699950000); }
	// Ten ticks are one second of game time, enough for the round trips of a login.
	void tick(int times = 10)
	{
		for(int i = 0; i < times; i++)
			the<Theatre>().tick(0.1);
	}
	// Declared before the server, so that it is constructed first and destroyed last.
	Runtime run;
	std::shared_ptr<GameServer> server = startGameServer();
};
}

TEST_F(GameSocketTest, LoginCreatesARoleAndEntersTheFirstDungeon)
{
	RecordingClient client("me");
	the<GameSocket>().connect();
	tick();
	EXPECT_EQ(client.name, "影");
	EXPECT_EQ(client.lastMessage(),
			  "SCMD12002{.ret = 0, .scene = 41000200, .self = {.x = 480, .y = 120}, .roles = {}, .mons = {}}");
	EXPECT_GE(the<GameSocket>().getLastCmd(), 12002); // the server also announces today's events

	the<GameSocket>().connect(); // reconnect: the role still exists
	tick();
	// One SceneEntered for each login. The second login finds the role instead of creating
	// another, and replacing the connection isn't reported as a disconnect.
	EXPECT_EQ(client.messages.size(), 2u);
	EXPECT_EQ(server->rolesInAccount("me").size(), 1u);
	EXPECT_EQ(client.connectionEvents, "");
}

TEST_F(GameSocketTest, ChoosingAnotherCharacterLogsOutThePreviousOne)
{
	RecordingClient client("me", "甲");
	the<GameSocket>().connect();
	tick();

	// Enters the game with a second role of the same account over the existing connection.
	the<GameSocket>().send(EnterGame{.playerid = server->createRole("me", "乙", 1, 1)->id});
	tick();
	EXPECT_EQ(client.name, "乙");
	// The first role still exists on the server but no longer has a connection.
	EXPECT_EQ(server->findPlayerByName("甲")->line, nullptr);
}

TEST_F(GameSocketTest, TestServerSendsAFeaturesReplyInsteadOfAnEmptyOne)
{
	RecordingClient client("me");
	the<GameSocket>().connect();
	tick();
	std::vector<int> rets;
	the<GameSocket>().on<UnusedReply>([&](const UnusedReply &reply) { rets.push_back(reply.ret); });
	const auto sendRequest = [&] {
		the<GameSocket>().send(UnusedRequest{});
		tick(3);
	};

	sendRequest();
	server->answer<UnusedRequest>([](Player &, const UnusedRequest &) { return UnusedReply{.ret = 5}; });
	sendRequest();
	server->ignoreMessage<UnusedRequest>();
	sendRequest();
	// Three requests, two replies: 0 is the default without a handler, 5 comes from the handler,
	// and the ignored request gets none. It is still counted as received.
	EXPECT_EQ(rets, (std::vector<int>{0, 5}));
	EXPECT_EQ(server->countReceived<UnusedRequest>(), 3);

	server->findPlayerByName("影")->push(WorldChat{.content = "pushed"});
	tick(2);
	EXPECT_NE(client.lastMessage().find("pushed"), std::string::npos);
}

TEST_F(GameSocketTest, UnhandledRequestsGetAnEmptyReply)
{
	const SchemaCatalogue catalogue;
	// Talks to the server directly, without GameSocket, so the replies can be compared byte by
	// byte.
	const auto line = the<Tcp>().open("", the<GameCfg>().port);
	line->connect();
	const auto requestReply = [&](const Schema &schema, const void *message) {
		std::string frame, reply;
		encode(schema, message, frame);
		line->write(frame);
		// One tick of the server handles the request, and its reply can then be read at once.
		server->tick();
		line->read(reply);
		return reply;
	};

	// Tries each 16-bit command and skips those that have no request or are answered by a feature.
	for(int command = 0; command < 0x10000; command++) {
		const Schema *requestSchema = catalogue.findClientSchema(command);
		const Schema *replySchema = catalogue.findServerSchema(command);
		if(!requestSchema || server->hasAnswer(command))
			continue;
		// Stays empty if the command has no reply, so the server must then send nothing at all.
		std::string emptyReply;
		if(replySchema)
			encode(*replySchema, replySchema->make().get(), emptyReply);
		EXPECT_EQ(requestReply(*requestSchema, requestSchema->make().get()), emptyReply) << requestSchema->name;
	}

	// This reply isn't merely empty: it repeats the id of the request.
	const ClaimMinorTargetReward request{.id = 7}; // no player has this id
	std::string replyWithSameId;
	encode(MinorTargetRewardClaimed{.id = 7}, replyWithSameId);
	EXPECT_EQ(requestReply(SchemaOf<ClaimMinorTargetReward>::value, &request), replyWithSameId);
}

TEST_F(GameSocketTest, NothingIsSentOfATooLongMessage)
{
	RecordingClient client("me");
	auto &socket = the<GameSocket>();
	socket.connect();
	tick();

	// The counter would also reveal a frame that was sent in part. The short message afterwards
	// shows that the connection is still usable.
	const uint64_t sentBytes = socket.traffic.sent;
	EXPECT_THROW(socket.send(SendWorldChat{.content = std::string(65536, 'x')}), MessageTooLong);
	EXPECT_EQ(socket.traffic.sent, sentBytes);

	socket.send(SendWorldChat{.content = "short"});
	tick();
	EXPECT_EQ(server->countReceived<SendWorldChat>(), 1);
	EXPECT_EQ(server->lastReceived<SendWorldChat>()->content, "short");
}

TEST_F(GameSocketTest, RequestCannotBeRepeatedBeforeItsReply)
{
	RecordingClient client("me");
	auto &socket = the<GameSocket>();
	socket.connect();
	tick();
	const auto trySending = [&] { return socket.sendUnlessRepeated(UnusedRequest{}); };

	EXPECT_TRUE(trySending());
	EXPECT_FALSE(trySending());
	tick(3);
	EXPECT_TRUE(trySending()) << "the request can be sent again after its reply";
	tick(3);

	// Without a reply the request stays blocked: after 45 ticks, or 4.5 seconds, it is still
	// refused, and after 5.5 seconds it is allowed.
	server->ignoreMessage<UnusedRequest>();
	EXPECT_TRUE(trySending());
	tick(45);
	EXPECT_FALSE(trySending());
	tick(10);
	EXPECT_TRUE(trySending()) << "the request can be sent again after waiting too long for its reply";

	// The last request is still unanswered here, so only the new connection can release it.
	socket.connect();
	tick();
	EXPECT_TRUE(trySending()) << "the request can be sent again on a new connection";
	tick();

	// Five attempts returned true; the two refused ones must not have reached the server.
	EXPECT_EQ(server->countReceived<UnusedRequest>(), 5);
}

TEST_F(GameSocketTest, SendIfNonePendingRefusesWhileASimilarRequestWaits)
{
	RecordingClient client("me");
	auto &socket = the<GameSocket>();
	socket.connect();
	tick();

	EXPECT_TRUE(socket.sendUnlessRepeated(ClaimGrowthTargetReward{1}));
	EXPECT_TRUE(socket.sendUnlessRepeated(ClaimGrowthTargetReward{2}));
	// sendUnlessRepeated compares the contents, so 1 and 2 may wait side by side but 1 not twice.
	// sendUnlessReplyPending also refuses 3, since any request of this type is waiting.
	EXPECT_FALSE(socket.sendUnlessRepeated(ClaimGrowthTargetReward{1}));
	EXPECT_FALSE(socket.sendUnlessReplyPending(ClaimGrowthTargetReward{3}));

	// Delivers a reply without the network. It names no request, so it releases the oldest one.
	socket.dispatchMessage(GrowthTargetRewardClaimed{});
	EXPECT_TRUE(socket.sendUnlessRepeated(ClaimGrowthTargetReward{1}))
		<< "the reply belongs to the first request, which can be sent again";
	EXPECT_FALSE(socket.sendUnlessRepeated(ClaimGrowthTargetReward{2}))
		<< "the second request still waits for its reply";

	// The server's own replies arrive now and release the remaining requests.
	tick(3);
	EXPECT_TRUE(socket.sendUnlessReplyPending(ClaimGrowthTargetReward{3}));
}

TEST_F(GameSocketTest, TrafficIsUnencryptedAfterTheCipherIsCleared)
{
	// The test holds the other end of the connection itself, so it sees the raw bytes.
	const auto listener = the<Tcp>().listen(2);
	the<GameCfg>().port = 2;
	auto &socket = the<GameSocket>();
	socket.connect();
	const auto peer = listener->accept();
	const auto sentBytes = [&] {
		socket.send(RequestAccountHeroes{});
		std::string bytes;
		peer->read(bytes);
		return bytes;
	};

	// Length 4 and command 10001. The size has to be given, since the text starts with a zero
	// byte.
	const std::string unencrypted("\0\4\x27\x11", 4);
	EXPECT_EQ(sentBytes(), unencrypted);
	socket.init_rc4_state("Key");
	// The key stream for "Key" starts with eb 9f 77 81. Combined by exclusive or with 00 04 27 11,
	// it gives eb 9b 50 90.
	EXPECT_EQ(sentBytes(), "\xeb\x9b\x50\x90");
	socket.clear_rc4_state();
	EXPECT_EQ(sentBytes(), unencrypted);

	// The receiving direction must be unencrypted again too, as the peer writes plain bytes.
	int receivedCount = 0;
	socket.on<SystemPanelAccess>([&] { receivedCount++; });
	std::string message;
	encode(SystemPanelAccess{}, message);
	peer->write(message);
	tick();
	EXPECT_EQ(receivedCount, 1);
}

TEST_F(GameSocketTest, TemporaryListenerReceivesMessagesUntilCancelled)
{
	auto &socket = the<GameSocket>();
	std::string received;
	auto temporaryListener =
		socket.subscribeTo<CustomerServiceAnswered>([&](const CustomerServiceAnswered &) { received += "temporary "; });
	socket.dispatchMessage(CustomerServiceAnswered{});
	socket.on<CustomerServiceAnswered>([&] { received += "permanent "; });
	socket.dispatchMessage(CustomerServiceAnswered{});
	temporaryListener.cancel();
	socket.dispatchMessage(CustomerServiceAnswered{});
	// The second message reaches the permanent listener before the temporary one, although that
	// one was added earlier. The calls are: temporary; permanent, temporary; permanent.
	EXPECT_EQ(received, "temporary permanent temporary permanent ");
}

TEST_F(GameSocketTest, ErrorInAListenerDoesNotLoseTheNextMessage)
{
	std::string errors, calls;
	the<Errors>().onError = [&](const std::string &message) { errors += message; };
	RecordingClient client("me");
	auto &socket = the<GameSocket>();
	socket.on<SystemPanelAccess>([&] { calls += 'a'; });
	// An exception skips the remaining listeners of this message only: state 1 gives "a", state 0
	// gives "ab", together "aab".
	socket.on<SystemPanelAccess>([&](const SystemPanelAccess &entry) {
		if(entry.state == 1)
			throw std::runtime_error("broken");
	});
	socket.on<SystemPanelAccess>([&] { calls += 'b'; });

	socket.connect();
	tick();

	server->pushAll(SystemPanelAccess{.state = 1});
	server->pushAll(SystemPanelAccess{.state = 0});
	tick();

	EXPECT_EQ(calls, "aab");
	EXPECT_EQ(errors, "broken");
}

TEST_F(GameSocketTest, InvalidFrameClosesTheConnection)
{
	std::string logged;
	the<Log>().notifyException = [&](const std::string &line) { logged += line; };
	RecordingClient client("me");
	the<GameSocket>().connect();
	tick();

	// A length of 3 is impossible, since the header alone has 4 bytes. The reader can't find the
	// next frame after that, so the connection has to end.
	server->findPlayerByName("影")->line->sendBytes(std::string("\0\3\0\0", 4));
	tick();
	EXPECT_EQ(client.connectionEvents, "disconnected ");
	EXPECT_NE(logged.find("error read_bin"), std::string::npos);
}

TEST_F(GameSocketTest, ReconnectDropsMessagesOfTheOldConnection)
{
	RecordingClient client("me");
	the<GameSocket>().connect();
	tick();

	int messageCount = 0;
	// Connects anew while its message is being dispatched. The two others have already arrived by
	// then, but they belong to the old connection.
	the<GameSocket>().on<SystemPanelAccess>([&] {
		messageCount++;
		the<GameSocket>().connect();
	});

	for(int i = 0; i < 3; i++) // all three arrive in one chunk
		server->pushAll(SystemPanelAccess{});
	tick();
	EXPECT_EQ(messageCount, 1);
	EXPECT_EQ(client.connectionEvents, "");
	EXPECT_EQ(the<GameSocket>().get_socket_state(), Connection::connected);
}

TEST_F(GameSocketTest, ConnectingWithoutAHostThrowsEachTime)
{
	the<GameCfg>().host = "";
	// The first failure must not leave a state in which the second call behaves differently, and
	// disconnecting afterwards must do no harm.
	for(int i = 0; i < 2; i++)
		EXPECT_THROW(the<GameSocket>().connect(), std::invalid_argument);
	the<GameSocket>().forceDisconnect();
}

TEST_F(GameSocketTest, ForcedDisconnectIsReportedOnce)
{
	RecordingClient client("me");
	the<GameSocket>().connect();
	tick();
	the<GameSocket>().forceDisconnect();
	// Reported within the call itself, without a tick. The server notices during the next one.
	EXPECT_EQ(client.connectionEvents, "disconnected ");
	tick();
	the<GameSocket>().forceDisconnect(); // already disconnected
	EXPECT_EQ(client.connectionEvents, "disconnected ");
	EXPECT_TRUE(server->onlinePlayers().empty());
}

TEST_F(GameSocketTest, VoiceMessagesWaitForTheirOwnConnection)
{
	RecordingClient client("me");
	auto &socket = the<GameSocket>();
	std::vector<std::string> voices;
	socket.on<WorldVoiceChat>([&](const WorldVoiceChat &voice) { voices.push_back(voice.content); });
	server->answer<SendWorldVoiceChat>(
		[](Line &, const SendWorldVoiceChat &message) { return WorldVoiceChat{.content = message.content}; });

	socket.connect();
	tick();
	const double lastCommandTime = socket.getLastCmdTime();
	// Moves the clock on, so that a voice message that updated the time would be noticed.
	the<GameClock>().tick(5);

	socket.setAuxiliaryParams(ObjId(123456789012345678), "secret"); // its cipher key contains the id with 14 digits
	// The voice connection isn't open yet, so the messages have to be kept and then sent in order.
	for(const char *content : {"one", "two", "three"})
		socket.auxSend(SendWorldVoiceChat{.content = content});
	tick();

	EXPECT_EQ(voices, (std::vector<std::string>{"one", "two", "three"}));
	// The number of the last command does include voice messages, unlike its time.
	EXPECT_EQ(socket.getLastCmd(), 11051);
	EXPECT_EQ(socket.getLastCmdTime(), lastCommandTime); // voice doesn't count as a sign of life from the server
}

TEST_F(GameSocketTest, VoiceMessageReconnectsAfterALostConnection)
{
	std::string heardByServer;
	// No client logs in here, so the handler takes the Line and not a Player.
	server->answer<SendWorldVoiceChat>([&](Line &line, const SendWorldVoiceChat &voice) {
		heardByServer += voice.content;
		if(voice.content == "cut ")
			line.disconnect();
	});
	const auto sendVoice = [&](const std::string &content) {
		the<GameSocket>().auxSend(SendWorldVoiceChat{.content = content});
		// One tick more than the 30 after which an unanswered attempt to connect fails.
		tick(31);
	};

	const int port = the<GameCfg>().port;
	the<GameCfg>().port = 1; // nobody listens on this port
	sendVoice("lost ");
	the<GameCfg>().port = port;
	for(const char *content : {"heard ", "cut ", "again "})
		sendVoice(content);
	// The first message is dropped with its failed connection. After "cut " the server closes the
	// line, so "again " must open a new one.
	EXPECT_EQ(heardByServer, "heard cut again ");
}

// Tests over real network connections on localhost.
namespace {
const std::string KEY_SUFFIX = "210987654321";

// A proxy between a client and the server that records all traffic.
class WireTap {
public:
	// Only opens the stream; tick() goes on connecting it.
	explicit WireTap(int serverPort) : server(the<Tcp>().open("127.0.0.1", serverPort)) {}
	int port() const { return listener->port(); }
	void tick()
	{
		if(!client)
			client = listener->accept();
		// connect() is asked on each tick and doesn't block. Until both ends are there nothing is
		// read, so early bytes wait in the socket.
		if(!client || server->connect() != TcpStream::Connect::made)
			return;
		forward(*client, *server, fromClient);
		forward(*server, *client, fromServer);
	}

	std::string fromClient, fromServer;

private:
	static void forward(TcpStream &from, TcpStream &to, std::string &recorded)
	{
		std::string bytes;
		from.read(bytes);
		to.write(bytes);
		recorded += bytes;
	}
	// With port 0 the system chooses a free port, which port() then reports.
	std::unique_ptr<TcpListener> listener = the<Tcp>().listen(0);
	std::unique_ptr<TcpStream> client, server;
};

// Server, proxy and clients take turns in one thread. Each client has its own Runtime and thus its
// own socket and settings.
struct LocalhostTest : testing::Test {
	LocalhostTest() { addClient(run, server.port()); }
	void addClient(Runtime &client, int port)
	{
		// Keeps a pointer, so the runtime must still exist whenever tickUntil runs.
		clients.push_back(&client);
		auto &settings = client.get<GameCfg>();
		settings.traffic_key_suffix = KEY_SUFFIX;
		settings.host = "localhost";
		settings.port = port;
	}
	void tickUntil(const std::function<bool()> &condition)
	{
		// The loop makes each client current in turn. The caller's runtime is restored at the end,
		// so that the<...>() means the same before and after.
		Runtime *current = Runtime::current();
		// Gives up after 5000 rounds, at least 5 seconds, without reporting a failure, so callers
		// check the result themselves. From the second round on, the condition runs with the last
		// client current.
		for(int i = 0; i < 5000 && !condition(); i++) {
			server.tick();
			if(tap)
				tap->tick();
			for(Runtime *client : clients) {
				client->makeCurrent();
				the<Theatre>().tick(0.05);
			}
			std::this_thread::sleep_for(std::chrono::milliseconds(1));
		}
		current->makeCurrent();
	}
	void expectMessage(const RecordingClient &client, const std::string &message)
	{
		tickUntil([&] { return client.lastMessage().starts_with(message); });
		// Compares the beginning again, so that a timeout fails and shows what arrived instead.
		EXPECT_EQ(client.lastMessage().substr(0, message.size()), message);
	}

	// Must come before the server, whose initializer already uses the<Tcp>().
	Runtime run;
	GameServer server{the<Tcp>().listen(0), [] { return KEY_SUFFIX; }};
	std::optional<WireTap> tap;
	std::vector<Runtime *> clients;
};

using FindSchema = const Schema *(SchemaCatalogue::*)(uint16_t command) const;

// The member function selects the direction, as a number can mean a request or a reply. An
// incomplete frame at the end is left out.
std::string printMessages(const std::string &stream, FindSchema findSchema)
{
	const SchemaCatalogue catalogue;
	FrameReader frames;
	frames.addData(stream);
	std::string text;
	while(const auto frame = frames.nextFrame()) {
		const Schema *schema = (catalogue.*findSchema)(frame->command);
		// Bytes decrypted wrongly tend to give such commands, and without a schema the body can't
		// be read.
		if(!schema)
			return text + "unknown";
		const auto message = schema->make();
		decode(*schema, frame->body, message.get());
		text += messageToText(*schema, message.get()) + "\n";
	}
	return text;
}
}

TEST_F(LocalhostTest, OnlyTheLoginIsSentUnencrypted)
{
	std::string logged;
	the<Log>().debugBuild = true;
	the<Log>().onConsoleLine = [&](const std::string &line) { logged += line; };
	// The client connects to the port of the proxy, which passes everything on to the server.
	tap.emplace(server.port());
	the<GameCfg>().port = tap->port();
	RecordingClient client("me");
	the<GameSocket>().connect();
	expectMessage(client, "SCMD12002");

	std::string login;
	encode(LogIn{.sn = 1, .account = "me"}, login);
	EXPECT_TRUE(tap->fromClient.starts_with(login));
	// Encryption starts right after the login, so decryption skips its bytes. The key is the
	// account followed by the suffix.
	Cipher("me" + KEY_SUFFIX).encryptOrDecrypt(tap->fromClient, login.size());
	EXPECT_EQ(printMessages(tap->fromClient, &SchemaCatalogue::findClientSchema),
			  "CCMD10000{.sn = 1, .account = \"me\", .pass = \"(hidden)\", .platform = \"\", .channel = \"\"}\n"
			  "CCMD10001{}\n"
			  "CCMD10002{.career = 1, .gender = 2, .name = \"影\"}\n"
			  "CCMD10003{.playerid = 1201001, .device_id = \"\", .jpush_registration_id = \"\", .hide_others = 0}\n");
	// The replies are encrypted from their first byte, with a key stream of their own, hence a new
	// Cipher.
	Cipher("me" + KEY_SUFFIX).encryptOrDecrypt(tap->fromServer);
	const auto replies = printMessages(tap->fromServer, &SchemaCatalogue::findServerSchema);
	EXPECT_TRUE(replies.starts_with("SCMD10000{.ret = 0}\n"
									"SCMD10001{.roles = {}}\n"
									"SCMD10002{.ret = 0, .playerid = 1201001}\n" +
									messageToText(server.findPlayerByName("影")->role) + "\n"))
		<< replies;
	EXPECT_NE(replies.find("\nSCMD12002{.ret = 0, .scene = 41000200, "), replies.npos) << replies;

	// Shows that lines were logged at all, which gives the missing suffix below its meaning.
	EXPECT_NE(logged.find("socket connected"), logged.npos);
	EXPECT_EQ(logged.find(KEY_SUFFIX), logged.npos);
}

TEST_F(LocalhostTest, TwoPlayersSeeEachOtherEnterWalkStopAndLeave)
{
	server.createRole("me", "甲", 1, 2); // new roles would first be alone in a dungeon
	server.createRole("you", "乙", 1, 2);
	RecordingClient client("me");
	the<GameSocket>().connect();
	expectMessage(client, "SCMD12002");

	// A new Runtime becomes the current one, so the next client and its connection belong to it.
	Runtime otherRuntime;
	addClient(otherRuntime, server.port());
	RecordingClient otherClient("you");
	the<GameSocket>().connect();
	expectMessage(client, "SCMD12003{.user = {.player_id = 1201002, .name = \"乙\"");
	expectMessage(otherClient, "SCMD12002");
	EXPECT_NE(otherClient.lastMessage().find(".name = \"甲\""), std::string::npos);

	// One player walks, stops, leaves and returns while the other observes. The return at the end
	// puts both in the scene again, ready for the call with swapped parts.
	const auto testMovesOf = [&](Runtime &player, const std::string &id, const RecordingClient &observer) {
		player.makeCurrent();
		the<GameSocket>().send(ReportWalkVelocity{.x = 480, .y = 120, .speed_x = -200});
		expectMessage(observer,
					  "SCMD12001{.instance_id = " + id + ", .x = 480, .y = 120, .speed_x = -200, .speed_y = 0}");
		the<GameSocket>().send(ReportWalkStopped{.x = 300, .y = 90});
		expectMessage(observer, "SCMD12008{.instance_id = " + id + ", .x = 300, .y = 90}");
		the<GameSocket>().forceDisconnect();
		expectMessage(observer, "SCMD12004{.scene = 40010001, .instance_id = " + id + "}");
		the<GameSocket>().connect();
		expectMessage(observer, "SCMD12003{.user = {.player_id = " + id);
	};

	testMovesOf(otherRuntime, "1201002", client);
	// The second message is the reply to entering again, so the test waits until that has arrived.
	tickUntil([&] { return otherClient.messages.size() == 2; });
	// Only the replies to entering: players get no messages about their own moves.
	EXPECT_TRUE(otherClient.lastMessage().starts_with("SCMD12002"));
	testMovesOf(run, "1201001", otherClient);
}

TEST_F(LocalhostTest, DisconnectIsReportedAfterTheMessagesBeforeIt)
{
	RecordingClient client("me");
	the<GameSocket>().connect();
	expectMessage(client, "SCMD12002");

	std::vector<std::string> events;
	the<Log>().debugBuild = true;
	the<Log>().onConsoleLine = [&](const std::string &line) {
		const std::string prefix = "] ";
		// Keeps the text after the prefix for lines about the socket: "[...] socket disconnected"
		// becomes "socket disconnected".
		const size_t start = line.find(prefix + "socket ");
		if(start != line.npos)
			events.push_back(line.substr(start + prefix.size()));
	};
	the<GameSocket>().on<ServerNotice>([&](const ServerNotice &notice) { events.push_back(notice.content); });
	the<GameSocket>().addDisconnectedListener([&] {
		// Listeners may connect again at once, so the state must already have changed when they
		// are told.
		const bool isDisconnected = the<GameSocket>().get_socket_state() == Connection::not_connected;
		events.push_back(isDisconnected ? "told" : "too early");
	});

	const auto player = server.findPlayerByName("影");
	std::string frame;
	encode(ServerNotice{.content = "half"}, frame);
	player->push(ServerNotice{.content = "whole"});
	// Ten bytes are an incomplete frame. It must be dropped, while the whole notice before it
	// still arrives ahead of the disconnect.
	player->line->sendBytes(frame.substr(0, 10));
	player->line->disconnect();

	tickUntil([&] { return events.size() == 4; });
	EXPECT_EQ(events,
			  (std::vector<std::string>{"whole", "socket status: SOCKET_TCP_CLOSE", "socket disconnected", "told"}));

	the<GameSocket>().send(SendHeartbeat{}); // lost without an error
	the<GameSocket>().connect();
	tickUntil([&] { return client.messages.size() == 2; });
	EXPECT_TRUE(client.lastMessage().starts_with("SCMD12002"));
}

TEST_F(LocalhostTest, ConnectingToASilentServerFailsAtThe30thTick)
{
	const auto listener = the<Tcp>().listen(0);
	// These connections fill the queue of the listener, so that the next one gets no answer.
	std::vector<std::unique_ptr<TcpStream>> queuedConnections;
	// Stops at the first connection that isn't made at once, or after 1000. The vector keeps them
	// open, as closing them would free places in the queue.
	do
		queuedConnections.push_back(the<Tcp>().open("127.0.0.1", listener->port()));
	while(queuedConnections.size() < 1000 && queuedConnections.back()->connect() == TcpStream::Connect::made);

	RecordingClient client("me");
	the<GameCfg>().host = "127.0.0.1";
	the<GameCfg>().port = listener->port();
	the<GameSocket>().connect();

	// After 29 ticks the socket is still trying and has told nobody; the next tick ends the
	// attempt.
	for(int i = 0; i < 29; i++)
		the<Theatre>().tick(0.1);
	EXPECT_EQ(client.connectionEvents, "");
	EXPECT_EQ(the<GameSocket>().get_socket_state(), Connection::connecting);

	the<Theatre>().tick(0.1);
	EXPECT_EQ(client.connectionEvents, "failure ");
	EXPECT_EQ(the<GameSocket>().get_socket_state(), Connection::not_connected);
}

TEST_F(LocalhostTest, LargeMessagesArriveCompletelyInBothDirections)
{
	// Each frame has 60006 bytes, just below the limit, and six million bytes of text go each way,
	// so frames arrive in pieces.
	constexpr size_t COUNT = 100, SIZE = 60000;
	RecordingClient client("me");
	the<GameSocket>().connect();
	expectMessage(client, "SCMD12002");

	server.answer<SendWorldVoiceChat>(
		[](Player &, const SendWorldVoiceChat &message) { return WorldVoiceChat{.content = message.content}; });

	size_t intactMessages = 0;
	the<GameSocket>().on<WorldVoiceChat>([&](const WorldVoiceChat &voice) {
		// Message i consists of the character i, so the counter is also the content expected next.
		// A lost, damaged or misplaced message stops the count for good.
		if(voice.content == std::string(SIZE, static_cast<char>(intactMessages)))
			intactMessages++;
	});
	for(size_t i = 0; i < COUNT; i++)
		the<GameSocket>().send(SendWorldVoiceChat{.content = std::string(SIZE, static_cast<char>(i))});
	tickUntil([&] { return intactMessages == COUNT; });
	EXPECT_EQ(intactMessages, COUNT);
}
