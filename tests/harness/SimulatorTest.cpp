/*
 * Runs the game's simulators for arena duels, the world boss and fights between two groups, and
 * checks the result files they write. The fixtures differ in the mode and parameter handed to the
 * game at its start; the mode is also the prefix of the file names. `expectResults` first waits
 * for the final alert, so that it reads the results of a finished simulation.
 */
#include "AlertHand.h"
#include "GameTest.h"
#include "config/tables/SimulatorCfg.h"
#include "core/Texts.h"
#include "engine/FileSystem.h"
#include "engine/Files.h"
#include "ui/AlertManager.h"
#include <filesystem>

// Plays a whole simulation, until the alert at its end.
class SimulatorTest : public GameTest {
protected:
	SimulatorTest(const std::string &mode, const std::string &parameter = "")
		: GameTest(nullptr, {{"simulator_mode", mode}, {"simulator_parameter", parameter}}), mode(mode)
	{
	}

	// Waits for the end of the simulation. Then each line of the result file must match its pattern.
	void expectResults(const std::vector<std::string> &patterns)
	{
		EXPECT_TRUE(wait([] { return isAlertActive(); }, 900));
		std::string text;
		for(auto &entry : std::filesystem::directory_iterator(the<Files>().writablePath()))
			if(entry.path().filename().string().starts_with(mode + "_result_"))
				text += *readFile(entry.path());
		const auto lines = split(text, "\n");
		ASSERT_EQ(lines.size(), patterns.size()) << text;
		for(size_t i = 0; i < lines.size(); i++) {
			// MatchesRegex compares the whole line, so a pattern has to describe it to its end.
			const testing::Matcher<std::string> pattern = testing::MatchesRegex(patterns[i]);
			EXPECT_TRUE(pattern.Matches(lines[i])) << lines[i];
		}
	}

	const std::string mode;
};

class ArenaSimulatorTest : public SimulatorTest {
protected:
	ArenaSimulatorTest() : SimulatorTest("arena")
	{
		the<Files>().setSearchPaths({files.path(""), SOURCE_ROOT "/res/"});
		const std::string strongAttacker =
			"attacker_career=1\nattacker_hp=3000\nattacker_force=100\nattacker_total_attack=900\n";
		const std::string weakDefender = "defender_career=2\ndefender_hp=500\ndefender_total_attack=10\n";
		const std::string duel = strongAttacker + weakDefender;
		const std::string lostDuel = "attacker_career=1\nattacker_hp=500\nattacker_total_attack=10\n"
									 "defender_career=2\ndefender_hp=3000\ndefender_total_attack=900\n";
		files.write("ini/base_arena_simulator_case.ini",
					"[1]\nrepeat_times=2\n" + duel + "[2]\n" + lostDuel + "[4]\n" + duel);
		the<SimulatorCfg>().load();
	}
};

TEST_F(ArenaSimulatorTest, ResultFileHasALineForEachDuel)
{
	// The third column is 1 when the attacker wins and 2 when the defender does. The loser's
	// health is 0, the winner's is positive.
	expectResults(
		{"ID,Round,Result,AttackerHp,DefenderHp", "1,1,1,[1-9][0-9]*,0", "1,2,1,[1-9][0-9]*,0", "2,1,2,0,[1-9][0-9]*"});
	tick(15);
	EXPECT_EQ(alertText(), "测试结束") << "the defeated attacker has tried to leave the fight";
}

class WorldbossSimulatorTest : public SimulatorTest {
protected:
	WorldbossSimulatorTest() : SimulatorTest("worldboss", "2;25") {}
};

TEST_F(WorldbossSimulatorTest, ResultFileHasTheDamageOfEachRole)
{
	// Two rounds with three roles give six lines below the heading. The pattern asks for a damage
	// of at least 10.
	expectResults({"Round,RoleId,Hurt", "1,1,[1-9][0-9]+", "1,2,[1-9][0-9]+", "1,3,[1-9][0-9]+", "2,1,[1-9][0-9]+",
				   "2,2,[1-9][0-9]+", "2,3,[1-9][0-9]+"});
}

class WorldbossSimulatorWithoutRoundLengthTest : public SimulatorTest {
protected:
	WorldbossSimulatorWithoutRoundLengthTest() : SimulatorTest("worldboss") {}
};

TEST_F(WorldbossSimulatorWithoutRoundLengthTest, EndsAtOnce)
{
	EXPECT_TRUE(isAlertActive());
	errors.clear();
}

class G3v3SimulatorTest : public SimulatorTest {
protected:
	G3v3SimulatorTest() : SimulatorTest("g3v3", "2") {}
};

TEST_F(G3v3SimulatorTest, OneGroupWinsEachRound)
{
	// Describes the six fighters of both groups, each dead or with some health left, as in ",
	// 名将1:dead" or ", 名将2:血量35.5".
	const std::string groupMembers = "(, 名将[0-9]:(dead|血量[0-9]+([.][0-9]+)?)){6}";
	expectResults({"第1轮：[12]组胜" + groupMembers, "第2轮：[12]组胜" + groupMembers});
}
