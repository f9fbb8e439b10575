/*
 * Builds frames of random messages and checks that decoding doesn't depend on how a stream is cut,
 * and that the GameSocket still works after damaged streams. The fixture gathers the schemas of
 * both directions, and randomFrame() tests each message on the way by encoding and decoding it
 * again. The tests run their rounds through repeatForAMoment(), which seeds the one generator that
 * all random choices share.
 */
#include "config/GameCfg.h"
#include "core/Log.h"
#include "engine/Theatre.h"
#include "gameserver/MemoryTcp.h"
#include "net/Codec.h"
#include "net/FrameReader.h"
#include "net/GameSocket.h"
#include "net/SchemaCatalogue.h"
#include "net/messages/pt_12.h"
#include "net/messages/pt_13.h"
#include "net/messages/pt_15.h"
#include "net/messages/pt_24.h"
#include <chrono>
#include <random>

extern "C" size_t __sanitizer_get_current_allocated_bytes(); // provided by the address sanitizer

// Feeds random and damaged frames of all messages to the receiving code for a short time.
namespace {

struct WireFuzz : testing::Test {
	WireFuzz()
	{
		// The collected pointers are used after this local catalogue is gone, so it must not own
		// the schemas.
		const SchemaCatalogue catalogue;
		for(int command = 0; command < 0x10000; command++)
			for(const Schema *schema : {catalogue.findClientSchema(command), catalogue.findServerSchema(command)})
				if(schema)
					schemas.push_back(schema);
	}
	// The maximum is included, so an index needs size() - 1, and the container must not be empty.
	size_t randomUpTo(size_t maximum) { return std::uniform_int_distribution<size_t>(0, maximum)(random); }

	// Mostly small bytes, so that counts and flags are often sensible.
	std::string randomBytes(size_t size)
	{
		std::string bytes(size, '\0');
		// Three bytes in four are the product: 0 in five of eight cases, and 1, 2 or 3 in one of
		// eight each. The rest can have any value.
		for(char &byte : bytes)
			byte = static_cast<char>(randomUpTo(3) > 0 ? randomUpTo(1) * randomUpTo(3) : randomUpTo(255));
		return bytes;
	}

	// A valid frame of a random message, whose values come from decoding random bytes.
	std::string randomFrame() { return randomFrame(*schemas[randomUpTo(schemas.size() - 1)]); }
	std::string randomFrame(const Schema &schema)
	{
		const auto message = schema.make(), decodedAgain = schema.make();
		const std::string body = randomBytes(randomUpTo(400));
		const size_t allocatedBefore = __sanitizer_get_current_allocated_bytes();
		decode(schema, body, message.get());
		// Memory must stay in proportion to the input, so that a huge count in a short body can't
		// reserve space for itself: 400 bytes may take 1000 + 64 * 400 = 26600. Both messages were
		// made before the measurement and don't count.
		EXPECT_LE(__sanitizer_get_current_allocated_bytes() - allocatedBefore, 1000 + 64 * body.size()) << schema.name;

		std::string frame, frameOfDecoded;
		encode(schema, message.get(), frame);
		decode(schema, std::string_view(frame).substr(FRAME_HEADER), decodedAgain.get());
		encode(schema, decodedAgain.get(), frameOfDecoded);
		// The random body itself is no standard for comparison, since it need not fit the schema.
		// What encode() writes must survive another decode and encode unchanged.
		EXPECT_EQ(frame, frameOfDecoded) << messageToText(schema, message.get());
		return frame;
	}

