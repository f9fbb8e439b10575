/*
 * Drives a SocketTCP by hand and checks which events it reports and in what order. The fixture
 * provides an in-memory network, and its clients append their events as text to one shared string.
 * Theatre time passes only in tick(), in steps of 0.1. Tests that need refused or unanswered
 * connections or name lookups provide a real Tcp before they make the client; some of these also
 * sleep, because the system and the name server work in real time.
 */
#include "net/SocketTCP.h"
#include "NameServer.h"
#include "engine/Theatre.h"
#include "gameserver/MemoryTcp.h"
#include <thread>

namespace {
struct SocketTCPTest : testing::Test {
	SocketTCPTest() { run.provide<Tcp>(std::make_shared<MemoryTcp>()); }
	void tick(int times = 1)
	{
		for(int i = 0; i < times; i++)
			the<Theatre>().tick(0.1);
	}
	SocketTCP makeSocket(const std::string &host, int port, bool retry = false)
	{
		// Turns an event into one word with a trailing space: data "now" gives "DATA(now) ", an
		// event without data "CLOSED ". The client keeps a pointer to the fixture through this
		// callback, so it must not outlive the test.
		const auto recordEvent = [this](SocketTCP::Event event, std::string &data) {
			const std::string prefix = "SOCKET_TCP_";
			events += std::string(SocketTCP::eventName(event)).substr(prefix.size());
			events += data.empty() ? " " : "(" + data + ") ";
		};
		return SocketTCP(host, port, recordEvent, retry);
	}
	Runtime run;
	std::string events;
};
}

TEST_F(SocketTCPTest, ConnectionEventsAreReportedInOrder)
{
	const auto listener = the<Tcp>().listen(1);
	SocketTCP client = makeSocket("memory", 1);
	// Sending before connect() throws; the text is not kept for later, as the events below show.
	EXPECT_THROW(client.send("early"), std::runtime_error);
	client.connect();
	EXPECT_EQ(events, "CONNECTED "); // reported before `connect` returned

	const auto peer = listener->accept();
	peer->write("last words");
	peer->shutDown();
	// Data written before the shutdown must still arrive, and ahead of CLOSE.
	tick(3);
	EXPECT_EQ(events, "CONNECTED DATA(last words) CLOSE CLOSED ");

	events.clear();
	const auto otherListener = the<Tcp>().listen(3);
	client.connect("", 3, true);
	EXPECT_TRUE(otherListener->accept());

	// CLOSED is reported by disconnect() itself, without a tick. The other listener stays open, so
	// a reconnect in the ticks below would show up as a second CONNECTED.
	client.disconnect();
	EXPECT_EQ(events, "CONNECTED CLOSED ");
	tick(60); // no reconnect, although `connect` asked for retries
	EXPECT_EQ(events, "CONNECTED CLOSED CLOSE CONNECT_FAILURE ");
}

TEST_F(SocketTCPTest, CancelledAttemptNeverConnects)
{
	SocketTCP client = makeSocket("memory", 1, true);
	client.connect();
	tick();
	client.disconnect();
	// The port opens only after the cancellation. An attempt lasts 30 ticks, so 60 leave time for
	// a forgotten attempt or a retry to reach it.
	const auto listener = the<Tcp>().listen(1);
	tick(60);
	EXPECT_EQ(events, "CLOSED ");
	EXPECT_FALSE(listener->accept());
}

TEST_F(SocketTCPTest, ReconnectingClosesTheOldSocket)
{
	const auto listener = the<Tcp>().listen(1);
	SocketTCP client = makeSocket("memory", 1);
	client.connect();
	const auto oldPeer = listener->accept();
	// Connecting again without disconnect() drops the first connection silently: no CLOSED is
	// reported, and "late" must not surface as data.
	client.connect();
	const auto newPeer = listener->accept();
	oldPeer->write("late");
	newPeer->write("now");

	tick(2);
	EXPECT_EQ(events, "CONNECTED CONNECTED DATA(now) ");

	events.clear();
	client.connect("", 2); // a port on which nobody listens
	std::string bytes;
	// The new attempt closed the previous connection at once, before any tick, which the peer
	// notices as a failed read.
	EXPECT_FALSE(oldPeer->read(bytes));
	EXPECT_FALSE(newPeer->read(bytes));
	tick(29);
	EXPECT_EQ(events, "");
	tick();
	EXPECT_EQ(events, "CLOSE CONNECT_FAILURE ");
}

