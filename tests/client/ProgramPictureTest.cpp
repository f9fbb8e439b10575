#include "TestFiles.h"
#include "engine/FileSystem.h"
#include <array>
#include <cstdio>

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
	while(const size_t got = std::fread(piece.data(), 1, piece.size(), pipe))
		outcome.output.append(piece.data(), got);
	outcome.status = pclose(pipe);
	return outcome;
}

// Runs the real program with a script, rendering offscreen and connected to the test server. Error lines in its output
// fail the test.
class ProgramPicture : public testing::Test {
protected:
	std::string play(const std::string &script, const std::string &options = "")
	{
		files.write("settings.ini", "[root]\ntraffic_key_suffix=012345678901\n");
		files.write("run.sh", R"sh(
cd "$1" && programs=$2 folder=$3 script=$4 && shift 4
exec 8>"$folder/players" && flock -s 8
"$programs/tests/gameserver" --port 0 --events all --settings "$folder/settings.ini" --while "$folder/players" \
	--roles "$folder/roles" >"$folder/port" 2>&1 8>&- &
until [ -s "$folder/port" ]; do sleep 0.05; done
timeout 900 "$programs/client" --offscreen --host "127.0.0.1:$(head -n 1 "$folder/port")" \
	--settings "$folder/settings.ini" --data "$folder/data" --shots "$folder/shots" --script "$script" "$@"
outcome=$?
exec 8>&-
wait # the server ends as well
exit $outcome
)sh");
		const Outcome outcome = run("bash '" + files.path("run.sh") + "' '" SOURCE_ROOT "' '" BINARY_ROOT "' '" +
									files.path("") + "' '" + script + "' " + options);
		EXPECT_EQ(outcome.status, 0) << outcome.output.substr(outcome.output.size() -
															  std::min<size_t>(outcome.output.size(), 2000));
		for(const std::string error : {"[E]", "uncaught error"})
			for(size_t at = outcome.output.find(error); at != outcome.output.npos;
				at = outcome.output.find(error, at + 1))
				ADD_FAILURE() << outcome.output.substr(at, outcome.output.find('\n', at) - at);
		return outcome.output;
	}

	const TestFiles files;
};
}

TEST_F(ProgramPicture, RunsFromTheTitleIntoTheTown)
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
	EXPECT_NE(readFile(files.path("roles")).value_or(""), "");
}

TEST_F(ProgramPicture, PrintsRowsOfTables)
{
	const std::string print = "cd '" SOURCE_ROOT "' && '" BINARY_ROOT "/client' --print ";
	const std::pair<const char *, const char *> rows[] = {
		{"SkillCfg 30101", "ini/skill.ini [30101]\nname="},
		// The row may stand in any file of the table.
		{"SkillCfg 30101101", "ini/skillMovesLevel.ini [30101101]\nmoveId=301011\n"},
		{"ResCfg 1", "ini/resources.ini [1]\nresID=1\n"},
		{"TitleCfg", "ini/base_title.ini [1]\nini/base_title.ini [2]\n"}};
	for(auto &[asked, printed] : rows) {
		const Outcome row = run(print + "'" + asked + "'");
		EXPECT_EQ(row.status, 0);
		EXPECT_TRUE(row.output.starts_with(printed)) << row.output;
	}
	const Outcome missing = run(print + "'TitleCfg 77'");
	EXPECT_NE(missing.status, 0);
	EXPECT_EQ(missing.output, "there is no such row\n");
}