	// Reads a stream in pieces of random size, and returns the decoded messages as text.
	std::vector<std::string> receive(const std::string &stream)
	{
		std::vector<std::string> received;
		FrameReader reader;
		const SchemaCatalogue catalogue;
		size_t position = 0;
		while(position < stream.size()) {
			// Half of the pieces have at most 3 bytes, so that cuts also fall inside headers. A
			// size of 0 adds nothing and the loop goes on; at the end substr() shortens the piece.
			const size_t size = randomUpTo(randomUpTo(1) ? 3 : 3000);
			reader.addData(std::string_view(stream).substr(position, size));
			position += size;
			while(const auto frame = reader.nextFrame()) {
				const Schema *schema = catalogue.findServerSchema(frame->command);
				// The stream also holds client messages, and a command without a server schema is
				// skipped.
				if(!schema)
					continue;
				const auto message = schema->make();
				decode(*schema, frame->body, message.get());
				received.push_back(messageToText(*schema, message.get()));
			}
		}
		return received;
	}

	// Repeats a round for a short time, but at least 30 times, since a busy machine would do too few.
	template <class Round> void repeatForAMoment(Round round)
	{
		// The seed is printed with a failure; seeding with that number repeats the same rounds.
		const unsigned seed = std::random_device()();
		random.seed(seed);
		SCOPED_TRACE("seed " + std::to_string(seed));
		const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(700);
		for(int rounds = 0; (rounds < 30 || std::chrono::steady_clock::now() < end) && !HasFailure(); rounds++)
			round();
	}

	std::mt19937 random;
	std::vector<const Schema *> schemas;
};
}

TEST_F(WireFuzz, MessagesAreDecodedTheSameInPiecesOfAnySize)
{
	repeatForAMoment([&] {
		std::string stream;
		for(int i = 0; i < 20; i++)
			stream += randomFrame();
		// Each call draws its own piece sizes, so this compares two different ways of cutting the
		// same stream.
		EXPECT_EQ(receive(stream), receive(stream));
	});
}

TEST_F(WireFuzz, DamagedDataClosesTheConnectionButNeverCrashes)
{
	Runtime run;
	run.provide<Tcp>(std::make_shared<MemoryTcp>());
	the<Log>().notifyException = [](const std::string &) {};
	the<GameCfg>().host = "memory";
	the<GameCfg>().port = 1;
	const auto listener = the<Tcp>().listen(1);

	auto &socket = the<GameSocket>();
	int messageCount = 0;
	const auto countMessage = [&](auto &) { messageCount++; };
	socket.on<SceneEntered>(countMessage);
	socket.on<OwnHero>(countMessage);
	socket.on<BagContent>(countMessage);
	socket.on<TeamRoomCreated>(countMessage);

	std::unique_ptr<TcpStream> server;
	// Damage may have closed the connection in the call before, so this opens a new one when
	// needed. The second half of a stream can therefore start a connection in the middle of a
	// frame.
	const auto send = [&](std::string_view bytes) {
		if(socket.get_socket_state() == Connection::not_connected) {
			socket.connect();
			server = listener->accept();
		}
		server->write(bytes);
		the<Theatre>().tick(0.1);
	};

	const SchemaCatalogue catalogue;
	repeatForAMoment([&] {
		// Each round has a message with a listener, unless it gets damaged.
		std::string stream = randomFrame(*catalogue.findServerSchema(13000));
		for(int i = 0; i < 20; i++)
			stream += randomFrame();

		// Overwrites 0 to 20 bytes; with 0 the stream stays whole and its messages must get
		// through.
		for(size_t i = randomUpTo(20); i > 0; i--)
			stream[randomUpTo(stream.size() - 1)] = static_cast<char>(randomUpTo(255));

		const size_t cut = randomUpTo(stream.size());
		send(std::string_view(stream).substr(0, cut));
		send(std::string_view(stream).substr(cut));
	});
	EXPECT_GT(messageCount, 0);

	// A new connection must work whatever the last round left behind, such as half a frame. The
	// count starts again at 0, so exactly this one message is expected.
	socket.connect();
	server = listener->accept();
	messageCount = 0;
	std::string frame;
	encode(SceneEntered{}, frame);
	send(frame);
	EXPECT_EQ(messageCount, 1);
}