TEST_F(SocketTCPTest, ConnectingFailsAfter30TicksAndIsRetriedOnRequest)
{
	for(const bool retry : {false, true}) {
		events.clear();
		SocketTCP client = makeSocket("memory", 2, retry);
		client.connect();
		tick(29);
		EXPECT_EQ(events, "");
		tick();
		EXPECT_EQ(events, "CLOSE CONNECT_FAILURE ");

		// The port opens after the failure, so only a retry can find it. Client and listener last
		// for one pass of the loop, so the second pass starts with the port closed again.
		const auto listener = the<Tcp>().listen(2);
		tick(50);
		EXPECT_EQ(events, retry ? "CLOSE CONNECT_FAILURE CONNECTED " : "CLOSE CONNECT_FAILURE ");
	}
}

TEST_F(SocketTCPTest, RefusedConnectionIsReportedAndTriedAgain)
{
	const auto network = std::make_shared<Tcp>(); // the real network, where a closed port refuses connections
	run.provide<Tcp>(network);
	// Port 0 lets the system choose a free port. The temporary listener is gone after this
	// statement, which leaves a port number that refuses connections.
	const int port = network->listen(0)->port();
	std::string reports;
	// Assigning instead of appending keeps the last report only, so it doesn't matter how many
	// refusals the five ticks bring.
	the<SocketTCP::Settings>().reportDiagnostic = [&](const std::string &type, const std::string &content) {
		reports = type + " " + content;
	};

	SocketTCP client = makeSocket("127.0.0.1", port);
	client.connect();
	tick(5);
	EXPECT_EQ(reports, "SocketTCP_Connect_error host=127.0.0.1,port=" + std::to_string(port) + ",Connection refused");
	// A refusal yields a diagnostic but no event. The attempt goes on within its 30 ticks, even
	// for a client made without retry.
	EXPECT_EQ(events, "");

	const auto listener = network->listen(port);
	tick(2);
	EXPECT_EQ(events, "CONNECTED ");
}

TEST_F(SocketTCPTest, LateNameServerReplyIsUsedForTheNextAttempt)
{
	const auto network = std::make_shared<Tcp>();
	run.provide<Tcp>(network);
	const auto listener = network->listen(0);

	const auto eventsOfAttempt = [&](int ticks) {
		events.clear();
		nameServer.isSilent = true;
		SocketTCP client = makeSocket("far.example", listener->port());
		client.connect();
		tick(ticks);
		nameServer.isSilent = false;
		return events;
	};

	EXPECT_EQ(eventsOfAttempt(30), "CLOSE CONNECT_FAILURE ");
	std::this_thread::sleep_for(std::chrono::milliseconds(500)); // the lookup ends meanwhile
	// The name server is silent again and the client is a new one, so connecting within two ticks
	// needs the answer to the first client's lookup.
	EXPECT_EQ(eventsOfAttempt(2), "CONNECTED ");
}

TEST_F(SocketTCPTest, NextAddressIsTriedWhenTheFirstDoesNotAnswer)
{
	const auto network = std::make_shared<Tcp>();
	run.provide<Tcp>(network);
	const auto listener = network->listen(0), silentListener = network->listen(0);
	// These connections fill the queue of the listener, so that the next one gets no answer.
	std::vector<std::unique_ptr<TcpStream>> queuedConnections;
	// Each stream is stored before it connects, so the one that finds the queue full stays open
	// too. The limit of 1000 ends the loop if the queue never fills.
	do
		queuedConnections.push_back(network->open("127.0.0.1", silentListener->port()));
	while(queuedConnections.size() < 1000 && queuedConnections.back()->connect() == TcpStream::Connect::made);

	nameServer.wrongPort = silentListener->port();
	SocketTCP client = makeSocket("far.example", listener->port());
	client.connect();
	// Waits up to 2.9 real seconds, but stays at 29 ticks, since the 30th would report a failure.
	for(int i = 0; i < 29 && events.empty(); i++) {
		std::this_thread::sleep_for(std::chrono::milliseconds(100));
		tick();
	}
	EXPECT_EQ(events, "CONNECTED ");
	// The name server is shared with other tests, so its setting must not stay behind.
	nameServer.wrongPort = 0;
}

TEST_F(SocketTCPTest, ConnectionClosesWhenThePeerLeavesDuringAWrite)
{
	const auto network = std::make_shared<Tcp>();
	run.provide<Tcp>(network);
	const auto listener = network->listen(0);
	SocketTCP client = makeSocket("127.0.0.1", listener->port());
	client.connect();
	tick();
	auto peer = listener->accept();
	// The rest of the data is still waiting when the peer goes away, so the failure turns up in a
	// later tick. It must end in CLOSE CLOSED, not in an exception.
	client.send(std::string(20'000'000, 'x')); // more than the socket's buffer holds
	peer.reset();
	tick(2);
	EXPECT_EQ(events, "CONNECTED CLOSE CLOSED ");
}
