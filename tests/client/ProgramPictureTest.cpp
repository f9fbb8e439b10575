/*
 * Runs the built client as a separate process and judges it by its exit status, its printed lines
 * and the files it leaves. run() collects the output of a shell command. play() uses it for
 * scripted sessions and fails the test on a bad status or on error lines, so that a test only has
 * to check the results it expects. The printing test calls the client directly.
 */
#include "TestFiles.h"
#include "engine/FileSystem.h"
#include <array>
#include <cstdio>
#include <sstream>

namespace {
struct Outcome {
	std::string output;
	int status;
};

Outcome run(const std::string &command)
{
	Outcome outcome{};
	std::FILE *pipe = popen((command + " 2>&1").c_str(), "r");
	std::array<char, 4096> piece;
	// Reads until the command closes its output, so it can't block on a full pipe. Only then does
	// pclose() wait for its status.
	while(const size_t got = std::fread(piece.data(), 1, piece.size(), pipe))
		outcome.output.append(piece.data(), got);
	outcome.status = pclose(pipe);
	return outcome;
}

std::vector<std::string> findLines(const std::string &output, const std::string &text)
{
	std::vector<std::string> found;
	std::istringstream lines(output);
	for(std::string line; std::getline(lines, line);)
		if(line.find(text) != std::string::npos)
			found.push_back(line);
	return found;
}

// Runs the real program.
class ProgramPictureTest : public testing::Test {
protected:
	// Plays a script, rendering offscreen and connected to the test server. Error lines in the output fail the test.
	std::string play(const std::string &script, const std::string &options = "")
	{
		files.write("settings.ini", "[root]\ntraffic_key_suffix=012345678901\n");
		// The paths are quoted to survive spaces, but the options are not, so that the shell
		// splits them into words.
		const Outcome outcome = run("'" SOURCE_ROOT "/tests/client/play-script.sh' '" BINARY_ROOT "' '" +
									files.path("") + "' '" + script + "' " + options);

		constexpr size_t SHOWN_BYTES = 2000; // of the end of the output
		// The minimum keeps the unsigned subtraction from wrapping: 500 bytes are shown from 0,
		// 5000 bytes from 3000.
		const size_t shownFrom = outcome.output.size() - std::min(outcome.output.size(), SHOWN_BYTES);
		EXPECT_EQ(outcome.status, 0) << outcome.output.substr(shownFrom);
		for(const char *error : {"[E]", "uncaught error"})
			for(auto &line : findLines(outcome.output, error))
				ADD_FAILURE() << line;
		return outcome.output;
	}

	const TestFiles files;
};
}

TEST_F(ProgramPictureTest, RunsFromTheTitleIntoTheTown)
{
	files.write("script", R"(1 shot title
2.5 key return
wait 进入游戏
1 shot login
account 新来的
press 进入游戏
press 创建角色
fight
press btnContinue
wait WelfareUI
1 press btnClose
wait ShowActivities
1 press btnClose
wait town
shot town
)");
	const std::string output = play(files.path("script"), "--set tutorial=false");
	for(const char *line : {"loaded 1 of ", ", 100.00%", "config loading completed..."})
		EXPECT_NE(output.find(line), output.npos) << line;
	for(const char *picture : {"shots/login.png", "shots/title.png", "shots/town.png"})
		EXPECT_TRUE(pathExists(files.path(picture))) << picture;
	// The script creates a role, which has to be stored. A missing file reads as empty text and
	// fails too.
	EXPECT_NE(readFile(files.path("roles")).value_or(""), "");
}

TEST_F(ProgramPictureTest, PrintsRowsOfTables)
{
	const std::string print = "cd '" SOURCE_ROOT "' && '" BINARY_ROOT "/client' --print ";
	// A query with an id prints the file, the section and its values, while a table name alone
	// lists the sections.
	const struct {
		const char *row, *expectedStart;
	} cases[] = {{"SkillCfg 30101", "ini/skill.ini [30101]\nname="},
				 // The row may stand in any file of the table.
				 {"SkillCfg 30101101", "ini/skillMovesLevel.ini [30101101]\nmoveId=301011\n"},
				 {"ResCfg 1", "ini/resources.ini [1]\nresID=1\n"},
				 {"TitleCfg", "ini/base_title.ini [1]\nini/base_title.ini [2]\n"}};
	for(auto &testCase : cases) {
		const Outcome printed = run(print + "'" + testCase.row + "'");
		EXPECT_EQ(printed.status, 0);
		EXPECT_TRUE(printed.output.starts_with(testCase.expectedStart)) << printed.output;
	}

	const Outcome missing = run(print + "'TitleCfg 77'");
	EXPECT_NE(missing.status, 0);
	EXPECT_EQ(missing.output, "there is no such row\n");
}
