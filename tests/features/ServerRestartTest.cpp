/*
 * Checks what survives when the server's data is saved and loaded again. One test restarts the
 * server, the others write single records into archives and compare or restore them.
 */
#include "SavedData.h"
#include "features/GrownTest.h"
#include "gameserver/Runner.h"
#include "net/GameSocket.h"
#include "net/messages/pt_13.h"

// What the test server still knows after a restart, besides what the tests of
// the features check.
namespace {
using ServerRestartTest = Grown<GameTest>;
}

TEST_F(ServerRestartTest, RunnerHasToWaitForTheNextRun)
{
	player().data<RunnerRecord>().cooldownEnd = the<WallClock>().now() + 100;
	const auto newServer = restartServer(server());
	EXPECT_GT(newServer->findPlayerByName("灯影")->data<RunnerRecord>().cooldownEnd, the<WallClock>().now());
}

TEST_F(ServerRestartTest, BunContestKeepsItsRanking)
{
	auto &socket = the<GameSocket>();
	// The result is only sent in reply to the start message, because it has to return the cipher
	// key from there.
	const auto startSubscription = socket.subscribeTo<BunContestStarted>([&](const BunContestStarted &reply) {
		socket.send(ReportBunContest{.used_time = 3000, .addition_ps = 7, .cipher_key = reply.cipher_key});
	});
	std::string winner;
	const auto stateSubscription = socket.subscribeTo<BunContestState>(
		[&](const BunContestState &state) { winner = state.rank_list.at(0).player_name; });
	// Goes through the text form, as a saved file does, then asks the server for the ranking. The
	// tick leaves time for the reply that sets the winner.
	const auto readWinnerIn = [&](const Archive &saved) {
		Archive restored(saved.toText());
		serializeKept("eatingChampions", player(), restored);
		socket.send(RequestBunContestState{});
		tick(0.3);
		return winner;
	};

	Archive before, after;
	serializeKept("eatingChampions", player(), before);
	socket.send(StartBunContest{});
	tick(0.5);
	serializeKept("eatingChampions", player(), after);
	// The older archive is loaded although the player already leads. This shows that loading
	// replaces the ranking, so the next line can't succeed by leftovers.
	EXPECT_NE(readWinnerIn(before), player().role.ga.name);
	EXPECT_EQ(readWinnerIn(after), player().role.ga.name);
}

// Otherwise the server would write the file of the roles every second.
TEST_F(ServerRestartTest, SavedDataOfAnIdlePlayerStaysTheSame)
{
	const auto saveAll = [this] {
		std::map<std::string, std::string> savedData;
		Kept::forEach([&](const std::string &name, Kept::Serialize serialize) {
			Archive archive;
			serialize(player(), archive);
			savedData[name] = archive.toText();
		});
		return savedData;
	};
	// Even a counter or a time that moves on while the player is idle would change the text.
	const auto before = saveAll();
	tick(3);
	EXPECT_EQ(saveAll(), before);
}
